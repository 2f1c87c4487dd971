#pragma once

#include "whiteboard/tabs/tabitem.h"

#include <QAbstractListModel>
#include <map>
#include <vector>

// The tabs in the order of their ids, which is that in which they were made, for the list that shows them.
class TabList final : public QAbstractListModel
{
    Q_OBJECT
public:
    int count() const { return int(m_tabs.size()); }
    const TabItem& at(int index) const { return m_tabs.at(size_t(index)); }
    int indexOf(int uniqueId) const; // -1 when it is not listed

    void insert(const TabItem& tab);
    void replace(int index, const TabItem& tab);
    void removeAt(int index);
    void assign(const std::map<int, TabItem>& tabs); // by their ids

    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex& index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    std::vector<TabItem> m_tabs;
};
