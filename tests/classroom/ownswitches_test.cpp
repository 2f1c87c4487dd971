/*
 * Checks how the user's own audio and video switches are derived from his record, and which
 * message follows when his rights or his camera change. The first test compares the results of
 * switchesOf with three fixed button states; the second feeds newsOf a table of changes, each with
 * the switches as they stood before.
 */
#include "classroom/ownswitches.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// The states on and off differ in the third flag alone.
const BarControl none, on{true, true, false}, off{true, true, true};

} // namespace

TEST(OwnSwitches, showWhatTheUserMaySendAndWhatHeSends)
{
    // The record says nothing about video, so the video switch depends on the presenter flag
    // alone: none without it, off with it.
    const Record heard{{u"audioControl"_s, "true"}, {u"audioStatus"_s, "audioUnMuted"}};
    EXPECT_EQ(switchesOf(heard, false).audio, on);
    EXPECT_EQ(switchesOf(heard, false).video, none);
    EXPECT_EQ(switchesOf(heard, true).video, off) << "a presenter can always switch his camera on";
}

TEST(OwnSwitches, sayWhatHasChangedForTheUser)
{
    const Record seen{{u"audioControl"_s, "true"},
                      {u"videoControl"_s, "true"},
                      {u"audioStatus"_s, "audioUnMuted"},
                      {u"videoStatus"_s, "videoStarted"}};
    // The flag is set on a copy, so that the rows built from seen stay without it.
    Record switched = seen.copy();
    switched.set(u"isVideoStatusSet", true);
    const struct
    {
        const char* why;
        ControlChange change;
        OwnSwitches before;
        const char* text;
        // Rows that leave this out expect false; of these rows, just the first expects true.
        bool bringsVoice = false;
    } rows[] = {
        {"he is given a camera", {seen, u"video"_s}, {}, "", true},
        {"and had it already", {seen, u"video"_s}, {on, on}, ""},
        {"it is taken from him", {{}, u"video"_s}, {on, on}, "DVNoVideoControls"},
        {"he had none", {{}, u"video"_s}, {}, ""},
        {"he may write", {seen, u"writing"_s, false, true}, {on, on}, "DVWritingControls"},
        {"a presenter always may", {seen, u"writing"_s, true, true}, {on, on}, ""},
        {"he starts his camera", {switched, u"video"_s}, {on, off}, "DVVideoOn"},
        {"which also unmutes him", {switched, u"video"_s}, {off, off}, "cameraAndMicrophoneOn"},
        {"the class is recorded", {switched, u"video"_s, false, false, true}, {on, on}, ""},
    };
    for (const auto& row : rows) {
        const ControlNews news = newsOf(row.change, row.before);
        EXPECT_EQ(news.text, QString::fromLatin1(row.text)) << row.why;
        EXPECT_EQ(news.bringsVoice, row.bringsVoice) << row.why;
    }
}
