#include "recording/voices/reconnection.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr int mostUserTries = 3;
constexpr int userWindows[] = {60, 91, 180};
const QString lost = u"Your internet connection is lost."_s;
const QString upToUser = u"Click on Retry button "_s;

} // namespace

Reconnection::Reconnection(Scheduler& scheduler, std::function<void()> attempt)
    : m_scheduler(scheduler), m_attempt(std::move(attempt)), m_notice([this] { retry(); })
{}

void Reconnection::begin()
{
    m_notice.show(lost, u"Connecting to server ... "_s);
    m_count = 0;
    openWindow(10, 10);
}

void Reconnection::openWindow(int attemptsUntil, int countdown)
{
    m_setCount = attemptsUntil;
    m_countdown = countdown;
    m_tick = m_scheduler.every(1s, [this] { tick(); });
}

void Reconnection::tick()
{
    if (m_count >= m_setCount)
        return; // the last attempt may still succeed
    ++m_count;
    --m_countdown;
    m_attempt();
}

void Reconnection::tell(const QString& detail, Button button) { m_notice.updateMsg(lost, detail, button); }

void Reconnection::countDown()
{
    if (s_userTries < mostUserTries) {
        tell(u"Connecting to server in %1 sec..."_s.arg(m_countdown), Button::Hide);
        return;
    }
    // So long a wait is told in minutes.
    if (m_countdown == 179 || m_countdown == 119 || m_countdown == 59)
        tell(u"Connecting to server in %1 m "_s.arg(m_countdown / 60 + 1), Button::Show);
    else if (m_countdown == 1)
        tell(upToUser, Button::Show);
}

void Reconnection::failed()
{
    if (!isRunning())
        return;
    countDown();
    if (m_count == 10 && !m_isUsersOwn) {
        openWindow(39, 30);
        tell(u"Connecting to server in %1 sec..."_s.arg(m_countdown), Button::Hide);
    } else if (m_count == 39 && !m_isUsersOwn)
        openWindow(89, 50);
    if (m_countdown == 0)
        tell(upToUser, Button::Show);
}

void Reconnection::retry()
{
    m_isUsersOwn = true;
    s_userTries = std::min(s_userTries + 1, mostUserTries);
    m_count = 0;
    const int attempts = userWindows[s_userTries - 1];
    openWindow(attempts, attempts);
    tell(u"Trying to reconnect to server..."_s, Button::Hide);
}

void Reconnection::end()
{
    m_notice.hide();
    m_tick.cancel();
    m_count = m_setCount = s_userTries = 0;
    m_isUsersOwn = false;
}

} // namespace recording
