#pragma once

#include "display/keyboard.h"
#include "display/tiledpicture.h"

#include <QQuickItem>

namespace display {

// How a tree gets from C++ through QML to the item that shows it.
struct Tree
{
    Q_GADGET
public:
    NodePtr root;
    friend bool operator==(const Tree&, const Tree&) = default;
};

// Shows the part of a tree that lies in the item, and brings it touches, mouse, keys and text. A press that
// no listener stops goes on to the items behind, so that they can scroll. While the item is visible it also
// gets the keys that nothing else in the window uses. Whoever writes elsewhere has left it until he touches
// it again: his field can lose the keyboard in the middle of a sentence.
class TreeItem : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(display::Tree tree READ tree WRITE setTree NOTIFY treeChanged)
    // The tree's point in the corner.
    Q_PROPERTY(qreal contentX READ contentX WRITE setContentX NOTIFY scrolled)
    Q_PROPERTY(qreal contentY READ contentY WRITE setContentY NOTIFY scrolled)
    // They are meant for something else: only a press that moves on counts.
    Q_PROPERTY(bool ignoresTaps MEMBER m_ignoresTaps)
public:
    explicit TreeItem(QQuickItem* parent = nullptr);
    ~TreeItem() override;

    Tree tree() const { return m_tree; }
    void setTree(const Tree& tree);
    qreal contentX() const { return m_content.x(); }
    qreal contentY() const { return m_content.y(); }
    void setContentX(qreal x) { scrollTo({x, m_content.y()}); }
    void setContentY(qreal y) { scrollTo({m_content.x(), y}); }

    // A picture as mouse pointer, its origin at the hot spot; nullptr gives the system's own again.
    void showCursor(const NodePtr& picture);

    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;
    Q_INVOKABLE QVariant inputMethodQuery(Qt::InputMethodQuery query, const QVariant& argument) const;

signals:
    void treeChanged();
    void scrolled();
    void written(); // into a text, or its caret was moved by keys

protected:
    void updatePolish() override;
    QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& value) override;
    void touchEvent(QTouchEvent* event) override;
    void touchUngrabEvent() override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseUngrabEvent() override { release(m_pointer ? m_pointer->point() : QPointF(), false); }
    void hoverMoveEvent(QHoverEvent* event) override;
    void hoverLeaveEvent(QHoverEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void scrollTo(QPointF point);
    void refresh();
    QPointF toTree(QPointF point) const;
    QTransform fromFocused() const; // to the item's coordinates
    bool press(QPointF point, bool touch);
    bool takeOver(const QEventPoint& finger);
    void letGoOfBoth();
    bool takeKey(const QKeyEvent& event);
    void takeUnusedKeysOf(QQuickWindow* window);
    void inputChanged(Qt::InputMethodQueries what);
    void release(QPointF point, bool touch);
    double pixelRatio() const;
    QPoint offset() const; // of the item's corner, in pixels

    Tree m_tree;
    QPointF m_content;
    bool m_ignoresTaps = false;
    std::unique_ptr<TiledPicture> m_picture;
    std::unique_ptr<PointerDispatcher> m_pointer;
    std::unique_ptr<Keyboard> m_keyboard;
    QPointer<QQuickItem> m_windowContent;       // whose unused keys come here
    bool m_isLeft = false;                      // for a text elsewhere
    std::vector<TiledPicture::Place> m_changed; // since the scene was last brought up to date
    bool m_isNew = false;                       // all textures are of another tree
    bool m_isTouched = false;                   // by a finger or a palm
    int m_finger = -1;                          // that has the tree
    bool m_hasMoved = false;                    // since it was put down
    int m_nextFinger = -1;                      // that came while it was down
    quint64 m_pressed = 0;                      // when the finger was put down
    bool m_isPair = false;                      // both were put down as one
    bool m_isLetGo = false;                     // the fingers that are down mean nothing here
};

} // namespace display
