#pragma once

#include "practice/server/classroom.h"

namespace practice {

// Where clients arrive: finds out which class they want and hands them over.
class MediaServer
{
public:
    MediaServer(Scheduler& scheduler, School& school) : m_scheduler(scheduler), m_school(school) {}

    void accept(std::unique_ptr<rtmp::Transport> transport);
    Classroom& classroom(Lesson& lesson); // opens at the first need
    RecordedStreams& recorded() { return m_recorded; }

    // For trying what a client does when things go wrong.
    void refuseNext(const QString& type) { m_refusal = type; }
    void refuseStreamingNext() { m_refusesStreaming = true; }
    void redirectNext(const QString& address) { m_redirect = address; }
    void setSilent(bool silent);
    void takeAway(bool isMain, bool isAway); // the server for calls and objects, or that for streams
    void closeRecorded(bool isClosed);
    void idleOut();

private:
    void enter(const rtmp::Peer* peer, const rtmp::Peer::ConnectRequest& request);
    void hangUp(); // on those who look at recorded streams
    void showRecorded(std::unique_ptr<rtmp::Peer> peer);
    std::unique_ptr<rtmp::Peer> release(const rtmp::Peer* peer);

    Scheduler& m_scheduler;
    School& m_school;
    std::optional<QString> m_refusal;
    bool m_refusesStreaming = false;
    QString m_redirect;
    bool m_silent = false;
    QSet<QString> m_poolsAway;
    bool m_isRecordedClosed = false;
    RecordedStreams m_recorded{m_scheduler};
    StreamRelay m_films{m_scheduler, m_school.habits, m_recorded};
    std::vector<std::unique_ptr<rtmp::Peer>> m_viewers;
    QHash<QString, std::shared_ptr<Classroom>> m_classrooms; // by the class's code
    std::vector<std::unique_ptr<rtmp::Peer>> m_arriving;
};

} // namespace practice
