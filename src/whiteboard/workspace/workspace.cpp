#include "whiteboard/workspace/workspace.h"

#include "drawing/ratios.h"

using namespace Qt::StringLiterals;

namespace {

// Where no pointer is, but what it does: it leaves, or it taps.
bool isPointerSign(QPointF start)
{
    return start.x() == -1 || start.x() == -10 || start.y() == -1 || start.y() == -10;
}

} // namespace

WorkSpace::WorkSpace(BoardHost& host, Scheduler& scheduler, BoardView& view)
    : Node(u"workspace"_s), m_host(host), m_scheduler(scheduler), m_view(view),
      m_context(std::make_shared<ShapeContext>(scheduler)),
      m_background(std::make_shared<display::Node>(u"bkRect"_s)), m_shapes(*this, m_context), m_sender(host),
      m_reader(*this), m_remoteStrokes(*this), m_remotePointers(*this, host, scheduler),
      m_autoScroll(*this, view), m_selection(*this), m_history(*this), m_edits(*this), m_gestures(*this)
{
    m_context->HasWrittingControl = [&host] { return host.HasWrittingControl(); };
    m_shapes.onBuilt = [this](ShapesOutterContainer& shape) { hear(shape); };
    drawBackground();
    add(m_background);
}

void WorkSpace::hear(ShapesOutterContainer& shape)
{
    shape.on<ShapeSelected>(
        m_life, [this](const ShapeSelected& event) { m_selection.shapeSelectionHandler(event.shape); });
    shape.on<ShapeReleased>(
        m_life, [this](const ShapeReleased& event) { m_selection.shapeReleasedHandler(event.shape); });
    shape.on<ShapeUpdate>(m_life,
                          [this](const ShapeUpdate& event) { m_edits.shapeUpdateHandler(event.shape); });
    shape.on<ClusterDrag>(m_life,
                          [this](const ClusterDrag& event) { m_edits.clusterDragHandler(event.shape); });
}

void WorkSpace::removeStageEventListeners()
{
    m_gestures.end();
    m_edits.restoreState();
    m_selection.clear();
    m_showGrid.cancel();
}

void WorkSpace::clear()
{
    m_reader.close();
    m_remoteStrokes.clear();
    m_remotePointers.clear();
    m_shapes.clear();
    removeChildren();
    add(m_background);
    currentSlideNumber = 0;
}

void WorkSpace::createSyncMethod(quint32 tabId)
{
    if (m_host.isConnected())
        m_reader.open(m_host.sharedObject(u"tab_"_s + QString::number(tabId)));
}

void WorkSpace::disconnectFso() { m_reader.close(); }

void WorkSpace::resize(QSizeF size)
{
    m_size = size;
    drawBackground();
}

void WorkSpace::setBackgroundColor(double colour)
{
    m_backgroundColor = colour;
    drawBackground();
}

void WorkSpace::drawBackground()
{
    QPainterPath canvas;
    canvas.addRect({QPointF(), m_size});
    m_background->clearDrawing();
    m_background->draw(display::Figure{canvas, {}, display::colour(m_backgroundColor)});
}

void WorkSpace::createGridOnWorkspace()
{
    const QString name = u"gridSprite"_s;
    if (const display::NodePtr shown = child(name)) {
        remove(*shown);
        return;
    }
    constexpr int step = 5;
    QPainterPath weak, strong; // every tenth line
    const auto add = [&](int count, QPointF from, QPointF to) {
        QPainterPath& path = (count + 1) % 10 == 0 ? strong : weak;
        path.moveTo(from);
        path.lineTo(to);
    };
    const int width = int(m_size.width()), height = int(m_size.height());
    for (int i = 0; i * step < width; ++i)
        add(i, QPointF(i * step, 0), QPointF(i * step, height));
    for (int i = 0; i * step < height; ++i)
        add(i, QPointF(0, i * step), QPointF(width, i * step));
    const auto grid = std::make_shared<display::Node>(name);
    grid->takesInput = false;
    grid->draw(display::Figure{weak, display::Line{1, display::colour(0x999999, 0.1)}});
    grid->draw(display::Figure{strong, display::Line{1, display::colour(0x999999, 0.3)}});
    insert(1, grid);
}

// The user's hand was on the shapes with the tool before.
void WorkSpace::toolChange()
{
    const QString& tool = m_context->ShapeToDraw;
    childrenTakeInput = tool == "select"_L1 || tool == "del"_L1;
    m_gestures.toolChange();
    m_edits.restoreState();
    m_selection.clear();
}

void WorkSpace::publish(const ShapeRecord& record, const QString& action)
{
    m_sender.createShapeFso(action, record);
    RecognizeShape(record);
}

void WorkSpace::RecognizeShape(ShapeRecord record, std::optional<double> timeStamp)
{
    if (record.type == "grid"_L1) {
        recognizeGrid(record);
        return;
    }
    // A tab's presentation moves with records of its own.
    if (record.parentId != m_view.name || record.type == "slideChange"_L1)
        return;
    const size_t content = contentHash(record);
    if (m_context->addingFromFso && showsSlides() && !isInGroup(record.groupName))
        placeOnSlide(record);
    bringIntoView(record);
    if (record.type == "pointer"_L1) {
        m_remotePointers.CallThePointer(record);
        return;
    }
    const ShapePtr shape = m_shapes.replace(record, content, timeStamp);
    if (record.deleted != "false"_L1)
        m_selection.hideShapeProperties();
    else if (shape && !m_context->addingFromFso)
        m_selection.showNewShapeAnchors(shape);
}

// Slides are shown in another size on each client, and a shape keeps its place on the slide.
void WorkSpace::placeOnSlide(ShapeRecord& record) const
{
    if (isPointerSign(convertToPoint(record.start)))
        return;
    if (record.type == "pointer"_L1) {
        const QPointF part = convertToPoint(record.shapeRatios);
        record.start = pointText({part.x() * m_size.width(), part.y() * m_size.height()});
    } else {
        record.start = pointText(ratios::start(record.shapeRatios, m_size));
        record.end = pointText(ratios::end(record.shapeRatios, m_size));
    }
}

// A grid over a document waits until the pages have come.
void WorkSpace::recognizeGrid(const ShapeRecord& record)
{
    if (!m_reader.isLoading())
        createGridOnWorkspace();
    else if (record.deleted != "true"_L1 && ContentType == "wb"_L1)
        createGridOnWorkspace();
    else if (record.deleted != "true"_L1)
        m_showGrid = m_scheduler.after(1500ms, [this] { createGridOnWorkspace(); });
}

void WorkSpace::bringIntoView(const ShapeRecord& record)
{
    if (!m_context->addingFromFso || m_reader.isLoading() || m_context->iAmDoingSomething || showsSlides() ||
        isInGroup(record.groupName) || record.userId == m_host.userId())
        return;
    const QPointF start = convertToPoint(record.start), end = convertToPoint(record.end);
    if (!isFinite(start) || !isFinite(end) || isPointerSign(start))
        return;
    for (int i = m_autoScroll.bringShapeToView(start, end, record.type); i > 0; --i)
        raise<AutoScrollEnd>();
}

QString WorkSpace::newUniqueName() const
{
    const QString name = m_host.userId() + u'_' + QString::number(uniqueNameIncrementer);
    return showsSlides() ? name + u'_' + QString::number(currentSlideNumber) : name;
}

void WorkSpace::raiseRedoUndoEvents()
{
    raise<RedoEvent>();
    raise<UndoEvent>();
}

QString WorkSpace::describeShapes() const
{
    QString text;
    for (const ShapePtr& shape : m_shapes.onCanvas())
        text += shape->describe();
    return text;
}
