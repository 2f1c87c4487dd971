#pragma once

#include "net/answerreader.h"
#include "net/unpacker.h"

#include <QHostAddress>
#include <QNetworkReply>
#include <QSslSocket>
#include <memory>
#include <optional>
#include <vector>

QUrl hostOf(const QUrl& url); // with its scheme and port, and nothing of what is asked there

// Free connections to hosts that somebody in a class has named.
class ForeignConnections
{
public:
    // Nothing when no free connection leads to one of these addresses.
    std::unique_ptr<QSslSocket> take(const QUrl& url, const QList<QHostAddress>& addresses);
    void give(const QUrl& url, std::unique_ptr<QSslSocket> socket);
    void clear() { m_free.clear(); }

private:
    std::vector<std::pair<QUrl, std::unique_ptr<QSslSocket>>> m_free; // by their host, the oldest first
};

// The answer of a host that somebody in a class has named. Qt's own reply reads the head of an answer for as
// long as more comes, in a thread that nothing can stop then, and looks up the host's address itself. Here
// the head has a limit, and the connection leads to the addresses that were judged.
class ForeignReply final : public QNetworkReply
{
public:
    // With a body it is a POST.
    ForeignReply(const QNetworkRequest& request, const std::optional<QByteArray>& body,
                 QList<QHostAddress> addresses, ForeignConnections& connections, QObject* parent);

    void abort() override;
    bool isSequential() const override { return true; }
    qint64 bytesAvailable() const override { return m_body.size() + QNetworkReply::bytesAvailable(); }

protected:
    qint64 readData(char* bytes, qint64 size) override;

private:
    void use(std::unique_ptr<QSslSocket> socket);
    void connectToNext();
    void ask();
    void read();
    void tellHead();
    void hand(const QByteArray& part);
    void unpack();
    void judge();
    bool isWhole() const;
    void lose();
    void finish(NetworkError error, const QString& reason);

    const std::optional<QByteArray> m_question;
    QList<QHostAddress> m_addresses; // still to be tried
    ForeignConnections& m_connections;
    std::unique_ptr<QSslSocket> m_socket;
    AnswerReader m_answer;
    std::unique_ptr<Unpacker> m_unpacker; // of a compressed answer
    QByteArray m_body;
    bool m_isUsed = false; // the connection, for something else before
    bool m_isConnected = false, m_hasHeard = false, m_hasHead = false;
    bool m_isUnpacking = false, m_isLost = false;
};
