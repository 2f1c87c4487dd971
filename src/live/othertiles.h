#pragma once

#include "base/events.h"
#include "session/services.h"

class ControlsLayer;
class ReceivedStreams;
class SControlsLayer;
class VideoReceivingContainer;
class VideoRoster;

// The tiles of everybody else in this user's group: who has one, how he stands there, and whether his line is
// good enough for a picture. Hears from the control layer who comes and goes and who sends what.
class OtherTiles
{
public:
    struct Uses
    {
        SessionServices services;
        ControlsLayer& controls;
        SControlsLayer& streaming;
        VideoRoster& roster;
        ReceivedStreams& streams;
    };
    explicit OtherTiles(const Uses& uses);

    void joined(); // rights and names may have changed while the connection was lost
    void connectionLost() { m_idleUsers.clear(); } // the next join names them anew
    void called(const Record& user);               // he may have another name now
    void leave();

private:
    enum class Picture { Running, Stopped, Missing };

    void hearWhoSends();
    void hearWhoGoes();
    void hearStreams();
    void receiveVideo(const Record& entry);
    void receiveAudio(const Record& entry);
    void add(const Record& user, Picture picture, const QString& stream = {});
    void show(VideoReceivingContainer& tile, Picture picture) const;
    void showIdleUsers();
    void keepOnlyMyGroup();
    void presenterDenied(const Record& presenter);
    void remove(const QString& userId);
    void judge(VideoReceivingContainer& tile);
    void setPaused(VideoReceivingContainer& tile, bool paused);

    Uses m_uses;
    std::vector<Record> m_idleUsers; // without a tile; the streams come first
    bool m_hadAllStreams = false;
    Lifetime m_life;
};
