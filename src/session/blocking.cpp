/*
 * Handles the server's two calls about blocked attendees, which the constructor registers. When
 * the call names this user, his controls go first, then his block status is stored, the main
 * connection is told and an open question about audio or video is closed. Whoever is named, the
 * controls shown for him are updated. The handlers pass everything on as events on the layer.
 */
#include "session/blocking.h"

#include "session/consentrequest.h"
#include "session/events.h"
#include "session/participantactions.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

Blocking::Blocking(const LayerContext& context, ParticipantActions& actions, ConsentRequest& consent)
    : m_context(context), m_actions(actions), m_consent(consent)
{
    m_context.calls.take(u"BlockAttendeeRequestUFS"_s, this, &Blocking::BlockAttendeeRequestUFS);
    m_context.calls.take(u"UpdatePresenterViewAfterBlocking"_s, this,
                         &Blocking::UpdatePresenterViewAfterBlocking);
}

void Blocking::BlockAttendeeRequestUFS(const Value& presenterId, const Value& userId, const QString& status)
{
    if (m_context.isOwnId(userId)) {
        // Runs for "unblock" too, so a user who is let in again starts without controls.
        takeControls();
        m_context.info.SaveBlockStatus(status);
        if (status == "unblock"_L1)
            m_context.layer.raise(session::UnBlockedByPresenter{});
        else if (status == "blocked"_L1)
            blocked();
        m_context.callMain(u"BlockAttendeeSuccessfully"_s, {presenterId, userId, status});
        m_context.log(3210, {status});
        m_consent.close();
    }
    // No return above: this user's own entry is updated here as well.
    m_actions.updateParticipantControls(userId, u"blk"_s, {}, {}, status);
    if (status == "blocked"_L1)
        m_context.layer.raise(session::WritingTaken{userId});
}

void Blocking::takeControls()
{
    GlobalInfo& info = m_context.info;
    // The setter sends a message, so it is called only when there is something to give up.
    if (info.HasWrittingControl())
        info.setHasWrittingControl(false); // tells it to everybody
    info.HasVideoControl = false;
    info.HasAudioControl = false;
}

void Blocking::blocked()
{
    // Built from the record before the loop below takes the rights out of it.
    m_context.layer.raise(session::BlockedByPresenterForLiveVideo{m_context.fields.audioVideoGlobalObj});
    ControlRecord& own = m_context.fields.audioVideoGlobalObj;
    for (const Medium medium : ControlRecord::media()) {
        own.take(medium);
        // For writing this changes nothing, as it has no state; for the others it empties the
        // state.
        own.turn(medium, ControlRecord::Never);
    }
    m_context.layer.raise(session::BlockedByPresenter{});
}

void Blocking::UpdatePresenterViewAfterBlocking(const Value&, const QString& userId)
{
    m_context.layer.raise(session::SomeClientBlockedByPresenter{userId});
}
