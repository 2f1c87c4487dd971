#pragma once

#include "base/scheduler.h"
#include "display/node.h"

class PictureCache;

display::Figure pointerArrow(double colour); // the pointer tool's arrow, for this user and for the others

// The pointer's picture: which one, and the tool that it tells of.
struct ActionCursors
{
    QString cursorName = QStringLiteral("select");
    double rotationAngle = 0; // of the move cursor
    double toolLineColor = 0xFFFFFF;
    double toolFillColor = 0;
    int toolLineSize = 2;
    double defaultUserColor = 0;

    display::NodePtr picture() const; // its origin is the hot spot; draws nothing for "select"
};

// What the shapes of one board share with its canvas. The canvas writes it, the shapes read it.
struct ShapeContext
{
    explicit ShapeContext(Scheduler& time) : scheduler(time) {}

    Scheduler& scheduler;
    QString ShapeToDraw = QStringLiteral("select"); // the tool in hand; shapes act on "select" and "del"
    bool allowEditingInGroup = false;
    bool grouping = false;          // the members of a group are being built
    bool addingFromFso = false;     // records of the server are being applied
    bool clusterSelected = false;   // several shapes are selected together
    bool iAmDoingSomething = false; // the user is busy on the canvas; shapes write it too
    std::function<bool()> HasWrittingControl = [] { return false; };

    ActionCursors cursors;
    std::function<void(const display::NodePtr&)> showCursor; // nullptr: the system's own pointer again

    std::shared_ptr<PictureCache> dicBitmaps; // pictures by their address; without it none are shown
};
