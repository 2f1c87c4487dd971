#include "whiteboard/workspace/workspace.h"

using namespace Qt::StringLiterals;

WorkSpace::WorkSpace(BoardHost& host, Scheduler& scheduler, BoardView& view) : Canvas(host, scheduler, view)
{
    m_shapes.onBuilt = [this](ShapesOutterContainer& shape) { hear(shape); };
}

void WorkSpace::hear(ShapesOutterContainer& shape)
{
    shape.on<ShapeSelected>(m_life, [this](const ShapeSelected& event) {
        const bool mustGo = event.shape.RemoveShape();
        m_selection.shapeSelectionHandler(event.shape);
        if (mustGo)
            m_edits.removeShape();
    });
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
    m_grid.forget();
}

void WorkSpace::clear()
{
    m_reader.close();
    m_remoteStrokes.clear();
    m_remotePointers.clear();
    m_shapes.clear();
    removeContent();
}

void WorkSpace::createSyncMethod(quint32 tabId)
{
    if (host().isConnected())
        m_reader.open(tabId);
}

QString WorkSpace::describeShapes() const
{
    QString text;
    for (const ShapePtr& shape : m_shapes.onCanvas())
        text += shape->describe();
    return text;
}
