#include "classroom/litewindowbox.h"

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

void LiteWindowBox::setContentType(const QString& type)
{
    if (const QString icon = iconFor(type); !icon.isEmpty())
        m_contentIcon = icon;
    emit changed();
}

QString LiteWindowBox::iconFor(const QString& type)
{
    if (type == "wb"_L1 || type == "somepath"_L1 || type.isEmpty())
        return u"dashboard"_s;
    if (type == ".xls"_L1 || type == ".xlsx"_L1)
        return u"grid_on"_s;
    if (type.contains("pp"_L1, Qt::CaseInsensitive))
        return u"slideshow"_s;
    if (type == ".pdf"_L1)
        return u"picture_as_pdf"_s;
    const bool isText = type == ".doc"_L1 || type == ".docx"_L1 || type == ".rtf"_L1;
    return isText ? u"description"_s : QString();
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
    if (m_maximized) {
        restoreWindow();
        return;
    }
    restoreCoordinates = m_rectangle;
    setWindowXAndY(onMaximize.x(), onMaximize.y());
    setWindowWidthAndHeight(onMaximize.width(), onMaximize.height());
    setState(true);
}

void LiteWindowBox::restoreWindow()
{
    setWindowXAndY(restoreCoordinates.x(), restoreCoordinates.y());
    setWindowWidthAndHeight(restoreCoordinates.width(), restoreCoordinates.height());
    setState(false);
    selectToggle(false);
}

void LiteWindowBox::setState(bool maximized)
{
    if (m_maximized == maximized)
        return;
    m_maximized = maximized;
    emit stateChanged();
    if (maximized)
        raise(Maximize{onMaximize});
    else
        raise(Restore{restoreCoordinates});
}

void LiteWindowBox::place(const QRectF& rectangle)
{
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
    if (m_grip)
        letGo();
    const QSizeF size = m_rectangle.size();
    if (size == onMaximize.size())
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
    if (!canDrag())
        return;
    m_grip = QPointF(x, y) - m_rectangle.topLeft();
    raise(DragStart{m_rectangle});
    m_opacity = 0.65;
    emit moved();
}

void LiteWindowBox::dragTitle(qreal x, qreal y)
{
    if (!m_grip)
        return;
    m_rectangle.moveTopLeft(QPointF(x, y) - *m_grip);
    emit moved();
}

void LiteWindowBox::letGo()
{
    m_grip.reset();
    m_opacity = 1;
    emit moved();
}

void LiteWindowBox::releaseTitle()
{
    if (!canDrag())
        return;
    letGo();
    restoreCoordinates = m_rectangle;
    raise(DragEnd{m_rectangle});
}

void LiteWindowBox::pressToggle()
{
    if (m_maximized)
        raise<PreRestore>();
    else
        raise<PreMaximize>();
}

void LiteWindowBox::clickToggle()
{
    selectToggle(!m_toggleSelected);
    if (usePredefinedMethods)
        maximizeWindow();
    else
        setState(!m_maximized);
}
