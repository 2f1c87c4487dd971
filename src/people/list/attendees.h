#pragma once

#include "base/recordlist.h"
#include "people/list/attendeerow.h"

#include <QSortFilterProxyModel>
#include <QtQml/qqmlregistration.h>

namespace people {

// The participants whom this user may see, by the time at which they came. In raise-hand mode only those with
// a raised hand; then they can be selected. Views get each as an AttendeeRow named "person".
class Attendees : public QSortFilterProxyModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("part of the list of attendees")
public:
    Attendees();

    void follow(std::shared_ptr<RecordList> participants, const Record& myInfo, const Viewer& viewer);
    void setViewer(const Viewer& viewer); // or his group is another
    void setFilter(bool raisedHandsOnly); // nobody is selected afterwards
    void select(int row, bool on);
    std::vector<Record> selected() const;
    Record user(int row) const { return entry(row).record(u"userInfo"); }

    QVariant data(const QModelIndex& index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "person"}}; }

private:
    Record entry(int row) const;
    bool filterAcceptsRow(int row, const QModelIndex&) const override;
    bool lessThan(const QModelIndex& left, const QModelIndex& right) const override;

    std::shared_ptr<RecordList> m_participants;
    Record m_myInfo;
    Viewer m_viewer;
    bool m_raisedHandsOnly = false;
};

} // namespace people
