#include "entry/photos.h"

#include "base/schedulerworker.h"

#include <QPainter>

namespace {

constexpr QSizeF size(48, 48); // in a row
constexpr qint64 budget = 16 << 20;

QImage onWhite(const QImage& image)
{
    QImage photo(image.size(), QImage::Format_RGB32);
    photo.fill(Qt::white);
    QPainter(&photo).drawImage(0, 0, image);
    return photo;
}

} // namespace

Photos::Photos(const Platform& platform)
    : m_cache(platform.scheduler, platform.http, {}, workerFor(platform.scheduler), budget)
{
    m_cache.on<PictureLoaded>(this, [this](const PictureLoaded& event) { show(event.address); });
}

media::Picture* Photos::of(const QString& address)
{
    media::Picture*& photo = m_photos[address];
    if (!photo) {
        photo = new media::Picture;
        photo->setParent(this); // else the view that asks would own it
        show(address);
    }
    return photo;
}

void Photos::show(const QString& address)
{
    if (const QImage image = m_cache.find(address, size); !image.isNull())
        m_photos.value(address)->show(onWhite(image));
}
