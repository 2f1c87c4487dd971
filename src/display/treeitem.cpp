#include "display/treeitem.h"

#include "display/cursor.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QQuickWindow>
#include <QSGImageNode>
#include <cmath>
#include <ctime>

namespace display {

namespace {

bool isDrawn(const QEventPoint& finger)
{
    return (finger.position() - finger.pressPosition()).manhattanLength() > waver;
}

// Moves nothing itself: the software renderer asks only such a parent where a tile that comes later belongs.
struct TileNodes : QSGTransformNode
{
    std::map<TiledPicture::Place, QSGImageNode*> tiles;
};

} // namespace

TreeItem::TreeItem(QQuickItem* parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    setClip(true);
    setAcceptedMouseButtons(Qt::LeftButton);
    setAcceptTouchEvents(true);
    setAcceptHoverEvents(true);
    takeUnusedKeysOf(window());
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, [this](QObject* object) {
        const auto* const focused = qobject_cast<QQuickItem*>(object);
        m_isLeft = m_isLeft || (focused && focused != this && focused->flags() & ItemAcceptsInputMethod);
    });
}

TreeItem::~TreeItem() = default;

void TreeItem::setTree(const Tree& tree)
{
    if (tree == m_tree)
        return;
    m_picture.reset();
    m_pointer.reset();
    m_keyboard.reset();
    m_tree = tree;
    m_isNew = true;
    m_changed.clear();
    if (tree.root) {
        m_picture = std::make_unique<TiledPicture>(tree.root, [this] { refresh(); });
        m_pointer = std::make_unique<PointerDispatcher>(tree.root);
        m_keyboard = std::make_unique<Keyboard>(tree.root);
        m_keyboard->setActive(hasActiveFocus());
        m_keyboard->onInputChanged = [this](Qt::InputMethodQueries what) { inputChanged(what); };
    }
    inputChanged(Qt::ImQueryAll);
    refresh();
    emit treeChanged();
}

void TreeItem::refresh()
{
    polish();
    update();
}

void TreeItem::scrollTo(QPointF point)
{
    if (point == m_content)
        return;
    m_content = point;
    refresh();
    inputChanged(Qt::ImCursorRectangle);
    emit scrolled();
}

void TreeItem::showCursor(const NodePtr& picture)
{
    if (picture && !picture->bounds().isEmpty())
        setCursor(toCursor(*picture, pixelRatio()));
    else
        unsetCursor();
}

double TreeItem::pixelRatio() const { return window() ? window()->effectiveDevicePixelRatio() : 1; }

QPoint TreeItem::offset() const { return (m_content * pixelRatio()).toPoint(); }

void TreeItem::updatePolish()
{
    if (m_keyboard && !m_keyboard->textInput())
        inputChanged(Qt::ImEnabled); // the text that had the focus may have gone
    if (!m_picture || width() < 1 || height() < 1)
        return;
    m_picture->setScale(pixelRatio());
    const QSize size = (QSizeF(width(), height()) * pixelRatio()).toSize();
    // Whatever lies on the board, touches and voices must not wait for its picture.
    const auto end = std::clock() + CLOCKS_PER_SEC / 20;
    const auto changed = m_picture->update({offset(), size}, [end] { return std::clock() > end; });
    m_changed.insert(m_changed.end(), changed.begin(), changed.end());
    if (!m_picture->isComplete())
        QMetaObject::invokeMethod(
            this, [this] { refresh(); }, Qt::QueuedConnection);
}

QSGNode* TreeItem::updatePaintNode(QSGNode* old, UpdatePaintNodeData*)
{
    if (m_isNew || !m_picture) {
        delete old;
        old = nullptr;
        m_isNew = false;
    }
    if (!m_picture)
        return nullptr;
    auto* scene = old ? static_cast<TileNodes*>(old) : new TileNodes;
    std::erase_if(scene->tiles, [&](const auto& tile) {
        if (m_picture->holds(tile.first))
            return false;
        scene->removeChildNode(tile.second);
        delete tile.second;
        return true;
    });
    if (!old)
        m_changed = m_picture->places();
    for (const auto& place : std::exchange(m_changed, {})) {
        if (!m_picture->holds(place))
            continue;
        QSGImageNode*& node = scene->tiles[place];
        const bool isNew = !node;
        if (isNew) {
            node = window()->createImageNode();
            node->setOwnsTexture(true);
        }
        node->setTexture(window()->createTextureFromImage(m_picture->tile(place)));
        node->setSourceRect(0, 0, Tile::size, Tile::size);
        if (isNew)
            scene->appendChildNode(node); // the software renderer looks for its texture at once
    }
    for (const auto& [place, node] : scene->tiles) {
        const QRect pixels = TiledPicture::area(place).translated(-offset());
        const QRectF rect(QPointF(pixels.topLeft()) / pixelRatio(), QSizeF(pixels.size()) / pixelRatio());
        if (node->rect() != rect)
            node->setRect(rect);
    }
    return scene;
}

void TreeItem::geometryChange(const QRectF& now, const QRectF& before)
{
    QQuickItem::geometryChange(now, before);
    refresh();
}

void TreeItem::itemChange(ItemChange change, const ItemChangeData& value)
{
    if (change == ItemDevicePixelRatioHasChanged || change == ItemSceneChange)
        refresh();
    if (change == ItemSceneChange)
        takeUnusedKeysOf(value.window);
    QQuickItem::itemChange(change, value);
}

// The root may itself be scaled or moved within the item.
QPointF TreeItem::toTree(QPointF point) const
{
    return m_tree.root->transform().inverted().map(point + m_content);
}

bool TreeItem::press(QPointF point, bool touch)
{
    if (!m_pointer)
        return false;
    m_isLeft = false;
    forceActiveFocus(Qt::MouseFocusReason);
    m_keyboard->beginPress();
    const bool isTaken = m_pointer->press(point, touch, m_ignoresTaps);
    m_keyboard->endPress();
    if (m_keyboard->textInput())
        QGuiApplication::inputMethod()->show(); // the user may have closed it while he was in the text
    if (isTaken) {
        setKeepMouseGrab(true); // a scrolling item around this one would take the stroke away
        setKeepTouchGrab(true);
        return true;
    }
    m_pointer->release(point, touch);
    return false;
}

void TreeItem::release(QPointF point, bool touch)
{
    m_finger = -1;
    setKeepMouseGrab(false);
    setKeepTouchGrab(false);
    if (m_pointer)
        m_pointer->release(point, touch);
}

void TreeItem::touchEvent(QTouchEvent* event)
{
    if (event->type() == QEvent::TouchCancel) { // the system has taken the finger, and tells of no release
        touchUngrabEvent();
        return;
    }
    m_isTouched = event->type() != QEvent::TouchEnd;
    for (const QEventPoint& finger : event->points()) {
        // A hand writes on while its palm rests.
        m_isLetGo = m_isLetGo && finger.state() != QEventPoint::Pressed;
        if (!m_tree.root || m_isLetGo)
            continue;
        m_pointer->modifiers = event->modifiers();
        if (m_finger >= 0 && finger.id() != m_finger && !takeOver(finger))
            continue;
        const QPointF point = toTree(finger.position());
        if (m_finger < 0 && finger.state() == QEventPoint::Pressed) {
            if (!press(point, true)) {
                m_isTouched = false; // nobody tells how it goes on
                event->ignore();
                return;
            }
            m_finger = finger.id();
            m_pressed = finger.timestamp();
            m_nextFinger = -1;
            m_hasMoved = m_isPair = false;
        } else if (m_finger >= 0 && finger.state() == QEventPoint::Updated) {
            m_hasMoved = m_hasMoved || isDrawn(finger);
            m_pointer->move(point, true, contains(finger.position()));
        } else if (m_finger >= 0 && finger.state() == QEventPoint::Released) {
            if (m_isPair && !m_hasMoved)
                letGoOfBoth();
            else
                release(point, true);
        }
    }
}

void TreeItem::touchUngrabEvent()
{
    m_isTouched = false;
    release(m_pointer ? m_pointer->point() : QPointF(), true);
}

// A palm often comes down before the finger that writes. What rests gives way to what comes later and moves.
// Two that were put down as one and both move are no hand that writes: they want to move the page.
bool TreeItem::takeOver(const QEventPoint& finger)
{
    constexpr quint64 together = 300, begun = 700; // ms since the first one came down
    const quint64 age = finger.timestamp() - m_pressed;
    if (finger.state() == QEventPoint::Pressed) {
        m_nextFinger = finger.id();
        m_isPair = age < together;
    }
    if (finger.id() != m_nextFinger || !isDrawn(finger))
        return false;
    if (m_hasMoved) {
        if (m_isPair && age < begun)
            letGoOfBoth();
        return false;
    }
    m_pointer->withdraw();
    m_nextFinger = m_finger;
    m_finger = press(toTree(finger.pressPosition()), true) ? finger.id() : -1;
    return m_finger >= 0;
}

void TreeItem::letGoOfBoth()
{
    m_pointer->withdraw();
    release({}, true);
    m_isLetGo = true;
}

void TreeItem::mousePressEvent(QMouseEvent* event)
{
    if (m_pointer)
        m_pointer->modifiers = event->modifiers();
    event->setAccepted(m_pointer && press(toTree(event->position()), false));
}

void TreeItem::mouseMoveEvent(QMouseEvent* event)
{
    if (m_pointer)
        m_pointer->move(toTree(event->position()), false, contains(event->position()));
}

void TreeItem::mouseReleaseEvent(QMouseEvent* event)
{
    if (m_pointer)
        release(toTree(event->position()), false);
}

// Qt lets fingers hover, too, and a palm that rests would point.
void TreeItem::hoverMoveEvent(QHoverEvent* event)
{
    if (m_pointer && !m_isTouched && !m_pointer->isPressed())
        m_pointer->move(toTree(event->position()), false);
}

void TreeItem::hoverLeaveEvent(QHoverEvent*)
{
    if (m_pointer)
        m_pointer->leave();
}

void TreeItem::wheelEvent(QWheelEvent* event)
{
    constexpr double notch = 120;
    const QPointF turned = -QPointF(event->angleDelta()) / notch;
    event->setAccepted(m_pointer && m_pointer->wheel(toTree(event->position()), turned));
}

void TreeItem::keyPressEvent(QKeyEvent* event) { event->setAccepted(takeKey(*event)); }

bool TreeItem::takeKey(const QKeyEvent& event)
{
    if (!m_keyboard || !isVisible()) // the focus stays with an item that is hidden
        return false;
    const bool isTaken = m_keyboard->press(event.key(), event.text(), event.modifiers());
    if (m_keyboard && m_keyboard->textInput())
        emit written();
    return isTaken;
}

void TreeItem::takeUnusedKeysOf(QQuickWindow* window)
{
    if (m_windowContent)
        m_windowContent->removeEventFilter(this);
    m_windowContent = window ? window->contentItem() : nullptr;
    if (m_windowContent)
        m_windowContent->installEventFilter(this);
}

// What reaches the window's content has been refused by the item with the focus and by all around it.
bool TreeItem::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() != QEvent::KeyPress)
        return QQuickItem::eventFilter(watched, event);
    if (hasActiveFocus() || m_isLeft || !isEnabled() || !takeKey(*static_cast<QKeyEvent*>(event)))
        return false;
    event->accept();
    return true;
}

void TreeItem::focusInEvent(QFocusEvent* event)
{
    QQuickItem::focusInEvent(event);
    if (m_isLeft)
        setFocus(false); // nobody has touched it since
    else if (m_keyboard)
        m_keyboard->setActive(true);
}

void TreeItem::focusOutEvent(QFocusEvent* event)
{
    QQuickItem::focusOutEvent(event);
    if (m_keyboard)
        m_keyboard->setActive(false);
}

void TreeItem::inputChanged(Qt::InputMethodQueries what)
{
    const bool takesText = m_keyboard && m_keyboard->textInput();
    if (takesText != bool(flags() & ItemAcceptsInputMethod)) {
        setFlag(ItemAcceptsInputMethod, takesText);
        if (!takesText && hasActiveFocus())
            QGuiApplication::inputMethod()->hide(); // some stay until they are told to go
        what = Qt::ImQueryAll;
    }
    if (takesText || what == Qt::ImQueryAll)
        updateInputMethod(what);
}

void TreeItem::inputMethodEvent(QInputMethodEvent* event)
{
    TextInput* input = m_keyboard ? m_keyboard->textInput() : nullptr;
    event->setAccepted(input);
    if (input) {
        input->inputMethod(*event);
        emit written();
    }
}

QTransform TreeItem::fromFocused() const
{
    QTransform transform;
    for (const Node* node = m_keyboard->focused().get(); node; node = node->parent())
        transform *= node->transform();
    return transform * QTransform::fromTranslate(-m_content.x(), -m_content.y());
}

QVariant TreeItem::inputMethodQuery(Qt::InputMethodQuery query) const
{
    return inputMethodQuery(query, QVariant());
}

QVariant TreeItem::inputMethodQuery(Qt::InputMethodQuery query, const QVariant& argument) const
{
    const TextInput* input = m_keyboard ? m_keyboard->textInput() : nullptr;
    if (!input || query == Qt::ImEnabled || query == Qt::ImInputItemClipRectangle)
        return QQuickItem::inputMethodQuery(query);
    const QTransform toItem = fromFocused();
    const bool isPoint = argument.userType() == QMetaType::QPointF;
    const QVariant answer = input->inputMethodQuery(
        query, isPoint ? QVariant(toItem.inverted().map(argument.toPointF())) : argument);
    return answer.userType() == QMetaType::QRectF ? QVariant(toItem.mapRect(answer.toRectF())) : answer;
}

} // namespace display
