/*
 * Turns raw positions of mouse and finger into events for the nodes of a tree. A press leads to
 * begin(), which fixes the pressed node; move() and end() send their events to it through
 * receiver(). Along the way rollOnto() tells nodes when the pointer enters and leaves them, and
 * drag() makes one node follow. Handlers run in the midst of these methods and may change the
 * tree, so targets are looked up anew and state is set before events go out.
 */
#include "display/input.h"

#include <algorithm>

namespace display {

bool PointerDispatcher::press(QPointF point, bool touch, bool ignoresTap)
{
    release(m_point, touch); // a mouse may come in while a finger is down
    m_point = point;
    m_isHeldBack = ignoresTap;
    // A press held back is reported as taken though no node has heard it. move() delivers it later
    // if the finger goes far enough.
    return m_isHeldBack || begin(touch);
}

bool PointerDispatcher::begin(bool touch)
{
    m_root->raise<HandDown>();
    rollOnto(under(touch));
    // Rolling over may have replaced what lies there.
    const NodePtr target = under(touch);
    m_pressed = target;
    m_isPressed = true;
    const PointerPressed event(target, m_point, touch, *this);
    if (target)
        target->raiseUpwards(event);
    return event.stopped();
}

void PointerDispatcher::move(QPointF point, bool touch, bool isInView)
{
    if (m_isHeldBack) {
        // Measured in the units of the tree and scaled to the screen, so an enlarged view doesn't
        // make a tap turn into a drag sooner.
        if ((point - m_point).manhattanLength() * m_root->scale().x() <= waver)
            return;
        m_isHeldBack = false;
        // m_point is still the place of the press, so the press is heard there and the movement
        // follows from it.
        begin(touch);
    }
    m_point = point;
    if (const NodePtr dragged = m_dragged.lock()) {
        if (dragged->parent() && dragged->snapshot()) // nobody has laid it to rest meanwhile
            dragged->setPosition(dragged->parent()->fromRoot(point) + m_grab);
        else
            drop();
    }
    rollOnto(isInView ? under(touch) : nullptr);
    if (const NodePtr target = receiver())
        target->raiseUpwards(PointerMoved(target, point, touch, *this));
}

template <class Event>
void PointerDispatcher::end(QPointF point, bool touch)
{
    if (m_isHeldBack)
        move(point, touch); // a flick can end before it was seen to move
    m_isHeldBack = false;
    // A held press that stayed within the waver ends here: a tap that no node hears.
    if (!m_isPressed)
        return;
    m_point = point;
    // Asked before the state is cleared, since receiver() depends on m_isPressed. An end() called
    // by a handler of the event then finds no press and returns.
    const NodePtr target = receiver();
    m_isPressed = false;
    m_pressed.reset();
    if (target)
        target->raiseUpwards(Event(target, point, touch, *this));
    drop();
    // A lifted finger is over nothing, while a mouse stays where it is.
    rollOnto(touch ? nullptr : m_root->hit(point));
    m_root->raise<HandUp>();
}
// The template's body is visible only here, so each kind of event used elsewhere needs its line.
template void PointerDispatcher::end<PointerReleased>(QPointF point, bool touch);
template void PointerDispatcher::end<PointerWithdrawn>(QPointF point, bool touch);

void PointerDispatcher::leave()
{
    // During a press the nodes stay rolled over until end() sorts it out.
    if (!m_isPressed)
        rollOnto(nullptr);
}

bool PointerDispatcher::wheel(QPointF point, QPointF steps)
{
    const NodePtr target = m_root->hit(point);
    const WheelTurned event(target, point, *this, steps);
    if (target)
        target->raiseUpwards(event);
    return event.stopped();
}

void PointerDispatcher::drag(const NodePtr& node)
{
    drop();
    m_dragged = node;
    node->setMoving(true);
    // The distance from pointer to node, in the parent's coordinates: with the node at 50 and the
    // pointer at 42 it is 8, and a move to 60 puts the node at 68.
    if (node->parent())
        m_grab = node->position() - node->parent()->fromRoot(m_point);
}

void PointerDispatcher::drop()
{
    if (const NodePtr dragged = std::exchange(m_dragged, {}).lock())
        dragged->setMoving(false);
}

// A fingertip covers a thin line without its middle lying on it. So where nothing else waits for a press, the
// nearest line is meant.
NodePtr PointerDispatcher::under(bool touch) const
{
    const double fingertip = 20 / m_root->scale().x(); // the tree may be shown larger
    // Looks for a listener from the node upwards. The root doesn't count, or its own listening
    // would make every node seem to wait.
    const auto waits = [this](const NodePtr& node) {
        const Node* at = node.get();
        while (at && at != m_root.get() && !at->isHeard<PointerPressed>())
            at = at->parent();
        return at && at != m_root.get();
    };
    const NodePtr exact = m_root->hit(m_point);
    if (!touch || waits(exact))
        return exact;
    NodePtr nearest = m_root->hit(m_point, fingertip);
    if (!waits(nearest))
        return exact;
    // Halves the gap between a reach that finds a waiting node and one that doesn't. At a scale of
    // 1 it shrinks from 20 to 0.3125 in six steps.
    for (double tooNear = 0, reach = fingertip; reach - tooNear > 0.5;) {
        const double between = (tooNear + reach) / 2;
        const NodePtr near = m_root->hit(m_point, between);
        if (waits(near)) {
            nearest = near;
            reach = between;
        } else {
            tooNear = between;
        }
    }
    return nearest;
}

NodePtr PointerDispatcher::receiver()
{
    // The pressed node keeps its events even when the pointer is elsewhere, as long as it is still
    // in the tree.
    if (const NodePtr pressed = m_pressed.lock(); m_isPressed && pressed && pressed->isInside(*m_root))
        return pressed;
    const NodePtr hit = m_root->hit(m_point);
    return !hit && m_isPressed ? m_root : hit; // who heard the press waits for the release
}

void PointerDispatcher::rollOnto(const NodePtr& node)
{
    std::vector<NodePtr> now;
    if (node)
        now = node->pathToRoot();
    if (now == m_under)
        return;
    // Stored before the events go out, so a handler that causes another rollOnto() compares with
    // the new path. The local lists keep the nodes alive meanwhile.
    const std::vector<NodePtr> before = std::exchange(m_under, now);
    const auto holds = [](const std::vector<NodePtr>& nodes, const NodePtr& one) {
        return std::find(nodes.begin(), nodes.end(), one) != nodes.end();
    };
    // Nodes on both paths hear nothing: from A with B to A with C, B is left and C entered.
    // Entering goes through the path in the opposite order to leaving.
    for (const NodePtr& left : before) {
        if (!holds(now, left))
            left->raise(RolledOut{*this});
    }
    for (auto entered = now.rbegin(); entered != now.rend(); ++entered) {
        if (!holds(before, *entered))
            (*entered)->raise(RolledOver{*this});
    }
}

} // namespace display
