/*
 * Keeps the tabs in a vector sorted by id and shows them to views as rows. Lookups are binary
 * searches, so each change has to preserve that order, and each is announced to the views.
 */
#include "whiteboard/tabs/tablist.h"

#include <algorithm>
#include <ranges>

namespace {

enum Role { Label = Qt::UserRole, ContentType };
constexpr qsizetype longestLabel = 15;

} // namespace

int TabList::indexOf(int uniqueId) const
{
    // This finds the first id that is not smaller, so it still has to be compared: among 0, 2 and
    // 5, a search for 3 lands on 5 and gives -1.
    const auto found = std::ranges::lower_bound(m_tabs, uniqueId, {}, &TabItem::uniqueId);
    return found == m_tabs.end() || found->uniqueId != uniqueId ? -1 : int(found - m_tabs.begin());
}

void TabList::insert(const TabItem& tab)
{
    const auto place = std::ranges::upper_bound(m_tabs, tab.uniqueId, {}, &TabItem::uniqueId);
    const int row = int(place - m_tabs.begin());
    beginInsertRows({}, row, row);
    m_tabs.insert(place, tab);
    endInsertRows();
}

void TabList::replace(int index, const TabItem& tab)
{
    // The new tab must have the id of the old one, or the order breaks.
    m_tabs.at(size_t(index)) = tab;
    emit dataChanged(this->index(index), this->index(index));
}

void TabList::removeAt(int index)
{
    beginRemoveRows({}, index, index);
    m_tabs.erase(m_tabs.begin() + index);
    endRemoveRows();
}

void TabList::assign(const std::map<int, TabItem>& tabs)
{
    // A map runs through its keys in ascending order, so no sorting is needed.
    const auto values = std::views::values(tabs);
    beginResetModel();
    m_tabs.assign(values.begin(), values.end());
    endResetModel();
}

QVariant TabList::data(const QModelIndex& index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const TabItem& tab = at(index.row());
    if (role == ContentType)
        return tab.contentType;
    if (role != Label)
        return {};
    return tab.label.size() > longestLabel ? tab.label.left(longestLabel) + QLatin1StringView("...")
                                           : tab.label;
}

QHash<int, QByteArray> TabList::roleNames() const { return {{Label, "label"}, {ContentType, "contentType"}}; }
