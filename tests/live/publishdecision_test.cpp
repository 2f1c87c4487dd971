#include "live/publishdecision.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(PublishDecision, followsWhatTheRecordSays)
{
    const QString started = u"videoStarted"_s, stopped = u"videoStopped"_s;
    const QString on = u"audioUnMuted"_s, muted = u"audioMuted"_s;
    const struct
    {
        QString type;
        bool hasCamera;
        QString video, audio;
        StreamWanted wanted;
    } rows[] = {
        {u"video"_s, true, started, on, StreamWanted::WithVideo},
        {u"video"_s, true, started, muted, StreamWanted::WithVideo},
        {u"video"_s, true, started, {}, StreamWanted::WithVideo},
        {u"video"_s, true, stopped, on, StreamWanted::VoiceOnly},
        {u"video"_s, true, stopped, muted, StreamWanted::Silent},
        {u"video"_s, true, stopped, {}, StreamWanted::AsItIs},
        {u"video"_s, true, {}, on, StreamWanted::AsItIs},
        {u"video"_s, false, started, on, StreamWanted::VoiceOnly},
        {u"video"_s, false, {}, on, StreamWanted::VoiceOnly},
        {u"video"_s, false, started, muted, StreamWanted::WithVideo},
        {u"video"_s, false, stopped, muted, StreamWanted::AsItIs},
        {u"video"_s, false, started, {}, StreamWanted::AsItIs},
        {u"audio"_s, true, started, on, StreamWanted::VoiceOnly},
        {u"audio"_s, true, {}, muted, StreamWanted::Ended},
        {u"audio"_s, true, {}, {}, StreamWanted::AsItIs},
        {u"writing"_s, true, started, on, StreamWanted::AsItIs},
    };
    for (const auto& row : rows)
        EXPECT_EQ(streamWanted({.controlType = row.type, .audioStatus = row.audio, .videoStatus = row.video},
                               row.hasCamera),
                  row.wanted)
            << qPrintable(row.type + u' ' + row.video + u' ' + row.audio);
}
