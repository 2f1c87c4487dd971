/*
 * Writes a request for a control into the record of a person, sends it and undoes it when no
 * answer comes. Giving and taking back keep the same order: wait() saves the fields as they were
 * and starts a timer, complete() fills in the request, then the host sends it. An answer shows in
 * the record, which no longer says Changing; putBack() looks for that when the timer ends or
 * sending fails. m_waiting holds these attempts by user id, and videosOfGroup() counts cameras
 * from it.
 */
#include "people/list/handover.h"

#include "base/delimited.h"
#include "people/list/attendeerow.h"

#include <utility>

using namespace Qt::StringLiterals;

namespace people {

namespace {

const QStringList& changing()
{
    static const QStringList fields = ControlRecord::userFields();
    return fields;
}

Record stateOf(const Record& user)
{
    Record state;
    for (const QString& field : changing())
        state.set(field, user.value(field));
    return state;
}

bool isWaiting(const Record& user)
{
    return std::ranges::any_of(ControlRecord::media(), [&](Medium medium) {
        return ControlRecord::rightOf(user, medium) == ControlRecord::Changing;
    });
}

} // namespace

void Handover::transferControl(const Record& user, const QString& controlType)
{
    const QString id = user.text(u"userID"), name = delimited::plain(user.text(u"userName"));
    const auto medium = ControlRecord::mediumOf(controlType);
    if (!medium)
        return;
    const bool isPicture = medium == Medium::Picture;
    const int videos = isPicture ? videosOfGroup() : 0;
    if (isPicture && !mayStartVideo(user)) {
        m_host.log(3208, {QString::number(m_host.numAllowedVideos())});
        onTooManyVideos();
        return;
    }
    m_host.log(3204, {controlType, id, name, QString::number(videos)});
    // Must come before the record is marked and filled in, otherwise putBack() would restore the
    // request itself.
    wait(user, stateOf(user));
    m_host.updateParticipantControls(id, u"tr"_s, controlType);
    complete(user, *medium, true);
    // False from either call means that nothing was sent, so no answer can come and the entry goes
    // back at once instead of after 75 seconds.
    if (needsConsent(user, *medium)) {
        if (!m_host.requestVideoControlAccessFromAttendee(user))
            putBack(id);
    } else if (m_host.UserControlUFC(user)) {
        m_waiting.at(id).startsVideo = isPicture;
    } else {
        putBack(id);
    }
}

// Cameras that were given and don't run yet count too, until their users have answered.
int Handover::videosOfGroup() const
{
    return m_host.videosOf(m_host.groupId()) +
           int(std::count_if(m_waiting.begin(), m_waiting.end(), [](const auto& each) {
               return each.second.startsVideo && isWaiting(each.second.user);
           }));
}

// One place for a camera is kept for the presenter, and in a group another one for who leads it.
bool Handover::mayStartVideo(const Record& user) const
{
    const QString group = m_host.groupId();
    // With 6 allowed videos and no group, a fifth camera may still start (4 < 5) but no sixth. In
    // a group, for anyone but its leader, the fifth is refused too, as 4 < 4 fails.
    const int kept = group == "-1"_L1 || leadsGroup(user) ? 1 : 2;
    return videosOfGroup() < m_host.numAllowedVideos() - kept;
}

bool Handover::needsConsent(const Record& user, Medium medium) const
{
    if (medium == Medium::Writing)
        return false;
    // A microphone goes straight to a browser but is asked for first on a tablet or in the desktop
    // app.
    return deviceOf(user, m_desktopApp) != Device::Browser ||
           (medium == Medium::Picture && m_host.asksBeforeVideo());
}

void Handover::takeBackControl(const Record& user, const QString& controlType)
{
    const auto medium = ControlRecord::mediumOf(controlType);
    if (!medium)
        return;
    const QString id = user.text(u"userID");
    m_host.log(3206, {controlType, id, delimited::plain(user.text(u"userName"))});
    wait(user, stateOf(user));
    m_host.updateParticipantControls(id, u"tk"_s, controlType);
    complete(user, *medium, false);
    if (!m_host.UserControlUFC(user))
        putBack(id);
}

// The record of the person itself becomes the request, so that it goes with all that others have written into
// it.
void Handover::complete(const Record& user, Medium medium, bool give) const
{
    ControlRecord::request(user, {.medium = medium,
                                  .gives = give,
                                  .presenter = m_host.userId(),
                                  .hasMicrophone = hasMicrophone(user)});
}

void Handover::expect(const Record& user)
{
    const auto known = m_waiting.find(user.text(u"userID"));
    // A record that is already waited for keeps its timer and saved state; another record under
    // the same id replaces them.
    if (!isWaiting(user) || (known != m_waiting.end() && known->second.user.isSame(user)))
        return;
    // There is no earlier state to go back to here, so Changing becomes NotHeld in the copy. If it
    // stayed, putBack() would restore the waiting itself.
    Record without = stateOf(user);
    for (const Medium medium : ControlRecord::media()) {
        if (ControlRecord::rightOf(without, medium) == ControlRecord::Changing)
            ControlRecord::noteRight(without, medium, ControlRecord::NotHeld);
    }
    wait(user, without);
}

void Handover::wait(const Record& user, const Record& before)
{
    const QString id = user.text(u"userID");
    m_waiting[id] = {user, before, m_scheduler.after(patience, [this, id] { putBack(id); })};
}

// The camera of who has left may still be sent for a while, but nobody waits for his answer any more.
void Handover::left()
{
    constexpr auto untilHisStreamsEnd = 15s;
    const auto all = m_host.participants();
    for (auto& [id, waiting] : m_waiting) {
        const auto isHis = [&](const Record& entry) {
            return entry.record(u"userInfo").isSame(waiting.user);
        };
        // exchange() stores the new value and returns the old one, so the short timer starts when
        // he goes from present to absent and not again at each later call.
        if (!std::exchange(waiting.hasLeft, all->indexWhere(isHis) < 0) && waiting.hasLeft)
            waiting.end = m_scheduler.after(untilHisStreamsEnd, [this, userId = id] { putBack(userId); });
    }
}

void Handover::putBack(const QString& userId)
{
    const auto found = m_waiting.find(userId);
    if (found == m_waiting.end())
        return;
    Waiting waiting = std::move(found->second);
    m_waiting.erase(found);
    if (!isWaiting(waiting.user))
        return; // it was answered
    for (const QString& field : changing())
        waiting.user.set(field, waiting.before.value(field));
    const auto all = m_host.participants();
    const int row =
        all->indexWhere([&](const Record& entry) { return entry.record(u"userInfo").isSame(waiting.user); });
    if (row >= 0)
        all->changed(row);
}

} // namespace people
