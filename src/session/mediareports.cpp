/*
 * Handles three server calls by name and passes on what matters to this client: a presenter's
 * refusal as PresenterDenied, its own latency into LatencyValue, and another user's recording as
 * RecordingStatusChange. The constructor offers the handlers, whose parameters follow the order of
 * the server's arguments; the unnamed ones are ignored.
 */
#include "session/mediareports.h"

#include "session/events.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

MediaReports::MediaReports(const LayerContext& context) : m_context(context)
{
    m_context.calls.take(u"getAllowDenyErrMsg"_s, this, &MediaReports::getAllowDenyErrMsg);
    m_context.calls.take(u"setClientInformation"_s, this, &MediaReports::setClientInformation);
    m_context.calls.take(u"RecordingStatus"_s, this, &MediaReports::RecordingStatus);
}

void MediaReports::getAllowDenyErrMsg(const Value&, const Value& userId, const Value&, const Value&,
                                      const QString& userType, const QString& userName,
                                      const QString& videoStatus, const QString& groupId)
{
    // Raises nothing for users of another type than "p", nor when the picture state is Never.
    if (userType != "p"_L1 || ControlRecord::stateOf(Medium::Picture, videoStatus) == ControlRecord::Never)
        return;
    m_context.layer.raise(session::PresenterDenied{Record{{u"userID"_s, userId},
                                                          {u"userType"_s, userType},
                                                          {u"userName"_s, userName},
                                                          {u"groupID"_s, groupId}}});
}

void MediaReports::setClientInformation(const Value&, const Value&, const Value&, const Value&, const Value&,
                                        double latency, const Value& userId)
{
    // The server may name another user here, whose latency must not overwrite the own value.
    if (m_context.isOwnId(userId))
        m_context.info.LatencyValue = latency;
}

void MediaReports::RecordingStatus(const Record& info)
{
    // In a group nobody records.
    if (m_context.isOwnId(info.record(u"user").value(u"userID")) || m_context.info.UserGroupID != "-1"_L1)
        return;
    // Set before the event is raised, so that its listeners already see the flag.
    m_context.fields.isRecStatusSet = true;
    m_context.layer.raise(session::RecordingStatusChange{});
}
