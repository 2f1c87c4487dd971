#include "whiteboard/workspace/remotestrokes.h"

#include "drawing/ratios.h"
#include "drawing/strokes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/slidechanges.h"

using namespace Qt::StringLiterals;

void RemoteStrokes::drawFreehandFromFso(const StoredRecord& record)
{
    if (isGrowing(record)) {
        const QPointF point = pointOf(record);
        if (!isOnPaper(point))
            return;
        if (record.action == "draw"_L1)
            begin(record, point);
        else if (const auto surface = m_surfaces.value(record.uniqueName))
            surface->lineTo(surface->transform().inverted().map(point));
        return;
    }
    const QStringList endings = {u"update"_s, u"add"_s, u"delete"_s, u"done"_s, u"addTimeStamp"_s};
    if (!endings.contains(record.action))
        return;
    if (const auto surface = m_surfaces.take(record.uniqueName))
        remove(*surface);
    m_records.RecognizeShape(record);
}

void RemoteStrokes::drawStored(const StoredRecord& record, const QString& points)
{
    display::NodePtr surface;
    for (const QString& text : points.split(u';')) {
        const QPointF point = convertToPoint(text);
        if (!isOnPaper(point))
            continue;
        if (surface)
            surface->lineTo(point);
        else
            surface = begin(record, point);
    }
    m_stored.insert(record.uniqueName);
}

display::NodePtr RemoteStrokes::begin(const StoredRecord& record, QPointF point)
{
    if (const auto old = m_surfaces.take(record.uniqueName))
        remove(*old);
    m_stored.remove(record.uniqueName);
    const auto surface = std::make_shared<display::Node>(u"dummyFreehand_"_s + record.uniqueName);
    surface->takesInput = false;
    surface->isRestless = true;
    surface->draw(
        display::Ink{{point}, drawing::growingLine(record.type, record.lineSize, record.lineColor)});
    surface->setVisible(m_slides.isOnSlide(record.uniqueName));
    m_canvas.add(surface);
    m_surfaces.insert(record.uniqueName, surface);
    return surface;
}

void RemoteStrokes::remove(display::Node& surface)
{
    if (surface.parent())
        surface.parent()->remove(surface);
}

void RemoteStrokes::clear()
{
    m_stored.clear();
    for (const auto& surface : std::exchange(m_surfaces, {}))
        remove(*surface);
}

void RemoteStrokes::stretch(double across, double down)
{
    for (const auto& [name, surface] : m_surfaces.asKeyValueRange()) {
        if (!m_stored.contains(name))
            surface->setScale(surface->scale().x() * across, surface->scale().y() * down);
    }
}

// Slides have another size on each client, so their strokes tell each point as a part of the slide.
QPointF RemoteStrokes::pointOf(const StoredRecord& record) const
{
    if (!m_canvas.showsSlides())
        return convertToPoint(record.start);
    const QPointF part = convertToPoint(record.shapeRatios.isEmpty() ? u"none"_s : record.shapeRatios);
    return {part.x() * m_canvas.size().width(), part.y() * m_canvas.size().height()};
}
