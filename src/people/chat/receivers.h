#pragma once

#include "people/chat/conversation.h"
#include "people/classlink.h"

#include <QSortFilterProxyModel>

namespace people {

// Whom this user may write to alone: a presenter everybody, the others the presenters. And with whom he has
// talked already: who has left may have left words behind. Those whose words are unread when the list opens
// come first, the others by name; nobody moves beneath a finger.
class Receivers final : public QSortFilterProxyModel
{
public:
    Receivers();
    void open(std::shared_ptr<RecordList> participants, bool asPresenter);
    void close() { open(nullptr, false); }
    void update(); // after a word has come or was read

    std::function<std::vector<const Conversation*>()> talks; // with one person each

private:
    std::vector<Record> wanted() const;
    bool lessThan(const QModelIndex& left, const QModelIndex& right) const override;

    std::shared_ptr<RecordList> m_participants; // none while closed
    bool m_isPresenter = false;
    RecordList m_people;
};

} // namespace people
