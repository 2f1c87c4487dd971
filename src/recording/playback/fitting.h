#pragma once

#include <QRectF>
#include <algorithm>

namespace recording {

// The whole of something that lay elsewhere on a larger screen, smaller where there is no room for it.
inline QRectF fitted(QRectF box, const QSizeF& room)
{
    if (room.isEmpty())
        return box; // nobody sees it yet
    if (box.width() > room.width() || box.height() > room.height())
        box.setSize(box.size().scaled(room, Qt::KeepAspectRatio));
    box.moveTopLeft({std::clamp(box.x(), 0.0, room.width() - box.width()),
                     std::clamp(box.y(), 0.0, room.height() - box.height())});
    return box;
}

} // namespace recording
