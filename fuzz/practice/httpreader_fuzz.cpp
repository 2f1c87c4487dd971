#include "practice/program/httpreader.h"

// The bytes arrive in two pieces, because requests are cut anywhere.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    const QByteArray bytes(reinterpret_cast<const char*>(data), qsizetype(size));
    practice::HttpReader reader;
    for (const QByteArray& piece : {bytes.left(bytes.size() / 2), bytes.mid(bytes.size() / 2)}) {
        reader.add(piece);
        while (reader.next()) {
        }
    }
    return 0;
}
