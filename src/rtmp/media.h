#pragma once

#include "rtmp/chunks.h"
#include "rtmp/stream.h"

namespace rtmp {

// Media messages between the link and a stream, their bytes where they are.
bool isMedia(Message::Type type);
MessageView messageView(const MediaView& media, quint32 stream);
MediaView mediaView(const MessageView& message);
std::vector<MediaView> readAggregate(const MessageView& message); // as servers send files

// A data message, read: a handler's name and what it is given.
struct DataCall
{
    QString handler;
    ValueList arguments;
};
std::optional<DataCall> readData(QByteArrayView payload);
QByteArray writeData(const DataCall& call);

} // namespace rtmp
