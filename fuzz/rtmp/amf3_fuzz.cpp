#include "rtmp/amf0.h"

// Reads one AMF 3 value, and reads again what is written of it.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    rtmp::ByteReader in({reinterpret_cast<const char*>(data), qsizetype(size)});
    rtmp::AmfBudget budget{qsizetype(size)};
    const Value value = rtmp::Amf3Reader(budget).read(in);
    if (in.failed())
        return 0;
    QByteArray bytes;
    rtmp::writeAmf3(bytes, value);
    rtmp::ByteReader again(bytes);
    rtmp::AmfBudget secondBudget(bytes.size());
    const Value same = rtmp::Amf3Reader(secondBudget).read(again);
    if (again.left() > 0)
        __builtin_trap();
    return 0;
}
