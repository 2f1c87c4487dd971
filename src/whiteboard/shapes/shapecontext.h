#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "text/textturns.h"
#include "whiteboard/shapes/actioncursors.h"

#include <QRectF>

class PictureCache;

struct DirectionChanged // WritingDirection
{
    static constexpr auto name = "directionChange";
};

struct TextLeft // the caret has gone from a text box
{
    static constexpr auto name = "textLeft";
};

struct PlaceLeft // another tab or slide comes: nothing waits for a moment of calm any more
{
    static constexpr auto name = "placeLeft";
};

// What the shapes of one board share with its canvas. The canvas writes it, the shapes read it.
struct ShapeContext
{
    explicit ShapeContext(Scheduler& time) : scheduler(time), texts(time) {}

    Scheduler& scheduler;
    QString ShapeToDraw = QStringLiteral("select"); // the tool in hand; shapes act on "select" and "del"
    bool grouping = false;                          // the members of a group are being built
    bool addingFromFso = false;                     // records of the server are being applied
    bool clusterSelected = false;                   // several shapes are selected together
    bool controlPressed = false;                    // with the last press on a shape: it joins the others
    bool iAmDoingSomething = false;                 // the user is busy on the canvas; shapes write it too
    bool textBeingEdited = false;                   // a caret waits in one of the text boxes
    std::function<bool()> HasWrittingControl = [] { return false; };
    std::function<QRectF()> visiblePart = [] { return QRectF(0, 0, 1600, 1600); }; // of the canvas

    // Of all text boxes: "ltr" or "rtl". Whoever writes it raises DirectionChanged.
    QString WritingDirection = QStringLiteral("ltr");
    std::function<void(const QString&)> changeWrittingDirection = [](const QString&) {};
    EventTarget events;
    text::TextTurns texts;

    ActionCursors cursors;
    std::function<void(const display::NodePtr&)> showCursor; // nullptr: the system's own pointer again

    std::shared_ptr<PictureCache> dicBitmaps; // pictures by their address; without it none are shown
};
