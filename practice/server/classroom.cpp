/*
 * Holds one class together: its connections, its people and the parts that answer them. Clients
 * have a main connection, for calls and shared objects, and streaming connections for pictures and
 * voices; each is kept as a Line, whose callbacks lead into take(), publish(), m_objects and
 * m_streams. A main line has its user from the start, a streaming line only once it publishes. A
 * user is online while user.main points to a peer, so a line that ends goes through remove(),
 * which clears away what still refers to that peer.
 */
#include "practice/server/classroom.h"

#include "base/delimited.h"
#include "practice/server/earliermeeting.h"
#include "practice/server/slotrules.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString streamingServer = u"S1"_s; // ends every stream name, so it holds no "_"

bool isPhoneOrPad(const Record& user)
{
    const QString system = user.text(u"OS").toLower();
    return system.contains("iphone"_L1) || system.contains("ipad"_L1);
}

} // namespace

// The two callbacks judge by the state at the moment they are asked. Slots with private messages
// are shown only to the two they concern; all others go by clientMaySee().
Classroom::Classroom(Scheduler& scheduler, School& school, Lesson& lesson, RecordedStreams& recorded)
    : m_scheduler(scheduler), m_habits(school.habits), m_lesson(lesson), m_audience{school.habits},
      m_objects(
          scheduler, school.habits, [this](auto&... arguments) { return mayWrite(arguments...); },
          [this](const rtmp::Peer& peer, const QString& object, const QString& slot) {
              return Chat::isPrivate(object) ? Chat::isParty(userAt(peer), slot)
                                             : clientMaySee(userAt(peer), object, slot);
          }),
      m_reception(school, lesson, m_audience), m_board(school.habits),
      m_controls(scheduler, m_audience, lesson.plan().code),
      m_classCalls(lesson, m_audience, m_controls, school.habits), m_polls(m_audience, m_objects),
      m_chat(m_objects, m_audience, school.habits), m_streams(scheduler, school.habits, recorded)
{
    m_board.mayWrite = [this](const QString& user) { return m_controls.mayWrite(user); };
    m_objects.apply(m_board.begin());
    m_controls.answer(m_mainCalls);
    m_classCalls.answer(m_mainCalls);
    m_polls.answer(m_mainCalls);
    m_chat.answer(m_mainCalls);
}

Classroom::~Classroom() = default;

void Classroom::enterMain(std::unique_ptr<rtmp::Peer> peer, const ConnectRequest& request)
{
    const Record sent = request.arguments.empty() ? Record() : brief(request.arguments.front().toRecord());
    // Before refusal(), so that the presenter's coming has opened the lesson when the reception
    // judges it.
    if (m_reception.isPresenter(sent))
        m_lesson.open();
    if (const auto type = m_reception.refusal(sent)) {
        peer->refuse(Record{{u"type"_s, *type}}, u"The class can't be entered."_s);
        return;
    }
    // People stay in users when they leave, so the list is empty only before the first one is
    // recognized, and the earlier meeting's records come in once.
    if (m_habits[Habit::countOverMeetings] && m_audience.users.empty())
        m_objects.apply(earliermeeting::records());
    const Reception::Guest guest = m_reception.recognize(sent);
    User& user = guest.user;
    // Somebody still online has an old connection. If they sign in elsewhere, the client there is
    // told and gets a few seconds; otherwise all their old lines are closed at once. Either way
    // the user is offline before the new line is added.
    if (guest.how == Reception::Guest::SignsInElsewhere)
        signInElsewhere(user);
    else if (user.isOnline())
        drop(user);
    // Taken anew at each entry, as people may come back on another device.
    for (const QString& field : {u"OS"_s, u"userAudioDevice"_s, u"userVideoDevice"_s, u"reconnect"_s})
        user.record.set(field, sent.value(field));
    if (m_habits[Habit::withoutGroups] && user.record.text(u"groupID") == "-1"_L1)
        user.record.remove(u"groupID");

    const Line& line = add(std::move(peer), &user, true);
    // The order counts: without main, tell() would skip the greeting, attendeesOnline() would miss
    // this seat, and greet() would leave the user out of the list. The others hear of the newcomer
    // last.
    user.main = line.peer.get();
    user.knowsCount = false;
    m_lesson.seatsTaken = m_audience.attendeesOnline();
    user.main->accept();
    greet(user, request);
    m_classCalls.announce(user);
}

void Classroom::greet(User& user, const ConnectRequest& request)
{
    user.record.set(u"userConnectTime", double(m_scheduler.wallClock().toMSecsSinceEpoch()));
    user.record.set(u"sessionDuration", double(m_lesson.length().count()));
    user.record.set(u"sessionExtendTime", double(m_lesson.allowance().count()));
    // Only this client gets the record with its server id; the others appear in the list with
    // their plain records.
    Record own = user.ownRecord();
    Record everybody;
    ValueList listed;
    bool hasPads = false;
    for (const auto& each : m_audience.users) {
        if (!each->isOnline())
            continue;
        // Only others who are online count: an Android user who finds just a PC here is told
        // "false", one who finds an iPad "true".
        hasPads = hasPads || (each.get() != &user && isPhoneOrPad(each->record));
        const Record entry{{u"user"_s, each.get() == &user ? own : each->record}};
        everybody.set(QString::number(each->id), entry);
        listed.push_back(entry);
    }
    if (user.record.text(u"OS").contains("android"_L1, Qt::CaseInsensitive))
        own.set(u"isIPadUserExist", hasPads ? u"true"_s : u"false"_s);
    const Record details{{u"companyInfo"_s, Record()},
                         {u"sessionInfo"_s, Record{{u"title"_s, m_lesson.plan().title}}}};
    const Record place{{u"ip"_s, u"127.0.0.1"_s}, // nobody reaches this server from elsewhere
                       {u"pageUrl"_s, request.command.text(u"pageUrl")},
                       {u"uri"_s, request.address.text()},
                       {u"time"_s, m_scheduler.wallClock().toString(Qt::ISODateWithMs)}};
    m_audience.tell(user, u"LoadClientInfoFromServer"_s,
                    {Record{{u"user"_s, own}},
                     m_habits[Habit::usersAsList] ? Value(listed) : Value(everybody),
                     double(m_lesson.elapsed().count()), u"0"_s, u"0"_s, details, place});
}

void Classroom::enterStreaming(std::unique_ptr<rtmp::Peer> peer, const QString& address)
{
    if (m_lesson.state() != Lesson::State::Live && m_lesson.state() != Lesson::State::Waiting) {
        peer->refuse(Record{{u"type"_s, Reception::classOver}}, u"The class is over."_s);
        return;
    }
    Line& line = add(std::move(peer), nullptr, false);
    m_audience.streaming.push_back(line.peer.get());
    line.peer->accept();
    line.peer->call(u"ConnectedServerIP"_s, {address, streamingServer});
}

Classroom::Line& Classroom::add(std::unique_ptr<rtmp::Peer> peer, User* user, bool isMain)
{
    rtmp::Peer& connection = *peer;
    // Each Line has its own place on the heap, since the callbacks below hold references to it
    // while m_lines grows and shrinks.
    Line& line = *m_lines.emplace_back(
        new Line{std::move(peer), user, isMain, LinkMeter(m_scheduler, connection), Timer()});
    connection.onConnect = {};
    connection.onClosed = [this, &line] { remove(line); };
    connection.onCall = [this, &line](const QString& method, const ValueList& arguments) {
        return take(line, method, arguments);
    };
    if (isMain) {
        // A client whose user signed in elsewhere keeps its connection a while, but its line has
        // no user and its changes are dropped.
        connection.onObject = [this, &line](const rtmp::ObjectMessage& message) {
            if (!m_silent && line.user)
                m_objects.take(*line.peer, message);
        };
        return line;
    }
    connection.onPublish = [this, &line](quint32 stream, const QString& name, rtmp::Stream::Publish mode) {
        if (!m_silent)
            publish(line, stream, name, mode);
    };
    connection.onPlay = [this, &line](quint32 stream, const QString& name, double start) {
        if (!m_silent)
            m_streams.play(*line.peer, stream, name, start);
    };
    connection.onStreamCommand = [this, &line](quint32 stream, const QString& command,
                                               const ValueList& arguments) {
        m_streams.command(*line.peer, stream, command, arguments);
    };
    connection.onCloseStream = [this, &line](quint32 stream) { m_streams.close(*line.peer, stream); };
    connection.onMedia = [this, &line](quint32 stream, const rtmp::MediaView& message) {
        m_streams.take(*line.peer, stream, message);
    };
    return line;
}

void Classroom::remove(const Line& line)
{
    // The peer is destroyed with the line at the end, so whoever keeps a pointer to it lets go
    // first.
    m_objects.forget(*line.peer);
    m_streams.forget(*line.peer);
    std::erase(m_audience.streaming, line.peer.get());
    // Only the connection that is still the user's main one takes them offline; an older one that
    // closes late changes nothing for them.
    if (line.isMain && line.user && line.user->main == line.peer.get())
        leave(*line.user);
    std::erase_if(m_lines, [&](auto& each) { return each.get() == &line; });
}

void Classroom::forget(User& user)
{
    user.main = nullptr;
    m_lesson.seatsTaken = m_audience.attendeesOnline();
    m_controls.settle(user);
    m_objects.apply(m_board.leave(QString::number(user.id)));
}

void Classroom::leave(User& user)
{
    forget(user);
    m_audience.tellAll(u"OFFLineMessage"_s, {Record{{u"user"_s, user.record}}, m_audience.streamList()});
}

template <class Condition>
void Classroom::close(Condition isMeant)
{
    // Collected first, as remove() erases from m_lines and would break a loop over it.
    std::vector<const Line*> meant;
    for (const auto& line : m_lines) {
        if (isMeant(*line))
            meant.push_back(line.get());
    }
    for (const Line* line : meant) {
        line->peer->close();
        remove(*line);
    }
}

void Classroom::drop(const User& user)
{
    close([&](const Line& line) { return line.user == &user; });
}

void Classroom::hangUp(bool isMain)
{
    close([=](const Line& line) { return line.isMain == isMain; });
}

void Classroom::vanish(User& user)
{
    // forget() before drop(): with main already empty, remove() doesn't call leave(), and no
    // "OFFLineMessage" goes out.
    forget(user);
    drop(user);
}

// The client that was here first learns of it and leaves by itself; until then it has no say.
void Classroom::signInElsewhere(User& user)
{
    // The old client still knows the old id, which must no longer pass for this user; the new one
    // learns its own from greet().
    user.serverId = secretText();
    for (const auto& line : m_lines) {
        if (line->user != &user)
            continue;
        if (line->isMain)
            line->peer->call(u"AllreadyLogedIn"_s, {QString()});
        m_objects.forget(*line->peer);
        m_streams.forget(*line->peer);
        // From here take() finds no user on the line, and remove() won't call leave() for it,
        // hence the leave() at the end.
        line->user = nullptr;
        line->farewell = m_scheduler.after(5s, [this, gone = line.get()] {
            gone->peer->close();
            remove(*gone);
        });
    }
    if (user.isOnline())
        leave(user);
}

Value Classroom::take(Line& line, const QString& method, const ValueList& arguments)
{
    // The meter comes first, so its calls are answered whether or not the line has a user.
    if (m_silent || line.meter.answer(method, arguments))
        return {};
    if (!line.isMain) {
        if (method == "StreamControlInformation"_L1 && !arguments.empty() && line.user &&
            sameId(arguments.front().toRecord().value(u"userID"), line.user->id))
            m_audience.tellStreaming(u"fmsMetaDataHandlerControlLogic"_s, {arguments.front()});
        // Other people's players ask how long a stream is and give up without a number.
        return method == "getStreamLength"_L1 ? Value(0) : Value();
    }
    if (!line.user)
        return {};
    if (BoardStorage::handles(method))
        m_objects.apply(m_board.call(method, arguments, QString::number(line.user->id)));
    else if (const auto handler = m_mainCalls.value(method))
        handler({*line.user, *line.peer, arguments});
    return {};
}

void Classroom::publish(Line& line, quint32 stream, const QString& name, rtmp::Stream::Publish mode)
{
    // The name tells whose stream it is. A line belongs to one person from its first accepted
    // publish on, and a person has one streaming line at a time: a second line is denied, while
    // more streams on the same line go on to m_streams.
    User* const user = m_controls.publisher(name);
    const bool isTaken = std::any_of(m_lines.begin(), m_lines.end(), [&](auto& other) {
        return !other->isMain && other->user == user && other.get() != &line;
    });
    if (!user || isTaken || (line.user && line.user != user)) {
        line.peer->sendStatus(stream, u"error"_s, u"NetStream.Publish.Denied"_s, name);
        return;
    }
    line.user = user;
    // The publisher's client finds its own id behind the nineteenth character.
    if (!m_streams.publish(*line.peer, stream, name, mode))
        line.peer->call(u"BadNameLog"_s, {"Stream name in use"_L1 + name});
}

// Only main connections are compared, so a streaming connection or one that was replaced belongs
// to nobody here.
const User* Classroom::userAt(const rtmp::Peer& peer) const
{
    const auto& users = m_audience.users;
    const auto found =
        std::find_if(users.begin(), users.end(), [&](auto& user) { return user->main == &peer; });
    return found == users.end() ? nullptr : found->get();
}

bool Classroom::mayWrite(const rtmp::Peer& peer, const QString& object, const QString& slot,
                         const Value& before, const Value& value) const
{
    const User* const writer = userAt(peer);
    if (!writer)
        return false;
    // The newest record holds the sharer's id in field 1 and "On" in field 6. A sharer who has
    // gone offline doesn't count, nor does the writer's own sharing: the last flag means that
    // somebody else who is here shares now.
    const delimited::Fields share(m_objects.newest(u"rec_AdobeSS"_s).toText());
    const User* const sharer = share.text(6) == "On"_L1 ? m_audience.online(share.text(1)) : nullptr;
    return clientMayWrite({*writer, m_controls.mayWrite(writer->id), sharer && sharer != writer}, object,
                          slot, before, value);
}

} // namespace practice
