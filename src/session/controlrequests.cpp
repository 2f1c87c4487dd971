/*
 * Sends control actions to the server as named calls on the main connection, and keeps the shared
 * own control record in step when a record concerns this user.
 */
#include "session/controlrequests.h"

#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

bool ControlRequests::requestVideoControlAccessFromAttendee(const ControlRecord& record)
{
    return m_context.callMain(u"RequestVideoControlAccess"_s, {record.toRecord(), m_context.info.SessionID});
}

bool ControlRequests::UserControlUFC(const ControlRecord& record)
{
    if (m_context.isOwnId(record.user()))
        m_context.fields.audioVideoGlobalObj = record;
    // A gift goes out whatever the session state. A takeback needs IsSessionOn; without it the
    // result is false, though the own record above is already replaced.
    if (record.isGift())
        return m_context.callMain(u"TransferControl"_s, {record.toRecord(), m_context.info.SessionID});
    return m_context.info.IsSessionOn && m_context.callMain(u"TakebackControls"_s, {record.toRecord()});
}

void ControlRequests::UserAudioVideoStatus(const ControlRecord& record)
{
    m_context.fields.audioVideoGlobalObj = record;
    m_context.callMain(u"UpdateAudioVideoIcons"_s, {record.toRecord()});
}

void ControlRequests::ReceiveStreams(int userId, bool p2p)
{
    if (m_context.isOwnId(userId))
        m_context.callMain(u"ReceiveStreams"_s, {userId, p2p});
}
