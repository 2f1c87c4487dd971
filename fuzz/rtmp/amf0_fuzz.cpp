#include "rtmp/amf0.h"

// Reads a message's values, and reads again what is written of them.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    rtmp::ByteReader in({reinterpret_cast<const char*>(data), qsizetype(size)});
    rtmp::AmfReader amf{qsizetype(size)};
    for (const auto& value : amf.readAll(in)) {
        QByteArray bytes;
        rtmp::writeAmf(bytes, value);
        rtmp::ByteReader again(bytes);
        const Value same = rtmp::AmfReader(bytes.size()).read(again);
        if (again.left() > 0)
            __builtin_trap();
    }
    return 0;
}
