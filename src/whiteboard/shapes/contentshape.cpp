/*
 * Draws a shape's picture, or for a movie a placeholder with its name. What the cache has is drawn
 * at once, and the handler draws again when that address is loaded.
 */
#include "whiteboard/shapes/contentshape.h"

#include "base/writing.h"
#include "drawing/picturecache.h"
#include "drawing/pictures.h"
#include "drawing/ratios.h"

QString ContentShape::contentPath() const { return ratios::field(shapeInfo->shapeRatios, 4).toString(); }

void ContentShape::DrawShape()
{
    const QString address = contentPath();
    if (address.isEmpty())
        return;
    PictureCache* const cache = rules().isMovie ? nullptr : context()->dicBitmaps.get();
    if (cache) {
        cache->on<PictureLoaded>(m_loading, [this, address](const PictureLoaded& loaded) {
            if (loaded.address == address)
                drawPicture(context()->dicBitmaps->find(address, box().normalized().size()));
        });
    }
    drawPicture(cache ? cache->find(address, box().normalized().size()) : QImage());
    // Must follow drawPicture(), which clears the drawing.
    if (rules().isMovie)
        drawMovieName();
}

void ContentShape::drawPicture(const QImage& image)
{
    clearDrawing();
    if (image.isNull())
        draw(drawing::placeholder(box()));
    else
        draw(drawing::stretched(image, box()));
}

void ContentShape::drawMovieName()
{
    constexpr double margin = 6;
    QFont font;
    font.setPixelSize(14);
    // A box may have negative sides; without normalized() the margins would enlarge it, a width of
    // -100 becoming -112.
    const QRectF room = box().normalized().adjusted(margin, margin, -margin, -margin);
    draw(display::Label{readName(contentPath().section(u'/', -1)).left(100), room, font, Qt::black});
}
