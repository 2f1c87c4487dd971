#include "practice/studio/film.h"
#include "recording/share/sharedscreen.h"
#include "tests/media/recordings.h"
#include "tests/recording/voices/pastclass.h"
#include "tests/support/printing.h"
#include "tests/support/slowweb.h"

#include <csignal>
#include <sys/resource.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

TEST(ShareSource, isToldByThePath)
{
    Configuration configuration;
    configuration.streams = u"rtmp://main"_s;
    configuration.olderShares = u"rtmp://older"_s;
    configuration.shareServers = {{u"K1"_s, {u"http://files"_s, u"rtmp://one"_s}},
                                  {u"K2"_s, {{}, u"rtmp://two"_s}},
                                  {u"ab_"_s, {u"http://ab"_s, u"rtmp://ab"_s}}};
    const struct
    {
        QString path;
        bool playsFiles;
        std::optional<ShareSource> source;
    } rows[] = {{u"rec123.flv"_s, true, {{u"rtmp://main"_s, u"flv:rec123"_s}}},
                {u"shares\\2014\\rec123.FLV"_s, true, {{u"rtmp://main"_s, u"flv:rec123"_s}}},
                {u"rec123"_s, true, {{u"rtmp://main"_s, u"rec123"_s}}},
                {u"rec.1.wmv"_s, true, {{u"rtmp://main"_s, u"rec.1"_s}}},
                {u"javaSS12345.flv"_s, true, {{u"rtmp://older"_s, u"flv:javaSS12345"_s}}},
                {u"javaSS_K2_123.flv"_s, true, {{u"rtmp://two"_s, u"flv:javaSS_K2_123"_s}}},
                {u"abc_K1_def.mp4"_s, true, {{{}, u"http://files/abc_K1_def.mp4"_s}}},
                {u"shares\\2014\\abc_K1_def.mp4"_s, true, {{{}, u"http://files/abc_K1_def.mp4"_s}}},
                {u"abc_K1_def.mp4"_s, false, {{u"rtmp://one"_s, u"mp4:abc_K1_def.mp4"_s}}},
                {u"ab_cd.mp4"_s, true, {{{}, u"http://ab/ab_cd.mp4"_s}}},
                {u"abc_K9_def.mp4"_s, true, {}}};
    for (const auto& row : rows)
        EXPECT_TRUE(ShareSource::find(row.path, configuration, row.playsFiles) == row.source)
            << qPrintable(row.path);
}

// One tab, with voices and a screen beside them.
class ShareTest : public PastClass
{
protected:
    ShareTest()
    {
        static const practice::Recording screen = practice::record(practice::Scene::Screen, 20s);
        room.recorded().add(u"screen"_s, screen);
        room.recorded().add(u"javaSS_K1_1"_s, screen);
        playback.tell = [this](const QString& text) { told = text; };
        playback.configuration.shareServers.insert(u"K1"_s, {{}, u"rtmp://shares.test/recorded"_s});
    }
    void begin(const QByteArray& tab)
    {
        playback.session.tabs = Session::read(*XmlNode::read("<r et='40000'>" + tab + "</r>")).tabs;
        alsoShow = {};
        shownTime = Time(-1);
        told.clear();
        open(R"(<r et="40000"><m m="ann" st="0" et="38000" d="38000"/></r>)");
        share = std::make_unique<SharedScreen>(playback, connections);
        alsoShow = [this](Time time) { follow(time); };
        jump(0ms);
    }
    void follow(Time time)
    {
        const Tab& tab = playback.session.tabs.front();
        if (time < shownTime || shownTime < 0ms) {
            share->beginAnew();
            share->open(tab);
            next = 0;
        }
        shownTime = time;
        for (; next < tab.records.size() && tab.records[next].time() <= time; ++next)
            share->apply(tab.records[next]);
        share->show(time);
        const auto* const picture = share->picture();
        const QImage seen = picture ? picture->image() : QImage();
        if (seen.isNull() || ran < 500ms)
            return;
        // In its corner stands the camera's clock.
        const auto clock = media::StandIns::readTime(seen.copy(730, 380, 160, 120));
        ASSERT_TRUE(clock);
        const Time begun(share->describe().section(u' ', -1).toInt());
        note(begun + Time(*clock) + betweenPictures / 2 - time, u"screen"_s);
    }

    // Of a screen on which nothing changes nothing is recorded. Then it goes on with a whole picture.
    static practice::Recording stillScreen(std::chrono::seconds length, const practice::Role& role = {})
    {
        auto screen = practice::record(practice::Scene::Screen, length, role);
        const auto next = std::find_if(screen.messages.begin(), screen.messages.end(), [](auto& each) {
            return each.timestamp >= 12'000 && each.kind == rtmp::MediaMessage::Video &&
                   each.payload[0] >> 4 == 1;
        });
        std::erase_if(screen.messages, [until = next->timestamp](auto& each) {
            return each.timestamp > 3'000 && each.timestamp < until;
        });
        return screen;
    }

    static constexpr Time betweenPictures = 200ms;
    std::unique_ptr<SharedScreen> share;
    size_t next = 0;
    Time shownTime{-1};
    QString told; // to the user
};

TEST_F(ShareTest, staysWithTheVoices)
{
    for (const QByteArray path : {"screen.flv", "javaSS_K1_1.flv"}) {
        begin("<t t='0' et='40000'><s s='screen' t='4000' a='d' u='" + path +
              "'/>"
              "<s s='screen' t='6000' a='m' u='" +
              path + "'/><s s='screen' t='15000' a='c' u='" + path + "'/></t>");
        run(3s);
        EXPECT_FALSE(share->isShown());
        run(4s);
        EXPECT_EQ(share->describe(), QString::fromLatin1(path) + u" since 4000"_s);
        EXPECT_TRUE(share->hasPointer());
        {
            const auto pause = gate.hold(ReadinessGate::Content);
            run(4s);
        }
        run(1s);
        for (const Time place : {12s, 5s}) {
            jump(place);
            run(2s);
            EXPECT_TRUE(share->isShown());
        }
        run(10s);
        EXPECT_FALSE(share->isShown());
        EXPECT_LT(farthest, 100ms + betweenPictures / 2) << qPrintable(farthestName);
        share.reset();
    }
}

// After a change of network all connections are dead, also for what begins only then.
TEST_F(ShareTest, comesBackWithTheVoices)
{
    for (const QByteArray path : {"screen.flv", "javaSS_K1_1.flv"}) {
        for (const QByteArray start : {"1000", "7000"}) {
            share.reset();
            begin("<t t='0' et='40000'><s s='screen' t='" + start + "' a='d' u='" + path + "'/></t>");
            run(6s);
            wire.fallSilent();
            stood = 0ms;
            run(14s);
            EXPECT_LT(stood, 7s) << path.constData() << " since " << start.constData();
            EXPECT_TRUE(share->picture());
            EXPECT_LT(farthest, 100ms + betweenPictures / 2) << qPrintable(farthestName);
        }
    }
}

TEST_F(ShareTest, endsWhenItCantBePlayed)
{
    for (const QByteArray path : {"nothing.flv", "javaSS_K9_1.flv", "a_K9_1.mp4", "a_K1_1.mp4"}) {
        stood = 0ms;
        begin("<t t='0' et='40000'><s s='screen' t='1000' a='d' u='" + path + "'/></t>");
        run(4s);
        EXPECT_FALSE(share->isShown()) << path.constData();
        EXPECT_LT(stood, 1s) << path.constData();
        EXPECT_EQ(told, u"The shared screen cannot be reached."_s) << path.constData();
    }
}

TEST_F(ShareTest, saysWhenTheDiskHasNoRoomForItsEnd)
{
    const QByteArray file = practice::writeFile(practice::record(practice::Scene::Screen, 20s));
    fake.http.answer = [&](const HttpRequest&) { return FakeHttp::page(file); };
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit half{rlim_t(file.size() / 2), before.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &half);
    begin("<t t='0' et='40000'><s s='screen' t='1000' a='d' u='a_K1_1.mp4'/></t>");
    run(6s);
    EXPECT_TRUE(share->isShown());
    EXPECT_EQ(told, QString());
    run(10s);
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_FALSE(share->isShown());
    EXPECT_EQ(told, u"There is no room left on this device for the rest of the shared screen."_s);
}

TEST_F(ShareTest, waitsForItsServerOnlyForAWhile)
{
    begin("<t t='0' et='40000'><s s='screen' t='3000' a='d' u='javaSS_K1_1.flv'/></t>");
    run(2s);
    room.setSilent(true);
    run(12s);
    EXPECT_FALSE(share->isShown());
    EXPECT_GT(now, 5s);
    room.setSilent(false);
    jump(1s);
    run(4s);
    EXPECT_TRUE(share->picture());
}

TEST_F(ShareTest, doesNotStopForAStillScreen)
{
    room.recorded().add(u"still"_s, stillScreen(20s));
    begin("<t t='0' et='40000'><s s='screen' t='1000' a='d' u='still.flv'/></t>");
    run(2s);
    stood = 0ms;
    run(8s);
    EXPECT_TRUE(share->isShown());
    EXPECT_LT(stood, 500ms);
    run(7s);
    EXPECT_LT(stood, 500ms);
    farthest = 0ms;
    run(1s);
    EXPECT_LT(farthest, 100ms + betweenPictures / 2) << qPrintable(farthestName);
    stood = 0ms;
    jump(7s);
    run(4s);
    EXPECT_LT(stood, 2500ms);
}

// One that closes whenever it is asked for a stream.
TEST_F(ShareTest, goesOnWithoutAServerThatClosesEachTime)
{
    begin("<t t='0' et='40000'><s s='screen' t='1000' a='d' u='javaSS_K1_1.flv'/></t>");
    run(500ms);
    for (int i = 0; i < 100; ++i) {
        run(100ms);
        if (share->isShown() && share->picture())
            connections.raise(Connections::ShareServer{false});
    }
    EXPECT_FALSE(share->isShown());
    EXPECT_GT(now, 8s);
}

TEST(SharedFile, isWaitedForAlsoWhenNobodyTellsItsSize)
{
    FakePlatform fake;
    SlowWeb web(fake.time);
    web.file = recordFile(u"-c:v flv -q:v 4 -an"_s, u"flv"_s);
    web.perSecond = web.file.size() / 5;
    web.tellsSize = false;
    const auto engine = media::makeEngine(fake.time, web, fake.hardware);
    AudioVideoPlayer player(fake.time, engine->filePlayer(), u"http://host/screen.flv"_s);
    Lifetime life;
    bool isOver = false;
    player.on<AudioVideoPlayer::VideoComplete>(life, [&] { isOver = true; });
    player.play(6s);
    fake.time.advance(2s);
    EXPECT_TRUE(player.isBuffering());
    fake.time.advance(4s);
    EXPECT_FALSE(player.isBuffering());
    EXPECT_FALSE(isOver);
    EXPECT_GE(player.currentTime(), 5900ms);
}

TEST_F(ShareTest, runsOnWhenTheClassTurnsToAnotherTab)
{
    begin("<t t='0' et='5000'><s s='screen' t='2000' a='d' u='screen.flv'/></t>"
          "<t t='5000' et='8000'/><t t='8000' et='10000'><s s='screen' t='9000' a='c'/></t>"
          "<t t='10000' et='40000' vs='screen' vu='screen.flv' va=''/>"); // says once more that it has ended
    const Session& session = playback.session;
    StartsOfTabs<ShareScene> starts;
    EXPECT_FALSE(starts.of(session, 0).share);
    EXPECT_EQ(starts.of(session, 1).share, (ShareScene::Share{u"screen.flv"_s, 2s}));
    ShareScene last = starts.of(session, 2);
    EXPECT_TRUE(last.share);
    last.apply(session.tabs[2].records.front());
    EXPECT_FALSE(last.share);
    EXPECT_FALSE(starts.of(session, 3).share);
    run(3s);
    share->open(session.tabs[1]);
    share->show(now);
    EXPECT_TRUE(share->isShown());
}

// Many streams don't say how long they are.
TEST_F(ShareTest, outlivesAStillMoment)
{
    room.recorded().add(u"still"_s, stillScreen(40s, {.tellsLength = false}));
    begin("<t t='0' et='40000'><s s='screen' t='1000' a='d' u='still.flv'/></t>");
    run(10s);
    EXPECT_TRUE(share->isShown());
    run(10s);
    ASSERT_TRUE(share->picture());
    EXPECT_GT(now, 18s);
    EXPECT_GT(share->picture()->image().isNull() ? 0 : 1, 0);
}

TEST_F(ShareTest, goesWhenItCantBeShownAndSaysSo)
{
    practice::Recording broken{.length = 40s};
    for (quint32 time = 0; time < 40'000; time += 100)
        broken.messages.push_back(
            {rtmp::MediaMessage::Video, time, QByteArray::fromHex("17010000000000000165")});
    room.recorded().add(u"broken"_s, std::move(broken));
    begin("<t t='0' et='40000'><s s='screen' t='1000' a='d' u='broken.flv'/></t>");
    run(12s);
    EXPECT_FALSE(share->isShown());
    EXPECT_EQ(told, u"The presenter is sharing a screen that this app cannot show."_s);
}

TEST_F(ShareTest, isThereWhenATabBeginsWithIt)
{
    begin("<t t='0' et='40000' vs='screen' vu='screen.flv' va='d' vt='0'/>");
    run(3s);
    EXPECT_EQ(share->describe(), u"screen.flv since 0"_s);
    run(20s);
    EXPECT_FALSE(share->isShown()); // its stream has ended
    EXPECT_EQ(told, QString());
    EXPECT_GT(now, 22s);
    jump(10s);
    run(1s);
    EXPECT_TRUE(share->isShown());
}

} // namespace
