#pragma once

#include "whiteboard/workspace/autoscroll.h"
#include "whiteboard/workspace/boardkeys.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/clipboard.h"
#include "whiteboard/workspace/gestures.h"
#include "whiteboard/workspace/grid.h"
#include "whiteboard/workspace/history.h"
#include "whiteboard/workspace/localstroke.h"
#include "whiteboard/workspace/lostwork.h"
#include "whiteboard/workspace/recordreader.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/remotepointers.h"
#include "whiteboard/workspace/remotestrokes.h"
#include "whiteboard/workspace/selection.h"
#include "whiteboard/workspace/shapeedits.h"
#include "whiteboard/workspace/slidechanges.h"
#include "whiteboard/workspace/textedits.h"

// The drawing canvas of the whiteboard: one for all tabs, moved from tab to tab by the window around it. It
// shows every shape of the tab and takes the user's hand on them. Each duty lies with a part of its own; here
// they are put together.
class WorkSpace final : public Canvas
{
public:
    WorkSpace(BoardHost& host, Scheduler& scheduler, BoardView& view);

    // A tab is left with removeStageEventListeners() and clear(), and the next one is attached: its shapes
    // come with the first event of its shared object.
    void removeStageEventListeners(); // ends what the user is doing
    void clear();
    void createSyncMethod(quint32 tabId);
    void disconnectFso();
    void lostTabGoesTo(int id, int newId); // what was written there follows

    void resize(QSizeF size); // slides take their shapes along, which nobody else hears of
    void zoomTo(double zoom);
    void toolChange(); // after shapeContext().ShapeToDraw was set
    void left(const QString& userId) { m_remotePointers.left(userId); } // the class

    bool UndoPossible() const { return !m_history.stacks.undoCollection.empty(); }
    bool RedoPossible() const { return !m_history.stacks.redoCollection.empty(); }

    // The shapes as text. Boards that show the same say the same.
    QString describeShapes() const;

    BoardShapes& shapes() { return m_shapes; }
    Selection& selection() { return m_selection; }
    History& history() { return m_history; }
    ShapeEdits& edits() { return m_edits; }
    Gestures& gestures() { return m_gestures; }
    AutoScroll& autoScroll() { return m_autoScroll; }
    SlideChanges& slides() { return m_slides; }

private:
    void hear(ShapesOutterContainer& shape);
    void leaveSlide();
    void finishTexts();
    void keep();

    struct LeftTab // who returns to it sees it at once, and only what has changed is read
    {
        QString name;
        BoardShapes::Pile shapes;
        RecordReader::Slots read;
    };
    std::vector<LeftTab> m_left;

    // In the order in which they need each other.
    BoardShapes m_shapes{*this, sharedContext()};
    RecordSender m_sender{host(), m_shapes};
    AutoScroll m_autoScroll{*this, view()};
    RemotePointers m_remotePointers{*this, host(), scheduler()};
    Grid m_grid{*this};
    Selection m_selection{*this, m_shapes};
    SlideChanges m_slides{*this, m_sender};
    Records m_records{*this,
                      {m_shapes, m_sender, m_selection, m_remotePointers, m_grid, m_autoScroll, m_slides}};
    RemoteStrokes m_remoteStrokes{*this, m_records, m_slides};
    LostWork m_lostWork{*this, {m_sender, m_records}};
    RecordReader m_reader{
        *this, {m_shapes, m_sender, m_records, m_remoteStrokes, m_selection, m_slides, m_lostWork}};
    History m_history{*this, {m_shapes, m_sender, m_records, m_selection, m_remoteStrokes}};
    ShapeEdits m_edits{*this, {m_shapes, m_sender, m_records, m_selection, m_history, m_autoScroll}};
    TextEdits m_textEdits{*this, {m_shapes, m_sender, m_selection, m_edits}};
    LocalStroke m_stroke{*this, {m_shapes, m_sender, m_records, m_history, m_autoScroll}};
    Gestures m_gestures{*this, {m_shapes, m_sender, m_selection, m_edits, m_stroke, m_remotePointers}};
    Clipboard m_clipboard{*this, {m_shapes, m_records, m_selection, m_edits, m_history, m_autoScroll}};
    BoardKeys m_keys{*this, {m_selection, m_edits, m_history, m_gestures, m_clipboard}};
    Lifetime m_life;
};
