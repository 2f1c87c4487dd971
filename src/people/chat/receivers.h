#pragma once

#include "people/classlink.h"

#include <QSortFilterProxyModel>

namespace people {

// Whom this user may write to alone, by name: a presenter everybody, the others the presenters.
class Receivers final : public QSortFilterProxyModel
{
public:
    Receivers() { sort(0); }
    void follow(std::shared_ptr<RecordList> participants, bool asPresenter);

private:
    QString nameOf(int row) const;
    bool filterAcceptsRow(int row, const QModelIndex&) const override;
    bool lessThan(const QModelIndex& left, const QModelIndex& right) const override;

    std::shared_ptr<RecordList> m_participants;
    bool m_isPresenter = false;
};

} // namespace people
