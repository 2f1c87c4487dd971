#include "rtmp/objectcontent.h"
#include "rtmp/objectmessage.h"

// The first byte chooses between the two forms of the message. What is read is applied, as changes
// and as a first event, and written again.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    if (size == 0)
        return 0;
    const auto type = data[0] & 1 ? rtmp::Message::Object3 : rtmp::Message::Object;
    const QByteArray payload(reinterpret_cast<const char*>(data) + 1, qsizetype(size) - 1);
    const auto message = rtmp::readObjectMessage({type, 0, 0, payload});
    if (!message)
        return 0;
    rtmp::ObjectContent content;
    std::vector<rtmp::SlotChange> changes;
    for (const auto& event : message->events) {
        if (event.kind == rtmp::ObjectEvent::RequestChange)
            content.expect(event.name, event.value);
        content.apply(event, changes);
    }
    if (content.everything().size() != std::size_t(content.slotNames().size()))
        __builtin_trap();
    rtmp::ObjectMessageReader first({type, 0, 0, payload});
    if (content.fill(first).size() != std::size_t(content.slotNames().size()))
        __builtin_trap();
    rtmp::writeObjectMessage(*message, data[0] & 2 ? rtmp::Encoding::Amf3 : rtmp::Encoding::Amf0);
    return 0;
}
