#pragma once

#include "display/node.h"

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
