#pragma once

#include "base/scheduler.h"

#include <QHash>
#include <QString>
#include <optional>

class Canvas;
class RecordSender;
struct ShapeRecord;

// Which slide of a presentation the tab is on, and the shapes that belong to it. Each shape bears the number
// of its slide in its name and shows only there; members of a group follow their group.
class SlideChanges
{
public:
    SlideChanges(Canvas& canvas, RecordSender& sender) : m_canvas(canvas), m_sender(sender) {}

    struct Position // in the presentation, as the others hear it
    {
        int slide = 0, frame = 0, count = 0, animation = 0;
        bool operator==(const Position&) const = default;
    };
    void slideChangeToFso(const Position& position); // this user has chosen it
    void changePptSlide(const ShapeRecord& record);  // somebody has, perhaps long ago

    bool isOnSlide(const QString& uniqueName) const;
    // A shape whose name tells no slide, or the one from which it was cut, lies where it was put. Only those
    // who were here know where that is.
    void bring(const QString& uniqueName, int slide) { m_brought.insert(uniqueName, slide); }
    void forgetBrought() { m_brought.clear(); }

    std::function<void()> onLeave;                // the slide before: what goes on there ends
    std::function<void(const Position&)> onSlide; // it is another one now, or another step of it

private:
    void go(const Position& position);

    Canvas& m_canvas;
    RecordSender& m_sender;
    QHash<QString, int> m_brought; // to which slide
};
