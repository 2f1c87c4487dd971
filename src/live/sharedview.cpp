#include "live/sharedview.h"

#include "base/delimited.h"
#include "base/value.h"
#include "frame/litewindowbox.h"
#include "live/layoutslots.h"
#include "live/videoroster.h"
#include "session/classtime.h"
#include "shell/globalinfo.h"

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
    m_records.emplace(Records{.shared = connection.sharedObject(u"rec_receivingFSO"_s),
                              .follow = {m_uses.scheduler, [this] { followAll(); }}});
    m_records->shared->onSync = [this](const rtmp::Sync& sync) { take(sync); };
}

// The slots are a history.
QString SharedView::newestSlot(const rtmp::Sync& sync) const
{
    QString newest;
    for (const auto& change : sync.changes)
        newest = newerSlot(newest, change.slot, m_uses.time.permaElapsedTimeInMilliSec());
    return newest;
}

void SharedView::take(const rtmp::Sync& sync)
{
    if (sync.changes.empty())
        return;
    const QString slot = newestSlot(sync), text = m_records->shared->value(slot).toText();
    const bool isNews = std::exchange(m_newest, slot + text) != slot + text;
    Step step = readStep(text);
    step.isLate = sync.first;
    if (step.isLate ? isNews : !sameId(step.writer, m_uses.info.UserID))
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
        step.isLate ? catchUp(step) : follow(step);
}

// Whoever wrote it may have left since, or be back with a client like this one, which can't take it back.
void SharedView::catchUp(const Step& step)
{
    const QString& action = step.action;
    if (!isOfTheWindow(action) && !changesBig(action))
        return;
    note(step);
    m_isLarge =
        action != "res"_L1 && !sameId(step.writer, m_uses.info.UserID) && m_uses.arranges(step.writer);
    m_delay = action == "max"_L1 || action == "click"_L1 ? 1000ms : 500ms;
    show();
}

void SharedView::follow(const Step& step)
{
    const QString& action = step.action;
    if (maximizes(action)) {
        note(step);
        if (!m_uses.frame.isMaximized())
            m_uses.frame.maximizeWindow();
        else if (m_uses.roster.idOfBigContainerGlobal() != m_idToUse)
            onLarge(m_idToUse); // the small view between them came in the same turn
    } else if (changesBig(action) && m_isLarge && !m_isPutAway) {
        note(step);
        if (m_uses.frame.isMaximized())
            onLarge(m_idToUse);
        else
            m_uses.frame.maximizeWindow();
    } else if (changesBig(action)) {
        m_idToUse = step.userId;
    } else if (action == "res"_L1) {
        m_isLarge = false;
        makeSmall();
    }
}

void SharedView::note(const Step& step)
{
    m_writer = step.writer;
    m_idToUse = step.userId;
    m_isLarge = true;
    m_isPutAway = false;
    m_isSeen = m_uses.roster.canShow(m_idToUse);
}

void SharedView::left(const QString& userId)
{
    if (m_isLarge && sameId(m_writer, userId)) {
        m_isLarge = false;
        makeSmall();
    }
}

void SharedView::tilesChanged()
{
    if (!m_isLarge || m_isPutAway)
        return;
    const bool wasSeen = std::exchange(m_isSeen, m_uses.roster.canShow(m_idToUse));
    if (m_isSeen != wasSeen || (m_isSeen && m_uses.roster.big()->isNobody()))
        show();
}

void SharedView::show()
{
    LiteWindowBox& frame = m_uses.frame;
    if (!m_isLarge || !m_isSeen)
        makeSmall();
    else if (frame.isMaximized())
        onLarge(m_idToUse);
    else if (m_wasMaximized)
        frame.maximizeWindow();
    else // it may not have its place yet
        m_maximize = m_uses.scheduler.after(m_delay, [&frame] { frame.maximizeWindow(); });
}

void SharedView::makeSmall()
{
    m_maximize.cancel();
    if (m_uses.frame.isMaximized())
        m_uses.frame.restoreWindow();
    m_isPutAway = false; // it wasn't the user
    tellPublisher();
}

// The class needs a larger picture of who is large, also while this user looks at the board.
void SharedView::tellPublisher() { m_uses.info.setIsVideoCntrMaximized(m_isLarge && m_isSeen); }

void SharedView::maximized()
{
    m_wasMaximized = true;
    m_maximize.cancel();
    m_uses.roster.setMaximized(true);
    m_uses.info.setIsVideoCntrMaximized(true);
    m_uses.frame.allowMaximize = true; // so that he finds the way back
    m_uses.frame.update();
}

void SharedView::restored()
{
    m_isPutAway = true;
    m_uses.roster.setMaximized(false);
    tellPublisher();
    m_uses.frame.allowMaximize = false;
    m_uses.frame.update();
}

void SharedView::leave()
{
    m_records.reset();
    m_maximize.cancel();
    m_newest.clear();
    m_idToUse.clear();
    m_isLarge = false;
}
