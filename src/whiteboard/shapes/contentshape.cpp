#include "whiteboard/shapes/contentshape.h"

#include "whiteboard/shapes/picturecache.h"
#include "whiteboard/workspace/ratios.h"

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
        draw(stretched(image));
        return;
    }
    drawPlaceholder();
    if (!cache)
        return;
    cache->on<PictureLoaded>(m_loading, [this, address](const PictureLoaded& loaded) {
        if (loaded.address == address)
            DrawShape();
    });
    cache->load(address);
}

void ContentShape::drawPlaceholder()
{
    QPainterPath edge;
    edge.addRect(box());
    draw(display::Figure{edge, display::Line{1, Qt::black, Qt::FlatCap, Qt::MiterJoin},
                         display::colour(0xFFFFFF, 0)});
    if (rules().isMovie) {
        constexpr double margin = 6;
        QFont font;
        font.setPixelSize(14);
        const QRectF room = box().normalized().adjusted(margin, margin, -margin, -margin);
        draw(display::Label{contentPath().section(u'/', -1).left(100), room, font, Qt::black});
    }
}
