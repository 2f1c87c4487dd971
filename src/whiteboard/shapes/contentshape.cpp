#include "whiteboard/shapes/contentshape.h"

#include "drawing/picturecache.h"
#include "drawing/pictures.h"
#include "drawing/ratios.h"

QString ContentShape::contentPath() const { return ratios::field(shapeInfo->shapeRatios, 4).toString(); }

void ContentShape::DrawShape()
{
    const QString address = contentPath();
    if (address.isEmpty())
        return;
    PictureCache* cache = rules().isMovie ? nullptr : context()->dicBitmaps.get();
    if (const QImage image = cache ? cache->find(address) : QImage(); !image.isNull()) {
        cache->off(m_loading);
        clearDrawing();
        draw(drawing::stretched(image, box()));
        return;
    }
    draw(drawing::placeholder(box()));
    if (rules().isMovie)
        drawMovieName();
    if (!cache)
        return;
    cache->on<PictureLoaded>(m_loading, [this, address](const PictureLoaded& loaded) {
        if (loaded.address == address)
            DrawShape();
    });
    cache->load(address);
}

void ContentShape::drawMovieName()
{
    constexpr double margin = 6;
    QFont font;
    font.setPixelSize(14);
    const QRectF room = box().normalized().adjusted(margin, margin, -margin, -margin);
    draw(display::Label{contentPath().section(u'/', -1).left(100), room, font, Qt::black});
}
