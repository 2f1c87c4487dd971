#pragma once

#include "base/events.h"
#include "session/controlrecord.h"

#include <qqmlregistration.h>

struct AttendeeAllowVideoControl
{
    static constexpr auto name = "attendeeAllowVideoControl";
};
struct AttendeeAllowAudioControl
{
    static constexpr auto name = "attendeeAllowAudioControl";
};
struct AttendeeDenyControl
{
    static constexpr auto name = "attendeDenyControl";
};

// The question to an attendee whether his camera or microphone may be used. ControlsAcceptor.qml shows it.
class AttendeeControlAcceptor : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the control layer makes it")
    Q_PROPERTY(State state READ state NOTIFY stateChanged)
public:
    enum State {
        Closed,
        HasNoControl, // camera and microphone are offered, or the microphone alone
        HasAudio,     // the camera, to somebody who is heard already
        HasGotAudio   // the microphone only
    };
    Q_ENUM(State)

    void open(State state, const ControlRecord& request);
    void close();
    State state() const { return m_state; }

    ControlRecord objRequestInfo; // what is offered

    Q_INVOKABLE void accept();          // all that is offered
    Q_INVOKABLE void acceptAudioOnly(); // narrows the record
    Q_INVOKABLE void attendeeDenyControls();

signals:
    void stateChanged();

private:
    State m_state = Closed;
};
