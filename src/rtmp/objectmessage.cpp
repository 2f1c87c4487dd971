#include "rtmp/objectmessage.h"

namespace rtmp {

namespace {

constexpr quint32 persistentFlag = 2;
constexpr size_t mostEvents = 500'000; // an event of five bytes takes many times as much memory

void readEvents(ObjectEvent::Kind kind, ByteReader in, AmfReader& amf, std::vector<ObjectEvent>& events)
{
    do {
        ObjectEvent event{kind};
        switch (kind) {
        case ObjectEvent::RequestChange:
        case ObjectEvent::Change:
            event.name = readName(in);
            event.value = amf.read(in);
            break;
        case ObjectEvent::Success:
        case ObjectEvent::Remove:
        case ObjectEvent::RequestRemove:
            event.name = readName(in);
            break;
        case ObjectEvent::Message:
            event.name = amf.read(in).toText();
            event.arguments = amf.readAll(in);
            break;
        case ObjectEvent::Status:
            event.name = readName(in);
            event.value = readName(in);
            break;
        case ObjectEvent::Use:
        case ObjectEvent::Release:
        case ObjectEvent::Clear:
        case ObjectEvent::UseSuccess:
            in.take(in.left());
            break;
        default:
            return;
        }
        if (in.failed())
            return;
        events.push_back(std::move(event));
    } while (in.left() > 0 && events.size() < mostEvents); // some peers put several slots into one event
}

void writeEvent(QByteArray& out, const ObjectEvent& event, Encoding encoding)
{
    ByteWriter writer(out);
    writer.u8(event.kind);
    const auto sizeAt = out.size();
    writer.u32(0);
    switch (event.kind) {
    case ObjectEvent::RequestChange:
    case ObjectEvent::Change:
        writeName(out, event.name);
        writeAmf(out, event.value, encoding);
        break;
    case ObjectEvent::Success:
    case ObjectEvent::Remove:
    case ObjectEvent::RequestRemove:
        writeName(out, event.name);
        break;
    case ObjectEvent::Message:
        writeAmf(out, event.name);
        for (const auto& argument : event.arguments)
            writeAmf(out, argument, encoding);
        break;
    case ObjectEvent::Status:
        writeName(out, event.name);
        writeName(out, event.value.toText());
        break;
    default:
        break;
    }
    qToBigEndian(quint32(out.size() - sizeAt - 4), out.data() + sizeAt);
}

} // namespace

std::optional<ObjectMessage> readObjectMessage(const Message& message)
{
    ByteReader in(message.payload);
    if (message.type == Message::Object3)
        in.u8(); // always 0
    ObjectMessage result;
    result.object = readName(in);
    result.version = in.u32();
    result.persistent = in.u32() == persistentFlag;
    in.u32();
    if (in.failed())
        return {};
    AmfReader amf(message.payload.size());
    while (in.left() > 0 && result.events.size() < mostEvents) {
        const auto kind = ObjectEvent::Kind(in.u8());
        const auto content = in.take(in.u32());
        if (in.failed())
            break;
        readEvents(kind, ByteReader(content), amf, result.events);
    }
    return result;
}

Message writeObjectMessage(const ObjectMessage& message, Encoding encoding)
{
    const bool isAmf3 = encoding == Encoding::Amf3;
    Message result{isAmf3 ? Message::Object3 : Message::Object};
    ByteWriter writer(result.payload);
    if (isAmf3)
        writer.u8(0);
    writeName(result.payload, message.object);
    writer.u32(message.version);
    writer.u32(message.persistent ? persistentFlag : 0);
    writer.u32(0);
    for (const auto& event : message.events)
        writeEvent(result.payload, event, encoding);
    return result;
}

} // namespace rtmp
