#include "session/silentattendees.h"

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
    m_uses.status.on<session::NoRespTen>(m_life, [this](const session::NoRespTen& event) {
        const auto entry = m_uses.participants.find(event.told.userID);
        const auto held = event.told.controlType == "video"_L1 ? u"userVideo"_s : u"userAudio"_s;
        if (entry && entry->record(u"userInfo").text(held) != "true"_L1) // he may have answered just then
            m_uses.actions.updateParticipantControls(event.told.userID, u"noRespTen"_s, {}, {}, {});
    });
    m_uses.status.on<session::NoRespSixty>(m_life, [this](const session::NoRespSixty& event) {
        if (!event.told.isAsking) // otherwise his own client refuses
            takeBack(event.told.userID, event.told.controlType);
    });
}

void SilentAttendees::takeBack(const Value& userId, const QString& controlType)
{
    const auto entry = m_uses.participants.find(userId);
    if (!entry || m_context.isOwnId(userId)) // anybody may write that a presenter doesn't respond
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
