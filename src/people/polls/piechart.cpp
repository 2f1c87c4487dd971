#include "people/polls/piechart.h"

#include <QPainter>
#include <numbers>
#include <numeric>

namespace people {

namespace {

constexpr qreal standsOut = 8;

QPointF towards(qreal share, qreal distance) // clockwise from the top
{
    const qreal angle = 2 * std::numbers::pi * share;
    return {distance * std::sin(angle), -distance * std::cos(angle)};
}

} // namespace

PieChart::PieChart(QQuickItem* parent) : QQuickPaintedItem(parent) { setAntialiasing(true); }

int PieChart::total() const { return std::accumulate(m_votes.begin(), m_votes.end(), 0); }
qreal PieChart::radius() const { return std::min(width(), height()) / 2 - standsOut; }

void PieChart::paint(QPainter* painter)
{
    const qreal radius = this->radius();
    const int total = this->total();
    const auto pie = [radius](const QPointF& middle) {
        return QRectF(middle.x() - radius, middle.y() - radius, 2 * radius, 2 * radius);
    };
    painter->translate(width() / 2, height() / 2);
    if (total == 0 || radius <= 0) {
        painter->setPen(QPen(QColor(0xD5DBE6), 2, Qt::DashLine));
        painter->drawEllipse(pie({}));
        return;
    }
    QFont font = painter->font();
    font.setPixelSize(18);
    font.setBold(true);
    painter->setFont(font);
    qreal begin = 0;
    for (int i = 0; i < m_votes.size(); ++i) {
        const qreal share = m_opened * m_votes[i] / total;
        const qreal middle = begin + share / 2;
        const QPointF centre = i + 1 == m_chosen && share < 1 ? towards(middle, standsOut) : QPointF();
        painter->setBrush(m_colours.value(i));
        if (share >= 1) {
            painter->setPen(Qt::NoPen);
            painter->drawEllipse(pie(centre));
        } else if (share > 0) {
            painter->setPen(QPen(Qt::white, 2));
            painter->drawPie(pie(centre), qRound((0.25 - begin) * 360 * 16), -qRound(share * 360 * 16));
        }
        if (share > 0.05) { // there is room for its number
            const QPointF place = centre + towards(middle, share >= 1 ? 0 : radius * 0.66);
            painter->setPen(QColor(0x182133));
            painter->drawText(QRectF(place.x() - 20, place.y() - 14, 40, 28), Qt::AlignCenter,
                              QString::number(i + 1));
        }
        begin += share;
    }
}

int PieChart::optionAt(qreal x, qreal y) const
{
    const qreal right = x - width() / 2, down = y - height() / 2;
    if (std::hypot(right, down) > radius())
        return 0;
    const qreal turn = std::atan2(right, -down) / (2 * std::numbers::pi);
    qreal left = (turn < 0 ? turn + 1 : turn) * total();
    for (int i = 0; i < m_votes.size(); ++i) {
        left -= m_votes[i];
        if (left < 0)
            return i + 1;
    }
    return 0;
}

} // namespace people
