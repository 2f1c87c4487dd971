#pragma once

#include "session/layercontext.h"

class ConsentRequest;
class ParticipantActions;
class Participants;
class PollRelay;
class SignOut;
class VideoCount;

// Follows the others as they come, go and change groups.
class Presence
{
public:
    struct Uses
    {
        Participants& participants;
        ParticipantActions& actions;
        VideoCount& videos;
        PollRelay& polls;
        ConsentRequest& consent;
        SignOut& signOut;
    };
    Presence(const LayerContext& context, const Uses& uses);

private:
    void OnlineMessage(const Record& info);
    void OFFLineMessage(const Record& info, const Value& streams);
    void changeP2PStatus(const Record& info);
    void userGroupUpdated(const Record& info);
    void moved(const Record& user);

    const LayerContext& m_context;
    Uses m_uses;
};
