#pragma once

#include "base/onceaturn.h"
#include "drawing/shaperecord.h"
#include "rtmp/sharedobject.h"
#include "whiteboard/workspace/canvas.h"

class BoardShapes;
class LostWork;
class RecordSender;
class Records;
class RemoteStrokes;
class Selection;
class SlideChanges;

// Reads the records of a tab from its shared object: all of them when the tab is opened, then every change.
// What others do to something that this user has in his hand counts when he lets it go.
class RecordReader
{
public:
    struct Uses
    {
        BoardShapes& shapes;
        RecordSender& sender;
        Records& records;
        RemoteStrokes& remoteStrokes;
        Selection& selection;
        SlideChanges& slides;
        LostWork& lostWork;
    };
    RecordReader(Canvas& canvas, const Uses& uses);

    // What was read of each slot, as hashes.
    struct Slot
    {
        size_t text; // of one that has to be read again when the tab is opened: 0
        QString type;
        QString uniqueName;
        QString groupName;
        std::optional<size_t> content; // none: the shape is deleted
        size_t corners;                // where it lies, or lay then
    };
    using Slots = QHash<QString, Slot>;
    void open(quint32 tabId, Slots known = {}); // of shapes that lie on the canvas already
    void close();
    bool isLive() const { return m_tab && !m_canvas.isLoading; }
    const Slots& known() const { return m_known; }

private:
    void expectAnswer(quint32 tabId);
    void syncWorkSpaceHandler(const rtmp::Sync& sync);
    void firstLoad(const rtmp::Sync& sync);
    std::vector<StoredRecord> news(const rtmp::Sync& sync);
    void removeWhatIsGone();
    void emptied(const QString& slot);
    bool isPutHere(const QString& slot, const StoredRecord& record) const;
    bool laterChange(const QString& slot); // whether it was one
    bool mustWait(const StoredRecord& record) const;
    void take(StoredRecord record);
    void dropWaiting(const QString& uniqueName);
    void goOn(); // with what has waited
    void note(const QString& slot, const QString& text, const StoredRecord& record);
    void ownRecord(const StoredRecord& record);
    void othersRecord(const StoredRecord& record);
    void show(const StoredRecord& record);
    void fillGroups();
    void raiseNameCounter(const std::vector<StoredRecord>& records) const;

    Canvas& m_canvas;
    Uses m_uses;
    std::unique_ptr<rtmp::SharedObject> m_tab;
    Slots m_known;
    std::optional<quint32> m_openTab;
    std::optional<Slots> m_before; // the same tab before the connection was lost
    QSet<QString> m_layThere;      // when the tab was opened
    std::vector<StoredRecord> m_waiting;
    QSet<QString> m_emptied;  // groups, by their own records
    OnceATurn m_fill;         // with their members
    quint64 m_sentBefore = 0; // when the tab was opened
    Timer m_askAgain;
    int m_slide = 0; // on which the class is: this user may still have his hand on another one
    Timer m_slideIsNew;
};
