#include "whiteboard/shapes/shapesouttercontainer.h"

#include "base/numbers.h"
#include "drawing/ratios.h"
#include "drawing/strokes.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr auto releaseReport = 50ms;
constexpr auto blurTime = 1000ms;
constexpr double blurRadius = 4;
constexpr QPointF sizeOfUnknown(50, 50); // of a movie that was placed before its file was there

// Records come from peers, and painting far outside the board costs time and precision.
void clampToBoard(QPointF& point, QPointF ifUnknown)
{
    const auto clamped = [](double value, double other) {
        return std::isnan(value) ? other : std::clamp(value, -farAway, farAway);
    };
    point = {clamped(point.x(), ifUnknown.x()), clamped(point.y(), ifUnknown.y())};
}

double whole(double value) { return std::isfinite(value) ? std::trunc(value) : 0; }

// A corner is reckoned from the centre of its box, which can miss the whole pixel by a rounding error.
QPoint wholePixels(QPointF point)
{
    constexpr double fine = 1e6;
    return {clampToInt(std::round(point.x() * fine) / fine), clampToInt(std::round(point.y() * fine) / fine)};
}

// Back to the place that the record tells, or to the last one when there are fewer siblings now.
void putBack(display::Node& node, ShapeObjectInfo& info)
{
    const int last = node.parent()->childCount() - 1;
    if (!(info.currentIndex >= 0 && info.currentIndex <= last))
        info.currentIndex = last;
    node.moveTo(int(info.currentIndex));
}

void bringToTop(display::Node& node, ShapeObjectInfo& info)
{
    info.currentIndex = node.parent()->indexOf(node);
    node.moveTo(node.parent()->childCount() - 1);
}

} // namespace

ShapesOutterContainer::ShapesOutterContainer(std::shared_ptr<ShapeContext> context)
    : m_context(std::move(context))
{
    childrenTakeInput = false;
    on<display::PointerPressed>(m_life,
                                [this](const display::PointerPressed& event) { mouseDownShape(event); });
    on<display::PointerMoved>(m_life, [this] {
        if (m_reportsDrag)
            localUpdateShapeInfo();
    });
    on<display::PointerReleased>(m_life, [this] { mouseUpShape(); });
    on<display::RolledOver>(m_life, [this] { rollOver(); });
    on<display::RolledOut>(m_life, [this] { rollOut(); });
}

void ShapesOutterContainer::PrepareShape(const QString& parentId, double currentIndex,
                                         const QString& uniqueName, const SharedPoint& startPoint,
                                         const SharedPoint& endPoint, const QString& ratios, double rotation,
                                         double lineSize, double lineColor, double fillColor, double alpha,
                                         const QString& groupName)
{
    setName(uniqueName);
    clampToBoard(*startPoint, {});
    clampToBoard(*endPoint, *startPoint + sizeOfUnknown);
    ShapeObjectInfo& info = *shapeInfo;
    info.shapeUniqueName = uniqueName;
    info.startPoint = startPoint;
    info.endPoint = endPoint;
    info.shapeRatios = ratios;
    info.parentId = parentId;
    info.currentIndex = currentIndex;
    info.groupName = groupName;
    info.rotationAngle = whole(rotation);
    info.shapeFillColor = fillColor;
    info.shapeLineColor = lineColor;
    info.shapeLineSize = std::max(whole(lineSize), 0.0);
    info.shapeAlpha = fillColor == -1 && !rules().opaque ? 0 : 1;

    if (rules().needsSize) {
        if (endPoint->x() == startPoint->x())
            endPoint->rx() += 1;
        if (endPoint->y() == startPoint->y())
            endPoint->ry() += 1;
    }
    shapeWidth = endPoint->x() - startPoint->x();
    shapeHeight = endPoint->y() - startPoint->y();
    setRotation(info.rotationAngle);
    setPosition((*startPoint + *endPoint) / 2);

    info.shapeType = type();
    ratioX = ratios::proportion(info.shapeType, ratios, 4);
    ratioY = ratios::proportion(info.shapeType, ratios, 5);
    DefineAnchorPoints();
    DrawShape();
    oldInfo = std::make_shared<ShapeObjectInfo>(info.copy());
    prepared(alpha);
}

void ShapesOutterContainer::DefineAnchorPoints()
{
    shapeInFocus = comesUpSelected();
    if (shapeInFocus)
        frame()->setVisible(true);
}

bool ShapesOutterContainer::comesUpSelected() const
{
    return m_context->ShapeToDraw == "select"_L1 && !m_context->grouping && !m_context->addingFromFso &&
           !group() && rules().hasFrame;
}

display::NodePtr ShapesOutterContainer::frame()
{
    const QString name = u"outerBorder"_s;
    if (const auto made = child(name))
        return made;
    QPainterPath edge;
    edge.addRect(box());
    const auto frame = std::make_shared<display::Node>(name);
    frame->draw(
        display::Figure{edge, display::Line{1, display::colour(0x999999, 0.5), Qt::FlatCap, Qt::MiterJoin}});
    frame->setVisible(false);
    insert(0, frame);
    return frame;
}

void ShapesOutterContainer::showAnchors()
{
    if (!group()) {
        if (rules().hasFrame)
            frame()->setVisible(true);
        shapeInFocus = true;
    }
    childrenTakeInput = true;
}

void ShapesOutterContainer::hideAnchors()
{
    shapeInFocus = false;
    childrenTakeInput = false;
    if (const auto made = child(u"outerBorder"_s))
        made->setVisible(false);
}

drawing::Look ShapesOutterContainer::look() const
{
    const ShapeObjectInfo& info = *shapeInfo;
    const display::Line line{std::min(info.shapeLineSize, drawing::widestLine),
                             display::colour(info.shapeLineColor, info.shapeLineColor == -1 ? 0 : 1),
                             Qt::RoundCap, Qt::MiterJoin};
    return {line, info.shapeAlpha != 0 ? display::colour(info.shapeFillColor, info.shapeAlpha)
                                       : display::colour(0xFFFFFF, 0)};
}

void ShapesOutterContainer::drawAll(const drawing::Operations& operations)
{
    for (const display::Operation& operation : operations)
        draw(operation);
}

std::shared_ptr<ShapesOutterContainer> ShapesOutterContainer::group() const
{
    return parent() ? std::dynamic_pointer_cast<ShapesOutterContainer>(parent()->shared_from_this())
                    : nullptr;
}

void ShapesOutterContainer::ignorePresses()
{
    off<display::PointerPressed>(m_life);
    off<display::PointerMoved>(m_life);
    off<display::PointerReleased>(m_life);
}

void ShapesOutterContainer::mouseDownShape(const display::PointerPressed& event)
{
    if (!m_context->HasWrittingControl())
        return;
    m_context->iAmDoingSomething = true;
    m_context->controlPressed = event.pointer.modifiers & Qt::ControlModifier;
    if (m_context->ShapeToDraw == "del"_L1) {
        raise(ShapeSelected{{*this}});
    } else if (m_context->ShapeToDraw == "select"_L1 && parent()) {
        takeUp(event.pointer);
        raise(ShapeSelected{{*this}});
    }
}

void ShapesOutterContainer::takeUp(display::PointerDispatcher& pointer)
{
    m_pressed = true;
    disarm(); // the tool may have changed with the pointer still here
    if (const auto holder = group(); holder && holder->parent()) {
        bringToTop(*holder, *holder->shapeInfo);
        bringToTop(*this, *shapeInfo);
        m_draggedGroup = true;
        pointer.drag(holder);
        return;
    }
    bringToTop(*this, *shapeInfo);
    if (!rules().canMove)
        return;
    m_reportsDrag = m_context->clusterSelected;
    pointer.drag(shared_from_this());
    setOpacity(0.5);
}

void ShapesOutterContainer::mouseUpShape()
{
    m_clusterStarted = false;
    m_context->iAmDoingSomething = false;
    if (m_context->ShapeToDraw == "select"_L1) {
        // The canvas may replace this shape while it hears of the update. The shape that it replaced still
        // reports its release, and until then nobody else holds it.
        const auto self = std::static_pointer_cast<ShapesOutterContainer>(shared_from_this());
        m_releasing =
            m_context->scheduler.after(releaseReport, [self] { self->raise(ShapeReleased{{*self}}); });
    }
    if (std::exchange(m_pressed, false)) // with whatever tool the other hand has taken meanwhile
        putDown();
}

void ShapesOutterContainer::giveUpDrag()
{
    const auto goBack = [](ShapesOutterContainer& shape) {
        shape.setMoving(false);
        shape.setPosition(shape.home());
    };
    goBack(*this);
    if (const auto holder = group())
        goBack(*holder);
    if (std::exchange(m_pressed, false))
        putDown();
}

void ShapesOutterContainer::putDown()
{
    setOpacity(1);
    m_reportsDrag = false;
    if (!parent())
        return; // replaced while the finger was on it
    bool moved = false;
    if (const auto holder = group()) {
        if (holder->parent())
            putBack(*holder, *holder->shapeInfo);
        putBack(*this, *shapeInfo);
        moved = wholePixels(*shapeInfo->startPoint) != wholePixels(startCorner()) ||
                wholePixels(*holder->shapeInfo->startPoint) != wholePixels(holder->startCorner());
    } else {
        putBack(*this, *shapeInfo);
        moved = hasMoved();
    }
    if (moved)
        UpdateShapeInfo();
    m_draggedGroup = false;
}

bool ShapesOutterContainer::hasMoved() const
{
    const QPointF gap = *shapeInfo->startPoint - startCorner();
    const auto isMove = [](double distance) { return distance >= 2 || distance < -2; };
    return isMove(gap.x()) || isMove(gap.y());
}

void ShapesOutterContainer::UpdateShapeInfo()
{
    writeCorners();
    if (const auto holder = group(); holder && m_draggedGroup)
        holder->writeCorners();
    raise(ShapeUpdate{{*this}});
    removeShape = false;
}

void ShapesOutterContainer::writeCorners()
{
    changeInXY = startCorner() - *shapeInfo->startPoint;
    *shapeInfo->startPoint += *changeInXY;
    *shapeInfo->endPoint += *changeInXY;
}

void ShapesOutterContainer::localUpdateShapeInfo()
{
    if (!std::exchange(m_clusterStarted, true))
        m_clusterStart = *shapeInfo->startPoint;
    changeInXY = startCorner() - m_clusterStart;
    raise(ClusterDrag{{*this}});
}

void ShapesOutterContainer::rollOver()
{
    if (rules().isMovie)
        raise(ShapeSelected{{*this}});
    else if (m_context->ShapeToDraw == "select"_L1 && !rules().takesText)
        showMoveCursor();
    if (m_context->ShapeToDraw == "del"_L1) {
        removeShape = true;
        setBlur(blurRadius);
        m_blurring = m_context->scheduler.after(blurTime, [this] { setBlur(0); });
    }
}

void ShapesOutterContainer::showMoveCursor()
{
    m_context->cursors.cursorName = u"shapeOverCursor"_s;
    m_context->cursors.rotationAngle = shapeInfo->rotationAngle;
    if (m_context->showCursor)
        m_context->showCursor(m_context->cursors.picture());
}

void ShapesOutterContainer::rollOut()
{
    disarm();
    if (m_context->ShapeToDraw == "select"_L1 && m_context->showCursor)
        m_context->showCursor(nullptr);
}

void ShapesOutterContainer::disarm()
{
    removeShape = false;
    m_blurring.cancel();
    setBlur(0);
}
