#include "live/sharedview.h"

#include "base/delimited.h"
#include "base/value.h"
#include "frame/litewindowbox.h"
#include "live/layoutslots.h"
#include "live/videoroster.h"
#include "session/classtime.h"

using namespace Qt::StringLiterals;

namespace {

// What another kind of client does with its own view. It has three ways to arrange several videos; here each
// shows the big one.
bool arranges(const QString& action)
{
    return action == "ful"_L1 || action == "ver"_L1 || action == "nor"_L1;
}
bool maximizes(const QString& action) { return action == "max"_L1 || arranges(action); }
bool changesBig(const QString& action) { return action == "click"_L1 || action == "upd"_L1; }
bool isOfTheWindow(const QString& action) { return maximizes(action) || action == "res"_L1; }

} // namespace

SharedView::Step SharedView::readStep(const QString& text)
{
    enum Field { Writer = 1, UserId, Action };
    const delimited::Fields fields(text);
    return {.writer = fields.text(Writer), .userId = fields.text(UserId), .action = fields.text(Action)};
}

void SharedView::join(rtmp::Connection& connection)
{
    m_records.emplace(connection.sharedObject(u"rec_receivingFSO"_s),
                      OnceATurn(m_scheduler, [this] { followAll(); }));
    m_records->shared->onSync = [this](const rtmp::Sync& sync) { take(sync); };
}

// The slots are a history.
QString SharedView::newestSlot(const rtmp::Sync& sync) const
{
    QString newest;
    for (const auto& change : sync.changes)
        newest = newerSlot(newest, change.slot, m_time.permaElapsedTimeInMilliSec());
    return newest;
}

void SharedView::take(const rtmp::Sync& sync)
{
    if (sync.changes.empty()) {
        m_firstTime = false;
        return;
    }
    const Step step = readStep(m_records->shared->value(newestSlot(sync)).toText());
    if (m_firstTime || !sameId(step.writer, m_ownId))
        put(step);
}

// Of many the last one of the window holds, and the last choice in it.
void SharedView::put(const Step& step)
{
    std::vector<Step>& steps = m_records->unfollowed;
    if (isOfTheWindow(step.action))
        steps.clear();
    else if (changesBig(step.action))
        std::erase_if(steps, [](const Step& earlier) { return !isOfTheWindow(earlier.action); });
    else if (!steps.empty())
        return;
    steps.push_back(step);
    m_records->follow.ask();
}

void SharedView::followAll()
{
    for (const Step& step : std::exchange(m_records->unfollowed, {}))
        apply(step);
}

void SharedView::apply(const Step& step)
{
    const QString& action = step.action;
    m_fromSync = true;
    if (action == "res"_L1)
        m_maximize.cancel();
    if (isOfTheWindow(action) || changesBig(action)) {
        const bool isNoted = std::exchange(m_firstTime, false);
        m_actionToTake = action;
        if (action != "res"_L1)
            m_idToUse = step.userId;
        if (!isNoted)
            follow(step);
    }
    if (!m_done)
        onAllStreamsReceived();
}

void SharedView::follow(const Step& step)
{
    const QString& action = step.action;
    if (maximizes(action) && !m_roster.isMaximized()) {
        m_roster.setMaximized(true);
        m_frame.maximizeWindow();
    } else if (changesBig(action) && m_roster.isMaximized()) {
        onLarge(step.userId);
    } else if (action == "res"_L1 && m_frame.isMaximized()) {
        m_roster.setMaximized(false);
        m_frame.restoreWindow();
    } else if (action == "res"_L1 && m_roster.isMaximized()) {
        m_roster.restore(); // the window was still on its way
    }
}

void SharedView::allStreamsReceived()
{
    if (!m_fromSync)
        return;
    m_done = true;
    m_firstTime = false;
    if (m_actionToTake == "res"_L1) {
        m_fromSync = false;
    } else if (!m_actionToTake.isEmpty() && !m_roster.isMaximized()) {
        const bool isSlow = m_actionToTake == "max"_L1 || m_actionToTake == "click"_L1;
        maximizeSoon(isSlow ? 1000ms : 500ms);
        if (m_actionToTake == "max"_L1 || m_actionToTake == "upd"_L1)
            m_roster.setMaximized(true);
    }
}

// A window that was never maximized may not have its place yet, so it is asked until it obeys.
void SharedView::maximizeSoon(Scheduler::Duration period)
{
    const auto attempt = [this] {
        if (!m_frame.isMaximized()) // asked twice it would restore itself
            m_frame.maximizeWindow();
    };
    m_maximize.cancel();
    if (m_wasMaximized)
        attempt();
    else
        m_maximize = m_scheduler.every(period, attempt);
}

void SharedView::maximized()
{
    m_wasMaximized = true;
    m_maximize.cancel();
    m_firstTime = m_fromSync = false;
    m_roster.setMaximized(true);
}

void SharedView::restored() { m_firstTime = m_fromSync = false; }

void SharedView::leave()
{
    m_records.reset();
    m_maximize.cancel();
    m_firstTime = true;
    m_idToUse.clear();
}
