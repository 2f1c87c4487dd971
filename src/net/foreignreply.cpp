#include "net/foreignreply.h"

#include <QNetworkProxy>
#include <cstring>

using namespace Qt::StringLiterals;

ForeignReply::ForeignReply(const QNetworkRequest& request, QList<QHostAddress> addresses)
    : m_addresses(std::move(addresses))
{
    setRequest(request);
    setUrl(request.url());
    setOperation(QNetworkAccessManager::GetOperation);
    open(ReadOnly | Unbuffered);
    m_socket.setProxy(QNetworkProxy::NoProxy);
    m_socket.setReadBufferSize(256 << 10); // the rest of the program has its turn in between
    const bool isSafe = url().scheme() == u"https";
    connect(&m_socket, isSafe ? &QSslSocket::encrypted : &QSslSocket::connected, this, &ForeignReply::ask);
    connect(&m_socket, &QSslSocket::readyRead, this, &ForeignReply::read);
    // Queued, since a socket can't be used again while it reports.
    connect(&m_socket, &QSslSocket::errorOccurred, this, &ForeignReply::lose, Qt::QueuedConnection);
    connectToNext();
}

void ForeignReply::connectToNext()
{
    const QString address = m_addresses.takeFirst().toString();
    if (url().scheme() == u"https")
        m_socket.connectToHostEncrypted(address, quint16(url().port(443)), url().host(QUrl::FullyEncoded));
    else
        m_socket.connectToHost(address, quint16(url().port(80)));
}

void ForeignReply::ask()
{
    m_isConnected = true;
    QByteArray target = url().path(QUrl::FullyEncoded).toLatin1();
    if (!target.startsWith('/'))
        target.prepend('/');
    if (url().hasQuery())
        target += '?' + url().query(QUrl::FullyEncoded).toLatin1();
    const QByteArray host = url().authority(QUrl::FullyEncoded).section(u'@', -1).toLatin1();
    QByteArray head = "GET " + target + " HTTP/1.1\r\nHost: " + host +
                      "\r\nUser-Agent: Mozilla/5.0\r\nAccept: */*\r\nAccept-Encoding: identity\r\n"
                      "Connection: close\r\n";
    for (const QByteArray& name : request().rawHeaderList())
        head += name + ": " + request().rawHeader(name) + "\r\n";
    m_socket.write(head + "\r\n");
}

void ForeignReply::read()
{
    m_answer.add(m_socket.readAll());
    const auto state = m_answer.state();
    if (!m_hasHead && (state == AnswerReader::Body || state == AnswerReader::Done))
        tellHead();
    m_body += m_answer.takeBody();
    if (!m_body.isEmpty())
        emit readyRead();
    if (state == AnswerReader::Done)
        finish(NoError, {});
    else if (state == AnswerReader::Failed)
        finish(ProtocolFailure, u"sends what is no answer"_s);
}

void ForeignReply::tellHead()
{
    m_hasHead = true;
    setAttribute(QNetworkRequest::HttpStatusCodeAttribute, m_answer.status());
    for (const char* name : {"content-type", "content-length"}) {
        if (const QByteArray value = m_answer.header(name); !value.isEmpty())
            setRawHeader(name, value);
    }
    const QByteArray location = m_answer.header("location");
    if (m_answer.status() / 100 == 3 && !location.isEmpty())
        setAttribute(QNetworkRequest::RedirectionTargetAttribute, QUrl::fromEncoded(location));
    emit metaDataChanged();
}

void ForeignReply::lose()
{
    if (isFinished())
        return;
    if (!m_isConnected && !m_addresses.isEmpty()) {
        m_socket.abort();
        connectToNext();
        return;
    }
    m_answer.end();
    const bool isWhole = m_answer.state() == AnswerReader::Done;
    finish(isWhole ? NoError : UnknownNetworkError, isWhole ? QString() : m_socket.errorString());
}

void ForeignReply::finish(NetworkError error, const QString& reason)
{
    if (isFinished())
        return;
    setFinished(true);
    if (error != NoError)
        setError(error, reason);
    emit finished();
}

void ForeignReply::abort()
{
    m_socket.disconnect(this);
    m_socket.abort();
}

qint64 ForeignReply::readData(char* bytes, qint64 size)
{
    const qsizetype part = std::min<qsizetype>(size, m_body.size());
    std::memcpy(bytes, m_body.constData(), size_t(part));
    m_body.remove(0, part);
    return part == 0 && isFinished() ? -1 : part;
}
