#include "whiteboard/workspace/gestures.h"

#include "drawing/ratios.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/localstroke.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/remotepointers.h"
#include "whiteboard/workspace/selection.h"
#include "whiteboard/workspace/shapeedits.h"

#include <QRandomGenerator>

using namespace Qt::StringLiterals;

namespace {

constexpr QPointF nowhere(-1, -1); // where a pointer is that is hidden

} // namespace

Gestures::Gestures(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses)
{
    canvas.on<display::PointerPressed>(
        m_life, [this](const display::PointerPressed& event) { mouseDownWorkSpace(event); });
    canvas.on<display::PointerMoved>(
        m_life, [this](const display::PointerMoved& event) { mouseMoveWorkSpace(event); });
    canvas.on<display::PointerReleased>(m_life, [this](const display::PointerReleased& event) {
        m_now = m_canvas.fromRoot(event.point);
        mouseUpWorkSpace();
    });
    canvas.on<display::PointerWithdrawn>(m_life, [this] { withdraw(); });
    canvas.on<display::WheelTurned>(m_life, [this] { // the board runs away under what is dragged over it
        if (!m_uses.stroke.isDrawing() && !m_marquee)
            m_uses.edits.restoreState();
    });
    canvas.on<display::RolledOver>(m_life, [this] { mouseRollOverWorkSpace(); });
    canvas.on<display::RolledOut>(m_life, [this](const display::RolledOut& event) {
        m_now = m_canvas.fromRoot(event.pointer.point());
        mouseRollOutWorkSpace();
    });
}

bool Gestures::hasTool(QLatin1StringView tool) const { return m_canvas.shapeContext().ShapeToDraw == tool; }

void Gestures::mouseDownWorkSpace(const display::PointerPressed& event)
{
    m_canvas.raise<MouseDownEvt>();
    m_canvas.shapeContext().textBeingEdited = false; // its box may have gone with the caret in it
    m_tookShape = std::exchange(m_uses.selection.shapeClicked, false);
    m_uses.stroke.forget();
    if (hasTool("handstop"_L1) || !m_canvas.host().HasWrittingControl())
        return; // the view scrolls
    event.stop();
    m_press = m_now = m_canvas.fromRoot(event.point);
    m_byTouch = event.touch;
    m_canvas.shapeContext().iAmDoingSomething = true;
    if (hasTool("freehand"_L1)) {
        m_uses.stroke.press(m_press);
    } else if (hasTool("pointer"_L1)) {
        m_uses.pointers.showPointerPosition(m_press);
        sendPointer(m_press, m_press + QPointF(10, 10), QRandomGenerator::global()->bounded(1, 101));
        // The first record of a pointer shows nothing. A mouse moves on at once, a finger doesn't.
        pointSoon();
    } else if (!m_tookShape) {
        m_uses.selection.clear();
        beginMarquee();
    } else if (hasTool("del"_L1)) {
        beginMarquee();
    }
}

void Gestures::mouseMoveWorkSpace(const display::PointerMoved& event)
{
    m_now = m_canvas.fromRoot(event.point);
    if (m_uses.stroke.isDrawing()) {
        m_uses.stroke.move(m_now);
    } else if (m_marquee) {
        drawMarquee();
    } else if (hasTool("pointer"_L1)) {
        // Beside the paper there is nothing to point at, and a pressed finger may go there.
        if (m_isHovered && m_canvas.host().HasWrittingControl())
            movePointer();
    } else {
        return;
    }
    event.stop();
}

void Gestures::mouseUpWorkSpace()
{
    m_pointerMoves = 0;
    m_canvas.shapeContext().iAmDoingSomething = false;
    if (m_uses.stroke.isDrawing())
        m_uses.stroke.release(m_now);
    else if (m_marquee)
        endMarquee();
    m_uses.shapes.letGo();
}

void Gestures::finish()
{
    if (m_uses.stroke.isDrawing() || m_marquee)
        mouseUpWorkSpace();
}

// The user's hand was on the shapes with the tool before.
void Gestures::toolChange()
{
    m_canvas.childrenTakeInput = hasTool("select"_L1) || hasTool("del"_L1);
    finish();
    if (m_isPointing)
        hidePointer();
    m_uses.edits.restoreState();
    m_uses.selection.clear();
    m_canvas.shapeContext().cursors.cursorName = m_canvas.shapeContext().ShapeToDraw;
    if (m_isHovered)
        mouseRollOverWorkSpace(); // the mouse shows another tool now
}

void Gestures::end()
{
    toolChange();
    m_uses.stroke.forget();
}

void Gestures::beginMarquee()
{
    m_marquee = std::make_shared<display::Node>(u"dummyShape_marquee"_s);
    m_marquee->takesInput = false;
    m_marquee->isRestless = true;
    m_canvas.add(m_marquee);
}

void Gestures::drawMarquee()
{
    const bool deletes = hasTool("del"_L1);
    QPainterPath frame;
    frame.addRect(QRectF(m_press, m_now).normalized());
    m_marquee->clearDrawing();
    m_marquee->draw(display::Figure{
        frame,
        display::Line{2, display::colour(deletes ? 0xFF0000 : 0x0000FF, 0.4), Qt::FlatCap, Qt::MiterJoin},
        display::colour(deletes ? 0xFF9999 : 0x9999FF, 0.3)});
}

// A tap beside all shapes catches what lies within a small square from there.
void Gestures::endMarquee()
{
    constexpr double defaultShapeSize = 50;
    constexpr double smallest = 10;
    dropMarquee();
    QRectF frame = QRectF(m_press, m_now).normalized();
    if (!m_tookShape && (frame.width() == 0 || frame.height() == 0))
        frame = {m_press, QSizeF(defaultShapeSize, defaultShapeSize)};
    if (frame.width() <= smallest || frame.height() <= smallest)
        return;
    const std::vector<ShapePtr> caught = shapesIn(frame);
    if (hasTool("del"_L1)) {
        m_uses.edits.remove(caught);
        return;
    }
    QStringList names;
    for (const ShapePtr& shape : caught)
        names.append(shape->name());
    m_uses.selection.select(names);
}

std::vector<ShapePtr> Gestures::shapesIn(const QRectF& frame) const
{
    std::vector<ShapePtr> caught;
    const auto holds = [&](const SharedPoint& point) {
        return point->x() >= frame.left() && point->x() <= frame.right() && point->y() >= frame.top() &&
               point->y() <= frame.bottom();
    };
    for (const ShapePtr& shape : m_uses.shapes.onCanvas()) {
        const ShapeObjectInfo& info = *shape->shapeInfo;
        const bool isMark = info.shapeType == "hl"_L1 || info.shapeType == "eraser"_L1;
        if (info.shapeType == "textLanguage"_L1)
            continue; // it could not show that it is selected
        if (shape->isVisible() && !(m_canvas.showsSlides() && isMark) && holds(info.startPoint) &&
            holds(info.endPoint))
            caught.push_back(shape);
    }
    return caught;
}

void Gestures::sendPointer(QPointF start, QPointF end, quint32 index)
{
    m_isPointing = start != nowhere;
    ShapeRecord record;
    record.userId = m_canvas.host().userId();
    record.parentId = m_canvas.view().name;
    record.index = index;
    record.type = record.uniqueName = u"pointer"_s;
    record.start = pointText(start);
    record.end = pointText(end);
    if (m_canvas.showsSlides() && m_isPointing) {
        record.shapeRatios = ratios::chop(start.x() / m_canvas.size().width()) + u':' +
                             ratios::chop(start.y() / m_canvas.size().height());
    }
    record.lineSize = m_canvas.ShapeLineSize;
    record.lineColor = m_canvas.ShapeLineColor;
    record.fillColor = m_canvas.shapeContext().cursors.defaultUserColor;
    m_uses.sender.createShapeFso(u"pmove"_s, record);
}

// The others get every eighth place on its way, and the one where it comes to rest.
void Gestures::movePointer()
{
    if (m_pointerMoves++ < 8) {
        pointSoon();
        return;
    }
    m_pointerMoves = 1;
    m_pointAgain.cancel();
    sendPointer(m_now, m_now + QPointF(10, 10), 0);
}

void Gestures::pointSoon()
{
    m_pointAgain =
        m_canvas.scheduler().after(100ms, [this, at = m_now] { sendPointer(at, at + QPointF(10, 10), 0); });
}

void Gestures::hidePointer()
{
    m_pointAgain.cancel();
    sendPointer(nowhere, {10, 10}, 0);
}

void Gestures::mouseRollOverWorkSpace()
{
    m_isHovered = true;
    const ShapeContext& context = m_canvas.shapeContext();
    if (context.showCursor)
        context.showCursor(hasTool("select"_L1) ? nullptr : context.cursors.picture());
}

void Gestures::mouseRollOutWorkSpace()
{
    m_isHovered = false;
    finish();
    const ShapeContext& context = m_canvas.shapeContext();
    if (context.showCursor)
        context.showCursor(nullptr);
    // A finger leaves the board with every tap, and nobody could follow an arrow that flashes up.
    if (hasTool("pointer"_L1) && !m_byTouch && m_canvas.host().HasWrittingControl())
        hidePointer();
}

void Gestures::dropMarquee()
{
    if (const display::NodePtr marquee = std::exchange(m_marquee, nullptr); marquee && marquee->parent())
        m_canvas.remove(*marquee);
}

void Gestures::withdraw()
{
    if (m_uses.stroke.isDrawing())
        m_uses.stroke.withdraw();
    dropMarquee();
    m_uses.edits.restoreState();
}

void Gestures::escape()
{
    dropMarquee();
    m_uses.edits.restoreState();
    m_canvas.shapeContext().ShapeToDraw = u"select"_s;
    toolChange();
    m_canvas.raise<WbToolChange>();
}
