#include "session/silentattendees.h"

#include "base/delimited.h"
#include "session/controlrequests.h"
#include "session/events.h"
#include "session/participantactions.h"
#include "session/participants.h"
#include "session/vcstatus.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

SilentAttendees::SilentAttendees(const LayerContext& context, const Uses& uses)
    : m_context(context), m_uses(uses)
{
    m_uses.status.on<session::NoRespTen>(m_life, [this] {
        const delimited::Fields told(m_uses.status.statusData);
        m_uses.actions.updateParticipantControls(told.text(0), u"noRespTen"_s, {}, {}, {});
    });
    m_uses.status.on<session::NoRespSixty>(m_life, [this] {
        const delimited::Fields told(m_uses.status.statusData);
        if (told.text(2) != "1"_L1) // his own client refuses
            takeBack(told.text(0), told.text(1));
    });
}

void SilentAttendees::takeBack(const Value& userId, const QString& controlType)
{
    const auto entry = m_uses.participants.find(userId);
    if (!entry)
        return;
    // Complete, because it takes the place of his own control record.
    Record record = entry->record(u"userInfo").copy();
    record.set(u"presenterID", m_context.info.UserID);
    record.set(u"clientID", record.value(u"userID"));
    record.set(u"controlType", controlType);
    record.set(u"isTransferControl", "false");
    record.set(u"writingControl", record.value(u"userWriting"));
    for (const auto control : {u"audioControl", u"videoControl"})
        record.set(control, "false");
    for (const auto status : {u"audioStatus", u"videoStatus"})
        record.set(status, "");
    m_uses.requests.UserControlUFC(record);
}
