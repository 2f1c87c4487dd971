#pragma once

#include "session/layercontext.h"

class Participants;

// Changes the entry of a participant by the name of what happened to him: "tr", "tk", "trComp", "tkComp",
// "update", "attDeny", "noRespTen", "blk", "raiseHand", "grpChange", "p2p".
class ParticipantActions
{
public:
    explicit ParticipantActions(Participants& participants) : m_participants(participants) {}
    void updateParticipantControls(const Value& userId, const QString& action, const QString& controlType,
                                   const QString& userSettings, const Value& data);

private:
    Participants& m_participants;
};
