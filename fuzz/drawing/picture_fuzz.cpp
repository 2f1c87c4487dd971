#include "drawing/picturefile.h"
#include "drawing/pictureparts.h"

// Any file that a picture's address leads to.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const QByteArray file(reinterpret_cast<const char*>(data), qsizetype(size));
    const QByteArray picture = drawing::withoutRemarks(file);
    if (picture.size() > file.size() || drawing::withoutRemarks(picture) != picture)
        abort(); // something was left
    drawing::sizeOf(file);
    return 0;
}
