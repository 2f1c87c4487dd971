#include "people/chat/receivers.h"

namespace people {

void Receivers::follow(std::shared_ptr<RecordList> participants, bool asPresenter)
{
    m_isPresenter = asPresenter;
    const auto old = std::exchange(m_participants, std::move(participants));
    setSourceModel(m_participants.get());
}

QString Receivers::nameOf(int row) const
{
    return m_participants->at(row).record(u"userInfo").text(u"userName");
}

bool Receivers::lessThan(const QModelIndex& left, const QModelIndex& right) const
{
    return nameOf(left.row()).localeAwareCompare(nameOf(right.row())) < 0;
}

bool Receivers::filterAcceptsRow(int row, const QModelIndex&) const
{
    return m_isPresenter || m_participants->at(row).record(u"userInfo").text(u"userType") == u"p";
}

} // namespace people
