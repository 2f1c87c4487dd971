#pragma once

#include "base/scheduler.h"
#include "display/node.h"

#include <QHash>
#include <array>

class BoardHost;
struct ShapeRecord;

// The arrows with which others point at the board, and the rings where somebody tapped.
class RemotePointers
{
public:
    RemotePointers(display::Node& canvas, BoardHost& host, Scheduler& scheduler)
        : m_canvas(canvas), m_host(host), m_scheduler(scheduler)
    {}

    void CallThePointer(const ShapeRecord& record);
    void showPointerPosition(QPointF point);
    void keepTheirSize();             // on the screen, however the canvas is scaled
    void left(const QString& userId); // the class, so that he can't take his arrow away himself
    void clear();

private:
    void scale(display::Node& node, double size) const;

    display::Node& m_canvas;
    BoardHost& m_host;
    Scheduler& m_scheduler;
    struct Arrow
    {
        display::NodePtr node;
        QString name; // that its label shows
    };
    QHash<QString, Arrow> m_arrows; // by user id
    display::NodePtr m_rings;
    std::array<Timer, 4> m_steps;
};
