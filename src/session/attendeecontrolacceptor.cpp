#include "session/attendeecontrolacceptor.h"

void AttendeeControlAcceptor::open(State state, const Record& request)
{
    objRequestInfo = request;
    m_state = state;
    emit stateChanged();
}

void AttendeeControlAcceptor::close() { open(Closed, {}); }

void AttendeeControlAcceptor::accept()
{
    if (m_state == HasGotAudio)
        acceptAudioOnly();
    else if (!objRequestInfo.isEmpty())
        raise(AttendeeAllowVideoControl{});
}

void AttendeeControlAcceptor::acceptAudioOnly()
{
    if (objRequestInfo.isEmpty())
        return;
    objRequestInfo.set(u"controlType", "audio");
    objRequestInfo.set(u"audioControl", "true");
    objRequestInfo.set(u"audioStatus", "audioUnMuted");
    objRequestInfo.set(u"videoControl", "false");
    objRequestInfo.set(u"videoStatus", "");
    raise(AttendeeAllowAudioControl{});
}

void AttendeeControlAcceptor::attendeeDenyControls()
{
    if (m_state != Closed)
        raise(AttendeeDenyControl{});
}
