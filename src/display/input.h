#pragma once

#include "display/node.h"

namespace display {

class PointerDispatcher;

inline constexpr double waver = 8; // pixels, of a finger that rests

struct PointerEvent : Rising
{
    PointerEvent(NodePtr hit, QPointF at, bool isTouch, PointerDispatcher& dispatcher)
        : target(std::move(hit)), point(at), touch(isTouch), pointer(dispatcher)
    {}
    NodePtr target; // the innermost node; listeners of its parents see the same
    QPointF point;  // in the coordinates of the tree's root
    bool touch;
    PointerDispatcher& pointer;
};

struct PointerPressed : PointerEvent
{
    static constexpr auto name = "pointerPressed";
    using PointerEvent::PointerEvent;
};
struct PointerMoved : PointerEvent
{
    static constexpr auto name = "pointerMoved";
    using PointerEvent::PointerEvent;
};
struct PointerReleased : PointerEvent
{
    static constexpr auto name = "pointerReleased";
    using PointerEvent::PointerEvent;
};
struct PointerWithdrawn : PointerEvent // in place of the release: the press was none, and leaves nothing
{
    static constexpr auto name = "pointerWithdrawn";
    using PointerEvent::PointerEvent;
};
struct WheelTurned : PointerEvent
{
    static constexpr auto name = "wheelTurned";
    WheelTurned(NodePtr hit, QPointF at, PointerDispatcher& dispatcher, QPointF turned)
        : PointerEvent(std::move(hit), at, false, dispatcher), steps(turned)
    {}
    QPointF steps; // notches to the right and down
};

// The pointer came over a node or one of its children, or left them all. Told to each node for itself; these
// do not rise.
struct RolledOver
{
    static constexpr auto name = "rollOver";
    PointerDispatcher& pointer;
};
struct RolledOut
{
    static constexpr auto name = "rollOut";
    PointerDispatcher& pointer;
};

// A finger or a pressed mouse is on the tree, or off it again, whoever stops its press and its release. Told
// to the root alone.
struct HandDown
{
    static constexpr auto name = "handDown";
};
struct HandUp
{
    static constexpr auto name = "handUp";
};

struct KeyPressed : Rising
{
    static constexpr auto name = "keyPressed";
    KeyPressed(int pressed, const QString& typed, Qt::KeyboardModifiers held)
        : key(pressed), text(typed), modifiers(held)
    {}
    int key; // Qt::Key
    QString text;
    Qt::KeyboardModifiers modifiers;
};

// Turns touches and mouse events into events of the nodes that they meet. A touch has no pointer beforehand:
// its roll-over comes right before its press and its roll-out right after its release. From the press to the
// release everything goes to the pressed node, as long as it is still in the tree.
class PointerDispatcher
{
public:
    explicit PointerDispatcher(NodePtr root) : m_root(std::move(root)) {}

    // Whether a listener stopped it: it is meant for the tree alone. Where a tap is ignored, a press counts
    // only once it moves, and then from where it began.
    bool press(QPointF point, bool touch, bool ignoresTap = false);
    // Beside the view a held pointer is over nothing, however large the tree is.
    void move(QPointF point, bool touch, bool isInView = true);
    void release(QPointF point, bool touch) { end<PointerReleased>(point, touch); }
    void withdraw() { end<PointerWithdrawn>(m_point, true); } // a palm has touched, and no finger
    void leave();                                             // a mouse that left the picture
    bool wheel(QPointF point, QPointF steps);                 // the same

    // The node follows the pointer, keeping its distance to it, until the release.
    void drag(const NodePtr& node);

    // Keys that are held while the pointer acts. Whoever brings its events says so with each.
    Qt::KeyboardModifiers modifiers;

    bool isPressed() const { return m_isPressed || m_isHeldBack; }
    QPointF point() const { return m_point; }

private:
    bool begin(bool touch);
    template <class Event>
    void end(QPointF point, bool touch);
    NodePtr under(bool touch) const; // the pointer or the finger
    NodePtr receiver();              // of moves and releases
    void drop();
    void rollOnto(const NodePtr& node);

    NodePtr m_root;
    std::vector<NodePtr> m_under; // nodes below the pointer, innermost first
    std::weak_ptr<Node> m_pressed;
    std::weak_ptr<Node> m_dragged;
    QPointF m_grab; // from the pointer to the dragged node's origin, in its parent's coordinates
    QPointF m_point;
    bool m_isPressed = false;
    bool m_isHeldBack = false; // the press, until it moves
};

} // namespace display
