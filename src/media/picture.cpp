#include "media/picture.h"

namespace media {

void Picture::show(const QImage& image)
{
    const QSize before = size();
    m_image = image;
    emit changed();
    if (size() != before)
        emit sizeChanged();
}

} // namespace media
