#include "rtmp/media.h"

#include "rtmp/amf0.h"

namespace rtmp {

bool isMedia(Message::Type type)
{
    return type == Message::Audio || type == Message::Video || type == Message::Data ||
           type == Message::Data3 || type == Message::Aggregate;
}

MessageView messageView(const MediaView& media, quint32 stream)
{
    return {Message::Type(media.kind), stream, media.timestamp, media.payload};
}

MediaView mediaView(const MessageView& message)
{
    if (message.type != Message::Data3)
        return {MediaMessage::Kind(message.type), message.timestamp, message.payload};
    const qsizetype form = std::min<qsizetype>(message.payload.size(), 1); // says that AMF 0 follows
    return {MediaMessage::Data, message.timestamp, message.payload.sliced(form)};
}

// Tags as in an FLV file. Their times count from an own start.
std::vector<MediaView> readAggregate(const MessageView& message)
{
    std::vector<MediaView> result;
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
            result.push_back({MediaMessage::Kind(type), message.timestamp + time - start, payload});
    }
    return result;
}

std::optional<DataCall> readData(QByteArrayView payload)
{
    ByteReader in(payload);
    AmfReader amf(AmfBudget::withoutGain(payload.size()));
    DataCall call{amf.read(in).toText()};
    call.arguments = amf.readAll(in);
    return in.failed() ? std::nullopt : std::optional(std::move(call));
}

QByteArray writeData(const DataCall& call)
{
    QByteArray payload;
    writeAmf(payload, call.handler);
    for (const auto& argument : call.arguments)
        writeAmf(payload, argument);
    return payload;
}

} // namespace rtmp
