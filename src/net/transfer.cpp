#include "net/transfer.h"

#include <QNetworkProxy>
#include <system_error>

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype atOnce = 256 << 10;     // the rest of the program has its turn in between
constexpr qsizetype largestHead = 64 << 10; // with all that isn't the body

// Any connection can be dead without a word, and a form that changes something is never sent twice. So it
// takes one that was in use so few seconds ago, or a new one. libcurl closes whatever has been idle for
// longer then: a tunnel, which asks all the time, would cost the others their connections.
constexpr long mostIdle = 2;

// As the system names it. libcurl would look into the environment only.
QUrl proxyFor(const QUrl& url)
{
    const QNetworkProxy proxy = QNetworkProxyFactory::proxyForQuery(QNetworkProxyQuery(url)).value(0);
    if (proxy.hostName().isEmpty())
        return {};
    QUrl address;
    address.setScheme(proxy.type() == QNetworkProxy::Socks5Proxy ? u"socks5h"_s : u"http"_s);
    address.setHost(proxy.hostName());
    address.setPort(proxy.port());
    address.setUserName(proxy.user());
    address.setPassword(proxy.password());
    return address;
}

// For all that follows a first request, which has `tried` only ways that hide the password. Where the proxy
// offered none of them libcurl went no further, and what was asked is surely the proxy's own word.
long chooseLogin(long asked, long tried)
{
    constexpr long readable = long(CURLAUTH_BASIC);
    const long ways = asked & (tried | readable);
    return ways == readable ? readable : ways != 0 ? tried : asked;
}

QByteArray encoded(const QList<std::pair<QString, QString>>& form)
{
    QByteArray body;
    for (const auto& [name, value] : form) {
        if (!body.isEmpty())
            body += '&';
        body += QUrl::toPercentEncoding(name) + '=' + QUrl::toPercentEncoding(value);
    }
    return body;
}

} // namespace

Connections::Connections()
{
    curl_multi_setopt(m_curl, CURLMOPT_SOCKETFUNCTION, watch);
    curl_multi_setopt(m_curl, CURLMOPT_SOCKETDATA, this);
    curl_multi_setopt(m_curl, CURLMOPT_TIMERFUNCTION, wakeLater);
    curl_multi_setopt(m_curl, CURLMOPT_TIMERDATA, this);
    m_wake.setSingleShot(true);
    m_wake.setTimerType(Qt::PreciseTimer); // libcurl doesn't ask again when it is woken too early
    QObject::connect(&m_wake, &QTimer::timeout, &m_wake, [this] { work(CURL_SOCKET_TIMEOUT, 0); });
}

// The one that reports just now may be among them, and on its way to connections that are gone.
void Connections::Retire::operator()(QSocketNotifier* notifier) const
{
    notifier->setEnabled(false);
    notifier->disconnect();
    notifier->deleteLater();
}

int Connections::watch(CURL*, curl_socket_t socket, int events, void* connections, void*)
{
    auto* const self = static_cast<Connections*>(connections);
    self->m_watched.erase(socket);
    for (const auto& [event, type] :
         {std::pair(CURL_POLL_IN, QSocketNotifier::Read), {CURL_POLL_OUT, QSocketNotifier::Write}}) {
        if (events == CURL_POLL_REMOVE || !(events & event))
            continue;
        auto* const notifier = self->m_watched[socket].emplace_back(new QSocketNotifier(socket, type)).get();
        const int what = event == CURL_POLL_IN ? CURL_CSELECT_IN : CURL_CSELECT_OUT;
        QObject::connect(notifier, &QSocketNotifier::activated, notifier, [=] { self->work(socket, what); });
    }
    return 0;
}

int Connections::wakeLater(CURLM*, long delay, void* connections)
{
    QTimer& timer = static_cast<Connections*>(connections)->m_wake;
    delay < 0 ? timer.stop() : timer.start(int(delay));
    return 0;
}

void Connections::work(curl_socket_t socket, int events)
{
    int count = 0;
    curl_multi_socket_action(m_curl, socket, events, &count);
    while (const CURLMsg* message = curl_multi_info_read(m_curl, &count)) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        const long asked = transfer->info<long>(CURLINFO_PROXYAUTH_AVAIL);
        if (asked != 0 && !m_proxyLogin && !transfer->m_proxy.isEmpty())
            m_proxyLogin = chooseLogin(asked, transfer->m_proxyLogin);
        transfer->end(message->data.result);
    }
}

Transfer::Transfer(Connected connections, const HttpRequest& request, const QList<QHostAddress>& addresses,
                   std::function<void()> onNews)
    : m_connections(std::move(connections)), m_request(request), m_onNews(std::move(onNews)),
      m_proxy(proxyFor(request.url)), m_proxyLogin(m_connections->proxyLogin(m_proxy))
{
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(m_curl, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_ERRORBUFFER, m_error.data());
    set(CURLOPT_HEADERFUNCTION, hearHead);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, hearBody);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_XFERINFOFUNCTION, hearProgress);
    set(CURLOPT_XFERINFODATA, this);
    set(CURLOPT_NOPROGRESS, 0L);

    set(CURLOPT_URL, request.url.toEncoded().constData());
    set(CURLOPT_PROXY, m_proxy.toEncoded().constData());
    set(CURLOPT_NOPROXY, ""); // the system has said it already
    set(CURLOPT_PROXYAUTH, m_proxyLogin);
    set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1)); // of HTTP/2 no part can wait
    set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
    if (info<const char*>(CURLINFO_CAPATH))
        set(CURLOPT_CAINFO, nullptr); // looks up one authority there instead of reading all of them
    set(CURLOPT_BUFFERSIZE, 1L << 16);
    set(CURLOPT_QUICK_EXIT, 1L); // waits for no name server when it is destroyed
    set(CURLOPT_USERAGENT, "Mozilla/5.0");

    const auto say = [this](const QByteArray& header) {
        m_headers.reset(curl_slist_append(m_headers.release(), header.constData()));
    };
    if (!request.token.isEmpty()) // a line break in it would begin another header
        say("Authorization: Bearer " + request.token.simplified());
    if (request.from > 0)
        say("Range: bytes=" + QByteArray::number(request.from) + '-');
    else if (request.bodyType.isEmpty())
        say("Accept-Encoding: gzip"); // what "deflate" means hosts disagree about
    if (request.method == HttpRequest::Post) {
        m_question = request.bodyType.isEmpty() ? encoded(request.form) : request.body;
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(m_question.size()));
        set(CURLOPT_POSTFIELDS, m_question.constData());
        say("Expect:"); // no host is asked first whether it wants a large one
        if (!request.bodyType.isEmpty())
            say("Content-Type: " + request.bodyType);
        else if (!request.changesNothing)
            set(CURLOPT_MAXAGE_CONN, mostIdle);
    }
    set(CURLOPT_HTTPHEADER, m_headers.get());
    if (addresses.isEmpty())
        set(CURLOPT_DNS_SHUFFLE_ADDRESSES, 1L); // one of them may be silent
    else
        holdTo(addresses);
    curl_multi_add_handle(m_connections->m_curl, m_curl);
}

Transfer::~Transfer()
{
    curl_multi_remove_handle(m_connections->m_curl, m_curl);
    curl_easy_cleanup(m_curl);
}

// Nobody else is asked for them, whatever libcurl takes for the name of the host.
void Transfer::holdTo(const QList<QHostAddress>& addresses)
{
    const QUrl& url = m_request.url;
    if (url.host().contains(u':')) // the address itself, which libcurl couldn't tell from the port
        return;
    const int port = url.port(url.scheme() == u"https" ? 443 : 80);
    QByteArray known = url.host(QUrl::FullyEncoded).toLatin1() + ':' + QByteArray::number(port);
    for (char separator = ':'; const QHostAddress& address : addresses)
        known += std::exchange(separator, ',') + address.toString().toLatin1();
    m_addresses.reset(curl_slist_append(nullptr, known.constData()));
    curl_easy_setopt(m_curl, CURLOPT_RESOLVE, m_addresses.get());
    curl_easy_setopt(
        m_curl, CURLOPT_RESOLVER_START_FUNCTION, +[](void*, void*, void*) { return 1; });
}

size_t Transfer::hearHead(const char*, size_t, size_t size, void* transfer)
{
    auto* const self = static_cast<Transfer*>(transfer);
    self->m_headSize += qsizetype(size);
    self->tell();
    return self->m_headSize > largestHead ? 0 : size;
}

size_t Transfer::hearBody(const char* bytes, size_t, size_t size, void* transfer)
{
    auto* const self = static_cast<Transfer*>(transfer);
    self->m_isPaused = self->m_come.size() >= atOnce;
    if (self->m_isPaused)
        return CURL_WRITEFUNC_PAUSE;
    self->m_come.append(bytes, qsizetype(size));
    self->tell();
    return size;
}

int Transfer::hearProgress(void* transfer, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent)
{
    auto* const self = static_cast<Transfer*>(transfer);
    if (std::exchange(self->m_sent, sent) != sent)
        self->tell();
    return 0;
}

bool Transfer::isPacked() const
{
    curl_header* found = nullptr;
    if (curl_easy_header(m_curl, "Content-Encoding", 0, CURLH_HEADER, -1, &found) != CURLHE_OK)
        return false;
    const QByteArray packing = QByteArray(found->value).toLower();
    return packing.contains("gzip") || packing == "deflate";
}

// A few bytes can stand for gigabytes.
QByteArray Transfer::unpack()
{
    const QByteArray part = m_unpacker->next();
    if (!part.isEmpty() || m_come.isEmpty())
        return part;
    m_unpacker->add(std::exchange(m_come, {}));
    return m_unpacker->next();
}

// The memory of the part before takes the next one: to get so much anew costs more than the bytes themselves.
QByteArray Transfer::takeCome()
{
    m_taken.resize(0);
    m_taken.swap(m_come);
    return m_taken;
}

QByteArray Transfer::takePart()
{
    if (!m_come.isEmpty() && !std::exchange(m_hasBody, true) && isPacked())
        m_unpacker = std::make_unique<Unpacker>();
    const QByteArray part = m_unpacker ? unpack() : takeCome();
    if (m_unpacker && m_unpacker->failed())
        end(CURLE_BAD_CONTENT_ENCODING);
    else if (!part.isEmpty())
        tell(); // there may be more, or the end
    if (m_isPaused && m_come.isEmpty() && !m_result) {
        if (const CURLcode result = curl_easy_pause(m_curl, CURLPAUSE_CONT); result != CURLE_OK)
            end(result);
    }
    return part;
}

qint64 Transfer::size() const
{
    return m_unpacker ? -1 : info<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
}

qint64 Transfer::comeSoFar() const { return info<curl_off_t>(CURLINFO_SIZE_DOWNLOAD_T); }

QUrl Transfer::target() const { return QUrl::fromEncoded(info<const char*>(CURLINFO_REDIRECT_URL)); }

bool Transfer::isRefusedByProxy() const
{
    constexpr int wantsPassword = 407;
    return status() == wantsPassword || info<long>(CURLINFO_HTTP_CONNECTCODE) == wantsPassword;
}

QString Transfer::problem() const
{
    const bool isBroken = m_unpacker && !m_unpacker->isWhole();
    if (isBroken || m_headSize > largestHead)
        return u"sends what is no answer"_s;
    if (isRefusedByProxy())
        return u"the proxy wants a password"_s;
    if (m_result == CURLE_OK)
        return {};
    if (const long reason = info<long>(CURLINFO_OS_ERRNO); m_result == CURLE_COULDNT_CONNECT && reason != 0)
        return QString::fromLocal8Bit(std::generic_category().message(int(reason)));
    return QString::fromLocal8Bit(m_error[0] ? m_error.data() : curl_easy_strerror(*m_result));
}

void Transfer::end(CURLcode result)
{
    m_result = result;
    tell();
}

void Transfer::tell()
{
    if (std::exchange(m_isTelling, true))
        return;
    const auto report = [this] {
        m_isTelling = false;
        const auto onNews = m_onNews; // it may destroy this
        onNews();
    };
    QMetaObject::invokeMethod(this, report, Qt::QueuedConnection);
}
