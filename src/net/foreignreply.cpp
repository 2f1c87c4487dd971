#include "net/foreignreply.h"

#include <QNetworkProxy>
#include <algorithm>
#include <cstring>

using namespace Qt::StringLiterals;

QUrl hostOf(const QUrl& url)
{
    return url.adjusted(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment);
}

std::unique_ptr<QSslSocket> ForeignConnections::take(const QUrl& url, const QList<QHostAddress>& addresses)
{
    std::erase_if(m_free, [](const auto& each) {
        return each.second->state() != QSslSocket::ConnectedState || each.second->bytesAvailable() > 0;
    });
    const auto found = std::find_if(m_free.begin(), m_free.end(), [&](const auto& each) {
        return each.first == hostOf(url) && addresses.contains(each.second->peerAddress());
    });
    if (found == m_free.end())
        return nullptr;
    auto socket = std::move(found->second);
    m_free.erase(found);
    return socket;
}

void ForeignConnections::give(const QUrl& url, std::unique_ptr<QSslSocket> socket)
{
    constexpr size_t most = 12;
    if (m_free.size() == most)
        m_free.erase(m_free.begin());
    m_free.emplace_back(hostOf(url), std::move(socket));
}

ForeignReply::ForeignReply(const QNetworkRequest& request, const std::optional<QByteArray>& body,
                           QList<QHostAddress> addresses, ForeignConnections& connections, QObject* parent)
    : QNetworkReply(parent), m_question(body), m_addresses(std::move(addresses)), m_connections(connections)
{
    setRequest(request);
    setUrl(request.url());
    setOperation(body ? QNetworkAccessManager::PostOperation : QNetworkAccessManager::GetOperation);
    open(ReadOnly | Unbuffered);
    if (auto socket = connections.take(url(), m_addresses)) {
        m_isUsed = true;
        use(std::move(socket));
        ask();
    } else {
        connectToNext();
    }
}

void ForeignReply::use(std::unique_ptr<QSslSocket> socket)
{
    m_socket = std::move(socket);
    const bool isSafe = url().scheme() == u"https";
    connect(m_socket.get(), isSafe ? &QSslSocket::encrypted : &QSslSocket::connected, this,
            &ForeignReply::ask);
    connect(m_socket.get(), &QSslSocket::readyRead, this, &ForeignReply::read);
    connect(m_socket.get(), &QSslSocket::bytesWritten, this, [this] {
        if (m_question)
            emit uploadProgress(m_question->size() - m_socket->bytesToWrite(), m_question->size());
    });
    // Queued, since a socket can't go while it reports.
    connect(m_socket.get(), &QSslSocket::errorOccurred, this, &ForeignReply::lose, Qt::QueuedConnection);
}

void ForeignReply::connectToNext()
{
    auto socket = std::make_unique<QSslSocket>();
    socket->setProxy(QNetworkProxy::NoProxy);
    socket->setReadBufferSize(256 << 10); // the rest of the program has its turn in between
    use(std::move(socket));
    const QString address = m_addresses.takeFirst().toString();
    if (url().scheme() == u"https")
        m_socket->connectToHostEncrypted(address, quint16(url().port(443)), url().host(QUrl::FullyEncoded));
    else
        m_socket->connectToHost(address, quint16(url().port(80)));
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
    QByteArray head = (m_question ? "POST " : "GET ") + target + " HTTP/1.1\r\nHost: " + host +
                      "\r\nUser-Agent: Mozilla/5.0\r\nAccept: */*\r\n"
                      "Connection: keep-alive\r\n";
    const bool mayBePacked = !m_question && !request().hasRawHeader("Range");
    head += mayBePacked ? "Accept-Encoding: gzip\r\n" : "Accept-Encoding: identity\r\n";
    if (m_question)
        head += "Content-Length: " + QByteArray::number(m_question->size()) + "\r\n";
    for (const QByteArray& name : request().rawHeaderList())
        head += name + ": " + request().rawHeader(name) + "\r\n";
    m_socket->write(head + "\r\n" + m_question.value_or(QByteArray()));
}

void ForeignReply::read()
{
    if (m_isUnpacking)
        return;
    m_hasHeard = true;
    m_answer.add(m_socket->readAll());
    const auto state = m_answer.state();
    if (!m_hasHead && (state == AnswerReader::Body || state == AnswerReader::Done))
        tellHead();
    const QByteArray part = m_answer.takeBody();
    if (m_unpacker) {
        m_unpacker->add(part);
        unpack();
    } else {
        hand(part);
        judge();
    }
}

void ForeignReply::judge()
{
    const auto state = m_answer.state();
    if (isWhole())
        finish(NoError, {});
    else if (state == AnswerReader::Done || state == AnswerReader::Failed ||
             (m_unpacker && m_unpacker->failed()))
        finish(ProtocolFailure, u"sends what is no answer"_s);
}

bool ForeignReply::isWhole() const
{
    return m_answer.state() == AnswerReader::Done && (!m_unpacker || m_unpacker->isWhole());
}

void ForeignReply::hand(const QByteArray& part)
{
    m_body += part;
    if (!m_body.isEmpty())
        emit readyRead();
}

// A few bytes can stand for gigabytes: the rest of the program has its turn between their parts, and nothing
// more is read meanwhile.
void ForeignReply::unpack()
{
    const QByteArray part = m_unpacker->next();
    m_isUnpacking = !part.isEmpty();
    if (m_isUnpacking) {
        QMetaObject::invokeMethod(this, &ForeignReply::unpack, Qt::QueuedConnection);
        hand(part);
        return;
    }
    judge();
    if (isFinished())
        return;
    if (m_isLost)
        lose();
    else if (m_socket->bytesAvailable() > 0)
        read();
}

void ForeignReply::tellHead()
{
    m_hasHead = true;
    const QByteArray encoding = m_answer.header("content-encoding").toLower();
    if (encoding.contains("gzip") || encoding == "deflate")
        m_unpacker = std::make_unique<Unpacker>();
    setAttribute(QNetworkRequest::HttpStatusCodeAttribute, m_answer.status());
    for (const char* name : {"content-type", "content-length"}) {
        const QByteArray value = m_answer.header(name);
        const bool isOther = m_unpacker && qstrcmp(name, "content-length") == 0; // of what is packed
        if (!value.isEmpty() && !isOther)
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
    // A host may close a connection just when it is used again.
    const bool isToBeRepeated = m_isUsed ? !m_hasHeard : !m_isConnected;
    if (isToBeRepeated && !m_addresses.isEmpty()) {
        m_isUsed = m_isConnected = false;
        connectToNext();
        return;
    }
    m_isLost = true;
    if (m_socket->bytesAvailable() > 0)
        read();
    if (isFinished() || m_isUnpacking)
        return;
    m_answer.end();
    finish(isWhole() ? NoError : UnknownNetworkError, isWhole() ? QString() : m_socket->errorString());
}

void ForeignReply::finish(NetworkError error, const QString& reason)
{
    if (isFinished())
        return;
    setFinished(true);
    m_socket->disconnect(this);
    if (m_answer.keepsConnection())
        m_connections.give(url(), std::move(m_socket));
    if (error != NoError)
        setError(error, reason);
    emit finished();
}

void ForeignReply::abort()
{
    if (!m_socket)
        return;
    m_socket->disconnect(this);
    m_socket->abort();
}

qint64 ForeignReply::readData(char* bytes, qint64 size)
{
    const qsizetype part = std::min<qsizetype>(size, m_body.size());
    std::memcpy(bytes, m_body.constData(), size_t(part));
    m_body.remove(0, part);
    return part == 0 && isFinished() ? -1 : part;
}
