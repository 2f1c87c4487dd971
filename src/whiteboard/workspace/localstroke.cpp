#include "whiteboard/workspace/localstroke.h"

#include "drawing/ratios.h"
#include "whiteboard/workspace/autoscroll.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/history.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"

#include <algorithm>

using namespace Qt::StringLiterals;

void LocalStroke::press(QPointF point)
{
    m_giveSpace.cancel();
    m_name = m_canvas.takeUniqueName();
    m_index = m_uses.shapes.indexOf(m_name);
    m_press = m_low = m_high = point;
    arrPointCollection = {m_press};
    m_surface = std::make_shared<display::Node>(u"dummyShape_"_s + m_name);
    m_surface->takesInput = false;
    m_surface->isRestless = true;
    m_surface->draw(
        display::Ink{{m_press}, {double(m_canvas.ShapeLineSize), display::colour(m_canvas.ShapeLineColor)}});
    m_canvas.add(m_surface);

    m_uses.sender.updateAction = u"draw"_s;
    m_uses.sender.updateValue = m_name.section(u'_', 0, 1);
    send(u"draw"_s, m_press);
}

// The first move repeats the press point: peers count on two points of a stroke that has just begun.
void LocalStroke::move(QPointF point)
{
    const QPointF next = arrPointCollection.size() == 1 ? m_press : point;
    widen(next);
    add(next);
}

void LocalStroke::add(QPointF point)
{
    m_surface->lineTo(point);
    arrPointCollection.push_back(point);
    send(u"move"_s, point);
}

void LocalStroke::widen(QPointF point)
{
    m_low = {std::min(m_low.x(), point.x()), std::min(m_low.y(), point.y())};
    m_high = {std::max(m_high.x(), point.x()), std::max(m_high.y(), point.y())};
}

void LocalStroke::release(QPointF last)
{
    const bool isTap = last == m_press && std::all_of(arrPointCollection.begin(), arrPointCollection.end(),
                                                      [this](QPointF other) { return other == m_press; });
    if (isTap) {
        const QPointF dot = m_press + QPointF(1, 1);
        widen(dot);
        add(dot);
    } else if (last != arrPointCollection.back()) {
        // Points are stored as parts of the box: without a side it has no room for where a flick ends.
        if (m_low.x() == m_high.x() || m_low.y() == m_high.y())
            widen(last);
        add(last); // the others have to get it too, or their strokes end earlier
    }
    if (!m_canvas.showsSlides()) {
        m_giveSpace = m_canvas.scheduler().after(
            800ms, [this, low = m_low, high = m_high] { m_uses.autoScroll.giveSpaceToWrite(low, high); });
    }
    if (finish()) {
        m_uses.history.push({.added = {m_name}});
        m_uses.history.stacks.redoCollection.clear();
        m_uses.history.raiseRedoUndoEvents();
    }
}

// The others have seen its beginning. A server knows no other end of a stroke than that it is finished.
void LocalStroke::withdraw()
{
    std::vector<ShapeObjectInfo> gone;
    if (const ShapePtr stroke = finish())
        m_uses.records.remove(stroke, gone);
}

ShapePtr LocalStroke::finish()
{
    const QSizeF size(m_high.x() - m_low.x(), m_high.y() - m_low.y());
    const QPointF centre = QRectF(m_low, size).center();
    m_index = m_uses.shapes.indexOf(m_name); // others may have drawn meanwhile
    ShapeRecord done = record();
    done.start = pointText(m_low);
    done.end = pointText(m_high);
    const QString corners = ratios::generate(done.type, m_low, m_high, {m_canvas.size()}) + ratios::mark;
    done.shapeRatios =
        corners + u':' + pointText(centre) + u':' + pointText({size.width(), size.height()}) + u':';
    m_uses.sender.createShapeFso(u"done"_s, done);

    m_canvas.remove(*m_surface);
    m_surface.reset();
    done.shapeRatios = corners + strokePoints(arrPointCollection, centre, size);
    m_uses.sender.unconfirmed.finished(done);
    m_uses.records.RecognizeShape({done, u"done"_s, Place::unconfirmed});
    return m_uses.shapes.find(m_name);
}

void LocalStroke::send(const QString& action, QPointF point)
{
    ShapeRecord growing = record();
    growing.start = pointText(point);
    if (m_canvas.showsSlides()) {
        const QPointF part(point.x() / m_canvas.size().width(), point.y() / m_canvas.size().height());
        growing.shapeRatios =
            action == "draw"_L1 ? pointText(part) : ratios::chop(part.x()) + u':' + ratios::chop(part.y());
    }
    m_uses.sender.createShapeFso(action, growing, growing.start);
}

ShapeRecord LocalStroke::record() const
{
    ShapeRecord record;
    record.userId = m_canvas.host().userId();
    record.parentId = m_canvas.view().name;
    record.index = m_index;
    record.type = u"freehand"_s;
    record.uniqueName = m_name;
    record.lineSize = m_canvas.ShapeLineSize;
    record.lineColor = m_canvas.ShapeLineColor;
    record.fillColor = m_canvas.ShapeFillColor;
    return record;
}
