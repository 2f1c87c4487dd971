#pragma once

#include "base/scheduler.h"
#include "whiteboard/shapes/actioncursors.h"

class PictureCache;

// What the shapes of one board share with its canvas. The canvas writes it, the shapes read it.
struct ShapeContext
{
    explicit ShapeContext(Scheduler& time) : scheduler(time) {}

    Scheduler& scheduler;
    QString ShapeToDraw = QStringLiteral("select"); // the tool in hand; shapes act on "select" and "del"
    bool grouping = false;                          // the members of a group are being built
    bool addingFromFso = false;                     // records of the server are being applied
    bool clusterSelected = false;                   // several shapes are selected together
    bool iAmDoingSomething = false;                 // the user is busy on the canvas; shapes write it too
    std::function<bool()> HasWrittingControl = [] { return false; };

    ActionCursors cursors;
    std::function<void(const display::NodePtr&)> showCursor; // nullptr: the system's own pointer again

    std::shared_ptr<PictureCache> dicBitmaps; // pictures by their address; without it none are shown
};
