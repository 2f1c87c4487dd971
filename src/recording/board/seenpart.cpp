/*
 * Works out which part of a sheet is in view. Events only queue steps; follow() applies them in
 * order, each from the corner that the one before left, and keeps the corner within the sheet.
 * resize() carries the corner over to another screen.
 */
#include "recording/board/seenpart.h"

#include <algorithm>
#include <cmath>

namespace recording {

void SeenPart::begin() { m_steps = {{{}, 1}}; }
void SeenPart::bringShapeToView(QPointF point) { m_steps.push_back({point}); }
void SeenPart::turnTo(int page, QPointF corner) { m_steps = {{corner, page}}; } // whatever was before

bool SeenPart::follow(const Sheet& sheet)
{
    // Without a screen size the steps stay queued for a later call.
    if (m_size.isEmpty())
        return false;
    const QPointF before = m_corner;
    // Never negative, since std::clamp needs an upper bound that isn't below the lower one. A
    // sheet smaller than the screen stays at 0.
    const QSizeF beyond = (sheet.size - m_size).expandedTo({0, 0});
    for (const Step& step : m_steps) {
        const QPointF wanted = after(step, sheet);
        m_corner = {std::clamp(wanted.x(), 0.0, beyond.width()),
                    std::clamp(wanted.y(), 0.0, beyond.height())};
    }
    m_steps.clear();
    return m_corner != before;
}

// The line at the top stays there, and the middle of the sheet in the middle.
void SeenPart::resize(const QSizeF& size, const QSizeF& sheetBefore, const QSizeF& sheet)
{
    const double larger = sheet.height() / sheetBefore.height();
    // The blank strip beside a sheet narrower than the screen: 100 for a sheet of 400 on a screen
    // of 600. From corner 0 the middle is then 0 + 300 - 100 = 200, the sheet's own.
    const double beside = std::max(0.0, (m_size.width() - sheetBefore.width()) / 2);
    const double middle = (m_corner.x() + m_size.width() / 2 - beside) * larger;
    const QPointF wanted(middle - size.width() / 2, m_corner.y() * larger);
    m_size = size;
    const QSizeF beyond = (sheet - size).expandedTo({0, 0});
    m_corner = {std::clamp(wanted.x(), 0.0, beyond.width()), std::clamp(wanted.y(), 0.0, beyond.height())};
}

QPointF SeenPart::after(const Step& step, const Sheet& sheet) const
{
    constexpr double margin = 50;
    const auto follow = [](double start, double length, double place) {
        return place < start || place > start + length ? place - margin : start;
    };
    const QPointF point = step.point * sheet.zoom + sheet.paper.topLeft();
    if (step.page == 0)
        return {follow(m_corner.x(), m_size.width(), point.x()),
                follow(m_corner.y(), m_size.height(), point.y())};
    if (sheet.stride == 0)
        return {};
    // The page is what counts: who was at its left edge saw all of it on his larger screen.
    const double place = (step.page - 1) * sheet.stride;
    // Counts only within one page. With pages 500 apart on paper 2000 high, page 3 starts at 1000:
    // a y of 0.55 is 100 down, while 0 would be -1000 and is dropped.
    const double down = step.point.y() * sheet.paper.height() - place; // from the page's top
    const double across = step.point.x() * sheet.size.width();
    return {across > 0 ? across : (sheet.size.width() - m_size.width()) / 2,
            sheet.paper.top() + place - sheet.rise + (std::abs(down) < sheet.stride ? down : 0)};
}

} // namespace recording
