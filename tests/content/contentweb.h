#pragma once

#include "base/schedulerworker.h"
#include "content/playersettings.h"
#include "tests/support/fakeplatform.h"

#include <QBuffer>
#include <QImage>
#include <gtest/gtest.h>

// Hosts with documents and pictures by their addresses, and the log of whoever shows them.
struct ContentWeb
{
    ContentWeb()
    {
        http.answer = [this](const HttpRequest& request) -> std::optional<HttpReply> {
            const QString address = request.url.toString(QUrl::RemoveQuery);
            asked.append(address.section(u'/', -1));
            if (silent.contains(asked.back()))
                return {};
            const auto file = files.find(address);
            if (file != files.end() && file->second.size() > request.sizeLimit)
                return HttpReply{.outcome = HttpReply::TooLarge};
            return file == files.end() ? FakeHttp::page({}, 404) : FakeHttp::page(file->second);
        };
    }
    static QByteArray picture(QSize size, QColor colour = Qt::red)
    {
        QImage image(size, QImage::Format_RGB32);
        image.fill(colour);
        QByteArray bytes;
        QBuffer buffer(&bytes);
        image.save(&buffer, "PNG");
        return bytes;
    }

    ManualScheduler time;
    FakeHttp http{time};
    TurnWorker worker{time};
    std::map<QString, QByteArray> files;
    QStringList silent; // names of files that never come
    QStringList asked;  // names, in their order
    QStringList logs;
    PlayerSettings settings{
        time, http, worker, {{}, QStringLiteral("http://")}, [this](int code, const QStringList& fields) {
            logs.append(QString::number(code) + u' ' + fields.join(u'|'));
        }};
};
