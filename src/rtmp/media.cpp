#include "rtmp/media.h"

namespace rtmp {

bool isMedia(Message::Type type)
{
    return type == Message::Audio || type == Message::Video || type == Message::Data ||
           type == Message::Data3 || type == Message::Aggregate;
}

namespace {

// Tags as in an FLV file. Their times count from an own start.
void forEachTag(const Message& message, const std::function<void(const MediaMessage&)>& function)
{
    ByteReader in(message.payload);
    std::optional<quint32> start;
    while (in.left() > 0) {
        const auto kind = MediaMessage::Kind(in.u8());
        const quint32 size = in.u24();
        quint32 time = in.u24();
        time |= quint32(in.u8()) << 24;
        in.u24(); // a stream that is always 0
        const auto payload = in.take(size);
        in.u32(); // the size again
        if (in.failed())
            return;
        if (!start)
            start = time;
        if (isMedia(Message::Type(kind)))
            function({kind, message.timestamp + time - *start, payload.toByteArray()});
    }
}

} // namespace

void forEachMedia(Message& message, const std::function<void(const MediaMessage&)>& function)
{
    if (message.type == Message::Aggregate) {
        forEachTag(message, function);
        return;
    }
    if (message.type == Message::Data3) {
        message.type = Message::Data;
        message.payload.remove(0, 1); // says that AMF 0 follows
    }
    function({MediaMessage::Kind(message.type), message.timestamp, std::move(message.payload)});
}

Message mediaMessage(const MediaMessage& media, quint32 stream)
{
    return {Message::Type(media.kind), stream, media.timestamp, media.payload};
}

} // namespace rtmp
