#pragma once

#include "display/node.h"
#include "whiteboard/shapes/shapecontext.h"
#include "whiteboard/workspace/boardhost.h"
#include "whiteboard/workspace/boardview.h"
#include "whiteboard/workspace/events.h"

// The paper on which everything of a tab lies, and what all parts of the whiteboard's canvas share. Each part
// gets it together with the other parts that it uses (`Uses`), and raises its events on it.
//
// The background is the lowest child. Right above it come the grid, slides and the pages of a document, then
// the shapes, then strokes and pointers that are no shapes yet.
class Canvas : public display::Node
{
public:
    Canvas(BoardHost& host, Scheduler& scheduler, BoardView& view);

    BoardHost& host() { return m_host; }
    Scheduler& scheduler() { return m_scheduler; }
    BoardView& view() { return m_view; }
    ShapeContext& shapeContext() { return *m_context; }

    QSizeF size() const { return m_size; }
    void resize(QSizeF size);
    void setReach(const QRectF& reach); // paper beyond its edges, for what lies there
    void setBackgroundColor(double colour);

    bool isLoading = false; // nothing of the tab has come yet
    QString ContentType = QStringLiteral("wb");
    bool showsSlides() const { return ContentType.contains(u"pp", Qt::CaseInsensitive); }
    int currentSlideNumber = 0;

    // How new strokes look.
    quint32 ShapeLineSize = 2;
    double ShapeLineColor = 0;
    double ShapeFillColor = -1;

    // Of a new shape. No other one of the tab has it, whether the tab has told its shapes already or not.
    QString takeUniqueName();
    QString takeMemberName(); // of a group, which alone tells the slide
    inline static quint32 uniqueNameIncrementer = 1;
    std::function<bool(const QString& uniqueName)> isTaken = [](const QString&) { return false; };

protected:
    const std::shared_ptr<ShapeContext>& sharedContext() const { return m_context; }
    void removeContent(); // all but the background

private:
    void drawBackground();
    QString takeName(const QString& slide);

    BoardHost& m_host;
    Scheduler& m_scheduler;
    BoardView& m_view;
    std::shared_ptr<ShapeContext> m_context;
    QSizeF m_size{1600, 1600};
    QRectF m_reach;
    double m_backgroundColor = 0xFFFFFF;
    display::NodePtr m_background;
};
