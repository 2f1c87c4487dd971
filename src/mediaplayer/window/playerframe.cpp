#include "mediaplayer/window/playerframe.h"

#include "base/numbers.h"
#include "classroom/places.h"
#include "classroom/windows.h"

#include <cmath>

namespace mediaplayer {

namespace {
constexpr qreal gap = 4;         // to the edge of the classroom
constexpr qreal narrowest = 320; // all controls have room
} // namespace

PlayerFrame::PlayerFrame(LiteWindowBox& box, const EventTarget& window)
    : m_box(box), m_window(window), m_boardHead(box.topBarHeight) // as high as that of any window
{
    m_box.topBarHeight = 0;
    m_box.allowMaximize = false; // the player has a button of its own
    m_box.on<LiteWindowBoxEvent::RoomChanged>(m_life, [this] { stand(); });
    setMovable(false);
}

void PlayerFrame::setMovable(bool movable)
{
    if (!movable)
        letGo();
    m_box.allowDrag = movable;
    m_box.update();
}

// The window goes back to where the others see it.
void PlayerFrame::letGo()
{
    m_isDragged = false;
    if (!std::exchange(m_grip, std::nullopt) || isMaximized())
        return;
    m_box.releaseTitle();
    m_box.place(m_from);
}

void PlayerFrame::show()
{
    if (!isShown())
        stand();
    m_box.showWindowBox();
    m_window.raise(ChangePlayerIndexToTop{});
}

void PlayerFrame::hide() { m_window.raise(ChangePlayerIndexToBottom{}); }

void PlayerFrame::close() { m_window.raise(CloseMediaPlayer{}); }

void PlayerFrame::setMaximized(bool maximized)
{
    if (maximized) {
        m_window.raise(MaxmizeMediaPlayer{});
    } else if (isMaximized()) {
        stand(); // it may have been maximized on its way to another place
        m_box.restoreWindow();
    }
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
    if (!m_grip) {
        m_from = m_box.rectangle();
        m_begin = m_corner = corner();
        m_grip = place - m_corner;
        m_box.pressTitle(place.x(), place.y());
        return;
    }
    m_corner = withinReach(place - *m_grip);
    m_box.place(beside(m_corner));
}

bool PlayerFrame::stopDrag()
{
    m_isDragged = false;
    if (!std::exchange(m_grip, std::nullopt))
        return false;
    m_box.releaseTitle();
    const QSizeF room = m_box.surroundings();
    if (isMaximized() || m_corner == m_begin || room.isEmpty())
        return false;
    m_place = {m_corner.x() / room.width(), m_corner.y() / room.height()};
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

void PlayerFrame::stand()
{
    const QSizeF room = m_box.surroundings();
    if (room.isEmpty())
        return;
    const QRectF place = m_place ? beside(corner()) : QRectF({gap, gap + m_boardHead}, places::film(room));
    if (isMaximized())
        m_box.restoreCoordinates = place;
    else
        m_box.place(place);
}

QPointF PlayerFrame::corner() const
{
    const QSizeF room = m_box.surroundings();
    return m_place ? QPointF(m_place->x() * room.width(), m_place->y() * room.height())
                   : m_box.rectangle().topLeft();
}

// The window can give way up to here.
QPointF PlayerFrame::withinReach(const QPointF& corner) const
{
    const QSizeF room = m_box.surroundings(), whole = places::film(room);
    const QSizeF rest = whole * (narrowest / whole.width());
    const qreal way = std::max(0., whole.width() - rest.width());
    return {std::clamp(corner.x(), gap - way, gap + way),
            std::clamp(corner.y(), gap, std::max(gap, room.height() - gap - rest.height()))};
}

// What doesn't fit on the board any more makes the window smaller: whoever pushes it aside gets room to
// write, and everybody still sees the whole film.
QRectF PlayerFrame::beside(const QPointF& corner) const
{
    const QSizeF room = m_box.surroundings(), whole = places::film(room);
    const QRectF board(gap, gap, whole.width(), room.height() - 2 * gap);
    const QRectF rest = QRectF(withinReach(corner), whole) & board;
    return {rest.topLeft(), whole.scaled(rest.size(), Qt::KeepAspectRatio)};
}

} // namespace mediaplayer
