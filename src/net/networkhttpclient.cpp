#include "net/networkhttpclient.h"

#include "net/transfer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

// When a device changes networks, its open connections are dead, and nothing says so. A request on one of
// them is sent again on a new one when no answer has begun for this long.
static constexpr Scheduler::Duration untilAskedAgain = 8s;

struct NetworkHttpClient::Exchange
{
    HttpRequest request; // after a redirect, as the new place is asked
    QString host;        // that was asked first: redirects to another one take none of its places
    Done done;
    std::unique_ptr<Transfer> transfer;
    QByteArray body;
    qint64 received = 0;
    int redirects = 0;
    bool isWaiting = false;   // for its turn
    bool hasAnswered = false; // with a first byte, wherever it was asked
    bool isAskedAgain = false;
    Scheduler::Duration begun{0}, heard{0};
    QObject asker; // for the way to the host
    Timer timeout;

    bool isGet() const { return request.method == HttpRequest::Get; }
    bool mayBeAskedAgain() const
    {
        return (isGet() || request.changesNothing) && transfer && !hasAnswered && !isAskedAgain &&
               request.timeout > untilAskedAgain;
    }
    Scheduler::Duration due() const
    {
        const auto patience = mayBeAskedAgain() ? untilAskedAgain : request.timeout;
        return std::min(heard + patience, begun + request.longest());
    }
};

namespace {

constexpr size_t perHost = 5; // at once; a POST never waits
constexpr int mostRedirects = 20;

QUrl hostOf(const QUrl& url)
{
    return url.adjusted(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment);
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

} // namespace

NetworkHttpClient::NetworkHttpClient(Scheduler& scheduler, const HomeNetwork* home)
    : m_scheduler(scheduler), m_home(home), m_connections(std::make_shared<Connections>())
{}
NetworkHttpClient::~NetworkHttpClient() = default;

std::shared_ptr<NetworkHttpClient::Exchange> NetworkHttpClient::start(const HttpRequest& request, Done done)
{
    auto exchange = std::make_shared<Exchange>();
    exchange->request = request;
    exchange->host = request.url.host();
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
        busy[exchange->host] += !exchange->isWaiting && exchange->isGet();
    for (const auto& exchange : m_running) {
        size_t& running = busy[exchange->host];
        if (!exchange->isWaiting || (exchange->isGet() && running >= perHost))
            continue;
        exchange->isWaiting = false;
        running += exchange->isGet();
        exchange->begun = m_scheduler.now();
        findWay(exchange.get());
    }
}

void NetworkHttpClient::drop(const std::shared_ptr<Exchange>& exchange)
{
    std::erase(m_running, exchange);
    m_next = m_scheduler.after(0ms, [this] { letIn(); });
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
        m_home->findWay(QNetworkProxyQuery(exchange->request.url), &exchange->asker, take);
    else
        take(HomeNetwork::Open, {});
}

void NetworkHttpClient::ask(Exchange* exchange, const QList<QHostAddress>& addresses)
{
    QList<QHostAddress> inOrder = addresses;
    if (exchange->isAskedAgain) // the first may be silent
        std::reverse(inOrder.begin(), inOrder.end());
    exchange->transfer = std::make_unique<Transfer>(m_connections, exchange->request, inOrder,
                                                    [this, exchange] { hear(exchange); });
    exchange->heard = m_scheduler.now();
    watch(exchange);
}

void NetworkHttpClient::hear(Exchange* exchange)
{
    Transfer& transfer = *exchange->transfer;
    exchange->heard = m_scheduler.now();
    exchange->hasAnswered |= transfer.hasAnswered();
    const QByteArray part = transfer.takePart();
    exchange->received += part.size();
    const auto onPart = exchange->request.onPart; // it may end the request
    // What is packed can hold nothing, and go on for ever.
    if (std::max(exchange->received, transfer.comeSoFar()) > exchange->request.sizeLimit)
        finish(exchange, {.outcome = HttpReply::TooLarge}, u"more than was asked for"_s);
    else if (part.isEmpty() && transfer.hasEnded())
        take(exchange);
    else if (!part.isEmpty() && onPart && transfer.status() / 100 == 2)
        onPart(part, transfer.size());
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

void NetworkHttpClient::leaveConnections() { m_connections = std::make_shared<Connections>(); }

void NetworkHttpClient::silent(Exchange* exchange)
{
    if (exchange->transfer && exchange->transfer->connections() == m_connections)
        leaveConnections();
    if (!exchange->mayBeAskedAgain()) {
        finish(exchange, {.outcome = HttpReply::TimedOut}, u"no answer in time"_s);
        return;
    }
    exchange->isAskedAgain = true;
    exchange->transfer.reset();
    findWay(exchange);
}

void NetworkHttpClient::take(Exchange* exchange)
{
    const Transfer& transfer = *exchange->transfer;
    const QUrl target = transfer.target();
    if (transfer.canLogInNow())
        askAnew(exchange);
    else if (const QString problem = transfer.problem(); !problem.isEmpty())
        finish(exchange, {}, problem);
    else if (!target.isEmpty())
        redirect(exchange, transfer.status(), target);
    else
        finish(exchange, {HttpReply::Answered, transfer.status(), transfer.contentType(), exchange->body},
               {});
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
    askAnew(exchange);
}

void NetworkHttpClient::askAnew(Exchange* exchange)
{
    exchange->body.clear();
    exchange->transfer.reset();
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
