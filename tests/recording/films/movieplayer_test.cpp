#include "base/schedulerworker.h"
#include "recording/films/movieplayer.h"
#include "tests/media/recordings.h"
#include "tests/mediaplayer/display/scriptedplayer.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/printing.h"
#include "tests/support/slowweb.h"

#include <QtEndian>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

// A recording that shows one film from its second 1 on, and a clock that waits for it.
class MoviePlayerTest : public testing::Test
{
protected:
    MoviePlayerTest()
    {
        web.answer = [this](const HttpRequest& request) -> std::optional<HttpReply> {
            if (!request.url.path().startsWith(u"/film"_s))
                return HttpReply{HttpReply::Answered, 404, {}, {}};
            if (isSilent)
                return {};
            return HttpReply{HttpReply::Answered, 200, "video/x-flv", film};
        };
        gate.setWanted(true);
    }
    void begin(const char* address, const QByteArray& more = {})
    {
        const auto text = QByteArray(R"(<r et="60000"><t><s s="vPlayer" n="A" a="d" t="1000" u=")") +
                          address + R"("/>)" + more + "</t></r>";
        playback.session = Session::read(*XmlNode::read(text));
        player = std::make_unique<MoviePlayer>(playback, MovieScene::Movies);
        player->open(playback.session.tabs[0]);
        for (const EventRecord& record : playback.session.tabs[0].records) {
            player->apply(record);
            now = record.time();
        }
        player->show(now);
    }
    void play(Time duration)
    {
        for (Time passed{0}; passed < duration; passed += 20ms) {
            platform.time.advance(20ms);
            if (gate.runs())
                player->show(now += 20ms);
        }
    }
    double secondSeen() const { return numberOf(player->film()->picture()->image()) / 15.; }

    FakePlatform platform;
    FakeHttp& web = platform.http;
    ReadinessGate gate;
    SlowWeb slowWeb{platform.time};
    FakeMachine onSlowWeb{platform.time, slowWeb, platform.media.maker()};
    TurnWorker worker{platform.time};
    Playback playback{platform.platform, worker, gate, {}, {}, {}, {}, {}};
    QByteArray film = recordFile(u"-c:v flv -q:v 4 -c:a libmp3lame -ar 22050"_s, u"flv"_s);
    bool isSilent = false;
    Time now{0};
    std::unique_ptr<MoviePlayer> player;
};

} // namespace

TEST_F(MoviePlayerTest, keepsAFilmInStepWithTheRecording)
{
    begin("http://host/film.flv");
    EXPECT_FALSE(gate.runs()) << "the clock waits for the film";
    play(3s);
    EXPECT_TRUE(gate.runs());
    EXPECT_NEAR(secondSeen(), std::chrono::duration<double>(now).count() - 1, 0.35);

    gate.setWanted(false);
    const double stood = secondSeen();
    play(2s);
    EXPECT_NEAR(secondSeen(), stood, 0.1);
    gate.setWanted(true);

    player->show(now = 8s); // the user has jumped
    play(1s);
    EXPECT_NEAR(secondSeen(), std::chrono::duration<double>(now).count() - 1, 0.35);
    player->show(now = 40s); // it is long over
    play(1s);
    EXPECT_TRUE(gate.runs());
    EXPECT_TRUE(player->film()->hasEnded());
    EXPECT_NEAR(secondSeen(), 10, 0.5) << "its last picture";
}

TEST_F(MoviePlayerTest, showsAFilmThatStandsAtItsPlace)
{
    for (const double stood : {0., 5., 9.5}) {
        const QByteArray paused =
            R"(<s s="vPlayer" n="A" a="h" t="2000" k=")" + QByteArray::number(stood) + R"("/>)";
        begin("http://host/film.flv", paused);
        play(3s);
        EXPECT_TRUE(gate.runs()) << stood;
        EXPECT_NEAR(secondSeen(), stood, 0.35);
    }
}

TEST_F(MoviePlayerTest, waitsForAPlaceThatHasNotComeYet)
{
    slowWeb.file = film;
    slowWeb.perSecond = film.size() / 5;
    slowWeb.tellsSize = false;
    Playback slow{onSlowWeb.platform, worker, gate, {}, {}, {}, {}, {}};
    VideoPlayer player(slow, u"http://host/film.flv"_s);
    player.follow(8s, false);
    platform.time.advance(8s);
    EXPECT_TRUE(gate.runs());
    EXPECT_NEAR(numberOf(player.picture()->image()) / 15., 8, 0.35);

    player.follow(30s, false); // there is no such place
    platform.time.advance(8s);
    EXPECT_TRUE(gate.runs());
}

// Somebody drags the slider faster than the film is read.
TEST_F(MoviePlayerTest, playsOnAfterAJumpBackFromWhereItWasJustReady)
{
    using media::Report;
    ScriptedEngine engine;
    Platform scripted{platform.time,
                      platform.http,
                      platform.stores,
                      platform.device,
                      platform.system,
                      platform.settings,
                      {},
                      engine};
    Playback dragged{scripted, worker, gate, {}, {}, {}, {}, {}};
    VideoPlayer film(dragged, u"http://host/film.flv"_s);
    ScriptedPlayer& file = *engine.playing;
    file.start(100);
    film.follow(60s, true);
    file.at = 60s;
    file.onReport(Report::Sought);
    film.follow(10s, true);
    file.onReport(Report::Full);
    EXPECT_FALSE(gate.runs()) << "that was the place before";
    file.at = 10s;
    file.onReport(Report::Sought);
    file.onReport(Report::Full);
    film.follow(10s, true);
    EXPECT_TRUE(gate.runs());
    EXPECT_EQ(file.asked.last(), "resume");

    film.follow(60s, true);
    file.onReport(Report::Unseen);
    EXPECT_TRUE(film.hasFailed()) << "that is so at every place";
}

TEST_F(MoviePlayerTest, letsTheRecordingGoOnWithoutAFilmThatCannotBeHad)
{
    begin("http://host/missing.flv");
    play(1s);
    EXPECT_TRUE(gate.runs());
    EXPECT_TRUE(player->film()->hasFailed());

    isSilent = true;
    begin("http://host/film.flv");
    play(15s);
    EXPECT_FALSE(gate.runs());
    play(10s);
    EXPECT_TRUE(gate.runs());
    EXPECT_TRUE(player->film()->hasFailed());
}

// As some telephones take them.
TEST_F(MoviePlayerTest, saysOfAFilmThatIsTooLargeThatItCannotBePlayed)
{
    film = recordFile(u"-c:v libx264 -preset ultrafast -refs 16 -r 5 -s 3840x2160 -c:a aac"_s, u"flv"_s);
    int loud = 0;
    platform.hardware.onHeard = [&](const media::Block& block) {
        loud += media::loudness({&block[0].left, 2 * media::blockSize}) > 10;
    };
    begin("http://host/film.flv");
    play(7s);
    EXPECT_TRUE(gate.runs());
    EXPECT_TRUE(player->film()->hasFailed());
    loud = 0;
    play(2s);
    EXPECT_EQ(loud, 0);
}

TEST_F(MoviePlayerTest, doesNotStopTheClassForAFilmThatIsMadeOddly)
{
    const struct
    {
        const char* why;
        QString options;
        double begins;
        double length = 10; // that it tells
    } rows[] = {{"doesn't say how long it is", u" -flvflags no_duration_filesize"_s, 0},
                {"begins later than it says", u" -output_ts_offset 3"_s, 3},
                {"says that it is shorter", {}, 0, 4}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        film = recordFile(u"-c:v flv -q:v 4 -c:a libmp3lame -ar 22050"_s + row.options, u"flv"_s);
        if (const qsizetype told = film.indexOf("duration"); told > 0)
            qToBigEndian(std::bit_cast<quint64>(row.length), film.data() + told + 9);
        begin("http://host/film.flv");
        play(2s);
        EXPECT_TRUE(gate.runs());
        EXPECT_NEAR(secondSeen(), std::max(std::chrono::duration<double>(now).count() - 1 - row.begins, 0.),
                    0.35);
        play(6s);
        EXPECT_NEAR(secondSeen(), std::chrono::duration<double>(now).count() - 1 - row.begins, 0.35);
        const Time before = now;
        play(10s);
        EXPECT_EQ(now, before + 10s) << "without a stop";
        EXPECT_NEAR(secondSeen(), 10, 0.2);
        EXPECT_FALSE(player->film()->hasFailed());
        player->show(now = 6s);
        play(1s);
        EXPECT_NEAR(secondSeen(), 6 - row.begins, 0.35);
        begin("http://host/film.flv");
        player->show(now = 9s);
        play(2s);
        EXPECT_NEAR(secondSeen(), std::chrono::duration<double>(now).count() - 1 - row.begins, 0.35);
    }
}

TEST_F(MoviePlayerTest, goesWithTheClassUntilItsUserDoesSomethingElse)
{
    begin("http://host/film.flv");
    play(3s);
    EXPECT_TRUE(player->isPlaying());
    gate.setWanted(false);
    EXPECT_FALSE(player->isPlaying());

    const double stood = secondSeen();
    player->mouseClickMoviePlayPauseButton();
    EXPECT_TRUE(player->isPlaying());
    play(2s);
    EXPECT_NEAR(secondSeen(), stood + 2, 0.35) << "alone, in a class that stands still";
    player->mouseClickMoviePlayPauseButton();
    play(1s);
    EXPECT_NEAR(secondSeen(), stood + 2, 0.35);
    gate.setWanted(true);
    play(1s);
    EXPECT_NEAR(secondSeen(), std::chrono::duration<double>(now).count() - 1, 0.35);

    player->mouseClickMoviePlayPauseButton();
    const double stopped = secondSeen();
    play(1s);
    EXPECT_FALSE(player->isPlaying());
    EXPECT_NEAR(secondSeen(), stopped, 0.1);
    player->beginAnew();
    player->show(now = 8s);
    play(1s);
    EXPECT_TRUE(player->isPlaying());
    EXPECT_NEAR(secondSeen(), std::chrono::duration<double>(now).count() - 1, 0.35);
}
