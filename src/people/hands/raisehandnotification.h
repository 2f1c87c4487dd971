#pragma once

#include "base/onceaturn.h"
#include "classroom/windows.h"
#include "people/classlink.h"

#include <QSet>

namespace people {

// The raised hands of the class, in one shared object with a slot for everybody who ever raised one. It shows
// nothing itself.
class RaiseHandNotification final : public QObject, public IRaiseHand
{
public:
    RaiseHandNotification(Scheduler& scheduler, std::unique_ptr<ClassLink> link);

    void classBegan() override;
    void connectionLost() override { m_object.reset(); }
    void classLeft() override;
    void raiseHandToPresenter(const QString& userId, const QString& userName) override;
    void acknowledgeByPresenter(const QString& userId, const QString& userName) override;
    int raisedHands() const override { return int(m_raised.size()); }

private:
    struct Hand;
    void follow(const std::shared_ptr<RecordList>& participants);
    void countIn(const Record& user);
    void came(const Record& user);
    void left(const Record& user);
    void read(const rtmp::Sync& sync);
    void readAll(bool isFirst);
    void read(const Hand& hand, bool isFirst);
    void write(const QString& userId, const QString& userName, bool raised, bool present);
    bool tellsOfOthers() const;

    const std::unique_ptr<ClassLink> m_link;
    std::shared_ptr<RecordList> m_participants;
    std::unique_ptr<rtmp::SharedObject> m_object; // none while the connection is down
    QHash<int, bool> m_present;                   // who else is in the class; true for presenters
    QSet<int> m_raised;
    QSet<QString> m_unread; // slots
    OnceATurn m_read;
    bool m_isOnItsWay = false; // this user's hand, until the class has it: a lost connection must not lose it
};

// For the code that puts a class together.
std::unique_ptr<IRaiseHand> makeRaiseHand(const WindowContext& context);

} // namespace people
