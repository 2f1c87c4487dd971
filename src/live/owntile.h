#pragma once

#include "base/events.h"
#include "live/publishdecision.h"
#include "session/services.h"

class ControlsLayer;
class OwnDevices;
class VideoReceivingContainer;
class VideoRoster;

// All that bears on how this user sees himself in the video window.
struct OwnTileFacts
{
    ControlRecord status;
    bool hasCamera = false;
    bool hasOthers = false;   // who can be seen
    bool isMaximized = false; // then the class says who is large
    bool isChosen = false;    // and it is this user
};

struct OwnTileLook
{
    enum { AsItIs, Stopped, Running } picture = AsItIs;
    bool isLarge = false; // he has the window
};

OwnTileLook ownTileLook(const OwnTileFacts& facts);

// This user's own tile, which follows his control record. The others lie above it while there are any.
class OwnTile
{
public:
    struct Uses
    {
        SessionServices services;
        ControlsLayer& controls;
        std::shared_ptr<OwnDevices> devices;
        VideoRoster& roster;
    };
    explicit OwnTile(const Uses& uses);

    OwnTileLook update(); // somebody has left, or the view has changed
    void joined();        // this user's right may have changed while the connection was lost
    void leave();

private:
    void statusChanged();
    void taken();

    Uses m_uses;
    VideoReceivingContainer& m_tile;
    Lifetime m_life;
};
