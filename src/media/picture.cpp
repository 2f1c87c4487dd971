#include "media/picture.h"

#include <algorithm>

namespace media {

void Picture::show(const QImage& image, QSize size)
{
    const QSize before = std::exchange(m_size, size);
    m_image = image;
    emit changed();
    if (m_size != before)
        emit sizeChanged();
}

QSize Picture::wantedSize() const
{
    const auto largest = std::max_element(m_wanted.begin(), m_wanted.end(),
                                          [](QSize a, QSize b) { return a.width() < b.width(); });
    return largest == m_wanted.end() ? QSize() : *largest;
}

void Picture::want(QSize size, const QObject* view) { m_wanted.insert(view, size); }

} // namespace media
