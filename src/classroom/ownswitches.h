#pragma once

#include "classroom/barcontrol.h"
#include "session/controlrecord.h"

// The switches of the user's own microphone and camera. A selected one is off.
struct OwnSwitches
{
    BarControl audio, video;
};

// A change of the record that says what this user may send, and what he does send.
struct ControlChange
{
    ControlRecord control; // as it is now
    QString type;          // what has changed hands: "audio", "video", "writing"
    bool isPresenter = false;
    bool mayWrite = false;
    bool isRecordingNews = false; // the class began to be recorded: the switches were not touched
};

struct ControlNews
{
    QString text;             // its key; empty: nothing to say
    bool bringsVoice = false; // which may echo
};

OwnSwitches switchesOf(const ControlRecord& control, bool isPresenter);
ControlNews newsOf(const ControlChange& change, const OwnSwitches& before);
