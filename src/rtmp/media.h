#pragma once

#include "rtmp/chunks.h"
#include "rtmp/stream.h"

namespace rtmp {

// Media messages between the link and a stream.
bool isMedia(Message::Type type);
// One message, or the several that servers put into one when they play a file.
void forEachMedia(Message& message, const std::function<void(const MediaMessage&)>& function);
Message mediaMessage(const MediaMessage& media, quint32 stream);

} // namespace rtmp
