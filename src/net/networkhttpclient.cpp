#include "net/networkhttpclient.h"

#include <QNetworkReply>
#include <QPointer>
#include <QUrlQuery>
#include <algorithm>

using namespace Qt::StringLiterals;

struct NetworkHttpClient::Exchange
{
    QUrl url; // where it has come to
    Done done;
    QNetworkReply* reply = nullptr;
    QByteArray body;
    qint64 received = 0;
    QObject listener; // the reply has listeners of its own
    Timer timeout;

    ~Exchange()
    {
        if (!reply)
            return;
        QObject::disconnect(reply, nullptr, &listener, nullptr);
        reply->deleteLater(); // which hangs up; abort() complains about an error that is on its way already
    }
};

namespace {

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
    exchange->done = std::move(done);
    exchange->url = request.url;
    m_running.push_back(exchange);
    auto* raw = exchange.get();
    if (isAllowed(request.url)) {
        raw->timeout = m_scheduler.after(request.timeout, [this, raw] {
            finish(raw, {.outcome = HttpReply::TimedOut}, u"no answer in time"_s);
        });
        findWay(raw, request);
    } else {
        finishSoon(raw, HttpReply::Refused, u"not an address of the web"_s);
    }
    return exchange;
}

void NetworkHttpClient::findWay(Exchange* exchange, const HttpRequest& request)
{
    const auto take = [this, exchange, request](HomeNetwork::Way way) {
        if (way == HomeNetwork::Open) {
            exchange->reply = ask(request);
            listen(exchange, request);
        } else {
            finishSoon(exchange, outcomeOf(way), reasonOf(way));
        }
    };
    if (m_home)
        m_home->findWay(QNetworkProxyQuery(request.url), &exchange->listener, take);
    else
        take(HomeNetwork::Open);
}

QNetworkReply* NetworkHttpClient::ask(const HttpRequest& request)
{
    QNetworkRequest message(request.url);
    message.setAttribute(QNetworkRequest::RedirectPolicyAttribute,
                         m_home ? QNetworkRequest::UserVerifiedRedirectPolicy
                                : QNetworkRequest::NoLessSafeRedirectPolicy);
    message.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);
    if (request.from > 0)
        message.setRawHeader("Range", "bytes=" + QByteArray::number(request.from) + '-');
    if (request.method == HttpRequest::Get)
        return m_network.get(message);
    const bool isForm = request.bodyType.isEmpty();
    message.setHeader(QNetworkRequest::ContentTypeHeader,
                      isForm ? QByteArray("application/x-www-form-urlencoded") : request.bodyType);
    return m_network.post(message, isForm ? encoded(request.form) : request.body);
}

// A host that may be asked can point to one that may not.
void NetworkHttpClient::redirect(Exchange* exchange, const QUrl& target)
{
    const bool isLessSafe = exchange->reply->url().scheme() == u"https" && target.scheme() != u"https";
    if (!isAllowed(target) || isLessSafe) {
        finish(exchange, {.outcome = HttpReply::Refused}, u"sends elsewhere, and not safely"_s);
        return;
    }
    exchange->url = target;
    m_home->findWay(QNetworkProxyQuery(target), &exchange->listener, [=, this](HomeNetwork::Way way) {
        if (way == HomeNetwork::Open)
            emit exchange->reply->redirectAllowed();
        else
            finish(exchange, {.outcome = outcomeOf(way)}, reasonOf(way));
    });
}

void NetworkHttpClient::listen(Exchange* exchange, const HttpRequest& request)
{
    auto* reply = exchange->reply;
    if (m_home)
        QObject::connect(reply, &QNetworkReply::redirected, &exchange->listener,
                         [this, exchange](const QUrl& target) { redirect(exchange, target); });
    // Without a limit Qt's thread can't be stopped while a fast host keeps it busy.
    reply->setReadBufferSize(256 << 10);
    QObject::connect(reply, &QNetworkReply::readyRead, &exchange->listener,
                     [this, exchange, limit = request.sizeLimit, onPart = request.onPart] {
                         const QByteArray part = exchange->reply->readAll();
                         exchange->received += part.size();
                         if (exchange->received > limit)
                             finish(exchange, {.outcome = HttpReply::TooLarge}, u"more than was asked for"_s);
                         else if (onPart && isGood(*exchange->reply))
                             onPart(part, sizeOf(*exchange->reply));
                         else
                             exchange->body += part;
                     });
    QObject::connect(reply, &QNetworkReply::finished, &exchange->listener, [this, exchange] {
        const HttpReply answer = answerOf(*exchange->reply, exchange->body);
        finish(exchange, answer,
               answer.outcome == HttpReply::Answered ? QString() : exchange->reply->errorString());
    });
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
    m_running.erase(found);
    held->timeout.cancel();
    if (!reason.isEmpty())
        log(held->url, reason);
    if (const auto done = std::exchange(held->done, {}))
        done(reply);
}

// The screens only say that there is a problem. Whoever looks after the tablet needs the host and the reason,
// once; the rest of an address may be a secret.
void NetworkHttpClient::log(const QUrl& url, const QString& reason)
{
    const QString line =
        url.adjusted(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment)
            .toString() +
        u": "_s + reason;
    constexpr qsizetype most = 100; // people write addresses, too
    if (m_logged.size() == most || m_logged.contains(line))
        return;
    m_logged.insert(line);
    qInfo("%s", qPrintable(line));
}

HttpCall NetworkHttpClient::send(const HttpRequest& request, Done done)
{
    const std::weak_ptr<Exchange> exchange = start(request, std::move(done));
    return HttpCall(exchange, [this, exchange] { std::erase(m_running, exchange.lock()); });
}

void NetworkHttpClient::sendDetached(const HttpRequest& request, Done done)
{
    start(request, std::move(done));
}
