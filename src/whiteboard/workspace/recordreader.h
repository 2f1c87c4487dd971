#pragma once

#include "drawing/shaperecord.h"
#include "rtmp/sharedobject.h"

class WorkSpace;

// Reads the records of a tab from its shared object: all of them when the tab is opened, then every change.
class RecordReader
{
public:
    explicit RecordReader(WorkSpace& canvas) : m_canvas(canvas) {}

    void open(std::unique_ptr<rtmp::SharedObject> tab);
    void close() { m_tab.reset(); }
    bool isLoading() const { return m_isLoading; } // nothing of the tab has come yet

private:
    void syncWorkSpaceHandler(const rtmp::Sync& sync);
    void firstLoad(const rtmp::Sync& sync);
    void laterChange(const QString& text);
    void ownRecord(const StoredRecord& record);
    void othersRecord(const StoredRecord& record);
    void raiseNameCounter(const std::vector<StoredRecord>& records) const;

    WorkSpace& m_canvas;
    std::unique_ptr<rtmp::SharedObject> m_tab;
    bool m_isLoading = false;
};
