#include "net/networkhttpclient.h"

#include <QNetworkReply>
#include <QPointer>
#include <QUrlQuery>
#include <algorithm>

struct NetworkHttpClient::Exchange
{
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
    m_running.push_back(exchange);
    auto* raw = exchange.get();
    if (isAllowed(request.url)) {
        raw->timeout = m_scheduler.after(request.timeout,
                                         [this, raw] { finish(raw, {.outcome = HttpReply::TimedOut}); });
        findWay(raw, request);
    } else {
        finishSoon(raw, HttpReply::Refused);
    }
    return exchange;
}

void NetworkHttpClient::findWay(Exchange* exchange, const HttpRequest& request)
{
    const auto take = [this, exchange, request](bool mayAsk) {
        if (!mayAsk) {
            finishSoon(exchange, HttpReply::Refused);
            return;
        }
        exchange->reply = ask(request);
        listen(exchange, request);
    };
    if (m_home)
        m_home->mayAsk(request.url.host(), &exchange->listener, take);
    else
        take(true);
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
        finish(exchange, {.outcome = HttpReply::Refused});
        return;
    }
    m_home->mayAsk(target.host(), &exchange->listener, [=, this](bool mayAsk) {
        if (mayAsk)
            emit exchange->reply->redirectAllowed();
        else
            finish(exchange, {.outcome = HttpReply::Refused});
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
                             finish(exchange, {.outcome = HttpReply::TooLarge});
                         else if (onPart && isGood(*exchange->reply))
                             onPart(part, sizeOf(*exchange->reply));
                         else
                             exchange->body += part;
                     });
    QObject::connect(reply, &QNetworkReply::finished, &exchange->listener,
                     [this, exchange] { finish(exchange, answerOf(*exchange->reply, exchange->body)); });
}

// The answer never comes inside the call.
void NetworkHttpClient::finishSoon(Exchange* exchange, HttpReply::Outcome outcome)
{
    exchange->timeout = m_scheduler.after(0ms, [=, this] { finish(exchange, {.outcome = outcome}); });
}

void NetworkHttpClient::finish(Exchange* exchange, HttpReply reply)
{
    const auto found =
        std::find_if(m_running.begin(), m_running.end(), [&](const auto& e) { return e.get() == exchange; });
    if (found == m_running.end())
        return;
    const auto held = *found;
    m_running.erase(found);
    held->timeout.cancel();
    if (const auto done = std::exchange(held->done, {}))
        done(reply);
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
