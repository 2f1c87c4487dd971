#include "net/networkhttpclient.h"

#include <QNetworkReply>
#include <algorithm>

using namespace Qt::StringLiterals;

// When a device changes networks, its open connections are dead, and nothing says so. A request on one of
// them is sent again on a new one when no answer has begun for this long.
static constexpr Scheduler::Duration untilAskedAgain = 8s;

struct NetworkHttpClient::Exchange
{
    HttpRequest request; // after a redirect, as the new place is asked
    Done done;
    std::shared_ptr<QNetworkAccessManager> network;
    QNetworkReply* reply = nullptr;
    QByteArray body;
    qint64 received = 0;
    int redirects = 0;
    bool isWaiting = false;   // for its turn
    bool hasAnswered = false; // with a first byte, wherever it was asked
    bool isAskedAgain = false;
    Scheduler::Duration begun{0}, heard{0};
    QObject listener; // the reply has listeners of its own
    Timer timeout;

    ~Exchange() { hangUp(); }
    void hangUp()
    {
        if (!reply)
            return;
        QObject::disconnect(reply, nullptr, &listener, nullptr);
        std::exchange(reply, nullptr)->deleteLater(); // abort() complains about an error that is on its way
    }

    bool isGet() const { return request.method == HttpRequest::Get; }
    bool mayBeAskedAgain() const
    {
        return (isGet() || request.changesNothing) && reply && !hasAnswered && !isAskedAgain &&
               request.timeout > untilAskedAgain;
    }
    Scheduler::Duration due() const
    {
        const auto patience = mayBeAskedAgain() ? untilAskedAgain : request.timeout;
        return std::min(heard + patience, begun + request.longest());
    }
};

namespace {

constexpr size_t perHost =
    5; // at once; of the six connections that Qt has to each, one stays free for a POST
constexpr int mostRedirects = 20;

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

bool isGood(const QNetworkReply& reply)
{
    return reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt() / 100 == 2;
}

qint64 sizeOf(const QNetworkReply& reply)
{
    const QVariant size = reply.header(QNetworkRequest::ContentLengthHeader);
    return size.isValid() ? size.toLongLong() : -1;
}

bool isAllowed(const QUrl& url)
{
    const QString scheme = url.scheme();
    return url.isValid() && !url.host().isEmpty() && (scheme == u"http" || scheme == u"https");
}

HttpReply::Outcome outcomeOf(HomeNetwork::Way way)
{
    return way == HomeNetwork::Unknown ? HttpReply::NoAnswer : HttpReply::Refused;
}

QString reasonOf(HomeNetwork::Way way)
{
    return way == HomeNetwork::Unknown ? u"nobody knows this host"_s
                                       : u"lies in the network of this device, and the service doesn't"_s;
}

// IPv4 comes first, since every network has it. Where the first address is silent, the second time begins
// with the next one.
QList<QHostAddress> inOrder(QList<QHostAddress> addresses, bool isSecondTime)
{
    std::stable_partition(addresses.begin(), addresses.end(), [](const QHostAddress& address) {
        return address.protocol() == QAbstractSocket::IPv4Protocol;
    });
    if (isSecondTime)
        std::rotate(addresses.begin(), addresses.begin() + 1, addresses.end());
    return addresses;
}

HttpReply answerOf(QNetworkReply& reply, const QByteArray& read)
{
    const auto status = reply.attribute(QNetworkRequest::HttpStatusCodeAttribute);
    // A connection that broke in the middle has a status too, but no whole body.
    const auto error = reply.error();
    const bool whole =
        error == QNetworkReply::NoError || error > QNetworkReply::ProxyAuthenticationRequiredError;
    if (!status.isValid() || !whole)
        return {};
    return {.outcome = HttpReply::Answered,
            .status = status.toInt(),
            .contentType = reply.header(QNetworkRequest::ContentTypeHeader).toByteArray(),
            .body = read + reply.readAll()};
}

} // namespace

NetworkHttpClient::NetworkHttpClient(Scheduler& scheduler, const HomeNetwork* home)
    : m_scheduler(scheduler), m_home(home)
{}
NetworkHttpClient::~NetworkHttpClient() = default;

std::shared_ptr<NetworkHttpClient::Exchange> NetworkHttpClient::start(const HttpRequest& request, Done done)
{
    auto exchange = std::make_shared<Exchange>();
    exchange->request = request;
    exchange->done = std::move(done);
    m_running.push_back(exchange);
    if (isAllowed(request.url)) {
        exchange->isWaiting = true;
        letIn();
    } else {
        finishSoon(exchange.get(), HttpReply::Refused, u"not an address of the web"_s);
    }
    return exchange;
}

// The time of a request begins when it is let in, however long it has waited for others to the same host.
// Only then the host's name is looked up, too, since it can lead elsewhere by then.
void NetworkHttpClient::letIn()
{
    QHash<QString, size_t> busy;
    for (const auto& exchange : m_running)
        busy[exchange->request.url.host()] += !exchange->isWaiting && exchange->isGet();
    for (const auto& exchange : m_running) {
        size_t& running = busy[exchange->request.url.host()];
        if (!exchange->isWaiting || (exchange->isGet() && running >= perHost))
            continue;
        exchange->isWaiting = false;
        running += exchange->isGet();
        exchange->begun = m_scheduler.now();
        findWay(exchange.get());
    }
}

// A reply may be reporting just now. It must outlive that, and so must its manager: both go in the next turn.
void NetworkHttpClient::drop(const std::shared_ptr<Exchange>& exchange)
{
    std::erase(m_running, exchange);
    m_next = m_scheduler.after(0ms, [this] {
        std::erase_if(m_left, [](const auto& network) { return network.use_count() == 1; });
        letIn();
    });
}

void NetworkHttpClient::findWay(Exchange* exchange)
{
    exchange->heard = m_scheduler.now();
    watch(exchange);
    const auto take = [this, exchange](HomeNetwork::Way way, const QList<QHostAddress>& addresses) {
        if (way == HomeNetwork::Open)
            ask(exchange, addresses);
        else
            finishSoon(exchange, outcomeOf(way), reasonOf(way));
    };
    if (m_home)
        m_home->findWay(QNetworkProxyQuery(exchange->request.url), &exchange->listener, take);
    else
        take(HomeNetwork::Open, {});
}

void NetworkHttpClient::ask(Exchange* exchange, const QList<QHostAddress>& addresses)
{
    const HttpRequest& request = exchange->request;
    QNetworkRequest message(request.url);
    message.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::ManualRedirectPolicy);
    message.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);
    if (!request.token.isEmpty()) // a line break in it would begin another header
        message.setRawHeader("Authorization", "Bearer " + request.token.simplified());
    if (request.from > 0)
        message.setRawHeader("Range", "bytes=" + QByteArray::number(request.from) + '-');
    const bool isForm = request.bodyType.isEmpty();
    std::optional<QByteArray> body;
    if (!exchange->isGet()) {
        body = isForm ? encoded(request.form) : request.body;
        message.setHeader(QNetworkRequest::ContentTypeHeader,
                          isForm ? QByteArray("application/x-www-form-urlencoded") : request.bodyType);
    }
    if (addresses.isEmpty()) {
        exchange->network = m_network;
        exchange->reply = body ? m_network->post(message, *body) : m_network->get(message);
    } else {
        exchange->reply = new ForeignReply(message, body, inOrder(addresses, exchange->isAskedAgain),
                                           m_foreign, &m_foreignReplies);
    }
    listen(exchange);
    exchange->heard = m_scheduler.now();
    watch(exchange);
}

void NetworkHttpClient::listen(Exchange* exchange)
{
    auto* const reply = exchange->reply;
    // Without a limit Qt's thread can't be stopped while a fast host keeps it busy.
    reply->setReadBufferSize(256 << 10);
    const auto hear = [this, exchange] {
        exchange->heard = m_scheduler.now();
        exchange->hasAnswered = true;
    };
    QObject::connect(reply, &QNetworkReply::metaDataChanged, &exchange->listener, hear);
    // This device takes what is to be sent, whether or not the connection leads anywhere still.
    QObject::connect(reply, &QNetworkReply::uploadProgress, &exchange->listener,
                     [this, exchange] { exchange->heard = m_scheduler.now(); });
    QObject::connect(reply, &QNetworkReply::readyRead, &exchange->listener, [=, this] {
        hear();
        read(exchange);
    });
    QObject::connect(reply, &QNetworkReply::finished, &exchange->listener,
                     [this, exchange] { take(exchange); });
}

void NetworkHttpClient::read(Exchange* exchange)
{
    const QByteArray part = exchange->reply->readAll();
    exchange->received += part.size();
    const auto onPart = exchange->request.onPart; // it may end the request
    if (exchange->received > exchange->request.sizeLimit)
        finish(exchange, {.outcome = HttpReply::TooLarge}, u"more than was asked for"_s);
    else if (onPart && isGood(*exchange->reply))
        onPart(part, sizeOf(*exchange->reply));
    else
        exchange->body += part;
}

// One timer for as long as nothing is due: an answer consists of thousands of parts.
void NetworkHttpClient::watch(Exchange* exchange)
{
    exchange->timeout = m_scheduler.after(exchange->due() - m_scheduler.now(), [this, exchange] {
        if (m_scheduler.now() < exchange->due())
            watch(exchange);
        else
            silent(exchange);
    });
}

void NetworkHttpClient::leaveConnections()
{
    m_left.push_back(std::exchange(m_network, std::make_shared<QNetworkAccessManager>()));
    m_foreign.clear();
}

void NetworkHttpClient::silent(Exchange* exchange)
{
    if (exchange->network == m_network)
        leaveConnections();
    else
        m_foreign.clear();
    if (!exchange->mayBeAskedAgain()) {
        finish(exchange, {.outcome = HttpReply::TimedOut}, u"no answer in time"_s);
        return;
    }
    exchange->isAskedAgain = true;
    exchange->hangUp();
    findWay(exchange);
}

void NetworkHttpClient::take(Exchange* exchange)
{
    const HttpReply answer = answerOf(*exchange->reply, exchange->body);
    const QUrl target = exchange->reply->attribute(QNetworkRequest::RedirectionTargetAttribute).toUrl();
    if (answer.outcome != HttpReply::Answered)
        finish(exchange, answer, exchange->reply->errorString());
    else if (target.isEmpty())
        finish(exchange, answer, {});
    else
        redirect(exchange, answer.status, exchange->request.url.resolved(target));
}

// A host that may be asked can point to one that may not. A form goes along unless the host wants it no more:
// a service that has moved needs it at its new place.
void NetworkHttpClient::redirect(Exchange* exchange, int status, const QUrl& target)
{
    HttpRequest& request = exchange->request;
    const bool isLessSafe = request.url.scheme() == u"https" && target.scheme() != u"https";
    if (!isAllowed(target) || isLessSafe || ++exchange->redirects > mostRedirects) {
        finish(exchange, {.outcome = HttpReply::Refused}, u"sends elsewhere, and not safely"_s);
        return;
    }
    constexpr int seeOther = 303;
    if (status == seeOther)
        request.method = HttpRequest::Get;
    if (hostOf(target) != hostOf(request.url))
        request.token.clear();
    request.url = target;
    exchange->body.clear();
    exchange->hangUp();
    findWay(exchange);
}

// The answer never comes inside the call.
void NetworkHttpClient::finishSoon(Exchange* exchange, HttpReply::Outcome outcome, const QString& reason)
{
    exchange->timeout = m_scheduler.after(0ms, [=, this] { finish(exchange, {.outcome = outcome}, reason); });
}

void NetworkHttpClient::finish(Exchange* exchange, HttpReply reply, const QString& reason)
{
    const auto found =
        std::find_if(m_running.begin(), m_running.end(), [&](const auto& e) { return e.get() == exchange; });
    if (found == m_running.end())
        return;
    const auto held = *found;
    drop(held);
    held->timeout.cancel();
    if (!reason.isEmpty())
        log(held->request.url, reason);
    if (const auto done = std::exchange(held->done, {}))
        done(reply);
}

// The screens only say that there is a problem. Whoever looks after the tablet needs the host and the reason,
// once; the rest of an address may be a secret.
void NetworkHttpClient::log(const QUrl& url, const QString& reason)
{
    const QString line = hostOf(url).toString() + u": "_s + reason;
    constexpr qsizetype most = 100; // people write addresses, too
    if (m_logged.size() == most || m_logged.contains(line))
        return;
    m_logged.insert(line);
    qInfo("%s", qPrintable(line));
}

HttpCall NetworkHttpClient::send(const HttpRequest& request, Done done)
{
    const std::weak_ptr<Exchange> exchange = start(request, std::move(done));
    return HttpCall(exchange, [this, exchange] { drop(exchange.lock()); });
}

void NetworkHttpClient::sendDetached(const HttpRequest& request, Done done)
{
    start(request, std::move(done));
}
