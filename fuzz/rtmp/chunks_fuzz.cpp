#include "rtmp/chunks.h"

// The first byte says how the rest is cut into pieces.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    if (size == 0)
        return 0;
    const QByteArray bytes(reinterpret_cast<const char*>(data) + 1, qsizetype(size) - 1);
    const qsizetype piece = 1 + data[0];
    rtmp::ChunkReader reader;
    for (qsizetype at = 0; at < bytes.size(); at += piece) {
        reader.add(bytes.mid(at, piece));
        while (const auto* const message = reader.next())
            qChecksum(message->payload); // its bytes must still be there
    }
    return 0;
}
