#pragma once

#include "rtmp/bytes.h"

#include <array>
#include <optional>
#include <unordered_map>

namespace rtmp {

struct MessageView;

struct Message
{
    enum Type : quint8 {
        ChunkSize = 1,
        Abort = 2,
        Acknowledgement = 3,
        UserControl = 4,
        WindowSize = 5,
        PeerBandwidth = 6,
        Audio = 8,
        Video = 9,
        Data3 = 15, // the "3" forms carry AMF 3
        Object3 = 16,
        Command3 = 17,
        Data = 18,
        Object = 19,
        Command = 20,
        Aggregate = 22
    };
    Type type = Command;
    quint32 stream = 0;
    quint32 timestamp = 0;
    QByteArray payload;

    operator MessageView() const;
};

// A message whose bytes are somebody else's.
struct MessageView
{
    Message::Type type = Message::Command;
    quint32 stream = 0;
    quint32 timestamp = 0;
    QByteArrayView payload;
};
inline Message::operator MessageView() const { return {type, stream, timestamp, payload}; }

constexpr size_t longestHeader = 18;

// Puts messages together from the chunks in which they come, however the bytes were cut on their way. One
// that came in one piece isn't copied.
class ChunkReader
{
public:
    void add(const QByteArray& bytes);
    const MessageView* next(); // stays until the next call; nothing when more bytes are needed
    bool isUnderWay() const { return m_unfinished > 0; } // a message that isn't complete
    bool failed() const { return m_failed; }             // the stream is beyond repair

    static constexpr qsizetype maxUnfinished = 64 << 20; // bytes announced by messages that are under way

private:
    struct Channel
    {
        // What the last header says.
        Message::Type type = Message::Command;
        quint32 stream = 0;
        quint32 timestamp = 0;
        qsizetype size = 0;

        QByteArray pieces; // of the message that is under way
        qsizetype filled = 0;
        quint32 delta = 0;
        bool isUnderWay = false;
        bool isExtended = false;
    };

    bool readHeader(); // false when bytes are missing, or when it makes no sense
    size_t headerSize(const uchar* header, size_t known);
    bool begin(const uchar* header);
    bool goesOn(const Channel& channel);
    void fill(Channel& channel);
    bool beginMessage(Channel& channel);
    bool complete(Channel& channel);
    void end(Channel& channel);
    void obey(const MessageView& message);
    Channel& channel(quint32 id) { return id < m_channels.size() ? m_channels[id] : m_farChannels[id]; }

    QByteArray m_bytes;
    QByteArrayView m_input; // the same: asking the bytes themselves for one of them could copy them all
    qsizetype m_at = 0;
    std::array<uchar, longestHeader> m_header; // one that came in pieces
    size_t m_headerFilled = 0;

    std::array<Channel, 64> m_channels; // nobody uses more, but all may
    std::unordered_map<quint32, Channel> m_farChannels;
    Channel* m_current = nullptr; // whose chunk is being read, or was last
    bool m_isInChunk = false;
    qsizetype m_chunkLeft = 0;
    int m_goOn = -1; // the header that continues the current channel's message, where it is one byte
    qsizetype m_chunkSize = 128;
    qsizetype m_unfinished = 0;
    MessageView m_message;
    QByteArray m_joined; // the last message that came in several pieces; the next such one takes its room
    bool m_failed = false;
};

// Each message gets a full header: that costs four bytes and spares all rules of compression, which the peers
// read differently.
class ChunkWriter
{
public:
    static constexpr qsizetype largestMessage = 0xffffff;
    void setChunkSize(quint32 size) { m_chunkSize = size; }
    void write(QByteArray& out, const MessageView& message) const;
    // One chunk of a message, from that byte of its payload on. Where the next one begins comes back.
    qsizetype writeChunk(QByteArray& out, const MessageView& message, qsizetype at) const;

private:
    qsizetype m_chunkSize = 128;
};

} // namespace rtmp
