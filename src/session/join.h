#pragma once

#include "session/layercontext.h"

class Bandwidth;
class ClassObjects;
class Participants;
class PhoneViewers;
class VCstatus;
class VideoCount;

// The server lets this client into the class, also after each reconnect: the session state, the own control
// record and the list of participants are filled from what it says.
class Join
{
public:
    struct Uses
    {
        Participants& participants;
        VideoCount& videos;
        PhoneViewers& phones;
        VCstatus& status;
        const Bandwidth& bandwidth;
        std::optional<ClassObjects>& objects;
    };
    Join(const LayerContext& context, const Uses& uses);

private:
    void LoadClientInfoFromServer(const Record& clientDetail, const Record& usersDetail, double sessionTime,
                                  const Value& showRecording, const Value& startRecording,
                                  const Value& session, const Record& addresses);
    void takeOwnUser(const Record& user);
    void takeRights(const Record& user);
    void tellWhetherBlocked() const;
    void makeControlRecord(const Record& user);
    void fillParticipants(const Record& usersDetail);
    void logJoin(const Record& user);

    const LayerContext& m_context;
    Uses m_uses;
    Timer m_logStep;
};
