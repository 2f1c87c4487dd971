#pragma once

#include "whiteboard/workspace/autoscroll.h"
#include "whiteboard/workspace/boardhost.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/events.h"
#include "whiteboard/workspace/gestures.h"
#include "whiteboard/workspace/history.h"
#include "whiteboard/workspace/recordreader.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/remotepointers.h"
#include "whiteboard/workspace/remotestrokes.h"
#include "whiteboard/workspace/selection.h"
#include "whiteboard/workspace/shapeedits.h"

// The drawing canvas of the whiteboard: one for all tabs, moved from tab to tab by the window around it. It
// shows every shape of the tab and takes the user's hand on them. Each duty lies with a member; what they
// share lies here.
class WorkSpace final : public display::Node
{
public:
    WorkSpace(BoardHost& host, Scheduler& scheduler, BoardView& view);

    // A tab is left with removeStageEventListeners() and clear(), and the next one is attached: its shapes
    // come with the first event of its shared object.
    void removeStageEventListeners(); // ends what the user is doing
    void clear();
    void createSyncMethod(quint32 tabId);
    void disconnectFso();
    bool isLoading() const { return m_reader.isLoading(); }

    QSizeF size() const { return m_size; }
    void resize(QSizeF size);
    void setBackgroundColor(double colour);
    void createGridOnWorkspace(); // shows it, or takes it away
    QString ContentType = QStringLiteral("wb");
    bool showsSlides() const { return ContentType.contains(u"pp", Qt::CaseInsensitive); }
    int currentSlideNumber = 0;

    // How new strokes look.
    quint32 ShapeLineSize = 2;
    double ShapeLineColor = 0;
    double ShapeFillColor = -1;
    void toolChange(); // after shapeContext().ShapeToDraw was set

    // Sends a record to the others and shows it here, where it comes back as an echo.
    void publish(const ShapeRecord& record, const QString& action);
    // Shows one record. Those of the server come with their time stamps.
    void RecognizeShape(ShapeRecord record, std::optional<double> timeStamp = {});

    QString newUniqueName() const; // of the next shape; uniqueNameIncrementer is raised once it is used
    inline static quint32 uniqueNameIncrementer = 1;

    bool UndoPossible() const { return !m_history.stacks.undoCollection.empty(); }
    bool RedoPossible() const { return !m_history.stacks.redoCollection.empty(); }
    void raiseRedoUndoEvents();

    // The shapes as text. Boards that show the same say the same.
    QString describeShapes() const;

    BoardHost& host() { return m_host; }
    Scheduler& scheduler() { return m_scheduler; }
    BoardView& view() { return m_view; }
    ShapeContext& shapeContext() { return *m_context; }
    BoardShapes& shapes() { return m_shapes; }
    RecordSender& sender() { return m_sender; }
    Selection& selection() { return m_selection; }
    ShapeEdits& edits() { return m_edits; }
    History& history() { return m_history; }
    Gestures& gestures() { return m_gestures; }
    RemoteStrokes& remoteStrokes() { return m_remoteStrokes; }
    RemotePointers& remotePointers() { return m_remotePointers; }
    AutoScroll& autoScroll() { return m_autoScroll; }

private:
    void hear(ShapesOutterContainer& shape);
    void placeOnSlide(ShapeRecord& record) const;
    void recognizeGrid(const ShapeRecord& record);
    void bringIntoView(const ShapeRecord& record);
    void drawBackground();

    BoardHost& m_host;
    Scheduler& m_scheduler;
    BoardView& m_view;
    std::shared_ptr<ShapeContext> m_context;
    QSizeF m_size{1600, 1600};
    double m_backgroundColor = 0xFFFFFF;
    display::NodePtr m_background;
    Timer m_showGrid;

    BoardShapes m_shapes;
    RecordSender m_sender;
    RecordReader m_reader;
    RemoteStrokes m_remoteStrokes;
    RemotePointers m_remotePointers;
    AutoScroll m_autoScroll;
    Selection m_selection;
    History m_history;
    ShapeEdits m_edits;
    Gestures m_gestures;
    Lifetime m_life;
};
