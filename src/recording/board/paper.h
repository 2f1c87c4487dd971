#pragma once

#include "recording/documents/eventrecord.h"

#include <QPointF>
#include <QSizeF>

namespace recording {

// What the shapes of a tab lie on. On a slide a record tells places and sizes as parts of it.
struct Paper
{
    QSizeF size{1600, 1600};
    bool isScaled = false;

    QPointF centreOf(const EventRecord& record) const;
    QSizeF sizeOf(const EventRecord& record) const;

    // Of pens and pointers: as it was recorded, and where that is.
    QPointF pointOf(const EventRecord& record) const;
    QPointF toPaper(QPointF recorded) const;

    static QPointF point(const EventRecord& record, const char* x, const char* y); // never very far away
    bool operator==(const Paper&) const = default;
};

} // namespace recording
