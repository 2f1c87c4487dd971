/*
 * Keeps the minimized bars in order from left to right and adds up their widths to find the place
 * of the next. It moves no window itself: the caller shifts those that removeMinimizeComponent()
 * names.
 */
#include "recording/windows/componentcoordinator.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

void ComponentCoordinator::minimizeComponent(const QString& name, double width)
{
    // A second call for the same name changes nothing, so its width is not counted twice.
    if (std::none_of(m_row.begin(), m_row.end(), [&](const Entry& entry) { return entry.name == name; }))
        m_row.push_back({name, width});
}

double ComponentCoordinator::getMinimizeCoordinates() const
{
    // Two bars of 150 put the third at 5 + 150 + 150 = 305.
    double place = gap;
    for (const Entry& entry : m_row)
        place += entry.width;
    return place;
}

ComponentCoordinator::Removed ComponentCoordinator::removeMinimizeComponent(const QString& name)
{
    const auto found =
        std::find_if(m_row.begin(), m_row.end(), [&](const Entry& entry) { return entry.name == name; });
    if (found == m_row.end())
        return {};
    // The width is copied before erase() makes the iterator invalid.
    Removed removed{found->width, {}};
    for (auto behind = m_row.erase(found); behind != m_row.end(); ++behind)
        removed.names.append(behind->name);
    return removed;
}

QRectF ComponentCoordinator::getDefaultRestoreCoordinates(const QString& name)
{
    if (name == "chat"_L1)
        return {350, 100, 300, 460};
    if (name == "liveUsers"_L1)
        return {40, 360, 300, 200};
    if (name == "avmod"_L1)
        return {40, 100, 300, 250};
    return {40, 200, 300, 200};
}

} // namespace recording
