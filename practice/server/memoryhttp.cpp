/*
 * Answers HTTP requests by asking the practice room directly. A request is turned into the room's
 * own form, its reply is followed through redirections, and the outcome is handed over by way of
 * the scheduler.
 */
#include "practice/server/memoryhttp.h"

#include "practice/server/practiceroom.h"

#include <QUrlQuery>

namespace practice {

namespace {

WebRequest readable(const HttpRequest& request)
{
    WebRequest readable{.isPost = request.method == HttpRequest::Post,
                        .path = request.url.path(),
                        .token = QString::fromLatin1(request.token)};
    for (const auto& [name, value] : QUrlQuery(request.url).queryItems(QUrl::FullyDecoded))
        readable.query.insert(name, value);
    for (const auto& [name, value] : request.form)
        readable.form.insert(name, value);
    return readable;
}

} // namespace

HttpReply MemoryHttp::exchange(const HttpRequest& request)
{
    if (request.url.scheme() != u"http" && request.url.scheme() != u"https")
        return {.outcome = HttpReply::Refused};
    const WebReply reply = m_room.answer(readable(request));
    if (!reply.location.isEmpty()) {
        HttpRequest next = request; // with its form
        next.url = request.url.resolved(QUrl(reply.location));
        return exchange(next);
    }
    // A body of just the limit still passes.
    if (reply.body.size() > request.sizeLimit)
        return {.outcome = HttpReply::TooLarge};
    return {HttpReply::Answered, reply.status, reply.type, reply.body};
}

void MemoryHttp::begin(const Call& call, const HttpRequest& request, const Done& done)
{
    const bool silent = m_room.ignores(readable(request));
    // The room is asked for its reply only when the delay is over; a request that it ignores ends
    // as timed out after its own timeout.
    after(call, silent ? request.timeout : 0ms, [=, this] {
        finish(call, silent ? HttpReply{.outcome = HttpReply::TimedOut} : exchange(request), done);
    });
}

} // namespace practice
