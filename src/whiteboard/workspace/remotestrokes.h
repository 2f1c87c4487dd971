#pragma once

#include "display/node.h"
#include "drawing/shaperecord.h"

class Canvas;
class Records;
class SlideChanges;

// Strokes that others are drawing. Each of their points makes one more segment; the shape is built when the
// stroke is finished.
class RemoteStrokes
{
public:
    RemoteStrokes(Canvas& canvas, Records& records, const SlideChanges& slides)
        : m_canvas(canvas), m_records(records), m_slides(slides)
    {}

    void drawFreehandFromFso(const StoredRecord& record);
    bool shows(const QString& uniqueName) const { return m_surfaces.contains(uniqueName); } // growing
    void drawStored(const StoredRecord& record, const QString& points); // as it stands for who comes later
    void stretch(double across, double down);                           // with the board
    void clear();

private:
    display::NodePtr begin(const StoredRecord& record, QPointF point);
    static void remove(display::Node& surface);
    QPointF pointOf(const StoredRecord& record) const; // not finite when there is none

    Canvas& m_canvas;
    Records& m_records;
    const SlideChanges& m_slides;
    QHash<QString, display::NodePtr> m_surfaces; // by the stroke's unique name
    QSet<QString> m_stored; // of them, in pixels of the slide, which may still be to come
};
