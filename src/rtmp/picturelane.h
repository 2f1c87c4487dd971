#pragma once

#include "base/scheduler.h"
#include "rtmp/chunks.h"

#include <deque>

namespace rtmp {

// Live pictures on their way through a line that may be slow. They go in pieces, and only so much at once as
// leaves within a tenth of a second: a voice that is sent meanwhile passes them.
class PictureLane
{
public:
    struct Line
    {
        std::function<void(const QByteArray&)> write;
        std::function<qint64()> ahead;        // bytes that must leave first
        std::function<void(quint32)> cutInto; // chunks of that size
    };
    PictureLane(Scheduler& scheduler, const ChunkWriter& writer, Line line)
        : m_scheduler(scheduler), m_writer(writer), m_line(std::move(line))
    {}

    void send(const MessageView& picture);
    void sendAll(); // what follows must not pass them
    bool isEmpty() const { return m_pictures.empty(); }
    qint64 waiting() const { return m_waiting; }

private:
    bool becomesSlow(bool isFree);
    void fill();
    void writePiece();
    void goOn();
    void look();

    Scheduler& m_scheduler;
    const ChunkWriter& m_writer;
    Line m_line;
    std::deque<Message> m_pictures;
    qsizetype m_sent = 0; // of the first one
    qint64 m_waiting = 0;
    std::optional<Scheduler::Duration> m_busySince;
    bool m_isSlow = false; // or was it once
    qint64 m_atOnce = 0;
    qint64 m_written = 0; // since the line was free
    Scheduler::Duration m_begun{0};
    Timer m_next;
};

} // namespace rtmp
