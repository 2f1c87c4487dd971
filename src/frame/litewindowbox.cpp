/*
 * Keeps a window's rectangle, opacity and state, and changes them by hand, by animation or at
 * once. maximizeWindow(), minimizeWindow() and restoreWindow() glide to a target rectangle through
 * m_move and m_resize and report the new state through setState(); resizeEnded() tells a frame
 * after the resize stopped which target was reached. pressTitle(), dragTitle() and releaseTitle()
 * form one drag, which lasts as long as m_grip holds a value. restoreCoordinates carries the
 * normal rectangle across the other states.
 */
#include "frame/litewindowbox.h"

using namespace LiteWindowBoxEvent;
using namespace Qt::StringLiterals;

namespace {

constexpr auto glide = 400ms;
constexpr auto fade = 1000ms;

QPointF asPoint(const QSizeF& size) { return {size.width(), size.height()}; }

} // namespace

LiteWindowBox::LiteWindowBox(Scheduler& scheduler, QObject* parent)
    : QObject(parent), m_scheduler(scheduler), m_move(
                                                   scheduler, glide,
                                                   [this](QPointF corner) {
                                                       m_rectangle.moveTopLeft(corner);
                                                       emit moved();
                                                   },
                                                   [this] { raise(MoveEffectEnd{m_rectangle}); }),
      m_resize(
          scheduler, glide,
          [this](QPointF size) {
              m_rectangle.setSize({size.x(), size.y()});
              emit moved();
          },
          // One frame later, so that the end of a move that began with it is always told first.
          [this] { m_resizeEnd = m_scheduler.nextFrame([this] { resizeEnded(); }); }),
      m_fade(
          scheduler, fade,
          [this](QPointF opacity) {
              m_opacity = opacity.x();
              emit moved();
          },
          [] {})
{}

QString LiteWindowBox::currentWindowState() const
{
    return m_state == Maximized ? u"maximized"_s : m_state == Minimized ? u"minimized"_s : u"normal"_s;
}

void LiteWindowBox::selectToggle(bool on)
{
    m_toggleSelected = on;
    emit stateChanged();
}

void LiteWindowBox::setOrder(int order)
{
    if (m_order == order)
        return;
    m_order = order;
    emit orderChanged();
}

void LiteWindowBox::setShown(bool shown)
{
    if (m_shown == shown)
        return;
    m_shown = shown;
    emit shownChanged();
}

void LiteWindowBox::maximizeWindow()
{
    // A minimized window returns to the state it had: maximized and then minimized, it has
    // m_previousState Maximized and glides to onMaximize again; minimized from Normal, it is
    // restored.
    if (m_state == Maximized || (m_state == Minimized && m_previousState != Maximized)) {
        restoreWindow();
        return;
    }
    // Saved from Normal alone: a maximized rectangle would otherwise become the one to restore.
    if (m_state == Normal)
        restoreCoordinates = m_rectangle;
    // The glide starts before the state is told, so a listener that answers with place() redirects
    // it instead of making the window jump.
    glideTo(onMaximize);
    setState(Maximized);
}

void LiteWindowBox::minimizeWindow()
{
    if (m_state == Normal)
        restoreCoordinates = m_rectangle;
    glideTo(onMinimize);
    setState(Minimized);
}

void LiteWindowBox::restoreWindow()
{
    restoreCoordinates = withinReach(restoreCoordinates); // the room may have become smaller since
    glideTo(restoreCoordinates);
    setState(Normal);
    selectToggle(false);
}

void LiteWindowBox::dock()
{
    if (m_grip)
        letGo();
    // A drag ends here without DragEnd, and no Restore is raised; selectToggle() below emits the
    // stateChanged for the new state.
    m_previousState = m_state = Docked;
    selectToggle(false);
}

void LiteWindowBox::undock()
{
    m_previousState = m_state = Normal;
    emit stateChanged();
}

void LiteWindowBox::glideTo(const QRectF& rectangle)
{
    setWindowXAndY(rectangle.x(), rectangle.y());
    setWindowWidthAndHeight(rectangle.width(), rectangle.height());
}

void LiteWindowBox::setState(State state)
{
    if (m_state == state)
        return;
    m_previousState = std::exchange(m_state, state);
    emit stateChanged();
    if (state == Maximized)
        raise(Maximize{onMaximize});
    else if (state == Minimized)
        raise(Minimize{onMinimize});
    else
        raise(Restore{restoreCoordinates});
}

void LiteWindowBox::place(const QRectF& rectangle)
{
    // Position and size are checked apart, since either effect may run alone.
    if (m_move.isPlaying())
        m_move.redirect(rectangle.topLeft());
    else
        m_rectangle.moveTopLeft(rectangle.topLeft());
    if (m_resize.isPlaying())
        m_resize.redirect(asPoint(rectangle.size()));
    else
        m_rectangle.setSize(rectangle.size());
    emit moved();
}

void LiteWindowBox::setWindowXAndY(qreal x, qreal y) { m_move.play(m_rectangle.topLeft(), {x, y}); }

void LiteWindowBox::setWindowWidthAndHeight(qreal width, qreal height)
{
    m_resize.play(asPoint(m_rectangle.size()), {width, height});
}

void LiteWindowBox::resizeEnded()
{
    // releaseTitle() ignores a window that left Normal during the drag, so its grip and faint
    // opacity are cleared here.
    if (m_grip)
        letGo();
    emit moved(); // nothing changes any more
    const QSizeF size = m_rectangle.size();
    // The size tells which glide ended, not the state; the first match wins, and a size that fits
    // none raises nothing.
    if (size == onMinimize.size())
        raise(MinimizeEffectEnd{onMinimize});
    else if (size == onMaximize.size())
        raise(MaximizeEffectEnd{onMaximize});
    else if (size == restoreCoordinates.size())
        raise(RestoreEffectEnd{restoreCoordinates});
}

void LiteWindowBox::fadeInEffect()
{
    if (m_fade.isPlaying()) // a window that somebody resizes by hand must not stay unseen
        return;
    m_opacity = 0;
    emit moved();
    m_fade.play({0, 0}, {1, 0});
}

void LiteWindowBox::pressTitle(qreal x, qreal y)
{
    raise<TitlePressed>();
    if (!canDrag())
        return;
    // Pressed at (130, 60) with the corner at (100, 50), the grip is (30, 10); a drag to (200, 80)
    // then puts the corner at (170, 70).
    m_grip = QPointF(x, y) - m_rectangle.topLeft();
    raise(DragStart{m_rectangle});
    m_opacity = 0.65;
    emit moved();
}

void LiteWindowBox::dragTitle(qreal x, qreal y)
{
    if (!m_grip)
        return;
    m_rectangle = withinReach({QPointF(x, y) - *m_grip, m_rectangle.size()});
    emit moved();
}

// The title bar can be reached, and a finger's width of it at least.
QRectF LiteWindowBox::withinReach(QRectF rectangle) const
{
    if (m_surroundings.isEmpty())
        return rectangle;
    constexpr qreal rest = 96;
    // With a window 400 wide in a room of 1000 by 700 and a title bar of 20, x may run from -304
    // to 904 and y from 0 to 680.
    rectangle.moveTopLeft(
        {std::clamp(rectangle.x(), rest - rectangle.width(), std::max(0.0, m_surroundings.width() - rest)),
         std::clamp(rectangle.y(), 0.0, std::max(0.0, m_surroundings.height() - topBarHeight))});
    return rectangle;
}

void LiteWindowBox::setSurroundings(const QSizeF& size)
{
    m_surroundings = size;
    // The place to return to is corrected in any state, the visible rectangle just while the
    // window could be dragged.
    restoreCoordinates = withinReach(restoreCoordinates);
    if (canDrag()) {
        m_rectangle = withinReach(m_rectangle);
        emit moved();
    }
    raise<RoomChanged>();
}

void LiteWindowBox::letGo()
{
    m_grip.reset();
    m_opacity = 1;
    emit moved();
}

void LiteWindowBox::releaseTitle()
{
    if (!canDrag() || !m_grip)
        return;
    letGo();
    restoreCoordinates = m_rectangle;
    raise(DragEnd{m_rectangle});
}

void LiteWindowBox::pressToggle()
{
    if (m_state != Normal)
        raise<PreRestore>();
    else
        raise<PreMaximize>();
}

void LiteWindowBox::clickToggle()
{
    selectToggle(!m_toggleSelected);
    // Without the predefined methods the rectangle stays put: setState() raises Maximize or
    // Restore and leaves the moving to whoever listens.
    if (usePredefinedMethods)
        maximizeWindow();
    else
        setState(isMaximized() ? Normal : Maximized);
}
