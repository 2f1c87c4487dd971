#pragma once

#include "session/layercontext.h"

class ConsentRequest;
class ParticipantActions;

// The presenter blocks an attendee, who loses every control until it is given to him again.
class Blocking
{
public:
    Blocking(const LayerContext& context, ParticipantActions& actions, ConsentRequest& consent);

private:
    void BlockAttendeeRequestUFS(const Value& presenterId, const Value& userId, const QString& status);
    void UpdatePresenterViewAfterBlocking(const Value& presenterId, const QString& userId);
    void takeControls();
    void blocked();

    const LayerContext& m_context;
    ParticipantActions& m_actions;
    ConsentRequest& m_consent;
};
