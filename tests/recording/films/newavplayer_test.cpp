#include "recording/films/newavplayer.h"
#include "tests/mediaplayer/display/scriptedplayer.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using recording::NewAVPlayer;

namespace {

// A file of 100 seconds and 100 bytes that comes as the test lets it.
class NewAVPlayerTest : public testing::Test
{
protected:
    NewAVPlayerTest()
    {
        hear<NewAVPlayer::PlayerReady>();
        hear<NewAVPlayer::BufferingStart>();
        hear<NewAVPlayer::BufferingEnd>();
        hear<NewAVPlayer::StreamNotAvailable>();
        player.setSource(u"http://host/a.flv"_s);
        file().asked.clear();
    }
    ScriptedPlayer& file() { return *engine.playing; }
    void load(int bytes) { file().file = {bytes, 100}; }
    QString take() // what was asked of the file and what was told since the last time
    {
        return std::exchange(file().asked, {}).join(u", "_s) + u" | "_s +
               std::exchange(told, {}).join(u", "_s);
    }

    ManualScheduler time;
    ScriptedEngine engine;
    NewAVPlayer player{time, engine};
    QStringList told;
    Lifetime life;

private:
    template <class Event>
    void hear()
    {
        player.on<Event>(life, [this] { told.append(QLatin1String(Event::name)); });
    }
};

} // namespace

TEST_F(NewAVPlayerTest, keepsTheLatestRequestsUntilItKnowsTheFile)
{
    player.seek(5);
    player.play();
    player.seek(8);
    time.advance(5s);
    EXPECT_EQ(take(), u" | "_s);
    load(100);
    file().describe(100);
    time.advance(400ms);
    EXPECT_EQ(take(), u" | playerReady"_s);
    time.advance(2s);
    EXPECT_EQ(take(), u"resume, seek 8000 | bufferingStart, bufferingEnd"_s);
}

TEST_F(NewAVPlayerTest, waitsUntilEnoughHasCome)
{
    load(15);
    file().describe(100);
    time.advance(1s);
    take();
    player.play();
    time.advance(2s);
    EXPECT_EQ(take(), u"resume | bufferingStart, bufferingEnd"_s);

    player.seek(50);
    time.advance(5s);
    EXPECT_EQ(take(), u" | bufferingStart"_s);
    EXPECT_EQ(player.remainingBytsToLoad(), u"45.0"_s);
    load(61);
    time.advance(1s);
    EXPECT_EQ(take(), u"seek 50000, resume | bufferingEnd"_s);

    player.seek(99); // near the end there is less to wait for
    player.pause();
    load(100);
    time.advance(1s);
    EXPECT_EQ(take(), u"pause, seek 99000 | bufferingStart, bufferingEnd"_s);
}

TEST_F(NewAVPlayerTest, tellsThatThereIsNoSuchFile)
{
    file().onReport(media::Report::NotFound);
    EXPECT_EQ(take(), u" | streamNotAvailable"_s);
    EXPECT_FALSE(player.isReady());
}

TEST_F(NewAVPlayerTest, playsFromWhereItWasSentBefore)
{
    load(100);
    file().describe(100);
    time.advance(1s);
    take();
    player.seek(50);
    player.play();
    time.advance(2s);
    EXPECT_EQ(take(), u"seek 50000, resume | bufferingStart, bufferingEnd"_s);
}
