#include "whiteboard/shapes/contentshape.h"

#include "whiteboard/shapes/picturecache.h"
#include "whiteboard/workspace/ratios.h"

bool isMovie(QStringView ratios) { return ratios::field(ratios, 4).contains(u".swf"); }

void ContentShape::readRatios() { contentPath = ratios::field(shapeInfo->shapeRatios, 4).toString(); }

void ContentShape::DrawShape()
{
    PictureCache* cache = context()->dicBitmaps.get();
    if (contentPath.isEmpty())
        return;
    const bool movie = isMovie(shapeInfo->shapeRatios);
    if (const QImage image = cache && !movie ? cache->find(contentPath) : QImage(); !image.isNull()) {
        cache->off(m_loading);
        clearDrawing();
        draw(stretched(image));
        return;
    }
    drawPlaceholder();
    if (!cache || movie)
        return;
    cache->on<PictureLoaded>(m_loading, [this](const PictureLoaded& loaded) {
        if (loaded.address == contentPath)
            DrawShape();
    });
    cache->load(contentPath);
}

void ContentShape::drawPlaceholder()
{
    QPainterPath edge;
    edge.addRect(box());
    draw(display::Figure{edge, display::Line{1, Qt::black, Qt::FlatCap, Qt::MiterJoin},
                         display::colour(0xFFFFFF, 0)});
}
