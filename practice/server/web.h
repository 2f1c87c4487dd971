#pragma once

#include <QByteArray>
#include <QHash>
#include <QString>

namespace practice {

struct WebRequest
{
    bool isPost = false;
    QString path; // decoded, from the first "/" on
    QHash<QString, QString> query;
    QHash<QString, QString> form;
    QByteArray body;
    QString token; // of "Authorization: Bearer"
};

struct WebReply
{
    int status = 200;
    QByteArray type = "text/xml; charset=utf-8";
    QByteArray body;
    QString location = {}; // of a redirect
};

// Under which addresses clients reach this side. They stand in its answers.
struct Addresses
{
    QString web = QStringLiteral("http://127.0.0.1"); // no "/" at the end
    QString media = QStringLiteral("127.0.0.1");
    int mediaPort = 1935; // for what clients only connect to as it stands

    QString mediaServer(const QString& application) const
    {
        const QString port = mediaPort == 1935 ? QString() : QStringLiteral(":%1").arg(mediaPort);
        return media + port + '/' + application; // the usual one isn't named
    }
};

} // namespace practice
