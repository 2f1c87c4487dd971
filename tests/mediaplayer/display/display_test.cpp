#include "displaybench.h"

using DisplayTest = DisplayBench;

TEST_F(DisplayTest, playsAFileOfTheMediaServer)
{
    const struct
    {
        QString address, server, stream;
    } rows[] = {
        {talk, u"rtmp://media.test/cfx/st"_s, u"play Talk.mp4"_s},
        {u"rtmp://media.test:1935/cfx/st/flv:Song"_s, u"rtmp://media.test:1935/cfx/st"_s, u"play Song"_s},
        {u"rtmp://media.test/cfx/st/Tune"_s, u"rtmp://media.test/cfx/st"_s, u"play Tune"_s},
        {u"rtmp://media.test/cfx/st/mp4:Lesson 3: Tides.mp4"_s, u"rtmp://media.test/cfx/st"_s,
         u"play Lesson 3: Tides.mp4"_s}};
    for (const auto& row : rows) {
        comp.playMedia(row.address, u"wp"_s, u" A label that has thirty letters "_s, u"mp4"_s);
        EXPECT_TRUE(comp.screen()->isBusy());
        ASSERT_EQ(connection().attempts.size(), 1);
        EXPECT_EQ(connection().attempts.front().name, row.server);
        connection().accept();
        fake.time.settle();
        EXPECT_THAT(film().asked, ElementsAre(row.stream));
        film().start(3725.9);
        EXPECT_FALSE(comp.screen()->isBusy());
        EXPECT_EQ(time(), u"00:00:00/01:02:05"_s);
        EXPECT_FALSE(comp.controls()->isPaused());
    }
}

TEST_F(DisplayTest, showsAndReportsWhereItIs)
{
    openAndStart();
    playTo(13);
    EXPECT_EQ(time(), u"00:00:13/00:01:00"_s);
    EXPECT_NEAR(comp.controls()->place(), 21.7, 0.1);
    EXPECT_THAT(heard, ElementsAre(u"progUpdate 6/60"_s, u"progUpdate 12/60"_s));
    EXPECT_EQ(comp.getElapsedTime(), 13);
}

TEST_F(DisplayTest, forgetsTheLengthOfTheFilmBefore)
{
    openAndStart(10);
    open();
    film().onReport(media::Report::Started);
    playTo(12);
    EXPECT_EQ(time(), u"00:00:12/00:00:00"_s);
    EXPECT_EQ(comp.controls()->place(), 0);
    comp.seekTo(50);
    EXPECT_THAT(film().asked, ElementsAre(u"play Talk.mp4"_s)) << "the slider stands for no place";
    EXPECT_THAT(heard, ElementsAre(u"progUpdate 6/0"_s, u"progUpdate 12/0"_s)) << "and no end";
}

TEST_F(DisplayTest, reportsWhatTheUserDoes)
{
    openAndStart(200);
    comp.changePlayPause(true);
    comp.changePlayPause(false);
    comp.pressSlider();
    playTo(3);
    EXPECT_EQ(comp.controls()->place(), 0) << "the slider is under the finger";
    comp.seekTo(20);
    comp.releaseSlider();
    film().at = 40s;
    film().onReport(media::Report::Sought);
    playTo(47);
    comp.changeMute(true);
    EXPECT_THAT(film().asked, ElementsAre(u"play Talk.mp4"_s, u"pause"_s, u"resume"_s, u"seek 40000"_s));
    EXPECT_THAT(heard, ElementsAre(u"mediaActionChange pause"_s, u"mediaActionChange play"_s, u"seek 40"_s,
                                   u"progUpdate 46/200"_s, u"volUpdate m"_s));

    open();
    EXPECT_THAT(film().asked, ElementsAre(u"play Talk.mp4"_s)) << "the next film begins at its beginning";
    film().start(60);

    heard.clear();
    comp.setUserType(u"a"_s);
    comp.changePlayPause(true);
    comp.changeMute(false);
    EXPECT_THAT(heard, ElementsAre(u"mediaActionChange pause"_s)) << "only a presenter mutes for everybody";
}

TEST_F(DisplayTest, showsWhereThePausedFilmWasTaken)
{
    openAndStart(200);
    comp.changePlayPause(true);
    comp.pressSlider();
    comp.seekTo(30);
    comp.releaseSlider();
    EXPECT_EQ(time(), u"00:01:00/00:03:20"_s);
    EXPECT_EQ(comp.controls()->place(), 30);
}

TEST_F(DisplayTest, doesWhatItsWindowSaysWithoutAnEvent)
{
    openAndStart();
    comp.pausePlayer();
    comp.seekPlayer(30);
    EXPECT_EQ(time(), u"00:00:30/00:01:00"_s) << "at once, and while paused";
    EXPECT_EQ(comp.getElapsedTime(), 30);
    film().at = 30s;
    film().onReport(media::Report::Sought);
    comp.startPlayer();
    comp.changeVolume(u"m"_s);
    EXPECT_EQ(film().volume, 0);
    comp.changeVolume(u"20"_s);
    EXPECT_TRUE(comp.controls()->isMuted());
    comp.changeVolume(u"um"_s);
    EXPECT_EQ(film().volume, 1);
    comp.closeMedia();
    EXPECT_FALSE(engine.playing);
    EXPECT_EQ(comp.currentUrl + comp.currentLabel, u"Our talk"_s);
    EXPECT_FALSE(comp.controls()->isEnabled());
    comp.startPlayer();
    comp.seekPlayer(3);
    comp.pausePlayer();
    EXPECT_THAT(heard, IsEmpty());
}

// Others act while this client is still connecting: it would be behind them for good.
TEST_F(DisplayTest, keepsWhatIsAskedForUntilThereIsAConnection)
{
    comp.seekValue = 30;
    comp.isPlaying = false;
    open();
    EXPECT_THAT(film().asked, ElementsAre(u"play Talk.mp4"_s, u"pause"_s, u"seek 30000"_s))
        << "nothing is heard of a paused film";
    EXPECT_TRUE(comp.controls()->isPaused());

    comp.isPlaying = true;
    comp.playMedia(talk, u"wp"_s, {}, {});
    comp.seekPlayer(12);
    comp.pausePlayer();
    connection().accept();
    fake.time.settle();
    EXPECT_THAT(film().asked, ElementsAre(u"play Talk.mp4"_s, u"pause"_s, u"seek 12000"_s));
}

TEST_F(DisplayTest, goesToTheLastPlaceThatThereIs)
{
    openAndStart();
    comp.seekPlayer(90);
    film().last = 58s;
    film().onReport(media::Report::InvalidTime);
    EXPECT_EQ(film().asked.back(), u"seek 58000"_s);
    const auto count = film().asked.size();
    film().onReport(media::Report::InvalidTime);
    EXPECT_EQ(film().asked.size(), count) << "a server that refuses that too isn't asked for ever";
}

TEST_F(DisplayTest, standsAtItsBeginningAfterTheEnd)
{
    openAndStart(10.6);
    playTo(10.5);
    EXPECT_THAT(heard, ElementsAre(u"progUpdate 6/10"_s)) << "the last words are heard too";
    film().at = 10600ms;
    fake.time.advance(300ms);
    EXPECT_THAT(heard, ElementsAre(u"progUpdate 6/10"_s, u"vidEnd Our talk"_s));
    EXPECT_EQ(time(), u"00:00:00/00:00:10"_s);
    EXPECT_TRUE(comp.controls()->isPaused());
    EXPECT_THAT(film().asked, ElementsAre(u"play Talk.mp4"_s, u"pause"_s, u"seek 0"_s));
    film().at = 0s;
    film().onReport(media::Report::Sought);
    comp.changePlayPause(false);
    playTo(1);
    EXPECT_EQ(time(), u"00:00:01/00:00:10"_s);
}

TEST_F(DisplayTest, endsAFilmThatDoesNotTellItsLength)
{
    open();
    film().onReport(media::Report::Started);
    playTo(4);
    film().onReport(media::Report::Flushed);
    playTo(5);
    EXPECT_FALSE(comp.controls()->isPaused());
    film().onReport(media::Report::Empty);
    fake.time.advance(200ms);
    EXPECT_TRUE(comp.controls()->isPaused());
    EXPECT_EQ(heard.back(), u"vidEnd Our talk"_s);
}

// What lay here of the place before runs empty while the server's answer is on its way.
TEST_F(DisplayTest, anOldEndDoesNotStopAFilmThatWasTakenElsewhere)
{
    const struct
    {
        const char* why;
        std::function<void()> act;
        int place;
    } rows[] = {{"sought back near its end", [this] { comp.seekTo(20); }, 12},
                {"played again",
                 [this] {
                     comp.pausePlayer();
                     comp.seekPlayer(0);
                     fake.time.advance(2s);
                     comp.startPlayer();
                     film().onReport(media::Report::Full);
                 },
                 0}};
    for (const auto& row : rows) {
        openAndStart();
        film().at = 57s;
        film().onReport(media::Report::Flushed);
        row.act();
        film().onReport(media::Report::Empty);
        fake.time.advance(1s);
        EXPECT_TRUE(comp.screen()->isBusy()) << row.why;
        film().at = std::chrono::seconds(row.place);
        film().onReport(media::Report::Sought);
        film().onReport(media::Report::Full);
        playTo(row.place + 1);
        EXPECT_FALSE(comp.controls()->isPaused()) << row.why;
        EXPECT_FALSE(comp.screen()->isBusy()) << row.why;
        EXPECT_FALSE(heard.contains(u"vidEnd Our talk"_s)) << row.why;
    }
}

// The others may see it.
TEST_F(DisplayTest, comesBackByItselfWhenTheServerCanBeReached)
{
    comp.playMedia(talk, u"wp"_s, u"Our talk"_s, u"mp4"_s);
    connection().refuse();
    fake.time.advance(6s);
    connection().refuse();
    EXPECT_NE(comp.screen()->error(), QString());
    fake.time.advance(6s);
    connection().accept();
    fake.time.settle();
    EXPECT_EQ(comp.screen()->error(), QString());
    EXPECT_EQ(film().asked.back(), u"seek 12000"_s);
}

TEST_F(DisplayTest, saysWhatIsWrongAndGoesOnWhereTheOthersAre)
{
    const Texts& texts = Texts::bundle();
    const struct
    {
        const char* text;
        std::function<void()> happens;
    } rows[] = {
        {"mediaUnreachable", [&] { connection().fail(); }},
        {"mediaUnreachable", [&] { connection().refuse(); }},
        {"mediaLost",
         [&] {
             connection().accept();
             connection().drop(); // before the film was asked for
             fake.time.settle();
         }},
        {"mediaNotFound",
         [&] {
             connection().accept();
             fake.time.settle();
             film().onReport(media::Report::NotFound);
         }},
        {"mediaBroken",
         [&] {
             connection().accept();
             fake.time.settle();
             film().onReport(media::Report::Failed);
         }},
        {"mediaBroken",
         [&] {
             connection().accept();
             fake.time.settle();
             film().start(60);
             film().onReport(media::Report::Unseen);
         }},
        {"mediaLost",
         [&] {
             connection().accept();
             fake.time.settle();
             film().start(60);
             playTo(5);
             connection().drop();
         }},
        {"mediaLost",
         [&] {
             connection().accept();
             fake.time.settle();
             film().start(60);
             playTo(5);
             film().onReport(media::Report::Empty);
             fake.time.advance(1s);
             EXPECT_TRUE(comp.screen()->isBusy()) << "a gap";
             fake.time.advance(20s);
         }},
    };
    for (const auto& row : rows) {
        comp.playMedia(talk, u"wp"_s, u"Our talk"_s, u"mp4"_s);
        row.happens();
        EXPECT_EQ(comp.screen()->error(), texts.text(QLatin1String(row.text)));
        EXPECT_EQ(comp.screen()->title(), u"Our talk"_s) << "which film it is about";
        EXPECT_FALSE(comp.screen()->isBusy());
        EXPECT_FALSE(engine.playing);
    }
    fake.time.advance(10s);
    EXPECT_EQ(comp.screen()->error(), texts.text(u"mediaLost"_s)) << "until there is something to see";
    comp.tryAgain();
    EXPECT_EQ(comp.screen()->error(), QString());
    EXPECT_EQ(comp.screen()->title(), u"Our talk"_s);
    connection().accept();
    fake.time.settle();
    EXPECT_EQ(film().asked.back(), u"seek 36000"_s) << "5 s were seen, and 31 s missed";
    film().onReport(media::Report::NotFound);
    fake.time.advance(10s);
    comp.seekPlayer(3);
    connection().accept();
    fake.time.settle();
    EXPECT_EQ(film().asked.back(), u"seek 3000"_s) << "with the others";
}

TEST_F(DisplayTest, remembersHowLoudItWas)
{
    const struct
    {
        const char* why;
        std::function<void()> act;
        bool isMuted;
        double slider, film;
    } rows[] = {
        {"a film begins loud", [] {}, false, 10, 1},
        {"the slider", [&] { comp.updatePlayerVolume(6); }, false, 6, 0.6},
        {"muted by the user", [&] { comp.changeMute(true); }, true, 0, 0},
        {"and back", [&] { comp.changeMute(false); }, false, 6, 0.6},
        {"pulled down to nothing", [&] { comp.updatePlayerVolume(0); }, true, 0, 0},
        {"is heard again", [&] { comp.changeMute(false); }, false, 4, 0.4},
        {"muted by the class", [&] { comp.changeVolume(u"m"_s); }, true, 0, 0},
        {"the slider stays under the finger", [&] { comp.updatePlayerVolume(3); }, false, 3, 0.3},
    };
    openAndStart();
    for (const auto& row : rows) {
        row.act();
        EXPECT_EQ(comp.controls()->isMuted(), row.isMuted) << row.why;
        EXPECT_EQ(comp.controls()->volume(), row.slider) << row.why;
        EXPECT_DOUBLE_EQ(film().volume, row.film) << row.why;
    }
    EXPECT_THAT(heard, ElementsAre(u"volUpdate m"_s, u"volUpdate um"_s, u"volUpdate m"_s, u"volUpdate um"_s,
                                   u"volUpdate um"_s));
    comp.changeMute(true);
    open();
    EXPECT_EQ(film().volume, 0) << "the next film is muted too";
}
