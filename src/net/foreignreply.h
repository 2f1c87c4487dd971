#pragma once

#include "net/answerreader.h"

#include <QHostAddress>
#include <QNetworkReply>
#include <QSslSocket>

// What a host answers that somebody in a class has named. Qt reads the head of an answer for as long as one
// comes, in a thread that nothing can stop then, and looks for the host's address itself. Here the head has a
// limit, the connection leads to the addresses that were looked at, and it is a new one.
class ForeignReply final : public QNetworkReply
{
public:
    ForeignReply(const QNetworkRequest& request, QList<QHostAddress> addresses);

    void abort() override;
    bool isSequential() const override { return true; }
    qint64 bytesAvailable() const override { return m_body.size() + QNetworkReply::bytesAvailable(); }

protected:
    qint64 readData(char* bytes, qint64 size) override;

private:
    void connectToNext();
    void ask();
    void read();
    void tellHead();
    void lose();
    void finish(NetworkError error, const QString& reason);

    QList<QHostAddress> m_addresses; // still to be tried
    QSslSocket m_socket;
    AnswerReader m_answer;
    QByteArray m_body;
    bool m_isConnected = false, m_hasHead = false;
};
