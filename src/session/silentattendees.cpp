#include "session/silentattendees.h"

#include "session/controlrequests.h"
#include "session/events.h"
#include "session/participantactions.h"
#include "session/participants.h"
#include "session/vcstatus.h"
#include "shell/globalinfo.h"

#include <algorithm>

using namespace Qt::StringLiterals;

SilentAttendees::SilentAttendees(const LayerContext& context, const Uses& uses)
    : m_context(context), m_uses(uses)
{
    m_uses.status.on<session::NoRespTen>(m_life, [this](const session::NoRespTen& event) {
        const auto entry = m_uses.participants.find(event.told.userID);
        const auto medium = ControlRecord::mediumOf(event.told.controlType);
        if (entry && medium && // he may have answered just then
            ControlRecord::rightOf(entry->record(u"userInfo"), *medium) != ControlRecord::Held)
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
    const auto medium = ControlRecord::mediumOf(controlType);
    if (!entry || !medium || m_context.isOwnId(userId)) // anybody may write that a presenter doesn't respond
        return;
    const auto isUsed = [user = entry->record(u"userInfo")](Medium taken) {
        return ControlRecord::rightOf(user, taken) == ControlRecord::Held;
    };
    if (std::ranges::any_of(ControlRecord::with(*medium), isUsed)) // or that a classmate doesn't
        return;
    // Complete, because it takes the place of his own control record.
    const Record record = entry->record(u"userInfo").copy();
    ControlRecord::request(record, {.medium = *medium, .presenter = m_context.info.UserID});
    m_uses.requests.UserControlUFC(record);
}
