#pragma once

#include "rtmp/bytes.h"
#include "rtmp/stream.h"

// The messages of an FLV file, as other people's programs write it.
inline std::vector<rtmp::MediaMessage> messagesOfFlv(const QByteArray& file)
{
    rtmp::ByteReader in(file);
    in.take(13);
    std::vector<rtmp::MediaMessage> messages;
    while (in.left() > 0) {
        rtmp::MediaMessage message{rtmp::MediaMessage::Kind(in.u8())};
        const quint32 size = in.u24();
        message.timestamp = in.u24();
        in.u32();
        message.payload = in.take(size).toByteArray();
        in.u32();
        messages.push_back(message);
    }
    return messages;
}
