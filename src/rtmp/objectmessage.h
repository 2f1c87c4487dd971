#pragma once

#include "rtmp/amf0.h"
#include "rtmp/chunks.h"
#include "rtmp/peer.h"

namespace rtmp {

// Reads a shared object's message event by event, so that the many slots of a first one are looked at once.
// What follows an event that can't be read is left out.
class ObjectMessageReader
{
public:
    explicit ObjectMessageReader(const MessageView& message);
    explicit operator bool() const { return m_isValid; }

    const ObjectMessage& head() const { return m_head; } // without events
    bool has(ObjectEvent::Kind kind) const { return m_kinds >> kind & 1; }
    size_t count() const { return m_count; } // of its events; some peers put several slots into one
    bool next(ObjectEvent& event);           // sets what an event of its kind has

private:
    void lookAhead();
    bool enterNext();
    void read(ObjectEvent& event);

    ObjectMessage m_head;
    AmfReader m_amf;
    ByteReader m_in;      // at the next event
    ByteReader m_content; // of the current one
    ObjectEvent::Kind m_kind = ObjectEvent::Use;
    quint32 m_kinds = 0; // a bit for each that comes
    size_t m_count = 0;
    size_t m_given = 0;
    bool m_isValid = false;
};

// The messages of shared objects as bytes.
std::optional<ObjectMessage> readObjectMessage(const MessageView& message);
Message writeObjectMessage(const ObjectMessage& message, Encoding encoding);

} // namespace rtmp
