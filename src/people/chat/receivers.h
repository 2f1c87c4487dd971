#pragma once

#include "people/classlink.h"

#include <QSortFilterProxyModel>

namespace people {

// Whom this user may write to alone: a presenter everybody, the others the presenters.
class Receivers final : public QSortFilterProxyModel
{
public:
    void follow(std::shared_ptr<RecordList> participants, bool asPresenter);

private:
    bool filterAcceptsRow(int row, const QModelIndex&) const override;

    std::shared_ptr<RecordList> m_participants;
    bool m_isPresenter = false;
};

} // namespace people
