#pragma once

#include "practice/board/boardstorage.h"
#include "practice/server/chat.h"
#include "practice/server/classcalls.h"
#include "practice/server/controltransfer.h"
#include "practice/server/linkmeter.h"
#include "practice/server/polls.h"
#include "practice/server/reception.h"
#include "practice/server/sharedobjects.h"
#include "practice/server/streamrelay.h"
#include "practice/server/tabs.h"

namespace practice {

// The media server's side of one class: who is in it, over which connections, and what they share.
class Classroom
{
public:
    using ConnectRequest = rtmp::Peer::ConnectRequest;

    Classroom(Scheduler& scheduler, School& school, Lesson& lesson, RecordedStreams& recorded);
    ~Classroom();

    // A refused client learns why from `type`, as the client's alerts know it.
    void enterMain(std::unique_ptr<rtmp::Peer> peer, const ConnectRequest& request);
    // `address` is where the client is told to have its streams from.
    void enterStreaming(std::unique_ptr<rtmp::Peer> peer, const QString& address);

    const Lesson& lesson() const { return m_lesson; }
    bool isOver() const { return m_lesson.timesEnded() != m_timesEnded; }
    Audience& audience() { return m_audience; }
    SharedObjects& objects() { return m_objects; }
    BoardStorage& board() { return m_board; }
    Tabs tabs() { return Tabs(m_objects); }
    ControlTransfer& controls() { return m_controls; }
    ClassCalls& calls() { return m_classCalls; }
    Polls& polls() { return m_polls; }
    Chat& chat() { return m_chat; }
    const StreamRelay& streams() const { return m_streams; }

    void drop(const User& user); // both connections, without a word
    void hangUp(bool isMain);    // on everybody, as one of the two servers that goes
    void vanish(User& user);     // the same, and nobody else is told
    void signInElsewhere(User& user);
    void setSilent(bool silent) { m_silent = silent; } // hears nothing, says nothing

private:
    struct Line
    {
        std::unique_ptr<rtmp::Peer> peer;
        User* user = nullptr; // of a streaming connection: known once it publishes
        bool isMain = false;
        LinkMeter meter;
        Timer farewell;
    };
    Line& add(std::unique_ptr<rtmp::Peer> peer, User* user, bool isMain);
    void remove(const Line& line);
    template <class Condition>
    void close(Condition isMeant);

    void greet(User& user, const ConnectRequest& request);
    void leave(User& user);
    void forget(User& user);
    Value take(Line& line, const QString& method, const ValueList& arguments);
    void publish(Line& line, quint32 stream, const QString& name, rtmp::Stream::Publish mode);
    const User* userAt(const rtmp::Peer& peer) const;
    bool mayWrite(const rtmp::Peer& peer, const QString& object, const QString& slot, const Value& before,
                  const Value& value) const;

    Scheduler& m_scheduler;
    const Habits& m_habits;
    Lesson& m_lesson;
    const int m_timesEnded = m_lesson.timesEnded(); // before this time
    Audience m_audience;
    SharedObjects m_objects;
    Reception m_reception;
    BoardStorage m_board;
    ControlTransfer m_controls;
    ClassCalls m_classCalls;
    Polls m_polls;
    Chat m_chat;
    StreamRelay m_streams;
    CallTable m_mainCalls;
    bool m_silent = false;
    std::vector<std::unique_ptr<Line>> m_lines; // last, so that nobody reports to what is gone
};

} // namespace practice
