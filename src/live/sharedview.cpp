#include "live/sharedview.h"

#include "base/delimited.h"
#include "base/numbers.h"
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

// Each step stays in a slot of its own, also when later ones have replaced it.
QString SharedView::newestSlot(const rtmp::Sync& sync) const
{
    QString newest;
    for (const auto& change : sync.changes)
        newest = newerSlot(newest, change.slot, m_uses.time);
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
    step.time = readNumber(slot);
    if (step.isLate ? isNews : !sameId(step.writer, m_uses.info.UserID))
        put(step);
    else if (step.isLate)
        peopleChanged(); // while this user was away
}

// Of the steps that come in one turn only two can matter: the last that made the video large or small, and
// the last after it that chose who is seen. The others are dropped, however many somebody sends.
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

void SharedView::catchUp(const Step& step)
{
    const QString& action = step.action;
    if (!isOfTheWindow(action) && !changesBig(action))
        return;
    m_isPutAway = false;
    m_openedAt = step.time;
    note(step, action != "res"_L1);
    m_delay = action == "max"_L1 || action == "click"_L1 ? 1000ms : 500ms;
    show();
}

void SharedView::follow(const Step& step)
{
    const QString& action = step.action;
    if (!isOfTheWindow(action) && !changesBig(action))
        return;
    m_isPutAway = m_isPutAway && !maximizes(action);
    m_openedAt.reset();
    note(step, maximizes(action) || (m_isArranged && changesBig(action)));
    if (!m_isLarge || !m_isSeen)
        makeSmall();
    else if (m_isPutAway)
        tellPublisher();
    else if (!m_uses.frame.isMaximized())
        m_uses.frame.maximizeWindow();
    else if (changesBig(action) || m_uses.roster.idOfBigContainerGlobal() != m_idToUse)
        onLarge(m_idToUse); // a small view between two large ones may have come in the same turn
}

void SharedView::note(const Step& step, bool isArranged)
{
    m_writer = step.writer;
    m_idToUse = step.userId;
    m_isArranged = isArranged;
    m_isLarge = isArranged && isArrangerHere();
    m_isSeen = m_uses.roster.canShow(m_idToUse);
}

// Whoever made a video large may have come back with a client like this one, which has no way to make it
// small again.
bool SharedView::isArrangerHere() const
{
    return !sameId(m_writer, m_uses.info.UserID) && m_uses.arranges(m_writer);
}

void SharedView::peopleChanged()
{
    const bool wasLarge = std::exchange(m_isLarge, m_isArranged && isArrangerHere());
    const bool wasSeen = std::exchange(m_isSeen, m_uses.roster.canShow(m_idToUse));
    if (m_isLarge != wasLarge ||
        (m_isLarge && (m_isSeen != wasSeen || (m_isSeen && m_uses.roster.big()->isNobody()))))
        show();
}

void SharedView::show()
{
    LiteWindowBox& frame = m_uses.frame;
    if (!m_isLarge || !m_isSeen)
        makeSmall();
    else if (m_isPutAway)
        tellPublisher();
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
    const bool wasPutAway = m_isPutAway;
    if (m_uses.frame.isMaximized())
        m_uses.frame.restoreWindow();
    m_isPutAway = wasPutAway; // it wasn't the user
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
    m_openedAt.reset(); // if it is large again, it has just become so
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
    m_isArranged = m_isLarge = false;
}
