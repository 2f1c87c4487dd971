#include "live/owntile.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(OwnTile, hasTheWindowWhileNobodyElseIsSeen)
{
    const OwnStatus runs{.controlType = u"video"_s, .videoStatus = u"videoStarted"_s};
    const OwnStatus stopped{.controlType = u"video"_s, .videoStatus = u"videoStopped"_s};
    const OwnStatus onlyHeard{.controlType = u"audio"_s, .videoStatus = u"videoStarted"_s};
    const OwnStatus allowedToWrite{
        .controlType = u"writing"_s, .videoControl = u"true"_s, .videoStatus = u"videoStarted"_s};
    const struct
    {
        const char* why;
        OwnTileFacts facts;
        int picture;
        bool isLarge;
    } rows[] = {
        {"alone", {runs, true}, OwnTileLook::Running, true},
        {"alone and stopped", {stopped, true}, OwnTileLook::Stopped, true},
        {"never switched", {{.controlType = u"video"_s}, true}, OwnTileLook::Stopped, false},
        {"only heard", {onlyHeard, true}, OwnTileLook::AsItIs, false},
        {"allowed to write since", {allowedToWrite, true}, OwnTileLook::Running, true},
        {"without a camera", {runs, false}, OwnTileLook::AsItIs, false},
        {"with others", {runs, true, true}, OwnTileLook::Running, false},
        {"the class wants to see somebody else", {runs, true, true, true}, OwnTileLook::Running, false},
        {"the class wants to see him", {runs, true, true, true, true}, OwnTileLook::Running, true},
        {"and he has stopped", {stopped, true, true, true, true}, OwnTileLook::Stopped, false},
    };
    for (const auto& row : rows) {
        const OwnTileLook look = ownTileLook(row.facts);
        EXPECT_EQ(look.picture, row.picture) << row.why;
        EXPECT_EQ(look.isLarge, row.isLarge) << row.why;
    }
}
