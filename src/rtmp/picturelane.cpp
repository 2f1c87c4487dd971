/*
 * Lets pictures straight through while the line keeps up, and queues them once it has proved slow.
 * fill() then writes a batch of chunks, and look() comes back every few milliseconds until the
 * line is empty, works out from the time taken how much may go next, and fills again. The lane
 * doesn't return to the fast way.
 */
#include "rtmp/picturelane.h"

#include <algorithm>

namespace rtmp {

namespace {

constexpr quint32 piece = 512;
constexpr qint64 mostAtOnce = 1 << 20;
constexpr qint64 longestWay = 50; // ms
constexpr auto pause = 5ms;
constexpr auto patience = 100ms;

} // namespace

void PictureLane::send(const MessageView& picture)
{
    const bool isFree = isEmpty() && m_line.ahead() == 0;
    if (m_isSlow ? isFree && picture.payload.size() <= m_atOnce : !becomesSlow(isFree)) {
        QByteArray bytes;
        m_writer.write(bytes, picture);
        m_begun = m_scheduler.now();
        m_written = bytes.size();
        m_line.write(bytes);
        return;
    }
    // The payload is copied, since the view belongs to the caller and the picture may wait.
    m_pictures.push_back({picture.type, picture.stream, picture.timestamp, picture.payload.toByteArray()});
    m_waiting += picture.payload.size();
    if (isFree)
        fill();
    if (!m_next.active())
        goOn();
}

// Once bytes have been waiting for a while. Many at once are no sign of it.
bool PictureLane::becomesSlow(bool isFree)
{
    const auto now = m_scheduler.now();
    if (isFree)
        m_busySince.reset();
    else if (!m_busySince)
        m_busySince = now;
    // The time runs from the first picture that found the line busy; one that finds it free starts
    // it anew.
    m_isSlow = m_busySince && now - *m_busySince > patience;
    if (m_isSlow)
        m_line.cutInto(piece);
    return m_isSlow;
}

void PictureLane::sendAll()
{
    while (!isEmpty())
        writePiece();
}

void PictureLane::fill()
{
    m_begun = m_scheduler.now();
    m_written = 0;
    // One piece goes in any case: m_atOnce begins at 0, and without it there would be nothing to
    // measure.
    do
        writePiece();
    while (!isEmpty() && m_written + piece <= m_atOnce);
}

void PictureLane::writePiece()
{
    const Message& picture = m_pictures.front();
    QByteArray bytes;
    const qsizetype before = std::exchange(m_sent, m_writer.writeChunk(bytes, picture, m_sent));
    m_waiting -= m_sent - before;
    m_written += bytes.size();
    if (m_sent == picture.payload.size()) {
        m_pictures.pop_front();
        m_sent = 0;
    }
    if (isEmpty())
        m_next.cancel(); // nothing waits for the line any more
    m_line.write(bytes);
}

void PictureLane::goOn()
{
    if (!isEmpty())
        m_next = m_scheduler.after(pause, [this] { look(); });
}

void PictureLane::look()
{
    if (m_line.ahead() == 0) {
        // 4096 bytes gone in 20 ms allow 4096 * 50 / 20 = 10240 next time. At least 1 ms is
        // counted, against division by zero.
        const qint64 taken = std::max<qint64>(1, (m_scheduler.now() - m_begun).count());
        m_atOnce = std::clamp<qint64>(m_written * longestWay / taken, piece, mostAtOnce);
        fill();
    }
    goOn();
}

} // namespace rtmp
