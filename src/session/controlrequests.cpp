#include "session/controlrequests.h"

#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

bool ControlRequests::requestVideoControlAccessFromAttendee(const Record& record)
{
    return m_context.callMain(u"RequestVideoControlAccess"_s, {record, m_context.info.SessionID});
}

bool ControlRequests::UserControlUFC(const Record& record)
{
    if (m_context.isOwnId(record.value(u"clientID")))
        m_context.fields.audioVideoGlobalObj = record;
    if (record.text(u"isTransferControl") == "true"_L1)
        return m_context.callMain(u"TransferControl"_s, {record, m_context.info.SessionID});
    return m_context.info.IsSessionOn && m_context.callMain(u"TakebackControls"_s, {record});
}

void ControlRequests::UserAudioVideoStatus(const Record& record)
{
    m_context.fields.audioVideoGlobalObj = record;
    m_context.callMain(u"UpdateAudioVideoIcons"_s, {record});
}

void ControlRequests::ReceiveStreams(int userId, bool p2p)
{
    if (m_context.isOwnId(userId))
        m_context.callMain(u"ReceiveStreams"_s, {userId, p2p});
}
