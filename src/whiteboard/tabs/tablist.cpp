#include "whiteboard/tabs/tablist.h"

#include <algorithm>

namespace {

enum Role { Label = Qt::UserRole, ContentType };
constexpr qsizetype longestLabel = 15;

} // namespace

int TabList::indexOf(int uniqueId) const
{
    const auto found = std::find_if(m_tabs.begin(), m_tabs.end(),
                                    [&](const TabItem& tab) { return tab.uniqueId == uniqueId; });
    return found == m_tabs.end() ? -1 : int(found - m_tabs.begin());
}

void TabList::insert(const TabItem& tab)
{
    const auto place = std::find_if(m_tabs.begin(), m_tabs.end(),
                                    [&](const TabItem& other) { return other.uniqueId > tab.uniqueId; });
    const int row = int(place - m_tabs.begin());
    beginInsertRows({}, row, row);
    m_tabs.insert(place, tab);
    endInsertRows();
}

void TabList::replace(int index, const TabItem& tab)
{
    m_tabs.at(size_t(index)) = tab;
    emit dataChanged(this->index(index), this->index(index));
}

void TabList::removeAt(int index)
{
    beginRemoveRows({}, index, index);
    m_tabs.erase(m_tabs.begin() + index);
    endRemoveRows();
}

void TabList::clear()
{
    beginResetModel();
    m_tabs.clear();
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
