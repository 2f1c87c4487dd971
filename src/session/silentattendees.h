#pragma once

#include "session/layercontext.h"

class ControlRequests;
class ParticipantActions;
class Participants;
class VCstatus;

// The presenter's side of the watch: who doesn't respond is marked, and after a minute loses what he was
// given.
class SilentAttendees
{
public:
    struct Uses
    {
        Participants& participants;
        ParticipantActions& actions;
        ControlRequests& requests;
        VCstatus& status;
    };
    SilentAttendees(const LayerContext& context, const Uses& uses);

private:
    void takeBack(const Value& userId, const QString& controlType);

    const LayerContext& m_context;
    Uses m_uses;
    Lifetime m_life;
};
