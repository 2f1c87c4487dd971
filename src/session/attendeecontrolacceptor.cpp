#include "session/attendeecontrolacceptor.h"

void AttendeeControlAcceptor::open(State state, const ControlRecord& request)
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
    objRequestInfo.setAbout(Medium::Voice);
    objRequestInfo.give(Medium::Voice);
    objRequestInfo.turn(Medium::Voice, ControlRecord::On);
    objRequestInfo.take(Medium::Picture);
    objRequestInfo.turn(Medium::Picture, ControlRecord::Never);
    raise(AttendeeAllowAudioControl{});
}

void AttendeeControlAcceptor::attendeeDenyControls()
{
    if (m_state != Closed)
        raise(AttendeeDenyControl{});
}
