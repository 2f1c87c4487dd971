#include "session/presence.h"

#include "session/consentrequest.h"
#include "session/events.h"
#include "session/participantactions.h"
#include "session/participants.h"
#include "session/pollrelay.h"
#include "session/signout.h"
#include "session/videocount.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace {

// Streams that somebody brings along count only when the server has confirmed them.
void markUnconfirmed(const Record& user)
{
    const ControlRecord told = ControlRecord::ofUser(user);
    for (const Medium medium : ControlRecord::media()) {
        if (!told.may(medium) || !told.sends(medium))
            continue;
        for (const Medium each : ControlRecord::with(medium)) {
            if (told.sends(each))
                ControlRecord::noteRight(user, each, ControlRecord::Changing);
        }
    }
}

} // namespace

Presence::Presence(const LayerContext& context, const Uses& uses) : m_context(context), m_uses(uses)
{
    auto& calls = m_context.calls;
    calls.take(u"OnlineMessage"_s, this, &Presence::OnlineMessage);
    calls.take(u"OFFLineMessage"_s, this, &Presence::OFFLineMessage);
    calls.take(u"changeP2PStatus"_s, this, &Presence::changeP2PStatus);
    calls.take(u"userGroupUpdated"_s, this, &Presence::userGroupUpdated);
}

void Presence::OnlineMessage(const Record& info)
{
    if (!m_context.fields.participantColl) // before the join
        return;
    const Record user = info.record(u"user");
    if (!m_context.isOwnId(user.value(u"userID"))) {
        markUnconfirmed(user);
        m_uses.participants.arrive(user);
        m_uses.polls.announceResults();
        return;
    }
    const QString own = m_context.fields.userServerID, told = user.text(u"userServerID");
    if (!own.isEmpty() && !told.isEmpty() && told != own) {
        m_context.log(3202);
        m_uses.signOut.signOut();
    }
}

void Presence::OFFLineMessage(const Record& info, const Value& streams)
{
    const Record user = info.record(u"user");
    const Value id = user.value(u"userID");
    if (!m_context.fields.participantColl || m_context.isOwnId(id))
        return;
    m_context.log(8010, {u"Offline"_s});
    m_uses.participants.leave(user);
    m_uses.videos.somebodyLeft(id, streams);
    if (user.text(u"userType") == "a"_L1)
        m_uses.polls.announceResults();
}

void Presence::changeP2PStatus(const Record& info)
{
    if (!m_context.info.isPresenter() && m_context.info.UserGroupType != "gl"_L1)
        return;
    const Record user = info.record(u"user");
    m_uses.actions.updateParticipantControls(user.value(u"userID"), u"p2p"_s, {}, {},
                                             user.value(u"p2pStatus"));
}

void Presence::userGroupUpdated(const Record& info)
{
    const Record user = info.record(u"user");
    const bool isOwn = m_context.isOwnId(user.value(u"userID"));
    if (isOwn)
        m_uses.consent.close();
    else
        m_context.layer.raise(session::OtherUserGroupChange{user});
    m_uses.actions.updateParticipantControls(user.value(u"userID"), u"grpChange"_s, {}, {}, user);
    if (isOwn)
        moved(user);
}

// What this user sends goes to his new group, and he sees and hears that one.
void Presence::moved(const Record& user)
{
    m_context.fields.audioVideoGlobalObj.setGroupOf(user);
    m_context.layer.raise(session::OwnGroupChange{});
    if (m_context.fields.participantColl)
        m_uses.participants.announceStopped();
}
