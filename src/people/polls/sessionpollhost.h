#pragma once

#include "people/polls/pollhost.h"

class ControlsLayer;
class GlobalInfo;

namespace people {

// The live class as a poll's window sees it.
class SessionPollHost final : public PollHost
{
public:
    SessionPollHost(const GlobalInfo& info, ControlsLayer& controls) : m_info(info), m_controls(controls) {}

    QString pollApi() const override;
    QString account() const override;
    QString userCode() const override;
    int userId() const override;
    QString userName() const override;
    bool isAttendee() const override;
    std::shared_ptr<RecordList> participants() const override;
    RecordList& answers() override;
    bool sendAnswer(int option, int pollId) override;
    std::unique_ptr<rtmp::SharedObject> pollRecord() override;
    void log(int code, const QString& extra) override;

private:
    const GlobalInfo& m_info;
    ControlsLayer& m_controls;
};

} // namespace people
