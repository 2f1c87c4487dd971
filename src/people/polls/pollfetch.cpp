#include "people/polls/pollfetch.h"

using namespace Qt::StringLiterals;

namespace people {

void PollFetch::load(const QString& service, const Wanted& wanted)
{
    cancel();
    m_service = service;
    m_wanted = wanted;
    m_requests = 0;
    request();
}

void PollFetch::cancel()
{
    m_call.cancel();
    m_again.cancel();
}

void PollFetch::request()
{
    ++m_requests;
    // Account and code of the publisher come from his client.
    const auto encoded = [](const QString& text) {
        return QString::fromLatin1(QUrl::toPercentEncoding(text));
    };
    const QString query = u"?method=getpoll&acc=%1&uc=%2&pid=%3&rN=%4"_s.arg(
        encoded(m_wanted.account), encoded(m_wanted.userCode), encoded(m_wanted.id),
        QString::number(m_scheduler.now().count()));
    m_call = m_http.send({.url = QUrl(m_service + query), .timeout = 10s},
                         [this](const HttpReply& reply) { hear(reply); });
}

void PollFetch::hear(const HttpReply& reply)
{
    const auto document = reply.ok() ? XmlNode::read(reply.body) : std::nullopt;
    if (const auto paper = document ? PollPaper::read(*document, m_wanted.stat) : std::nullopt) {
        onLoaded(*paper);
        return;
    }
    if (m_requests >= tries) {
        onGivenUp();
        return;
    }
    m_again = m_scheduler.after(1s, [this] {
        if (onRetry)
            onRetry();
        request();
    });
}

} // namespace people
