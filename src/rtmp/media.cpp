#include "rtmp/media.h"

namespace rtmp {

bool isMedia(Message::Type type)
{
    return type == Message::Audio || type == Message::Video || type == Message::Data ||
           type == Message::Data3 || type == Message::Aggregate;
}

Message mediaMessage(const MediaMessage& media, quint32 stream)
{
    return {Message::Type(media.kind), stream, media.timestamp, media.payload};
}

MediaMessage takeMedia(Message& message)
{
    if (message.type == Message::Data3) {
        message.type = Message::Data;
        message.payload.remove(0, 1); // says that AMF 0 follows
    }
    return {MediaMessage::Kind(message.type), message.timestamp, std::move(message.payload)};
}

// Tags as in an FLV file. Their times count from an own start.
std::vector<MediaMessage> readAggregate(const Message& message)
{
    std::vector<MediaMessage> result;
    ByteReader in(message.payload);
    quint32 start = 0;
    while (in.left() > 0) {
        const auto type = Message::Type(in.u8());
        const quint32 size = in.u24();
        quint32 time = in.u24();
        time |= quint32(in.u8()) << 24;
        in.u24(); // a stream that is always 0
        const auto payload = in.take(size);
        in.u32(); // the size again
        if (in.failed())
            break;
        if (result.empty())
            start = time;
        if (type == Message::Audio || type == Message::Video || type == Message::Data)
            result.push_back(
                {MediaMessage::Kind(type), message.timestamp + time - start, payload.toByteArray()});
    }
    return result;
}

} // namespace rtmp
