#include "live/publishdecision.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

const QString started = u"videoStarted"_s, stopped = u"videoStopped"_s;
const QString on = u"audioUnMuted"_s, muted = u"audioMuted"_s;

ControlRecord status(const QString& type, const QString& video, const QString& audio)
{
    return Record{{u"controlType"_s, type}, {u"videoStatus"_s, video}, {u"audioStatus"_s, audio}};
}

// Somebody who holds everything, has everything and has agreed.
MediaFacts seenAndHeard()
{
    return {.status = status(u"video"_s, started, on),
            .mayVideo = true,
            .mayAudio = true,
            .hasCamera = true,
            .hasMicrophone = true,
            .camera = Consent::Given,
            .microphone = Consent::Given};
}

} // namespace

TEST(PublishDecision, takesTheStreamFromTheRecord)
{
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
    for (const auto& row : rows) {
        MediaFacts facts = seenAndHeard();
        facts.status = status(row.type, row.video, row.audio);
        facts.hasCamera = row.hasCamera;
        EXPECT_EQ(mediaWanted(facts).stream, row.wanted)
            << qPrintable(row.type + u' ' + row.video + u' ' + row.audio);
    }
}

TEST(PublishDecision, runsOnlyWhatIsAllowedWantedAndThere)
{
    const struct
    {
        const char* why;
        std::function<void(MediaFacts&)> change;
        bool camera, microphone;
        Consent consent = Consent::Given;
    } rows[] = {
        {"everything holds", [](auto&) {}, true, true},
        {"the controls were taken back", [](auto& f) { f.mayVideo = f.mayAudio = false; }, false, false},
        {"only the voice is allowed", [](auto& f) { f.mayVideo = false; }, false, true},
        {"the camera is off", [](auto& f) { f.status.turn(Medium::Picture, ControlRecord::Off); }, false,
         true},
        {"muted", [](auto& f) { f.status.turn(Medium::Voice, ControlRecord::Off); }, true, false},
        {"only the voice is asked for", [](auto& f) { f.status.setAbout(Medium::Voice); }, false, true},
        {"there is no camera", [](auto& f) { f.hasCamera = false; }, false, true},
        {"there is no microphone", [](auto& f) { f.hasMicrophone = false; }, true, false},
        {"nobody has asked about the camera", [](auto& f) { f.camera = Consent::NotAsked; }, true, true,
         Consent::NotAsked},
        {"an answer to a tap before the last one",
         [](auto& f) {
             f.camera = Consent::Withdrawn;
             f.microphone = Consent::NotAsked;
         },
         true, true, Consent::Withdrawn},
        {"what stays off needs no consent",
         [](auto& f) {
             f.status.turn(Medium::Picture, ControlRecord::Off);
             f.camera = Consent::NotAsked;
         },
         false, true},
    };
    for (const auto& row : rows) {
        MediaFacts facts = seenAndHeard();
        row.change(facts);
        const MediaWanted wanted = mediaWanted(facts);
        EXPECT_EQ(wanted.camera, row.camera) << row.why;
        EXPECT_EQ(wanted.microphone, row.microphone) << row.why;
        EXPECT_EQ(wanted.consent, row.consent) << row.why;
    }
}
