#include "skins/taps.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QQuickWindow>
#include <algorithm>

namespace {

constexpr double fingertip = 30;

bool takesPresses(const QQuickItem& item)
{
    return (item.acceptedMouseButtons() != Qt::NoButton || item.acceptTouchEvents()) &&
           item.property("enabled").toBool() &&
           !item.inherits("QQuickOverlay"); // it lies above all for pop-ups
}

// What a press at this point of the window goes to.
QQuickItem* under(QQuickItem* item, QPointF point)
{
    if (!item->isVisible() || !item->isEnabled())
        return nullptr;
    const bool isInside = item->contains(item->mapFromScene(point));
    if (item->clip() && !isInside)
        return nullptr;
    QList<QQuickItem*> children = item->childItems();
    std::stable_sort(children.begin(), children.end(),
                     [](const QQuickItem* a, const QQuickItem* b) { return a->z() < b->z(); });
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (QQuickItem* const found = under(*child, point))
            return found;
    }
    return isInside && takesPresses(*item) ? item : nullptr;
}

bool isButton(const QQuickItem* item)
{
    return item && (item->inherits("QQuickAbstractButton") || item->inherits("QQuickComboBox"));
}

bool isNear(QPointF a, QPointF b) { return (a - b).manhattanLength() < fingertip; }

} // namespace

Taps::Taps(QObject* parent) : QObject(parent) { qApp->installEventFilter(this); }

bool Taps::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::KeyPress)
        m_count += watched->isWindowType();
    if (!event->isPointerEvent())
        return false;
    auto* const window = qobject_cast<QQuickWindow*>(watched);
    return window && takesPointer(window, *static_cast<QPointerEvent*>(event));
}

bool Taps::takesPointer(QQuickWindow* window, QPointerEvent& event)
{
    const bool isByFinger = event.device() && event.device()->type() == QInputDevice::DeviceType::TouchScreen;
    if (isByFinger != m_isByFinger) {
        m_isByFinger = isByFinger;
        emit byFingerChanged();
    }
    const bool isTouch = event.type() == QEvent::TouchUpdate || event.type() == QEvent::TouchEnd;
    if (isTouch && takesPalm(window, static_cast<QTouchEvent&>(event)))
        return true; // the other fingers come once more, without it
    switch (event.type()) {
    case QEvent::MouseButtonPress:
        if (isByFinger) // the same press once more, since nobody wanted the touch
            return false;
        [[fallthrough]];
    case QEvent::TouchBegin:
        ++m_count;
        setHovering(false);
        m_isDropping = !isMeant(window, event.points().first().position(), event.timestamp());
        setDown(!m_isDropping);
        return m_isDropping;
    case QEvent::TouchCancel:
        m_palms.clear();
        setDown(false);
        return std::exchange(m_isDropping, false);
    case QEvent::MouseButtonRelease:
    case QEvent::TouchEnd:
        if (std::exchange(m_isDropping, false))
            return true;
        QMetaObject::invokeMethod(
            this, [this] { setDown(false); }, Qt::QueuedConnection);
        if (!isNear(event.points().first().position(), m_point))
            m_window = nullptr; // a stroke, a flick
        break;
    case QEvent::MouseMove:
        // What lay beneath a button that has gone isn't what the user rests on.
        if (!m_isDown && !isByFinger && !isNear(event.points().first().position(), m_point))
            setHovering(true);
        [[fallthrough]];
    default:
        if (m_isDropping)
            return true;
    }
    return false;
}

void Taps::setHovering(bool isHovering)
{
    if (std::exchange(m_isHovering, isHovering) != isHovering)
        emit isHoveringChanged();
}

void Taps::setDown(bool isDown)
{
    if (std::exchange(m_isDown, isDown) != isDown)
        emit isDownChanged();
}

bool Taps::isMeant(QQuickWindow* window, QPointF point, quint64 now)
{
    constexpr quint64 moment = 400; // ms; nobody reads what has appeared and taps it in less
    QQuickItem* const item = under(window->contentItem(), point);
    const bool isAgain = window == m_window && isNear(point, m_point) && now - m_time < moment;
    m_time = now; // who taps on and on still means one thing
    if (isAgain && (item != m_item || (isButton(item) && !item->property("isStep").toBool())))
        return false;
    m_window = window;
    m_item = item;
    m_point = point;
    return true;
}

// Who draws leans the hand on the glass, before or meanwhile, also on a field beside the board or on the way
// out of the class.
bool Taps::takesPalm(QQuickWindow* window, QTouchEvent& event)
{
    const QList<QEventPoint> all = event.points();
    const auto worksOn = [&](const QEventPoint& point) {
        const auto* const holder = qobject_cast<QQuickItem*>(event.exclusiveGrabber(point));
        return holder && holder->keepTouchGrab() ? holder : nullptr;
    };
    const auto isBesideWork = [&](const QEventPoint& point) {
        return !worksOn(point) && std::any_of(all.begin(), all.end(), [&](const QEventPoint& other) {
            const QQuickItem* const board = worksOn(other);
            return board && !board->contains(board->mapFromScene(point.position()));
        });
    };
    QList<QEventPoint> fingers;
    QEventPoint::States states;
    for (const QEventPoint& point : all) {
        if (isBesideWork(point)) {
            m_palms.insert(point.id());
            event.setExclusiveGrabber(point, nullptr);
        }
        if (!m_palms.contains(point.id())) {
            fingers.append(point);
            states |= point.state();
        } else if (point.state() == QEventPoint::Released) {
            m_palms.remove(point.id());
        }
    }
    if (fingers.size() == all.size())
        return false;
    if (!fingers.isEmpty()) {
        QTouchEvent rest(states == QEventPoint::Pressed    ? QEvent::TouchBegin
                         : states == QEventPoint::Released ? QEvent::TouchEnd
                                                           : QEvent::TouchUpdate,
                         event.pointingDevice(), event.modifiers(), fingers);
        rest.setTimestamp(event.timestamp());
        QCoreApplication::sendEvent(window, &rest);
    }
    return true;
}
