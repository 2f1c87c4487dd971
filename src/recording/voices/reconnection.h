#pragma once

#include "base/scheduler.h"
#include "shell/notices/notificatormanager.h"

namespace recording {

// When a lost media server is tried again, and what the notice says of it. The tries come a second apart, or
// as soon after it as the one before has failed, in three windows that grow longer; then it is up to the
// user. Each of his own tries lasts longer than the one before.
class Reconnection
{
public:
    // `attempt` connects; what it comes to is told by failed() and end().
    Reconnection(Scheduler& scheduler, std::function<void()> attempt);

    void begin();  // the server is lost
    void failed(); // the latest attempt
    void end();    // it is back

    bool isRunning() const { return m_tick.active(); }
    NotificatorManager& notice() { return m_notice; }

private:
    using Button = NotificatorManager::TryButton;
    void openWindow(int attemptsUntil, int countdown);
    void tick();
    void retry();
    void tell(const QString& detail, Button button);
    void countDown();

    Scheduler& m_scheduler;
    std::function<void()> m_attempt;
    NotificatorManager m_notice;
    int m_count = 0;     // of the attempts
    int m_setCount = 0;  // no more than these
    int m_countdown = 0; // shown in the notice
    bool m_isUsersOwn = false;
    bool m_isTrying = false;
    static inline int s_userTries = 0; // since it worked last, in whichever recording
    Timer m_tick;
};

} // namespace recording
