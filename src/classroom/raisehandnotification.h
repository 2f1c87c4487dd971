#pragma once

#include "classroom/windows.h"
#include "rtmp/sharedobject.h"

class RecordList;

// The raised hands of the class, in one shared object with a slot for everybody who ever raised one. It shows
// nothing itself.
class RaiseHandNotification final : public QObject, public IRaiseHand
{
public:
    explicit RaiseHandNotification(const WindowContext& context);

    void createRaiseHandSyncMethod() override;
    void disconnectFromFMS() override;
    void raiseHandToPresenter(const QString& userId, const QString& userName) override;
    void acknowledgeByPresenter(const QString& userId, const QString& userName) override;
    int raisedHands() const override { return int(m_raised.size()); }

private:
    void follow(const std::shared_ptr<RecordList>& participants);
    void read(const rtmp::Sync& sync);
    void raiseAgain(const Record& user);
    void lowerWhoLeft(const Record& user);
    void write(const QString& userId, const QString& userName, bool raised, bool present);

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    std::shared_ptr<RecordList> m_participants;
    std::unique_ptr<rtmp::SharedObject> m_object; // none while the connection is down
    QStringList m_raised;                         // user ids, newest first
};
