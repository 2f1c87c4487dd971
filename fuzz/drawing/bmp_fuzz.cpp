#include "drawing/bmp.h"

// Any file that a picture's address leads to.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const QImage image = readBmp(QByteArray(reinterpret_cast<const char*>(data), qsizetype(size)));
    if (!image.isNull() && qsizetype(image.width()) * image.height() * 3 > qsizetype(size))
        abort(); // more pixels than the file holds
    return 0;
}
