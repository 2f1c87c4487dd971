/*
 * Answers the questions of the attendee list from the live session: each call reads or forwards at
 * once and keeps nothing, so a later call sees later values.
 */
#include "people/list/sessionlisthost.h"

#include "session/controlslayer.h"
#include "shell/globalinfo.h"

namespace people {

// The caller shares the ownership, so a list it holds outlasts a change of participantColl.
std::shared_ptr<RecordList> SessionListHost::participants() const { return m_controls.participantColl; }
QString SessionListHost::userId() const { return QString::number(m_info.UserID); }
QString SessionListHost::groupId() const { return m_info.UserGroupID; }
bool SessionListHost::isSessionOn() const { return m_info.IsSessionOn; }
bool SessionListHost::asksBeforeVideo() const { return m_info.showControlAcceptComp; }
int SessionListHost::numAllowedVideos() const { return m_controls.numAllowedVideos; }
// A group without an entry counts as 0, the default that value() gives.
int SessionListHost::videosOf(const QString& group) const { return m_controls.dicVidCount.value(group); }
void SessionListHost::updateParticipantControls(const QString& userId, const QString& action,
                                                const QString& controlType)
{
    m_controls.updateParticipantControls(userId, action, controlType);
}
// The result must come through unchanged: on false Handover puts the entry back at once.
bool SessionListHost::UserControlUFC(const Record& request) { return m_controls.UserControlUFC(request); }
bool SessionListHost::requestVideoControlAccessFromAttendee(const Record& request)
{
    return m_controls.requestVideoControlAccessFromAttendee(request);
}
void SessionListHost::log(int code, const QStringList& fields) { m_controls.log(code, fields); }

} // namespace people
