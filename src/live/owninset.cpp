#include "live/owninset.h"

#include <algorithm>

using namespace Qt::StringLiterals;

void OwnInset::setSixteenNine(bool wide)
{
    m_size = {82, wide ? 47. : 62.};
    emit changed();
}

void OwnInset::resize(qreal width, qreal height)
{
    m_area = {width, height};
    emit changed();
}

void OwnInset::setMyContainerToDefault()
{
    m_isRight = m_isBottom = true;
    m_isFolded = m_isDragged = false;
    emit changed();
}

void OwnInset::showHide()
{
    m_isFolded = !m_isFolded;
    emit changed();
    onPlaced(corner());
}

void OwnInset::drag(qreal x, qreal y)
{
    m_isDragged = true;
    m_dragged = {x, y};
    emit changed();
}

// On the middle line the left and the lower half win.
void OwnInset::drop()
{
    if (!std::exchange(m_isDragged, false))
        return;
    const qreal x = std::min(m_dragged.x(), m_area.width() - m_size.width());
    const qreal y = std::min(m_dragged.y(), m_area.height() - m_size.height());
    m_isRight = x > m_area.width() / 2;
    m_isBottom = y >= m_area.height() / 2;
    emit changed();
    onPlaced(corner());
}

QRectF OwnInset::rectangle() const
{
    if (m_isDragged)
        return {m_dragged, m_size};
    return {{m_isRight ? m_area.width() - m_size.width() - 4 : 2,
             m_isBottom ? m_area.height() - m_size.height() - 4 : 2},
            m_size};
}

// On the picture's inner upper corner, or alone in the corner of the video.
QPointF OwnInset::togglePlace() const
{
    if (m_isFolded)
        return {m_isRight ? m_area.width() - toggleSize : 2, m_isBottom ? m_area.height() - toggleSize : 2};
    const bool isAtLeftEdge = m_isRight == m_isBottom;
    return rectangle().topLeft() + QPointF(isAtLeftEdge ? 0 : m_size.width() - 17, 0);
}

QString OwnInset::corner() const
{
    return (m_isBottom ? u"bottom"_s : u"top"_s) + (m_isRight ? u"Right"_s : u"Left"_s);
}
