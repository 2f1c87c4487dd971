#pragma once

#include "base/events.h"
#include "display/operations.h"

#include <QHash>
#include <QTransform>
#include <limits>

namespace display {

class Node;
class TextInput;
using NodePtr = std::shared_ptr<Node>;

// Hears what changes in the picture of a tree: the node that it watches is the tree's root.
class Watcher
{
public:
    virtual void drawingChanged(const QRectF& area) = 0;           // the root's own drawing
    virtual void childChanged(int index, const QRectF& area) = 0;  // something inside the child
    virtual void childInserted(int index, const QRectF& area) = 0; // areas in the root's coordinates
    virtual void childRemoved(int index, const QRectF& area) = 0;  // told after it has gone
    virtual void rootChanged() = 0;                                // place, opacity or visibility of the root

protected:
    ~Watcher() = default;
};

// An event that rises from a node to its parents until somebody stops it. The node that stops it still tells
// all of its own listeners.
struct Rising
{
    void stop() const { m_stopped = true; }
    bool stopped() const { return m_stopped; }

private:
    mutable bool m_stopped = false;
};

// An element of a picture: draws something, holds children that are drawn over it, and takes input where
// something is drawn. Always held by a shared pointer: nodes are replaced inside their own handlers.
class Node : public EventTarget, public std::enable_shared_from_this<Node>
{
public:
    explicit Node(const QString& name = {}) : m_name(name) {}
    ~Node() override;

    const QString& name() const { return m_name; }
    void setName(const QString& name);

    // Children, from the bottom to the top. A node that already has a parent moves. Places out of range are
    // the nearest possible ones.
    Node* parent() const { return m_parent; }
    int childCount() const { return int(m_children.size()); }
    const std::vector<NodePtr>& children() const { return m_children; }
    NodePtr childAt(int index) const;
    NodePtr child(const QString& name) const; // the lowest one of that name
    int indexOf(const Node& child) const;     // -1 when it is no child
    // Places of the visible ones that may show in an area, from the bottom up.
    std::vector<int> childrenIn(const QRectF& area, int from = 0) const;
    void add(const NodePtr& child) { insert(childCount(), child); }
    void insert(int index, const NodePtr& child);
    void remove(Node& child);
    void removeChildren() { setChildren({}); }
    void setChildren(std::vector<NodePtr> children); // all at once; they have no parent yet
    void moveTo(int index);                          // another place among its siblings
    bool isInside(const Node& other) const;          // other itself counts

    // Place in the parent. Scale and rotation (degrees, clockwise) go about the node's own origin.
    QPointF position() const { return m_position; }
    double rotation() const { return m_rotation; }
    QPointF scale() const { return m_scale; }
    double opacity() const { return m_opacity; }
    bool isVisible() const { return m_visible; }
    double blur() const { return m_blur; }
    void setPosition(QPointF position);
    void setRotation(double degrees);
    void setScale(double across, double down);
    void setOpacity(double opacity);
    void setVisible(bool visible);
    void setBlur(double radius);
    QTransform transform() const; // to the parent's coordinates
    QPointF fromRoot(QPointF point) const;

    const std::vector<Operation>& drawing() const { return m_drawing; }
    void draw(Operation operation);
    void lineTo(QPointF point); // lengthens the last operation, which must be Ink
    void clearDrawing();

    // A stroke that grows, somebody's pointer: it looks different in every moment.
    bool isRestless = false;

    // A node that moves is painted from a picture of it, so that it follows the finger however much it holds.
    // The picture is taken anew when something in the node changes.
    struct Snapshot
    {
        QImage image;                       // null: to be taken
        QPoint corner;                      // of the image, from the pixel of the node's origin
        std::optional<QTransform> toPixels; // as it was taken, with the node's origin in the first pixel
    };
    void setMoving(bool moving);
    Snapshot* snapshot() const { return m_snapshot.get(); } // none when it does not move

    // All that this node and its children may paint, in its own coordinates.
    const QRectF& bounds() const;
    QRectF extent() const { return transform().mapRect(bounds()); } // the same in the parent's coordinates

    // Without input a node lets a press through to what lies beneath it. With the children's input off, a
    // press on one of them is a press on this node.
    bool takesInput = true;
    bool childrenTakeInput = true;
    // The topmost node with something painted there. A finger needs some slack to meet a thin line.
    NodePtr hit(QPointF point, double slack = 0);

    virtual TextInput* textInput() { return nullptr; } // of a node that takes text while it has the focus

    void watch(Watcher* watcher) { m_watcher = watcher; } // one watcher for each tree; nullptr ends it

    // Raises the event on this node and then on each parent. All of them are held meanwhile.
    template <class Event>
    void raiseUpwards(const Event& event)
    {
        for (const NodePtr& node : pathToRoot()) {
            node->raise(event);
            if (event.stopped())
                return;
        }
    }
    std::vector<NodePtr> pathToRoot(); // this node first

    // The tree as text, one line for each visible thing: two trees that look alike read alike.
    QString describe() const;

private:
    // Where a child shows. All in one row, so that thousands are looked through at once.
    struct Extent
    {
        Extent() = default; // not known yet
        Extent(float l, float t, float r, float b) : left(l), top(t), right(r), bottom(b) {}
        explicit Extent(const QRectF& box)
            : Extent(float(box.left()), float(box.top()), float(box.right()), float(box.bottom()))
        {}
        float left = std::numeric_limits<float>::quiet_NaN();
        float top = 0, right = 0, bottom = 0;
    };
    bool showsIn(size_t index, const Extent& area) const;
    void place(const std::function<void()>& change);
    void boundsChanged();
    void forgetExtent();
    void report(const QRectF& area) const;
    bool covers(QPointF point, double slack) const;
    void describe(QString& text, int depth) const;

    QString m_name;
    Node* m_parent = nullptr;
    std::vector<NodePtr> m_children;
    mutable std::vector<Extent> m_extents;                        // of each child
    mutable int m_place = 0;                                      // last known place among the siblings
    mutable std::unique_ptr<QMultiHash<QString, Node*>> m_byName; // only for nodes with many children
    QPointF m_position;
    QPointF m_scale{1, 1};
    double m_rotation = 0;
    double m_opacity = 1;
    double m_blur = 0;
    bool m_visible = true;
    mutable bool m_boundsKnown = true;
    mutable QRectF m_bounds;
    std::vector<Operation> m_drawing;
    std::unique_ptr<Snapshot> m_snapshot;
    Watcher* m_watcher = nullptr;
};

} // namespace display
