/*
 * Answers the calls that concern the whole class, and offers methods to block, rename and group
 * its people. answer() fills the table by which calls find their handlers. A change goes into the
 * user's record first and is then told to the clients, so that newcomers, who are sent the
 * records, and those already here know the same.
 */
#include "practice/server/classcalls.h"

#include "practice/server/earliermeeting.h"

#include <QDebug>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

Record about(const Record& user) { return {{u"user"_s, user}}; }

} // namespace

void ClassCalls::answer(CallTable& calls)
{
    calls[u"BroadCastOnlineMessage"_s] = [this](const Call& call) {
        if (call.isAbout(0))
            announce(call.user);
    };
    calls[u"LoginIntoSession"_s] = [this](const Call& call) {
        m_lesson.hold();
        // The client's clock runs since it was told the time, or since its streaming server was found.
        if (call.user.isPresenter || !m_habits[Habit::newcomersUntoldTime])
            tellTime(call.user, std::max(m_lesson.elapsed(), 0ms));
    };
    calls[u"SessionEnd"_s] = [this](const Call& call) {
        if (call.user.isPresenter)
            end();
    };
    calls[u"UpdateTimer"_s] = [this](const Call& call) { extend(call); };
    calls[u"SyncAllTimers"_s] = [this](const Call&) {
        for (const auto& user : m_audience.users)
            tellTime(*user, m_lesson.elapsed());
    };
    // Comes from the blocked client itself, hence the check that argument 1 is the caller. The
    // status passed on is the one in the server's record, not the client's word.
    calls[u"BlockAttendeeSuccessfully"_s] = [this](const Call& call) {
        if (call.isAbout(1))
            m_audience.tellAll(u"UpdatePresenterViewAfterBlocking"_s,
                               {call[0].toText(), call.user.id, call.user.record.value(u"userBlocked")});
    };
    calls[u"sendExtraUserDetailsToServer"_s] = [this](const Call& call) { passDetails(call); };
    calls[u"controlPublisher"_s] = [this](const Call& call) { limitPublisher(call); };
    // Cut to 2000 characters and then simplified, so that line breaks in the text can't spread one
    // entry over several lines.
    calls[u"writeTxtLogs"_s] = [](const Call& call) {
        qInfo().noquote() << "log of user" << call.user.id << call[0].toText().left(2000).simplified();
    };
}

void ClassCalls::announce(const User& user)
{
    m_audience.tellAll(u"OnlineMessage"_s, {about(user.record)}, &user);
}

// Every client answers with "AutoSessionEnd", which must not start this again.
void ClassCalls::end()
{
    m_lesson.end();
    m_audience.tellAll(u"SessionEnd"_s);
}

// A client gets the elapsed time, the lesson's length as text, and a count that also includes the
// earlier meeting's age where the class counts over meetings.
void ClassCalls::tellTime(User& user, Scheduler::Duration elapsed) const
{
    const bool runsOn = m_habits[Habit::countOverMeetings];
    const Scheduler::Duration count = elapsed + (runsOn ? earliermeeting::age : 0ms);
    ValueList times{double(elapsed.count()), QString::number(m_lesson.length().count()),
                    double(count.count())};
    // With timersWithoutClassTime the count is left out, except once on each connection where it
    // differs from the elapsed time. Classroom::enterMain() resets knowsCount for that.
    const bool isNews = runsOn && !user.knowsCount; // which nobody could guess
    if (m_habits[Habit::timersWithoutClassTime] && !isNews)
        times.pop_back();
    user.knowsCount = true;
    m_audience.tell(user, u"UpdateAllTimers"_s, times);
}

void ClassCalls::extend(const Call& call)
{
    const int seconds = call[1].toInt();
    // The lesson is asked last, so that a pupil's call can't extend it; a refused extension is
    // told to nobody.
    if (!call.user.isPresenter || !m_lesson.extend(std::chrono::seconds(seconds)))
        return;
    m_audience.tellAll(u"RecieveTimerUpdate"_s, {call.user.id, seconds});
}

void ClassCalls::block(User& user, bool blocked)
{
    const QString status = blocked ? u"blocked"_s : u"unblock"_s;
    user.record.set(u"userBlocked", status);
    // Done for unblocking too: whoever is let in again starts without offers and controls and has
    // to get them anew.
    user.offers.clear();
    for (const QString& type : {control::video, control::audio, control::writing})
        m_controls.revoke(user, type);
    for (const QString& field : {u"userVideo"_s, u"userAudio"_s, u"userWriting"_s})
        user.record.set(field, u"false"_s);
    const auto presenter = std::find_if(m_audience.users.begin(), m_audience.users.end(),
                                        [](auto& each) { return each->isPresenter; });
    // Names a presenter as the one who blocks: the first found, even when away, or 0 when there is
    // none.
    const int by = presenter == m_audience.users.end() ? 0 : (*presenter)->id;
    m_audience.tellAll(u"BlockAttendeeRequestUFS"_s, {QString::number(by), QString::number(user.id), status});
}

void ClassCalls::rename(User& user, const QString& name)
{
    user.record.set(u"userName", name);
    m_audience.tellAll(u"UpdateUserNameUFS"_s, {user.id, name, QString()});
}

void ClassCalls::setGroup(User& user, const QString& id, const QString& name, bool leads)
{
    // Whoever doesn't lead gets their userType here, which also ends an earlier lead.
    user.record.set(u"groupUserType", leads ? Value(u"gl"_s) : user.record.value(u"userType"));
    user.record.set(u"groupID", id);
    user.record.set(u"groupName", name);
    m_audience.tellAll(u"userGroupUpdated"_s, {about(user.record), Record()});
    if (user.stream.isEmpty())
        return;
    user.stream.set(u"groupID", id); // his new group sees and hears him
    m_audience.tellAll(u"ReceiveStream"_s,
                       {user.stream.value(u"stream"), user.stream.value(u"streamType"), user.stream}, &user);
}

void ClassCalls::announceRecording(const User& user)
{
    m_audience.tellAll(u"RecordingStatus"_s, {about(user.record), QString()});
}

void ClassCalls::passDetails(const Call& call) const
{
    // Clients may pass on details about themselves only, and only to somebody who is here.
    if (const User* const viewer = m_audience.online(call[0]); viewer && call.isAbout(1))
        m_audience.tell(*viewer, u"sendExtraUserDetailsToViewer"_s, {call[0], call[1], call[2].toRecord()});
}

void ClassCalls::limitPublisher(const Call& call) const
{
    const Record request = call[1].toRecord();
    // The publisher must be online to be told; for the receiver it is enough that the class knows
    // them.
    const User* const publisher = m_audience.online(request.value(u"pubId"));
    if (publisher && m_audience.find(request.value(u"recId")))
        m_audience.tell(*publisher, u"controlPublisherBandwidth"_s, {call[0].toInt(), request, true});
}

} // namespace practice
