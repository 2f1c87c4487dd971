#include "practice/server/classcalls.h"

#include "base/delimited.h"

#include <QDebug>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString pollObject = u"rec_poll"_s;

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
        m_audience.tell(call.user, u"UpdateAllTimers"_s, time(std::max(m_lesson.elapsed(), 0ms)));
    };
    calls[u"SessionEnd"_s] = [this](const Call& call) {
        if (call.user.isPresenter)
            end();
    };
    calls[u"UpdateTimer"_s] = [this](const Call& call) { extend(call); };
    calls[u"SyncAllTimers"_s] = [this](const Call&) {
        m_audience.tellAll(u"UpdateAllTimers"_s, time(m_lesson.elapsed()));
    };
    calls[u"BlockAttendeeSuccessfully"_s] = [this](const Call& call) {
        if (call.isAbout(1))
            m_audience.tellAll(u"UpdatePresenterViewAfterBlocking"_s,
                               {call[0].toText(), call.user.id, call.user.record.value(u"userBlocked")});
    };
    calls[u"PollAnswerToPresenter"_s] = [this](const Call& call) { answerPoll(call); };
    calls[u"ReceiveStreams"_s] = [this, next = calls.value(u"ReceiveStreams"_s)](const Call& call) {
        next(call);
        // From here on the client listens to polls. One that is open already is not missed.
        listPoll(call.user);
    };
    calls[u"sendExtraUserDetailsToServer"_s] = [this](const Call& call) { passDetails(call); };
    calls[u"controlPublisher"_s] = [this](const Call& call) { limitPublisher(call); };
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

ValueList ClassCalls::time(Scheduler::Duration elapsed) const
{
    const double ms = double(elapsed.count());
    return {ms, QString::number(m_lesson.length().count()), ms};
}

void ClassCalls::extend(const Call& call)
{
    const int seconds = call[1].toInt();
    if (!call.user.isPresenter || !m_lesson.extend(std::chrono::seconds(seconds)))
        return;
    m_audience.tellAll(u"RecieveTimerUpdate"_s, {call.user.id, seconds});
}

void ClassCalls::block(User& user, bool blocked)
{
    const QString status = blocked ? u"blocked"_s : u"unblock"_s;
    user.record.set(u"userBlocked", status);
    user.offers.clear();
    for (const QString& type : {control::video, control::audio, control::writing})
        m_controls.revoke(user, type);
    for (const QString& field : {u"userVideo"_s, u"userAudio"_s, u"userWriting"_s})
        user.record.set(field, u"false"_s);
    const auto presenter = std::find_if(m_audience.users.begin(), m_audience.users.end(),
                                        [](auto& each) { return each->isPresenter; });
    const int by = presenter == m_audience.users.end() ? 0 : (*presenter)->id;
    m_audience.tellAll(u"BlockAttendeeRequestUFS"_s, {QString::number(by), QString::number(user.id), status});
}

void ClassCalls::rename(User& user, const QString& name)
{
    user.record.set(u"userName", name);
    m_audience.tellAll(u"UpdateUserNameUFS"_s, {user.id, name, QString()});
}

void ClassCalls::setGroup(User& user, const QString& id, const QString& name)
{
    user.record.set(u"groupID", id);
    user.record.set(u"groupName", name);
    m_audience.tellAll(u"userGroupUpdated"_s, {about(user.record), Record()});
}

void ClassCalls::announceRecording(const User& user)
{
    m_audience.tellAll(u"RecordingStatus"_s, {about(user.record), QString()});
}

void ClassCalls::publishPoll(const User& publisher, const Poll& poll)
{
    m_poll = poll;
    m_publisher = publisher.id;
    m_objects.clear(pollObject);
    m_objects.change(pollObject,
                     {{u"pblRsltToAtt"_s, 0},
                      {u"pollPublisherInfo"_s,
                       delimited::frame({QString::number(publisher.id), publisher.record.text(u"userName"),
                                         poll.account, poll.userCode, QString::number(poll.id)})}});
    m_audience.tellAll(u"openPollViewer"_s, {publisher.id, poll.userCode, poll.id, poll.account});
}

void ClassCalls::closePoll()
{
    if (std::exchange(m_poll, std::nullopt))
        m_audience.tellAll(u"closePollAttendeesReceiver"_s, {m_publisher});
}

void ClassCalls::shareResults(bool shared)
{
    m_sharesResults = shared;
    m_objects.change(pollObject, {{u"pblRsltToAtt"_s, int(shared)}});
}

void ClassCalls::listPoll(const User& user) const
{
    if (!m_poll)
        return;
    const Record entry{{u"userID"_s, m_publisher},
                       {u"pollID"_s, m_poll->id},
                       {u"accNum"_s, m_poll->account},
                       {u"userCode"_s, m_poll->userCode}};
    m_audience.tell(user, u"listenPollHandler"_s, {ValueList{entry}, QString::number(user.id)});
}

void ClassCalls::answerPoll(const Call& call)
{
    const int option = call[2].toInt();
    const User* const publisher = m_audience.online(m_publisher);
    if (!m_poll || !call.isAbout(0) || option < 1)
        return;
    const QString name = call.user.record.text(u"userName");
    const QString id = QString::number(call.user.id);
    // Result windows read the answering user from the first field and the option from the eighth.
    m_objects.change(pollObject,
                     {{id, delimited::frame({id, delimited::plain(name), QString::number(m_publisher),
                                             m_poll->account, m_poll->userCode, QString::number(m_poll->id),
                                             QString(), QString::number(option)})}});
    const ValueList answer{call.user.id, m_publisher, QString::number(option), name};
    if (m_sharesResults)
        m_audience.tellAll(u"pollAnswerReceiver"_s, answer);
    else if (publisher)
        m_audience.tell(*publisher, u"pollAnswerReceiver"_s, answer);
}

void ClassCalls::passDetails(const Call& call) const
{
    if (const User* const viewer = m_audience.online(call[0]); viewer && call.isAbout(1))
        m_audience.tell(*viewer, u"sendExtraUserDetailsToViewer"_s, {call[0], call[1], call[2].toRecord()});
}

void ClassCalls::limitPublisher(const Call& call) const
{
    const Record request = call[1].toRecord();
    const User* const publisher = m_audience.online(request.value(u"pubId"));
    if (publisher && m_audience.find(request.value(u"recId")))
        m_audience.tell(*publisher, u"controlPublisherBandwidth"_s, {call[0].toInt(), request, true});
}

} // namespace practice
