#include "live/owntile.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(OwnTile, hasTheWindowWhileNobodyElseIsSeen)
{
    const auto status = [](Medium about, ControlRecord::State picture) {
        ControlRecord record;
        record.setAbout(about);
        record.turn(Medium::Picture, picture);
        return record;
    };
    const ControlRecord runs = status(Medium::Picture, ControlRecord::On),
                        stopped = status(Medium::Picture, ControlRecord::Off),
                        untouched = status(Medium::Picture, ControlRecord::Never),
                        onlyHeard = status(Medium::Voice, ControlRecord::On);
    ControlRecord allowedToWrite = status(Medium::Writing, ControlRecord::On);
    allowedToWrite.give(Medium::Picture);
    const struct
    {
        const char* why;
        OwnTileFacts facts;
        int picture;
        bool isLarge;
    } rows[] = {
        {"alone", {runs, true}, OwnTileLook::Running, true},
        {"alone and stopped", {stopped, true}, OwnTileLook::Stopped, true},
        {"never switched", {untouched, true}, OwnTileLook::Stopped, false},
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
