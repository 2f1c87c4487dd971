#pragma once

#include "rtmp/sharedobject.h"
#include "whiteboard/workspace/unconfirmed.h"

class Canvas;
class RecordSender;
class Records;

// Sends again what was written on a line that was dead already, once the next connection has told what the
// server knows. What others have done to the same shape meanwhile counts more.
class LostWork
{
public:
    struct Uses
    {
        RecordSender& sender;
        Records& records;
    };
    LostWork(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    void tabWasRead(const rtmp::SharedObject& tab); // the one on the canvas
    void connectionLost() { m_otherTab.reset(); }

private:
    std::vector<Unconfirmed::Change> missing(const rtmp::SharedObject& tab, const QString& parentId);
    void readOtherTabs();

    Canvas& m_canvas;
    Uses m_uses;
    std::unique_ptr<rtmp::SharedObject> m_otherTab; // on which he wrote, too
};
