#pragma once

#include "rtmp/chunks.h"
#include "rtmp/stream.h"

namespace rtmp {

// Media messages between the link and a stream.
bool isMedia(Message::Type type);
Message mediaMessage(const MediaMessage& media, quint32 stream);

MediaMessage takeMedia(Message& message);
std::vector<MediaMessage> readAggregate(const Message& message); // as servers send files

} // namespace rtmp
