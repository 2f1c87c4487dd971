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

// To the use of a device, in the order in which one holds back the other.
enum class Consent {
    Given,
    NotAsked,
    Withdrawn // with the switch; what still comes for an earlier tap no longer counts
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
    Consent consent = Consent::Given;        // to what would run
};

// The one place that decides what this user sends.
MediaWanted mediaWanted(const MediaFacts& facts);
