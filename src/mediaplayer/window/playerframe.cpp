#include "mediaplayer/window/playerframe.h"

#include "base/numbers.h"
#include "classroom/windows.h"

#include <cmath>

namespace mediaplayer {

namespace {
constexpr QSizeF grip(224, 56); // of the window, also where the buttons of its top bar lie
}

PlayerFrame::PlayerFrame(LiteWindowBox& box, const EventTarget& window) : m_box(box), m_window(window)
{
    m_box.topBarHeight = 0;
    m_box.allowMaximize = false; // the player has a button of its own
    setMovable(false);
}

void PlayerFrame::setMovable(bool movable)
{
    if (!movable)
        letGo();
    m_box.allowDrag = movable;
    m_box.update();
}

// It goes back to where the others see it.
void PlayerFrame::letGo()
{
    m_isDragged = false;
    if (!std::exchange(m_isGrasped, false) || isMaximized())
        return;
    m_box.releaseTitle();
    m_box.place({m_from, m_box.rectangle().size()});
}

void PlayerFrame::show()
{
    if (!isShown())
        stand(); // the classroom has put it back to the usual place
    m_box.showWindowBox();
    m_window.raise(ChangePlayerIndexToTop{});
}

void PlayerFrame::hide() { m_window.raise(ChangePlayerIndexToBottom{}); }

void PlayerFrame::setMaximized(bool maximized)
{
    if (maximized)
        m_window.raise(MaxmizeMediaPlayer{});
    else if (isMaximized())
        m_box.restoreWindow();
}

void PlayerFrame::reset()
{
    letGo();
    m_box.hideWindowBox();
    setMaximized(false);
    m_place.reset();
}

void PlayerFrame::drag(const QPointF& finger)
{
    if (!m_isDragged || isMaximized())
        return;
    const QPointF place = m_box.rectangle().topLeft() + finger;
    if (!std::exchange(m_isGrasped, true)) {
        m_from = m_box.rectangle().topLeft();
        m_box.pressTitle(place.x(), place.y());
    }
    m_box.dragTitle(place.x(), place.y());
}

bool PlayerFrame::stopDrag()
{
    m_isDragged = false;
    if (!std::exchange(m_isGrasped, false))
        return false;
    m_box.releaseTitle();
    const QSizeF room = m_box.surroundings();
    if (isMaximized() || m_box.rectangle().topLeft() == m_from || room.isEmpty())
        return false;
    const QPointF corner = withinReach(m_box.rectangle().topLeft());
    m_place = {corner.x() / room.width(), corner.y() / room.height()};
    stand();
    return true;
}

QString PlayerFrame::place() const
{
    const QPointF place = m_place.value_or(QPointF(0.259, 0.099));
    return numberText(place.x(), 3) + u'~' + numberText(place.y(), 3);
}

void PlayerFrame::moveTo(const QString& place)
{
    const auto left = readNumber(place.section(u'~', 0, 0)), top = readNumber(place.section(u'~', 1));
    if (!left || !top || !std::isfinite(*left) || !std::isfinite(*top))
        return;
    m_place = {*left, *top};
    stand();
}

// Wherever others have put it, this user can take it from there.
QPointF PlayerFrame::withinReach(const QPointF& corner) const
{
    const QSizeF room = m_box.surroundings();
    const qreal left = grip.width() - m_box.rectangle().width();
    return {std::max(left, std::min(corner.x(), room.width() - grip.width())),
            std::max(0., std::min(corner.y(), room.height() - grip.height()))};
}

void PlayerFrame::stand()
{
    if (!m_place)
        return;
    const QSizeF room = m_box.surroundings();
    const QPointF corner = withinReach({m_place->x() * room.width(), m_place->y() * room.height()});
    if (isMaximized())
        m_box.restoreCoordinates.moveTopLeft(corner);
    else
        m_box.place({corner, m_box.rectangle().size()});
}

} // namespace mediaplayer
