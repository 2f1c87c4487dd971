#include "displaybench.h"

#include "mediaplayer/display/ytplayer.h"

namespace {

const QString video = u"https://video.example/watch?v=abcdefghijk&t=3"_s;

class ServiceVideoTest : public DisplayBench
{
protected:
    ServiceVideoTest() { comp.setOSType(u"Android"_s); }
    void load(int from = 0, bool isPlaying = true, int total = 0)
    {
        comp.loadYouTube(video, from, false, isPlaying, total);
        if (service->onReady)
            service->onReady();
    }
};

} // namespace

TEST_F(ServiceVideoTest, isRefusedWhereTheServiceHasNoPlayer)
{
    comp.setOSType(u"ios"_s);
    openAndStart();
    comp.loadYouTube(video, 0);
    EXPECT_EQ(comp.screen()->error(), u"Youtube video cannot be played in the iPad version of this app."_s);
    EXPECT_EQ(comp.screen()->title(), QString()) << "that of the film before";
    EXPECT_FALSE(comp.screen()->canTryAgain());
    EXPECT_FALSE(comp.screen()->showsBottomBar());
    EXPECT_FALSE(engine.playing) << "the film before is over";
    EXPECT_FALSE(service);
    EXPECT_FALSE(comp.controls()->isEnabled());
    open();
    EXPECT_EQ(comp.screen()->error(), QString()) << "the player can be used on";
    EXPECT_TRUE(comp.screen()->showsBottomBar());
}

TEST_F(ServiceVideoTest, findsTheVideoOfALink)
{
    const struct
    {
        QString link, id;
    } rows[] = {{u"abcdefghijk"_s, u"abcdefghijk"_s},
                {u"https://v.example/abcdefghijk?t=1"_s, u"abcdefghijk"_s},
                {u"http://video.example/embed/abcdefghijk?rel=0"_s, u"abcdefghijk"_s},
                {u"http://video.example/v/abcdefghijk&hl=en"_s, u"abcdefghijk"_s},
                {u"video.example/v/abcdefghijk"_s, u"video.example/v/abcdefghijk"_s}};
    const YTPlayer player({fake.time, fake.http, fake.settings, {}});
    for (const auto& row : rows)
        EXPECT_EQ(player.idOf(row.link), row.id) << qPrintable(row.link);
}

TEST_F(ServiceVideoTest, playsFromWhereTheClassIs)
{
    comp.screen()->setArea({640, 480});
    load(120, false, 300);
    EXPECT_THAT(service->asked, ElementsAre(u"size 640"_s, u"load abcdefghijk 120"_s, u"pause"_s));
    EXPECT_EQ(time(), u"00:02:00/00:05:00"_s);
    EXPECT_EQ(comp.controls()->place(), 40);
    service->be(1);
    service->at = 130;
    service->loadedBytes = 50;
    service->totalBytes = 200;
    fake.time.advance(50ms);
    EXPECT_EQ(time(), u"00:02:10/00:05:00"_s);
    EXPECT_EQ(comp.controls()->buffered(), 25);
    service->at = 137;
    fake.time.advance(50ms);
    EXPECT_THAT(heard, ElementsAre(u"progUpdate 137/300"_s));

    service->asked.clear();
    comp.loadYouTube(u"lmnopqrstuv"_s, 5, false, true);
    EXPECT_THAT(service->asked, ElementsAre(u"load lmnopqrstuv 5"_s)) << "by the same player";
    comp.closeMedia();
    EXPECT_FALSE(service);
}

TEST_F(ServiceVideoTest, obeysNobodyElse)
{
    load();
    service->be(1);
    service->asked.clear();
    service->be(2);
    EXPECT_THAT(service->asked, ElementsAre(u"play"_s)) << "nobody here has paused it";
    service->be(1);
    fake.time.advance(50ms);
    comp.changePlayPause(true);
    service->be(2);
    comp.seekTo(50);
    service->be(2);
    EXPECT_THAT(service->asked, ElementsAre(u"play"_s, u"pause"_s, u"pause"_s, u"seek 150"_s));
    service->at = 299.5;
    comp.startPlayer();
    service->asked.clear();
    service->be(2);
    EXPECT_THAT(service->asked, IsEmpty()) << "it pauses before its end";
    service->be(0);
    EXPECT_EQ(heard.back(), u"vidEnd "_s + video);
    EXPECT_TRUE(comp.controls()->isPaused());
    comp.seekTo(10);
    EXPECT_EQ(heard.back(), u"vidEnd "_s + video) << "nothing to seek in";
}

TEST_F(ServiceVideoTest, staysMutedOnlyWhileTheUserWantsIt)
{
    load();
    comp.changeMute(true);
    fake.time.advance(1s);
    comp.changeMute(false);
    fake.time.advance(5s);
    EXPECT_FALSE(service->isMuted());
    comp.changeMute(true);
    fake.time.advance(2s);
    EXPECT_TRUE(service->isMuted());
}

TEST_F(ServiceVideoTest, saysWhyAVideoCannotBePlayed)
{
    fake.http.answer = [](const HttpRequest& request) {
        EXPECT_EQ(request.url.query(), u"splay=1&el=embedded&video_id=abcdefghijk"_s);
        return FakeHttp::page("errorcode=150&reason=Not+in+your+country%3Cbr%2F%3ESorry.");
    };
    const struct
    {
        int code;
        QString text;
    } rows[] = {{100, u"Video not found. It might have been removed or marked as private."_s},
                {2, u"Video URL contains invalid parameters. Please insert a correct URL."_s},
                {0, u"Not in your country."_s}};
    for (const auto& row : rows) {
        load();
        service->onError(row.code);
        fake.time.advance(1s);
        EXPECT_EQ(comp.screen()->error(), row.text);
        EXPECT_EQ(comp.screen()->title(), QString());
    }
    comp.loadYouTube(u"https://video.example/nothing"_s, 0);
    EXPECT_EQ(comp.screen()->error(),
              u"Video URL contains invalid parameters. Please insert a correct URL."_s);
}
