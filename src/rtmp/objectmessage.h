#pragma once

#include "rtmp/amf0.h"
#include "rtmp/chunks.h"
#include "rtmp/peer.h"

namespace rtmp {

// The messages of shared objects as bytes. Events that can't be read are left out.
std::optional<ObjectMessage> readObjectMessage(const Message& message);
Message writeObjectMessage(const ObjectMessage& message, Encoding encoding);

} // namespace rtmp
