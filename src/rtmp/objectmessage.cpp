/*
 * Turns shared-object messages into ObjectMessage values and back. The reader takes the head at
 * once, then runs over the events on a copy of its position to learn their kinds and number, and
 * decodes contents only as next() asks for them. next() draws from one event's content until that
 * is used up and then enters the following one. The writer puts down the same layout and fills in
 * each event's length after its content.
 */
#include "rtmp/objectmessage.h"

namespace rtmp {

namespace {

constexpr quint32 persistentFlag = 2;
// An event of five bytes takes many times as much memory, and everybody who reads the object looks at each.
constexpr size_t mostEvents = 120'000;

void writeEvent(QByteArray& out, const ObjectEvent& event, Encoding encoding)
{
    ByteWriter writer(out);
    writer.u8(event.kind);
    // Kept as an offset, because the array may move its bytes as it grows.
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
        // Here the name is an AMF value, unlike a slot's. The arguments follow without a count;
        // the reader takes them until the content ends.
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
    // Less the four bytes of the length itself: ten bytes of content make the difference 14, and
    // 10 is written.
    qToBigEndian(quint32(out.size() - sizeAt - 4), out.data() + sizeAt);
}

} // namespace

ObjectMessageReader::ObjectMessageReader(const MessageView& message)
    : m_amf(message.payload.size()), m_in(message.payload), m_content({})
{
    if (message.type == Message::Object3)
        m_in.u8(); // always 0
    m_head.object = readName(m_in);
    m_head.version = m_in.u32();
    m_head.persistent = m_in.u32() == persistentFlag;
    m_in.u32();
    // Speaks only of the head. An event that fails later doesn't change it.
    m_isValid = !m_in.failed();
    lookAhead();
}

void ObjectMessageReader::lookAhead()
{
    for (ByteReader in = m_in; in.left() > 0 && m_count < mostEvents; ++m_count) {
        // The mask keeps the shift within the 32 bits of m_kinds. UseSuccess, 11, sets bit 11,
        // where has() looks for it.
        m_kinds |= 1U << (in.u8() & 31);
        in.take(in.u32());
    }
}

bool ObjectMessageReader::next(ObjectEvent& event)
{
    // Content that is left over belongs to another event of the same kind, so a Change that holds
    // two slots is given out as two events.
    while (m_given < mostEvents && (m_content.left() > 0 || enterNext())) {
        event.kind = m_kind;
        read(event);
        if (!m_content.failed()) {
            ++m_given;
            return true;
        }
        event = {}; // of what was half read
    }
    return false;
}

bool ObjectMessageReader::enterNext()
{
    if (m_in.left() == 0)
        return false;
    m_kind = ObjectEvent::Kind(m_in.u8());
    m_content = ByteReader(m_in.take(m_in.u32()));
    return !m_in.failed();
}

void ObjectMessageReader::read(ObjectEvent& event)
{
    switch (event.kind) {
    case ObjectEvent::RequestChange:
    case ObjectEvent::Change:
        event.name = readName(m_content);
        event.value = m_amf.read(m_content);
        break;
    case ObjectEvent::Success:
    case ObjectEvent::Remove:
    case ObjectEvent::RequestRemove:
        event.name = readName(m_content);
        break;
    case ObjectEvent::Message:
        event.name = m_amf.read(m_content).toText();
        event.arguments = m_amf.readAll(m_content);
        break;
    case ObjectEvent::Status:
        event.name = readName(m_content);
        event.value = readName(m_content);
        break;
    case ObjectEvent::Use:
    case ObjectEvent::Release:
    case ObjectEvent::Clear:
    case ObjectEvent::UseSuccess:
        // Anything left here would make next() give out the same event again.
        m_content.take(m_content.left());
        break;
    default:
        m_content.fail();
    }
}

std::optional<ObjectMessage> readObjectMessage(const MessageView& message)
{
    ObjectMessageReader reader(message);
    if (!reader)
        return {};
    ObjectMessage result = reader.head();
    result.events.reserve(reader.count());
    // The event is emptied each time, because read() sets only the fields of its kind and the rest
    // would stay from the one before.
    for (ObjectEvent event; reader.next(event); event = {})
        result.events.push_back(std::move(event));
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
