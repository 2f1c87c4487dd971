#pragma once

#include "base/schedulerworker.h"
#include "practice/studio/tape.h"
#include "rtmp/peer.h"

#include <QHash>
#include <QSet>

namespace practice {

// Streams that lie ready, as files do on a media server.
class RecordedStreams
{
public:
    explicit RecordedStreams(Scheduler& scheduler) : m_worker(workerFor(scheduler)) {}

    using Maker = std::function<Recording()>; // called when somebody asks for it, maybe beside the event loop
    void add(const QString& name, Maker maker);
    void add(const QString& name, Recording recording);
    void keep(const QString& name, Recording recording); // only until others need the room
    // Clients write "flv:" or "mp4:" in front, and sometimes ".mp4", ".f4v" or ".flv" behind.
    std::shared_ptr<const Recording> find(const QString& name);
    // As find(), but nobody else in the classroom waits while it is made. False when there is none.
    using Found = std::function<void(const std::shared_ptr<const Recording>&)>;
    bool fetch(const QString& name, Found found);
    void lose(const QString& name, bool isLost); // until it is back, nobody finds it

private:
    static QString plain(const QString& name);
    struct Entry
    {
        Maker maker;
        std::shared_ptr<const Recording> recording;
        std::vector<Found> awaiting;
    };
    QHash<QString, Entry> m_entries;
    QSet<QString> m_lost;
    QStringList m_kept; // oldest first
    qsizetype m_keptBytes = 0;
    std::unique_ptr<Worker> m_worker;
};

// Sends one of them to a client: ahead of the time by as much as the client's buffer holds.
class RecordedPlay
{
public:
    RecordedPlay(Scheduler& scheduler, rtmp::Peer& peer, quint32 stream, QString name,
                 std::chrono::milliseconds bufferLength);

    void start(std::shared_ptr<const Recording> recording);
    void command(const QString& command, const ValueList& arguments);

private:
    void status(const char* code, const Value& details = {}) const;
    void pause(bool paused);
    void seek(double place);
    void begin(std::chrono::milliseconds place);
    void sendUntil(std::chrono::milliseconds place);
    void sendDue();
    void end();
    std::chrono::milliseconds place() const { return m_scheduler.now() - m_zero; }

    Scheduler& m_scheduler;
    rtmp::Peer& m_peer;
    quint32 m_stream;
    QString m_name;
    std::shared_ptr<const Recording> m_recording; // none before it starts
    std::vector<std::pair<QString, ValueList>> m_early;
    std::chrono::milliseconds m_bufferLength;
    size_t m_next = 0;
    Scheduler::Duration m_zero{0}; // when the recording would have begun
    Scheduler::Duration m_pausedAt{0};
    bool m_isPaused = false;
    bool m_wantsAudio = true, m_wantsVideo = true;
    Timer m_tick;
};

} // namespace practice
