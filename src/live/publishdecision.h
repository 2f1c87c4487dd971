#pragma once

#include "session/controlrecord.h"

// The stream that a change of the control record asks for.
enum class StreamWanted {
    AsItIs,
    WithVideo, // and with the voice, unless it is muted
    VoiceOnly,
    Ended,
    Silent // nothing changes here, but old iPhones have to hear of it
};

// Whether the user lets a device run. Where camera and microphone are to run together, the later value in
// this list counts for both.
enum class Consent {
    Given,
    NotAsked,
    Withdrawn // he has switched it off: the answer to an earlier tap may still come, and must not start it
};

// All that bears on the own camera and microphone, as it is at this moment.
struct MediaFacts
{
    ControlRecord status;
    bool mayVideo = false, mayAudio = false; // the server lets him
    bool hasCamera = false, hasMicrophone = false;
    Consent camera = Consent::NotAsked, microphone = Consent::NotAsked;
};

struct MediaWanted
{
    StreamWanted stream = StreamWanted::AsItIs;
    bool camera = false, microphone = false; // run
    Consent consent = Consent::Given;        // for all that would run
};

// The one place that decides what this user sends.
MediaWanted mediaWanted(const MediaFacts& facts);
