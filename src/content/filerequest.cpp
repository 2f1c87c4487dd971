#include "content/filerequest.h"

using namespace Qt::StringLiterals;

namespace {

// The file may still come.
bool isPassing(const HttpReply& reply)
{
    if (reply.outcome != HttpReply::Answered)
        return reply.outcome == HttpReply::NoAnswer;
    return reply.status == 403 || reply.status == 404;
}

} // namespace

void FileRequest::get(const QString& address, const RetryRule& rule, Done done)
{
    cancel();
    m_address = address;
    m_rule = rule;
    m_done = std::move(done);
    m_attempts = 0;
    m_end = m_scheduler.now() + patience;
    ask();
}

void FileRequest::cancel()
{
    m_call.cancel();
    m_again.cancel();
}

void FileRequest::ask()
{
    ++m_attempts;
    QString address = m_address;
    if (!freshKey.isEmpty())
        address += (address.contains(u'?') ? u'&' : u'?') + freshKey + u'=' +
                   QString::number(m_scheduler.now().count());
    HttpRequest request;
    request.url = QUrl(address);
    request.sizeLimit = m_largest;
    request.onPart = [this](const QByteArray& part, qint64) {
        m_body += part;
        m_end = m_scheduler.now() + patience;
        if (const auto report = onBegun)
            report(m_body);
    };
    m_body.clear();
    m_call = m_http.send(request, [this](const HttpReply& reply) { hear(reply); });
}

void FileRequest::hear(const HttpReply& reply)
{
    const auto pause = reply.outcome == HttpReply::Answered ? m_rule.afterFail : m_rule.afterNoReply;
    if (isPassing(reply) && m_attempts < m_rule.tries && m_scheduler.now() + pause < m_end) {
        m_again = m_scheduler.after(pause, [this] { ask(); });
        if (onRetry)
            onRetry(reply);
        return;
    }
    HttpReply whole = reply;
    whole.body.prepend(std::exchange(m_body, {}));
    const Done done = std::exchange(m_done, {}); // it may ask for the next file, or be the end of this object
    done(whole);
}
