/*
 * Paints a node into a mouse pointer.
 */
#include "display/cursor.h"

#include "display/painting.h"

#include <QPixmap>

namespace display {

QCursor toCursor(const Node& picture, double pixelRatio)
{
    QPoint hotSpot;
    QPixmap pixmap = QPixmap::fromImage(toImage(picture, pixelRatio, &hotSpot));
    pixmap.setDevicePixelRatio(pixelRatio);
    // From image pixels to the units of QCursor: 30 at a ratio of 2 becomes 15.
    const QPointF spot = QPointF(hotSpot) / pixelRatio;
    return QCursor(pixmap, int(spot.x()), int(spot.y()));
}

} // namespace display
