// What is heard and seen where the machine is too slow for all of it.

#include "media/frame.h"
#include "media/playout.h"
#include "media/soundreserve.h"
#include "recordings.h"

#include <gtest/gtest.h>

extern "C" {
#include <libavutil/frame.h>
}

using namespace Qt::StringLiterals;
using namespace media;

namespace {

// Takes a block from what lies ready every 20 ms, and counts when there is none.
struct Card
{
    void pass(Scheduler::Duration time)
    {
        for (int i = 0; i < time / blockTime; ++i)
            ready > 0 ? --ready : ++silent;
    }
    int ready = 0, silent = 0;
};

int silenceInHalfAMinute(const std::vector<Scheduler::Duration>& lateness)
{
    Card card;
    SoundReserve reserve;
    size_t turn = 0;
    auto pause = Scheduler::Duration(1h); // nothing was heard before
    for (auto time = 0ms; time < 30s; time += pause) {
        const auto late = int(pause < 1h ? pause / blockTime : 1);
        for (int i = 0; i < late; ++i) {
            if (card.ready == 0)
                card.ready = reserve.refill(i == 0 ? pause : 0ms);
            ++card.ready;
        }
        pause = lateness[turn++ % lateness.size()];
        card.pass(pause);
    }
    return card.silent;
}

} // namespace

TEST(SlowMachine, hasNoMoreThanThreeGapsInItsSound)
{
    const struct
    {
        const char* what;
        std::vector<Scheduler::Duration> turns; // of the event loop
        int blocks;                             // of silence
    } rows[] = {{"in time", {20ms}, 0},
                {"busy now and then", {20ms, 20ms, 80ms, 20ms}, 0},
                {"reads pages beside", {20ms, 140ms, 20ms, 20ms, 100ms}, 6},
                {"paints all the time", {160ms}, 12}};
    for (const auto& row : rows)
        EXPECT_LE(silenceInHalfAMinute(row.turns), row.blocks) << row.what;
}

// A film of 15 pictures a second, where the machine can decode so many.
TEST(SlowMachine, showsOfAFilmWhatItCan)
{
    const auto film = record(u"-c:v libx264 -g 30 -c:a aac"_s);
    for (const int perSecond : {50, 10, 5}) {
        SCOPED_TRACE(perSecond);
        Playout playout;
        playout.begin(Playout::Kind::Recorded);
        for (const auto& message : film)
            playout.add({message.kind, message.timestamp, message.payload});
        playout.finish();
        Scaler scaler;
        int shown = 0, latest = -1;
        double decodable = 0, longest = 0, last = 0;
        for (int time = 0; time < 9000; time += int(blockTime.count())) {
            Block block;
            playout.play(block, {});
            decodable = std::min(decodable + perSecond * 0.02, 1.);
            if (decodable >= 1 && playout.decodePicture())
                --decodable;
            const Frame picture = playout.takePicture();
            if (!picture)
                continue;
            const int number = numberOf(scaler.toImage(*picture, {320, 240}));
            EXPECT_GT(number, latest);
            latest = number;
            ++shown;
            longest = std::max(longest, time - std::exchange(last, time));
            EXPECT_LT(time - number * 1000 / 15, perSecond > 15 ? 200 : 2700);
        }
        EXPECT_LT(longest, 700);
        EXPECT_GE(shown, std::min(perSecond, 15) * 3);
    }
}

// On a slow line voices pass the pictures, and the machine has time for all of them. No other picture builds
// on every second one of these.
TEST(SlowMachine, leavesNothingOutThatOnlyComesLate)
{
    const auto film = record(u"-c:v libx264 -g 30 -bf 1 -b_strategy 0 -c:a aac"_s);
    for (const int late : {0, 500}) {
        Playout playout;
        playout.begin(Playout::Kind::Live);
        int shown = 0;
        for (int time = 0; time < 9000; time += int(blockTime.count())) {
            for (const auto& message : film) {
                const bool isPicture = message.kind == rtmp::MediaMessage::Video;
                const int arrives = int(message.timestamp) + (isPicture ? late : 0);
                if (arrives >= time && arrives < time + int(blockTime.count()))
                    playout.add({message.kind, message.timestamp, message.payload});
            }
            Block block;
            playout.play(block, {});
            while (playout.decodePicture()) {
            }
            shown += playout.takePicture() != nullptr;
        }
        EXPECT_GT(shown, 15 * 8) << late;
    }
}
