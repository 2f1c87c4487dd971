/*
 * Filters and sorts the shared participant records for views and keeps the selection in those
 * records, as their isSelected field. Rows given from outside are rows of the proxy, which entry()
 * maps to the list, whereas filterAcceptsRow() and lessThan() get rows of the list itself.
 * follow() has to come first, as the row methods read m_participants.
 */
#include "people/list/attendees.h"

#include "session/participants.h"
#include "shell/groupof.h"

namespace people {

Attendees::Attendees() { sort(0); }

void Attendees::follow(std::shared_ptr<RecordList> participants, const Record& myInfo, const Viewer& viewer)
{
    m_myInfo = myInfo;
    m_viewer = viewer;
    m_raisedHandsOnly = false;
    // The old list lives until this function ends, as the proxy still refers to it while
    // setSourceModel() changes over. The new one is in place before that, because filtering reads
    // m_participants.
    const auto old = std::exchange(m_participants, std::move(participants));
    setSourceModel(m_participants.get());
}

void Attendees::setViewer(const Viewer& viewer)
{
    m_viewer = viewer;
    invalidateFilter();
    // What data() returns depends on m_viewer, so rows that stay must be read again.
    if (rowCount() > 0)
        emit dataChanged(index(0, 0), index(rowCount() - 1, 0));
}

void Attendees::setFilter(bool raisedHandsOnly)
{
    // Done before the filter changes, since select() reaches visible rows only: a chosen person
    // whom the new filter hides would stay chosen.
    for (int row = 0; row < rowCount(); ++row)
        select(row, false);
    m_raisedHandsOnly = raisedHandsOnly;
    invalidateFilter();
}

void Attendees::select(int row, bool on)
{
    Record chosen = entry(row);
    if (chosen.flag(u"isSelected") == on || (on && isBlocked(chosen.record(u"userInfo"))))
        return;
    chosen.set(u"isSelected", on);
    m_participants->changed(mapToSource(index(row, 0)).row());
}

std::vector<Record> Attendees::selected() const
{
    std::vector<Record> users;
    for (int row = 0; row < rowCount(); ++row) {
        if (entry(row).flag(u"isSelected"))
            users.push_back(user(row));
    }
    return users;
}

Record Attendees::entry(int row) const { return m_participants->at(mapToSource(index(row, 0)).row()); }

QVariant Attendees::data(const QModelIndex& index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid) || role != Qt::UserRole)
        return {};
    return QVariant::fromValue(AttendeeRow::read(entry(index.row()), m_viewer));
}

bool Attendees::filterAcceptsRow(int row, const QModelIndex&) const
{
    const Record user = m_participants->at(row).record(u"userInfo");
    const bool isNear = isPresenter(m_myInfo) || groupOf(user) == groupOf(m_myInfo);
    return isNear && (!m_raisedHandsOnly || user.text(u"userRaisehand") == u"1");
}

bool Attendees::lessThan(const QModelIndex& left, const QModelIndex& right) const
{
    const auto came = [this](const QModelIndex& index) {
        return m_participants->at(index.row()).number(u"connectTime");
    };
    return came(left) < came(right);
}

} // namespace people
