#include "net/answerreader.h"

#include <limits>

namespace {

constexpr qint64 untilTheEnd = std::numeric_limits<qint64>::max();

qint64 readSize(const QByteArray& text, int base)
{
    bool isNumber = false;
    const qint64 size = text.trimmed().toLongLong(&isNumber, base);
    return isNumber ? size : -1;
}

} // namespace

void AnswerReader::add(const QByteArray& bytes)
{
    m_buffer += bytes;
    while (m_state == Head || m_state == Body) {
        if (m_state == Body && m_left > 0) {
            if (m_buffer.isEmpty())
                return;
            takeBytes();
        } else if (const auto line = takeLine()) {
            m_state == Head ? readHeadLine(*line) : readChunkLine(*line);
        } else {
            return;
        }
    }
}

void AnswerReader::end()
{
    if (m_state == Head || m_state == Body)
        m_state = m_state == Body && m_left == untilTheEnd ? Done : Failed;
}

bool AnswerReader::keepsConnection() const
{
    return m_state == Done && m_buffer.isEmpty() && m_isOfToday && m_left != untilTheEnd &&
           !header("connection").toLower().contains("close");
}

std::optional<QByteArray> AnswerReader::takeLine()
{
    const qsizetype end = m_buffer.indexOf('\n');
    const qsizetype size = end < 0 ? m_buffer.size() : end + 1;
    if (m_overhead + size > largestHead) {
        m_state = Failed;
        return {};
    }
    if (end < 0)
        return {};
    m_overhead += size;
    const QByteArray line = m_buffer.first(end).trimmed();
    m_buffer.remove(0, size);
    return line;
}

void AnswerReader::readHeadLine(const QByteArray& line)
{
    if (m_status == 0) {
        m_status = line.startsWith("HTTP/1.") ? line.mid(9, 3).toInt() : 0;
        m_isOfToday = line.startsWith("HTTP/1.1");
        if (m_status < 100)
            m_state = Failed;
    } else if (!line.isEmpty()) {
        const qsizetype colon = line.indexOf(':');
        if (colon > 0)
            m_headers.insert(line.first(colon).toLower(), line.mid(colon + 1).trimmed());
    } else if (m_status < 200) { // only says that the answer comes
        m_status = 0;
        m_headers.clear();
    } else {
        beginBody();
    }
}

void AnswerReader::beginBody()
{
    m_state = Body;
    m_isInChunks = header("transfer-encoding").toLower().contains("chunked");
    const bool hasNone = m_status == 204 || m_status == 304;
    if (m_isInChunks && !hasNone)
        return;
    const bool tellsSize = m_headers.contains("content-length");
    m_left = hasNone ? 0 : tellsSize ? readSize(header("content-length"), 10) : untilTheEnd;
    if (m_left <= 0)
        m_state = m_left == 0 ? Done : Failed;
}

// Between two chunks: the end of the one before, the size of the next, and lines behind the last.
void AnswerReader::readChunkLine(const QByteArray& line)
{
    if (m_isLastChunk) {
        if (line.isEmpty())
            m_state = Done;
        return;
    }
    if (line.isEmpty())
        return;
    m_left = readSize(line.first(std::max<qsizetype>(0, (line + ';').indexOf(';'))), 16);
    m_isLastChunk = m_left == 0;
    if (m_left < 0)
        m_state = Failed;
    m_overhead = 0; // a long answer has many
}

void AnswerReader::takeBytes()
{
    const qsizetype size = qsizetype(std::min<qint64>(m_left, m_buffer.size()));
    m_body += m_buffer.first(size);
    m_buffer.remove(0, size);
    if (m_left != untilTheEnd)
        m_left -= size;
    if (m_left == 0 && !m_isInChunks)
        m_state = Done;
}
