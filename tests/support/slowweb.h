#pragma once

#include "net/http.h"

// Hands a file out in pieces, as a slow line does.
class SlowWeb final : public HttpClient
{
public:
    explicit SlowWeb(Scheduler& scheduler) : m_scheduler(scheduler) {}
    QByteArray file;
    int status = 200;
    qsizetype perSecond = 1 << 30;
    bool tellsSize = true;
    qsizetype breaksAt = -1; // once

    HttpCall send(const HttpRequest& request, Done done) override
    {
        m_call = std::make_shared<int>();
        m_at = request.from;
        m_tick = m_scheduler.every(100ms, [=, this] {
            const bool breaks = breaksAt >= 0 && m_at >= breaksAt;
            const QByteArray part = breaks || status != 200 ? QByteArray() : file.mid(m_at, perSecond / 10);
            m_at += part.size();
            if (!part.isEmpty()) {
                request.onPart(part, tellsSize ? file.size() - request.from : -1);
                return;
            }
            m_tick.cancel();
            const auto held = std::exchange(m_call, nullptr);
            if (breaks) {
                breaksAt = -1;
                done({});
            } else {
                done({HttpReply::Answered, status, "video/mp4", {}});
            }
        });
        return HttpCall(m_call, [this] { m_tick.cancel(); });
    }
    void sendDetached(const HttpRequest&, Done) override {}

private:
    Scheduler& m_scheduler;
    std::shared_ptr<int> m_call;
    qsizetype m_at = 0;
    Timer m_tick;
};
