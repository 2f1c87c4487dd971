/*
 * Tries a lost connection again once a second, in windows of limited length, and words the notice
 * about it. begin() opens the first window, each tick() starts an attempt unless one is still
 * pending, and the owner answers with failed() or end(). failed() opens the next window, while
 * retry(), run by the notice, opens one of the user's own. s_userTries is shared by all instances
 * until end() clears it.
 */
#include "recording/voices/reconnection.h"

#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr int mostUserTries = 3;
constexpr int userWindows[] = {60, 91, 180};

QString textOf(const QString& key) { return Texts::bundle().text(key); }

} // namespace

Reconnection::Reconnection(Scheduler& scheduler, std::function<void()> attempt)
    : m_scheduler(scheduler), m_attempt(std::move(attempt)), m_notice([this] { retry(); })
{}

void Reconnection::begin()
{
    m_notice.show(textOf(u"connectionLost"_s), textOf(u"connecting"_s));
    m_count = 0;
    m_isTrying = false;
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
    // Marked before the call, so an attempt that fails at once can clear it again inside failed().
    if (std::exchange(m_isTrying, true))
        countDown(); // an attempt may take longer
    else
        m_attempt();
}

void Reconnection::tell(const QString& detail, Button button)
{
    m_notice.updateMsg(textOf(u"connectionLost"_s), detail, button);
}

void Reconnection::countDown()
{
    // The third user try starts at 180, so its ticks tell 3 minutes at 179 (179 / 60 + 1), 2 at
    // 119 and 1 at 59.
    if (s_userTries < mostUserTries) {
        tell(textOf(u"connectingInSeconds"_s).arg(m_countdown), Button::Hide);
        return;
    }
    // So long a wait is told in minutes.
    if (m_countdown == 179 || m_countdown == 119 || m_countdown == 59)
        tell(textOf(u"connectingInMinutes"_s).arg(m_countdown / 60 + 1), Button::Show);
    else if (m_countdown == 1)
        tell(textOf(u"connectionUpToYou"_s), Button::Show);
}

void Reconnection::failed()
{
    if (!isRunning())
        return;
    m_isTrying = false;
    countDown();
    // The count stops at the window's limit, so even a late failure finds exactly 10 or 39 here.
    // Opening the second window also replaces a countdown of 0 by 30, which keeps the button
    // hidden for now.
    if (m_count == 10 && !m_isUsersOwn) {
        openWindow(39, 30);
        tell(textOf(u"connectingInSeconds"_s).arg(m_countdown), Button::Hide);
    } else if (m_count == 39 && !m_isUsersOwn)
        openWindow(89, 50);
    if (m_countdown == 0)
        tell(textOf(u"connectionUpToYou"_s), Button::Show);
}

void Reconnection::retry()
{
    m_isUsersOwn = true;
    s_userTries = std::min(s_userTries + 1, mostUserTries);
    m_count = 0;
    // s_userTries is 1 to 3 here, so the index stays inside the array; a fourth try gets 180
    // again.
    const int attempts = userWindows[s_userTries - 1];
    openWindow(attempts, attempts);
    tell(textOf(u"reconnecting"_s), Button::Hide);
}

void Reconnection::end()
{
    m_notice.hide();
    m_tick.cancel();
    m_count = m_setCount = s_userTries = 0;
    m_isUsersOwn = m_isTrying = false;
}

} // namespace recording
