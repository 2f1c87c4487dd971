/*
 * Declares the ListHost that stands on GlobalInfo and ControlsLayer, so that Handover needs to
 * know the interface alone.
 */
#pragma once

#include "people/list/listhost.h"

// Names are enough for references; the full types are needed only where their members are used.
class ControlsLayer;
class GlobalInfo;

namespace people {

// The live class as the list of attendees sees it.
class SessionListHost final : public ListHost
{
public:
    SessionListHost(const GlobalInfo& info, ControlsLayer& controls) : m_info(info), m_controls(controls) {}

    std::shared_ptr<RecordList> participants() const override;
    QString userId() const override;
    QString groupId() const override;
    bool isSessionOn() const override;
    bool asksBeforeVideo() const override;
    int numAllowedVideos() const override;
    int videosOf(const QString& group) const override;
    void updateParticipantControls(const QString& userId, const QString& action,
                                   const QString& controlType) override;
    bool UserControlUFC(const Record& request) override;
    bool requestVideoControlAccessFromAttendee(const Record& request) override;
    void log(int code, const QStringList& fields) override;

private:
    // Neither is owned, so both must outlive this object. The info is only read, while calls on
    // the controls may change them.
    const GlobalInfo& m_info;
    ControlsLayer& m_controls;
};

} // namespace people
