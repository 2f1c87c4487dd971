#include "rtmp/chunks.h"

#include <algorithm>
#include <cstring>

namespace rtmp {

namespace {

constexpr quint32 extended = 0xffffff; // in the place of a timestamp: four more bytes follow
constexpr quint32 longestStep = 1000;
constexpr qsizetype firstRoom = 1 << 16; // more only once so much has come

constexpr quint32 lastChannel = 64 + 0xffff;

enum Form { Full, SameStream, SameSize, SameAll };
constexpr size_t fieldsSize[] = {11, 7, 3, 0};

size_t idSize(uchar first)
{
    const int id = first & 0x3f;
    return id == 0 ? 2 : id == 1 ? 3 : 1;
}

quint32 channelId(const uchar* header)
{
    switch (idSize(header[0])) {
    case 2:
        return 64 + header[1];
    case 3:
        return 64 + header[1] + quint32(header[2]) * 256;
    default:
        return header[0] & 0x3f;
    }
}

quint8 channelOf(Message::Type type)
{
    switch (type) {
    case Message::Audio:
        return 4;
    case Message::Video:
        return 6;
    case Message::Data:
    case Message::Data3:
        return 5;
    case Message::Object:
    case Message::Object3:
    case Message::Command:
    case Message::Command3:
        return 3;
    default:
        return 2;
    }
}

quint32 u24(const uchar* bytes) { return quint32(bytes[0]) << 16 | quint32(bytes[1]) << 8 | bytes[2]; }

} // namespace

void ChunkReader::add(const QByteArray& bytes)
{
    const auto rest = m_input.sliced(m_at);
    m_bytes = rest.isEmpty() ? bytes : rest.toByteArray() + bytes;
    m_input = m_bytes;
    m_at = 0;
}

// Most chunks are small and continue the one before them, which one byte says.
inline bool ChunkReader::goesOn(const Channel& channel)
{
    if (channel.filled == channel.size || m_at == m_input.size() || uchar(m_input[m_at]) != m_goOn)
        return false;
    ++m_at;
    m_chunkLeft = std::min(channel.size - channel.filled, m_chunkSize);
    return true;
}

inline void ChunkReader::fill(Channel& channel)
{
    const qsizetype count = std::min(m_chunkLeft, m_input.size() - m_at);
    const qsizetype filled = channel.filled + count;
    if (channel.filled == 0)
        channel.pieces = std::exchange(m_joined, {});
    if (filled > channel.pieces.size())
        channel.pieces.resize(std::min(channel.size, std::max(firstRoom, 2 * filled)));
    std::memcpy(channel.pieces.data() + channel.filled, m_input.data() + m_at, size_t(count));
    channel.filled = filled;
    m_at += count;
    m_chunkLeft -= count;
}

// The message's payload, as far as its bytes are there.
inline bool ChunkReader::complete(Channel& channel)
{
    const bool isInOnePiece =
        channel.filled == 0 && m_chunkLeft == channel.size && m_chunkLeft <= m_input.size() - m_at;
    if (isInOnePiece) {
        m_message.payload = m_input.sliced(m_at, channel.size);
        m_at += channel.size;
        return true;
    }
    do {
        fill(channel);
    } while (m_chunkLeft == 0 && goesOn(channel));
    if (channel.filled < channel.size)
        return false;
    m_joined = std::move(channel.pieces);
    m_message.payload = {m_joined.constData(), channel.size};
    return true;
}

const MessageView* ChunkReader::next()
{
    while (!m_failed && (m_isInChunk || readHeader())) {
        Channel& channel = *m_current;
        if (!complete(channel)) {
            m_isInChunk = m_chunkLeft > 0;
            if (m_isInChunk)
                break;
            continue;
        }
        m_isInChunk = false;
        end(channel);
        m_message.type = channel.type;
        m_message.stream = channel.stream;
        m_message.timestamp = channel.timestamp;
        if (m_message.type != Message::ChunkSize && m_message.type != Message::Abort)
            return &m_message;
        obey(m_message);
    }
    m_input = {};
    m_bytes = {}; // whoever reads from the network takes the buffer again
    m_at = 0;
    if (m_joined.capacity() > firstRoom)
        m_joined = {};
    return nullptr;
}

size_t ChunkReader::headerSize(const uchar* header, size_t known)
{
    if (known == 0)
        return 1;
    const size_t id = idSize(header[0]);
    if (known < id)
        return id;
    const int form = header[0] >> 6;
    if (form == SameAll)
        return id + (channel(channelId(header)).isExtended ? 4 : 0);
    if (known < id + 3)
        return id + 3;
    return id + fieldsSize[form] + (u24(header + id) == extended ? 4 : 0);
}

bool ChunkReader::readHeader()
{
    if (m_headerFilled == 0 && m_input.size() - m_at >= qsizetype(longestHeader)) {
        const auto* header = reinterpret_cast<const uchar*>(m_input.data()) + m_at;
        m_at += qsizetype(headerSize(header, longestHeader));
        return begin(header);
    }
    while (m_headerFilled < headerSize(m_header.data(), m_headerFilled)) {
        if (m_at == m_input.size())
            return false;
        m_header[m_headerFilled++] = uchar(m_input[m_at++]);
    }
    m_headerFilled = 0;
    return begin(m_header.data());
}

bool ChunkReader::begin(const uchar* header)
{
    Channel& channel = ChunkReader::channel(channelId(header));
    const int form = header[0] >> 6;
    const uchar* fields = header + idSize(header[0]);
    const uchar* behind = fields + fieldsSize[form];
    if (form != SameAll) {
        end(channel);
        channel.isExtended = u24(fields) == extended;
        channel.delta = channel.isExtended ? qFromBigEndian<quint32>(behind) : u24(fields);
    }
    if (form == Full || form == SameStream) {
        channel.size = u24(fields + 3);
        channel.type = Message::Type(fields[6]);
    }
    if (form == Full)
        channel.stream = qFromLittleEndian<quint32>(fields + 7);

    if (!channel.isUnderWay) {
        channel.timestamp = form == Full ? channel.delta : channel.timestamp + channel.delta;
        // After a full header some peers mean the same moment by "all as before", others a step as long as
        // that header's time. Only a short time can be a step.
        if (form == Full && channel.delta > longestStep)
            channel.delta = 0;
        if (!beginMessage(channel))
            return false;
    }
    m_current = &channel;
    m_isInChunk = true;
    m_chunkLeft = std::min(channel.size - channel.filled, m_chunkSize);
    m_goOn = idSize(header[0]) == 1 && !channel.isExtended ? SameAll << 6 | header[0] : -1;
    return true;
}

bool ChunkReader::beginMessage(Channel& channel)
{
    m_unfinished += channel.size;
    if (m_unfinished > maxUnfinished) {
        m_failed = true;
        return false;
    }
    channel.filled = 0;
    channel.isUnderWay = true;
    return true;
}

// The message that is under way, complete or given up.
void ChunkReader::end(Channel& channel)
{
    if (!channel.isUnderWay)
        return;
    m_unfinished -= channel.size;
    channel.isUnderWay = false;
    if (channel.filled > 0)
        channel.pieces = {};
}

void ChunkReader::obey(const MessageView& message)
{
    ByteReader in(message.payload);
    const quint32 number = in.u32();
    if (message.type == Message::Abort) {
        if (number <= lastChannel)
            end(channel(number));
    } else if (number > 0 && number <= quint32(std::numeric_limits<qint32>::max()))
        m_chunkSize = number;
    else
        m_failed = true;
}

void ChunkWriter::write(QByteArray& out, const MessageView& message) const
{
    const auto size = message.payload.size();
    const qsizetype chunks = size / m_chunkSize + 1;
    out.reserve(out.size() + size + qsizetype(longestHeader) + chunks * 5);
    qsizetype at = 0;
    do
        at = writeChunk(out, message, at);
    while (at < size);
}

qsizetype ChunkWriter::writeChunk(QByteArray& out, const MessageView& message, qsizetype at) const
{
    const bool isExtended = message.timestamp >= extended;
    const quint8 channel = channelOf(message.type);
    ByteWriter writer(out);
    if (at == 0) {
        writer.u8(channel);
        writer.u24(isExtended ? extended : message.timestamp);
        writer.u24(quint32(message.payload.size()));
        writer.u8(message.type);
        const quint32 stream = qToLittleEndian(message.stream);
        writer.bytes({reinterpret_cast<const char*>(&stream), sizeof stream});
    } else {
        writer.u8(quint8(SameAll << 6 | channel));
    }
    if (isExtended)
        writer.u32(message.timestamp);
    const qsizetype count = std::min(m_chunkSize, message.payload.size() - at);
    writer.bytes(message.payload.sliced(at, count));
    return at + count;
}

} // namespace rtmp
