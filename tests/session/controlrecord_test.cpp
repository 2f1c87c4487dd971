/*
 * Checks that changing a ControlRecord leaves its source and its copies alone, and that a handover
 * request changes what it is about and keeps the rest. Both go through plain Records, which hold
 * permissions and states as text.
 */
#include "session/controlrecord.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ControlRecord, carriesOnWhatItDoesntKnowAndChangesNobodyElses)
{
    const Record told{{u"videoControl"_s, "true"}, {u"videoStatus"_s, "videoStarted"}, {u"zoom"_s, 3}};
    ControlRecord own(told);
    const ControlRecord before = own;
    // Together the two calls turn videoControl from true to false and videoStatus from
    // videoStarted to videoStopped; zoom has to come through as it was.
    own.take(Medium::Picture);
    own.turn(Medium::Picture, ControlRecord::Off);
    EXPECT_EQ(own.toRecord(),
              (Record{{u"videoControl"_s, "false"}, {u"videoStatus"_s, "videoStopped"}, {u"zoom"_s, 3}}));
    EXPECT_TRUE(before.may(Medium::Picture) && before.sends(Medium::Picture));
    EXPECT_EQ(told.text(u"videoStatus"), "videoStarted");
}

// What a presenter hands to somebody who is heard and writes.
TEST(ControlRecord, asksForOneThingAndLeavesTheRest)
{
    const struct
    {
        const char* why;
        ControlRecord::Handover handover;
        // The user starts out heard and writing but unseen, so the voice back clears heard and
        // speaks and leaves writes true. seen is compared twice, as permission and as sending.
        bool heard, seen, writes, speaks;
    } rows[] = {
        {"a camera, with its sound", {Medium::Picture, true}, true, true, true, true},
        {"to somebody without a microphone", {Medium::Picture, true, {}, false}, true, true, true, false},
        {"the voice alone", {Medium::Voice, true}, true, false, true, true},
        {"the voice back", {Medium::Voice, false}, false, false, true, false},
        {"the pen back", {Medium::Writing, false}, true, false, false, true},
    };
    for (const auto& row : rows) {
        const Record user{{u"userID"_s, 8},
                          {u"userAudio"_s, "true"},
                          {u"userVideo"_s, "false"},
                          {u"userWriting"_s, "true"},
                          {u"audioStatus"_s, "audioUnMuted"}};
        // The request is written into user itself, const or not, because a Record shares its
        // contents; the next line reads it back.
        ControlRecord::request(user, row.handover);
        const ControlRecord request(user);
        EXPECT_EQ(request.user(), Value(8)) << row.why;
        EXPECT_EQ(request.isGift(), row.handover.gives) << row.why;
        EXPECT_TRUE(request.isAbout(row.handover.medium)) << row.why;
        EXPECT_EQ(request.may(Medium::Voice), row.heard) << row.why;
        EXPECT_EQ(request.may(Medium::Picture), row.seen) << row.why;
        EXPECT_EQ(request.may(Medium::Writing), row.writes) << row.why;
        EXPECT_EQ(request.sends(Medium::Voice), row.speaks) << row.why;
        EXPECT_EQ(request.sends(Medium::Picture), row.seen) << row.why;
    }
}
