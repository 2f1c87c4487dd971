#pragma once

#include "display/node.h"
#include "recording/board/paper.h"

#include <unordered_map>

namespace recording {

// The arrows with which the users of a class pointed at its board, and the rings where somebody tapped. They
// follow the recording's time: in a moment that stands still, a ring stands still, too.
class RecordedPointers
{
public:
    RecordedPointers();
    const display::NodePtr& layer() const { return m_layer; }

    void clear();
    std::optional<QPointF> handlePointer(const EventRecord& record, const Paper& paper); // where it moved to
    void show(Time now, const Paper& paper);

private:
    struct Pointer
    {
        QPointF place; // on a slide a part of it
        QString name;  // empty until it has moved
        double colour = 0;
        bool isShown = false;
        int order = 0; // the one that moved last lies above
        display::NodePtr node;
    };
    static void showPointer(Pointer& pointer, const Paper& paper);
    void showPointerPosition(Time now, const Paper& paper);

    std::unordered_map<QString, Pointer> m_pointers; // by user
    int m_lastOrder = 0;
    struct Tap
    {
        QPointF place;
        Time time;
    };
    std::optional<Tap> m_tap;
    display::NodePtr m_rings = std::make_shared<display::Node>(QStringLiteral("sprPointerClick"));
    display::NodePtr m_layer = std::make_shared<display::Node>(QStringLiteral("pointers"));
    bool m_isReordered = false;
};

} // namespace recording
