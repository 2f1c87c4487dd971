#pragma once

#include "drawing/shaperecord.h"
#include "rtmp/sharedobject.h"

class BoardShapes;
class Canvas;
class RecordSender;
class Records;
class RemoteStrokes;
class Selection;

// Reads the records of a tab from its shared object: all of them when the tab is opened, then every change.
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
    };
    RecordReader(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    void open(quint32 tabId);
    void close();

private:
    void syncWorkSpaceHandler(const rtmp::Sync& sync);
    void firstLoad(const rtmp::Sync& sync);
    void laterChange(const QString& text);
    void ownRecord(const StoredRecord& record);
    void othersRecord(const StoredRecord& record);
    void raiseNameCounter(const std::vector<StoredRecord>& records) const;

    Canvas& m_canvas;
    Uses m_uses;
    std::unique_ptr<rtmp::SharedObject> m_tab;
    Timer m_askAgain;
};
