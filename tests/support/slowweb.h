/*
 * Answers an HTTP request with a piece of the file every 100 ms, from the offset asked for, until
 * nothing is left or the line breaks.
 */
#pragma once

#include "practice/server/timedhttp.h"

// Hands a file out in pieces, as a slow line does.
class SlowWeb final : public practice::TimedHttp
{
public:
    explicit SlowWeb(Scheduler& scheduler) : TimedHttp(scheduler) {}
    QByteArray file;
    int status = 200;
    qsizetype perSecond = 1 << 30;
    bool tellsSize = true;
    qsizetype breaksAt = -1; // once

private:
    void begin(const Call& call, const HttpRequest& request, const Done& done) override
    {
        hand(call, request, done, request.from);
    }
    void hand(const Call& call, const HttpRequest& request, const Done& done, qsizetype at)
    {
        // A piece is a tenth of perSecond, so a rate below 10 gives empty pieces and ends at once.
        // The break is tested before a piece: with pieces of 100 and breaksAt 150, those at 0 and
        // 100 still go out whole.
        after(call, 100ms, [=, this] {
            const bool breaks = breaksAt >= 0 && at >= breaksAt;
            const QByteArray part = breaks || status != 200 ? QByteArray() : file.mid(at, perSecond / 10);
            if (part.isEmpty()) {
                if (breaks)
                    breaksAt = -1;
                finish(call, breaks ? HttpReply{} : HttpReply{HttpReply::Answered, status, "video/mp4", {}},
                       done);
                return;
            }
            request.onPart(part, tellsSize ? file.size() - request.from : -1);
            if (!call.expired())
                hand(call, request, done, at + part.size());
        });
    }
};
