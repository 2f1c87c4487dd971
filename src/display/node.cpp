/*
 * Keeps a tree of nodes and works out lazily what each covers, where its children show and what a
 * point hits. A change marks the cached bounds and extents as unknown from the node up to the
 * root, and its area climbs the same way, mapped into each parent's coordinates, until a watcher
 * hears of it. The next question fills the caches again. Children and their extents lie in two
 * rows that must keep the same length and order.
 */
#include "display/node.h"

#include "base/numbers.h"

#include <algorithm>
#include <cmath>

namespace display {

namespace {

// Below this many children a walk through them is faster than an index.
constexpr size_t manyChildren = 32;

} // namespace

Node::~Node()
{
    // Children may outlive this node in other hands, and their plain pointer to it would dangle.
    for (const NodePtr& child : m_children)
        child->m_parent = nullptr;
}

void Node::setName(const QString& name)
{
    // The index finds an entry by its name, so the old one has to go while m_name still holds the
    // old name.
    if (m_parent && m_parent->m_byName) {
        m_parent->m_byName->remove(m_name, this);
        m_parent->m_byName->insert(name, this);
    }
    m_name = name;
}

NodePtr Node::childAt(int index) const
{
    return index >= 0 && index < childCount() ? m_children[size_t(index)] : nullptr;
}

// Searches outwards from the last known place. A child remembered at 5 that lost two lower
// siblings is tried at 5, at 4 and 6, then at 3 and 7, and 3 is remembered. The search has no
// other end than success: whoever has this node as m_parent must be in m_children.
int Node::indexOf(const Node& child) const
{
    if (child.m_parent != this)
        return -1;
    // Siblings that came or went have pushed it a few places up or down.
    const auto isAt = [&](int index) {
        return index >= 0 && index < childCount() && m_children[size_t(index)].get() == &child;
    };
    int off = 0;
    while (!isAt(child.m_place - off) && !isAt(child.m_place + off))
        ++off;
    child.m_place += isAt(child.m_place + off) ? off : -off;
    return child.m_place;
}

bool Node::showsIn(size_t index, const Extent& area) const
{
    Extent& extent = m_extents[index];
    // NaN on the left marks an extent that is not known yet. A hidden or empty child gets a box
    // turned inside out, which meets no finite area, so that it is sorted out here without being
    // asked again.
    if (std::isnan(extent.left)) {
        const QRectF box = m_children[index]->m_visible ? m_children[index]->extent() : QRectF();
        extent = box.isEmpty() ? Extent{HUGE_VALF, HUGE_VALF, -HUGE_VALF, -HUGE_VALF}
                               : Extent(box.adjusted(-1, -1, 1, 1));
    }
    return extent.left <= area.right && extent.right >= area.left && extent.top <= area.bottom &&
           extent.bottom >= area.top;
}

std::vector<int> Node::childrenIn(const QRectF& area, int from) const
{
    const Extent wanted(area);
    std::vector<int> found;
    // A negative start would turn into a huge index and find nothing.
    for (size_t i = size_t(from); i < m_extents.size(); ++i) {
        if (showsIn(i, wanted))
            found.push_back(int(i));
    }
    return found;
}

NodePtr Node::child(const QString& name) const
{
    if (m_children.size() < manyChildren) {
        const auto found = std::find_if(m_children.begin(), m_children.end(),
                                        [&](const NodePtr& child) { return child->m_name == name; });
        return found == m_children.end() ? nullptr : *found;
    }
    if (!m_byName) {
        m_byName = std::make_unique<QMultiHash<QString, Node*>>();
        for (const NodePtr& child : m_children)
            m_byName->insert(child->m_name, child.get());
    }
    // The hash knows no order among equal names, so their places are compared. Without a match, -1
    // stays and childAt makes it nullptr.
    int lowest = -1;
    for (auto [at, end] = m_byName->equal_range(name); at != end; ++at) {
        const int index = indexOf(**at);
        if (lowest < 0 || index < lowest)
            lowest = index;
    }
    return childAt(lowest);
}

void Node::insert(int index, const NodePtr& child)
{
    const NodePtr held = child; // the caller's pointer may be the one among the old siblings
    if (isInside(*held))
        return; // a node cannot hold itself
    // This comes before the clamping, since leaving this same parent shortens the row. The index
    // thus counts without the child: in A, B, C, inserting A at 2 gives B, C, A.
    if (held->m_parent)
        held->m_parent->remove(*held);
    index = std::clamp(index, 0, childCount());
    m_children.insert(m_children.begin() + index, held);
    m_extents.insert(m_extents.begin() + index, Extent());
    held->m_parent = this;
    held->m_place = index;
    if (m_byName)
        m_byName->insert(held->m_name, held.get());
    boundsChanged();
    if (m_watcher)
        m_watcher->childInserted(index, held->m_visible ? held->extent() : QRectF());
    else if (held->m_visible)
        report(held->extent());
}

void Node::remove(Node& child)
{
    const int index = indexOf(child);
    if (index < 0)
        return;
    // The row may hold the last pointer to the child, which is still needed after the erasure.
    const NodePtr held = m_children[size_t(index)];
    const QRectF area = held->m_visible ? held->extent() : QRectF();
    m_children.erase(m_children.begin() + index);
    m_extents.erase(m_extents.begin() + index);
    held->m_parent = nullptr;
    if (m_byName)
        m_byName->remove(held->m_name, held.get());
    boundsChanged();
    if (m_watcher)
        m_watcher->childRemoved(index, area);
    else if (!area.isEmpty())
        report(area);
}

// Thousands of them would otherwise report one by one.
void Node::setChildren(std::vector<NodePtr> children)
{
    const QRectF before = m_watcher ? QRectF() : bounds();
    // Old parents are cleared before the new ones are set, so that a child found in both lists
    // ends up with this node as its parent.
    for (const NodePtr& child : m_children)
        child->m_parent = nullptr;
    // Keeps the former children alive until the new row is complete and the watcher has been told.
    const std::vector<NodePtr> old = std::exchange(m_children, std::move(children));
    m_extents.assign(m_children.size(), {});
    m_byName.reset();
    int place = 0;
    for (const NodePtr& child : m_children) {
        child->m_parent = this;
        child->m_place = place++;
    }
    boundsChanged();
    if (m_watcher) {
        m_watcher->rootChanged();
    } else {
        report(before);
        report(bounds());
    }
}

void Node::moveTo(int index)
{
    // The node itself is among the counted ones, so the last place is one less than their number:
    // among 4 children, 9 means 3. A node that is already there causes no report.
    if (m_parent && m_parent->indexOf(*this) != std::clamp(index, 0, m_parent->childCount() - 1))
        m_parent->insert(index, shared_from_this());
}

std::vector<NodePtr> Node::pathToRoot()
{
    // Shared pointers, because a handler may take nodes out of the tree while an event rises. It
    // needs nodes that are held by a shared pointer already.
    std::vector<NodePtr> path;
    for (Node* node = this; node; node = node->m_parent)
        path.push_back(node->shared_from_this());
    return path;
}

bool Node::isInside(const Node& other) const
{
    const Node* node = this;
    while (node && node != &other)
        node = node->m_parent;
    return node;
}

// A change of place shows in the old area and in the new one.
void Node::place(const std::function<void()>& change)
{
    // Nothing lies above a root to map its area into, so its watcher hears of the change as a
    // whole.
    if (!m_parent) {
        change();
        if (m_watcher)
            m_watcher->rootChanged();
        return;
    }
    // Must come before the change, as report maps with the current transform and stops at a hidden
    // node. Hiding thus reports just the old area, showing just the new one.
    if (m_visible)
        report(bounds());
    change();
    if (m_visible)
        report(bounds());
    // The node's own bounds do not depend on its place, so only its extent and the parents' bounds
    // are dropped. Changes that do alter them, such as blur, clear m_boundsKnown themselves.
    forgetExtent();
    m_parent->boundsChanged();
}

void Node::setPosition(QPointF position)
{
    if (position != m_position)
        place([&] { m_position = position; });
}

void Node::setRotation(double degrees)
{
    if (degrees != m_rotation)
        place([&] { m_rotation = degrees; });
}

void Node::setScale(double across, double down)
{
    if (QPointF(across, down) != m_scale)
        place([&] { m_scale = {across, down}; });
}

void Node::setOpacity(double opacity)
{
    if (opacity != m_opacity)
        place([&] { m_opacity = opacity; });
}

void Node::setVisible(bool visible)
{
    if (visible != m_visible)
        place([&] { m_visible = visible; });
}

void Node::setBlur(double radius)
{
    if (radius == m_blur)
        return;
    place([&] {
        m_blur = radius;
        m_boundsKnown = false;
    });
}

void Node::setMoving(bool moving)
{
    if (moving == bool(m_snapshot))
        return;
    place([&] {
        m_snapshot = moving ? std::make_unique<Snapshot>() : nullptr;
        m_boundsKnown = false;
    });
}

QTransform Node::transform() const
{
    // Points are scaled first, then turned, then moved. With scale 2, 90 degrees and position (10,
    // 0), the point (1, 0) becomes (2, 0), then (0, 2), then (10, 2).
    QTransform transform = QTransform::fromTranslate(m_position.x(), m_position.y());
    if (m_rotation != 0)
        transform.rotate(m_rotation);
    if (m_scale != QPointF(1, 1))
        transform.scale(m_scale.x(), m_scale.y());
    return transform;
}

QPointF Node::fromRoot(QPointF point) const
{
    // Goes up to the root first and undoes the transforms on the way back down. The root's own is
    // left out, since the point is already in its coordinates.
    return m_parent ? transform().inverted().map(m_parent->fromRoot(point)) : point;
}

void Node::draw(Operation operation)
{
    // Measured before the operation is moved away.
    const QRectF area = display::bounds(operation);
    m_drawing.push_back(std::move(operation));
    boundsChanged();
    report(area);
}

void Node::lineTo(QPointF point)
{
    auto& ink = std::get<Ink>(m_drawing.back());
    // Just the new segment, for a small area to repaint. The first point of a stroke makes a piece
    // that begins and ends in it.
    Ink piece{{ink.points.empty() ? point : ink.points.back(), point}, ink.line};
    ink.points.push_back(point);
    const QRectF area = display::bounds(piece);
    // Read before boundsChanged, which clears the flag.
    const bool known = m_boundsKnown && !m_snapshot;
    boundsChanged();
    if (known) { // counting all points again would make long strokes slow
        m_bounds |= area;
        m_boundsKnown = true;
    }
    report(area);
}

void Node::clearDrawing()
{
    if (m_drawing.empty())
        return;
    // Reported while the drawing still counts in the bounds.
    report(bounds());
    m_drawing.clear();
    boundsChanged();
}

const QRectF& Node::bounds() const
{
    if (!m_boundsKnown) {
        m_bounds = {};
        for (const Operation& operation : m_drawing)
            m_bounds |= display::bounds(operation);
        for (const NodePtr& child : m_children) {
            if (child->m_visible)
                m_bounds |= child->extent();
        }
        // The picture of a moving node lies up to half a pixel aside.
        const double more = std::max(m_blur, m_snapshot ? 1.0 : 0.0);
        // The larger margin wins, they do not add up: a moving node with a blur of 5 grows by 5 on
        // each side.
        if (more > 0)
            m_bounds.adjust(-more, -more, more, more);
        m_boundsKnown = true;
    }
    return m_bounds;
}

void Node::boundsChanged()
{
    // Stops at the first node with unknown bounds. Bounds are worked out from those of the visible
    // children, so above a visible node with unknown ones they are unknown too.
    for (Node* node = this; node && node->m_boundsKnown; node = node->m_parent) {
        node->m_boundsKnown = false;
        node->forgetExtent();
        if (node->m_snapshot)
            node->m_snapshot->image = {};
    }
}

void Node::forgetExtent()
{
    if (m_parent)
        m_parent->m_extents[size_t(m_parent->indexOf(*this))] = {};
}

// Brings an area of this node to whoever watches the tree.
void Node::report(const QRectF& area) const
{
    if (m_watcher)
        m_watcher->drawingChanged(area);
    QRectF there = area;
    // An area at (0, 0) of a node at (5, 0), whose parent sits at (10, 0) in the root, reaches the
    // root's watcher at (15, 0), with the index of the root's child. A hidden node on the way ends
    // it.
    for (const Node* node = this; node->m_parent; node = node->m_parent) {
        if (!node->m_visible)
            return;
        there = node->transform().mapRect(there);
        if (Watcher* watcher = node->m_parent->m_watcher)
            watcher->childChanged(node->m_parent->indexOf(*node), there);
    }
}

bool Node::covers(QPointF point, double slack) const
{
    return std::any_of(m_drawing.begin(), m_drawing.end(),
                       [&](const Operation& operation) { return contains(operation, point, slack); });
}

NodePtr Node::hit(QPointF point, double slack)
{
    // A rough test against the extents spares most children the inverse transform. It also leaves
    // out hidden children; the node's own visibility is not asked here.
    const Extent here(QRectF(point, QSizeF()).adjusted(-slack, -slack, slack, slack));
    const auto hitChild = [&](size_t index) {
        const NodePtr& child = m_children[index];
        return showsIn(index, here) ? child->hit(child->transform().inverted().map(point), slack) : nullptr;
    };
    if (childrenTakeInput) {
        // From the top down, as later children are drawn over earlier ones.
        for (size_t i = m_children.size(); i-- > 0;) {
            if (const NodePtr found = hitChild(i))
                return found;
        }
    } else if (takesInput) {
        // Any of them will do. The lowest is the background, which spares a search through a full board.
        for (size_t i = 0; i < m_children.size(); ++i) {
            if (hitChild(i))
                return shared_from_this();
        }
    }
    // The own drawing lies beneath the children and so comes last.
    return takesInput && covers(point, slack) ? shared_from_this() : nullptr;
}

QString Node::describe() const
{
    QString text;
    describe(text, 0);
    return text;
}

void Node::describe(QString& text, int depth) const
{
    // Leaves out hidden nodes with all they hold, and nodes with neither drawing nor children. At
    // depth 2 a node is indented by 4 blanks, its operations by 6.
    if (!m_visible || (m_drawing.empty() && m_children.empty()))
        return;
    const QString indent(2 * depth, u' ');
    text += indent + (m_name.isEmpty() ? QStringLiteral("-") : m_name) + QStringLiteral(" at ") +
            display::describe(m_position);
    if (m_rotation != 0)
        text += QStringLiteral(" turned ") + numberText(m_rotation);
    if (m_scale != QPointF(1, 1))
        text += QStringLiteral(" scaled ") + numberText(m_scale.x()) + u',' + numberText(m_scale.y());
    if (m_opacity != 1)
        text += QStringLiteral(" opacity ") + numberText(m_opacity);
    text += u'\n';
    for (const Operation& operation : m_drawing)
        text += indent + QStringLiteral("  ") + display::describe(operation) + u'\n';
    for (const NodePtr& child : m_children)
        child->describe(text, depth + 1);
}

} // namespace display
