#include "whiteboard/workspace/workspace.h"

#include "display/keyboard.h"

#include <algorithm>

using namespace Qt::StringLiterals;

WorkSpace::WorkSpace(BoardHost& host, Scheduler& scheduler, BoardView& view) : Canvas(host, scheduler, view)
{
    m_shapes.onBuilt = [this](ShapesOutterContainer& shape) { hear(shape); };
    isTaken = [this](const QString& name) {
        return m_shapes.hasHeardOf(name) || m_remoteStrokes.shows(name);
    };
    m_slides.onLeave = [this] { leaveSlide(); };
}

void WorkSpace::hear(ShapesOutterContainer& shape)
{
    shape.on<ShapeSelected>(m_life, [this](const ShapeSelected& event) {
        const bool mustGo = event.shape.RemoveShape();
        m_selection.shapeSelectionHandler(event.shape);
        if (mustGo)
            m_edits.remove(event.shape);
    });
    shape.on<ShapeReleased>(
        m_life, [this](const ShapeReleased& event) { m_selection.shapeReleasedHandler(event.shape); });
    m_textEdits.hear(shape);
    shape.on<ShapeUpdate>(m_life,
                          [this](const ShapeUpdate& event) { m_edits.shapeUpdateHandler(event.shape); });
    shape.on<ClusterDrag>(m_life,
                          [this](const ClusterDrag& event) { m_edits.clusterDragHandler(event.shape); });
}

// What the user is doing belongs to the slide on which he began. Somebody else's turn waits for his finger,
// but not for his caret, and he can turn to the next one with the other hand: a stroke ends, a dragged shape
// returns to its place, and no text is written where nobody sees it.
void WorkSpace::leaveSlide()
{
    const bool wasAdding = std::exchange(shapeContext().addingFromFso, false);
    m_gestures.finish();
    m_edits.restoreState();
    finishTexts();
    m_selection.clear();
    shapeContext().addingFromFso = wasAdding;
}

void WorkSpace::finishTexts()
{
    display::leaveFocus(*this); // first, since it completes a letter that is half composed
    shapeContext().events.raise<PlaceLeft>();
}

void WorkSpace::toolChange()
{
    if (!host().HasWrittingControl())
        finishTexts(); // it was taken away while he wrote
    m_gestures.toolChange();
}

void WorkSpace::removeStageEventListeners()
{
    finishTexts();
    m_gestures.end();
    m_grid.forget();
}

void WorkSpace::keep()
{
    constexpr size_t most = 3;
    if (!m_reader.isLive() || ContentType != "wb"_L1)
        return;
    if (m_left.size() == most)
        m_left.erase(m_left.begin());
    m_left.push_back({view().name, m_shapes.takeUp(), m_reader.known()});
}

void WorkSpace::clear()
{
    keep();
    m_reader.close();
    m_remoteStrokes.clear();
    m_remotePointers.clear();
    m_shapes.clear();
    removeContent();
}

void WorkSpace::disconnectFso()
{
    m_reader.close();
    m_lostWork.connectionLost();
    m_sender.unconfirmed.connectionLost();
}

void WorkSpace::lostTabGoesTo(int id, int newId)
{
    const QString parent = u"content_"_s;
    m_sender.unconfirmed.moveLost(parent + QString::number(id), parent + QString::number(newId));
}

void WorkSpace::createSyncMethod(quint32 tabId)
{
    if (!host().isConnected())
        return;
    const auto left = std::find_if(m_left.begin(), m_left.end(),
                                   [&](const LeftTab& tab) { return tab.name == view().name; });
    if (left == m_left.end()) {
        m_reader.open(tabId);
        return;
    }
    const LeftTab tab = std::move(*left);
    m_left.erase(left);
    m_shapes.layBack(tab.shapes);
    m_reader.open(tabId, tab.read);
}

void WorkSpace::resize(QSizeF size)
{
    if (showsSlides() && size != this->size()) { // the hand is on the old one
        m_gestures.finish();
        m_edits.restoreState();
        m_remoteStrokes.stretch(size.width() / this->size().width(), size.height() / this->size().height());
    }
    Canvas::resize(size);
    m_selection.hideShapeProperties();
    m_grid.fit();
    if (showsSlides())
        m_shapes.layOutAnew(size);
}

void WorkSpace::zoomTo(double zoom)
{
    setScale(zoom, zoom);
    m_remotePointers.keepTheirSize();
}

QString WorkSpace::describeShapes() const
{
    QString text;
    for (const ShapePtr& shape : m_shapes.onCanvas())
        text += shape->describe();
    return text;
}
