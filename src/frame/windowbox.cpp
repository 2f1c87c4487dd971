/*
 * Adds title bar buttons, resizing by the edges and a hover preview to the base window. A minimize
 * or maximize click moves the window itself or, without usePredefinedMethods, just raises an
 * event. An edge drag runs from pressEdge() through dragEdge(), which changes just the band, to
 * releaseEdge(), which gives the window its new size; m_edge marks the drag as active. hover()
 * fades the preview in or out after a delay, and a change of state resets both preview and edge.
 */
#include "frame/windowbox.h"

#include "frame/windowboxevent.h"

using namespace WindowBoxEvent;

namespace {

constexpr auto beforePreview = 900ms, beforeSeenPreview = 200ms, afterPreview = 1000ms;

bool isBetween(double value, double low, double high) { return value > low && value < high; }

} // namespace

WindowBox::WindowBox(Scheduler& scheduler, QObject* parent)
    : LiteWindowBox(scheduler, parent), m_scheduler(scheduler),
      m_showPreview(
          scheduler, 700ms, [this](QPointF opacity) { setPreview(opacity.x()); }, [] {}),
      m_hidePreview(
          scheduler, 1000ms, [this](QPointF opacity) { setPreview(opacity.x()); }, [this] { endPreview(); })
{
    // The effects are stopped before the preview is set to 0: endPreview() still sees the opacity
    // of a half-faded preview and raises no event.
    connect(this, &LiteWindowBox::stateChanged, this, [this] {
        m_hoverDelay.cancel();
        m_showPreview.stop();
        m_hidePreview.stop();
        setPreview(0);
        cancelEdge(); // another finger may hold one
        emit changed();
    });
    on<TitlePressed>(this, [this](const auto&) {
        if (!isMinimized())
            return;
        // The press drops a preview change that is still waiting.
        m_hoverDelay.cancel();
        raise(RestorePressed{rectangle()});
    });
    m_loader.on<TryAgain>(this, [this](const TryAgain& event) { raise(event); });
}

void WindowBox::setIcon(const QString& source, const QString& name)
{
    m_iconSource = source;
    m_iconClass = name;
    update();
}

void WindowBox::pressMinimize() { raise<PreMinimize>(); }

void WindowBox::clickMinimize()
{
    if (usePredefinedMethods)
        minimizeWindow();
    else
        raise(Minimize{rectangle()});
}

void WindowBox::pressMaximize() { raise<PreMaximize>(); }

void WindowBox::clickMaximize()
{
    if (!allowMaximize)
        return;
    if (usePredefinedMethods)
        maximizeWindow();
    else
        raise(Maximize{rectangle()});
}

void WindowBox::pressPop()
{
    if (isPoppedIn())
        raise<PrePopOut>();
    else
        raise<PrePopIn>();
}

void WindowBox::clickPop()
{
    setPoppedIn(!isPoppedIn());
    if (isPoppedIn())
        raise(PopIn{rectangle()});
    else
        raise(PopOut{rectangle()});
}

void WindowBox::clickCross() { raise(Cross{rectangle()}); }

void WindowBox::clickTitle()
{
    if (isMinimized())
        maximizeWindow(); // back to what it was
}

void WindowBox::doubleClickTitle()
{
    if (allowDoubleClickMaximize && !isMinimized())
        clickMaximize();
}

void WindowBox::pressEdge(Edge edge)
{
    if (!isResizable())
        return;
    m_edge = edge;
    // Starts on the edge that was taken, so a release without a drag yields the present size,
    // before bounds.
    m_pointer = {rectangle().width(), rectangle().height()};
    if (edge == Left || edge == Top)
        m_pointer = {};
    raise(ResizeStart{rectangle()});
}

QRectF WindowBox::resized(QPointF pointer) const
{
    // With a width of 500, the left edge pulled to x = -50 gives a width of 550; the right edge
    // pulled to 550 gives the same.
    QRectF result({}, rectangle().size());
    if (m_edge == Left)
        result.setLeft(pointer.x());
    else if (m_edge == Top)
        result.setTop(pointer.y());
    if (m_edge == Right || m_edge == BottomRight)
        result.setRight(pointer.x());
    if (m_edge == Bottom || m_edge == BottomRight)
        result.setBottom(pointer.y());
    return result;
}

void WindowBox::dragEdge(qreal x, qreal y)
{
    if (!m_edge)
        return;
    m_pointer = {x, std::max(y, -rectangle().y())}; // the title stays within reach
    const QRectF wanted = resized(m_pointer);
    const bool isWidthFine = isBetween(wanted.width(), minimum.width(), maximum.width());
    const bool isHeightFine = isBetween(wanted.height(), minimum.height(), maximum.height());
    const bool isFine = m_edge == BottomRight               ? isWidthFine && isHeightFine
                        : m_edge == Left || m_edge == Right ? isWidthFine
                                                            : isHeightFine;
    if (!isFine) // the band stays where it was last possible
        return;
    m_band = wanted;
    emit bandChanged();
}

// Only the sides that were taken: a window may be smaller than its bounds otherwise.
QSizeF WindowBox::bounded(QSizeF size) const
{
    // The inner std::max keeps std::clamp valid when a maximum lies below its minimum; the minimum
    // then wins.
    if (m_edge != Top && m_edge != Bottom)
        size.setWidth(std::clamp(size.width(), minimum.width(), std::max(minimum.width(), maximum.width())));
    if (m_edge != Left && m_edge != Right)
        size.setHeight(
            std::clamp(size.height(), minimum.height(), std::max(minimum.height(), maximum.height())));
    return size;
}

void WindowBox::releaseEdge()
{
    if (!m_edge)
        return;
    // m_pointer followed the hand even where the band stopped: with a maximum width of 700 and the
    // right edge pulled to 900, the band stays below 700 but the window gets 700.
    const QSizeF size = bounded(resized(m_pointer).size());
    QRectF place = rectangle();
    // The opposite side stays fixed: from x = 100 and a width of 500, a new width of 550 puts the
    // left side at 50.
    if (m_edge == Left)
        place.setLeft(place.right() - size.width());
    else if (m_edge == Top)
        place.setTop(place.bottom() - size.height());
    place.setSize(size);
    cancelEdge();
    place = withinReach(place);
    restoreCoordinates = place;
    // The local variable hides the method of the same name, hence the class name.
    LiteWindowBox::place(place);
    raise(ResizeEnd{place});
}

void WindowBox::cancelEdge()
{
    m_edge.reset();
    m_band = {};
    emit bandChanged();
}

void WindowBox::hover(bool over)
{
    if (!allowSmallMinimizeWindow || !isMinimized())
        return;
    if (!over) {
        m_hoverDelay = m_scheduler.after(afterPreview, [this] {
            m_showPreview.stop();
            m_hidePreview.play({m_preview, 0}, {0, 0});
        });
        return;
    }
    // m_preview is read when the delay ends, so the fade starts from the opacity reached by then.
    // The other effect is stopped first, as both write m_preview.
    m_hoverDelay = m_scheduler.after(m_preview > 0 ? beforeSeenPreview : beforePreview, [this] {
        m_hidePreview.stop();
        m_showPreview.play({m_preview, 0}, {1, 0});
    });
}

void WindowBox::setPreview(double opacity)
{
    if (std::exchange(m_preview, opacity) != opacity)
        emit previewChanged();
}

void WindowBox::endPreview()
{
    // Stopping the fade halfway also comes here, but with an opacity above 0, so the event is kept
    // for a fully hidden preview.
    if (m_preview == 0)
        raise(SmallWindowHideEffectEnd{rectangle()});
}
