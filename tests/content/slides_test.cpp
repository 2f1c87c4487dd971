#include "content/slides/slideloadcontainermob.h"
#include "tests/content/contentweb.h"

using namespace Qt::StringLiterals;

TEST(ContentHosts, sendsFilesOfKnownHostsWhereTheClassSays)
{
    const ContentHosts safe{{{u"files.test"_s, u"https://new.test/a/"_s}, {{}, u"https://never.test/"_s}},
                            u"https://"_s};
    const ContentHosts plain{safe.hosts, u"http://"_s};
    const struct
    {
        const char* why;
        const ContentHosts& hosts;
        QString address, expected;
    } rows[] = {
        {"known host", safe, u"http://files.test/x/1.xml"_s, u"https://new.test/a/1.xml"_s},
        {"another port is another host", safe, u"https://files.test:81/1.xml"_s,
         u"https://files.test:81/1.xml"_s},
        {"a name that only holds it", safe, u"https://files.test.evil/1.xml"_s,
         u"https://files.test.evil/1.xml"_s},
        {"foreign host, made safe", safe, u"http://other.test/1.xml"_s, u"https://other.test/1.xml"_s},
        {"a plain class leaves it", plain, u"https://other.test/1.xml"_s, u"https://other.test/1.xml"_s},
    };
    for (const auto& row : rows)
        EXPECT_EQ(row.hosts.fileAddress(row.address), row.expected) << row.why;
}

TEST(SlideAddresses, followTheLayoutOfTheDocument)
{
    Presentation presentation;
    presentation.slides = {{.file = u"a1"_s}, {.file = u"b2"_s}};
    presentation.thumbBase = u"http://h.test/thumbs/"_s;
    presentation.firstImage = u"somewhere/abc-slide1_960,720.jpg"_s;
    const ContentHosts hosts{{}, u"http://"_s};
    using enum SlideAddresses::Layout;
    const struct
    {
        SlideAddresses addresses;
        QString second;
    } rows[] = {
        {{Newer, false, u"http://h.test/p/t.xml"_s, u"_9.jpg"_s}, u"http://h.test/p/t-b2_9.jpg"_s},
        {{Newer, true, u"http://h.test/p/t.xml"_s, u"_9.jpg"_s}, u"http://h.test/thumbs/slide2_9.jpg"_s},
        {{Older, false, u"http://h.test/p/t.xml"_s, u"_9.jpg"_s}, u"http://h.test/p/t-slide2_9.jpg"_s},
        {{Older, false, u"https://h.test/p/x_presentationinfo.xml"_s, u"_9.jpg"_s},
         u"http://h.test/p/abc-slide2_9.jpg"_s},
    };
    for (const auto& row : rows)
        EXPECT_EQ(row.addresses.of(1, presentation, hosts), row.second);
}

struct Slides : testing::Test, ContentWeb
{
    static QByteArray document(int slides, const QByteArray& more = {}, const QByteArray& perSlide = {})
    {
        QByteArray text = "<r>" + more + "<slides>";
        for (int i = 1; i <= slides; ++i)
            text += "<slide file=\"s" + QByteArray::number(i) + "\"><title>Part " + QByteArray::number(i) +
                    "</title>" + perSlide + "</slide>";
        return text + "</slides></r>";
    }
    void put(int slides, const QString& base = u"http://h.test/t-slide"_s)
    {
        for (int i = 1; i <= slides; ++i)
            files[base + QString::number(i) + u".jpg"_s] =
                picture({1280, 720}, QColor::fromHsv(i * 10, 255, 255));
    }
    SlideLoadContainerMob& open(const QString& version = u"2"_s,
                                const QString& address = u"http://h.test/t.xml"_s)
    {
        player = std::make_unique<SlideLoadContainerMob>(
            settings, SlideLoadContainerMob::Document{address, version, u".jpg"_s});
        player->on<slides::SlideChange>(life, [this] { announced.push_back(player->position()); });
        player->on<slides::Error>(life, [this] { ++errors; });
        player->initPlayer({900, 700});
        time.advance(200ms);
        return *player;
    }
    // Three of its five slides are there.
    SlideLoadContainerMob& openHalfConverted()
    {
        files[conversion] = "<s state=\"r\" ts=\"5\"/>";
        files[list] = document(3, thumbs);
        put(5, u"http://h.test/thumbs/slide"_s);
        return open(u"3"_s, list);
    }
    QColor shown() const
    {
        const auto& drawing = player->picture()->drawing();
        return drawing.empty() ? QColor() : std::get<display::Picture>(drawing[0]).image.pixelColor(0, 0);
    }

    const QString conversion = u"http://h.test/playerlocal/77/77.xml"_s;
    const QString list = u"http://h.test/playerlocal/77/x/t.xml"_s; // of what it has made so far
    const QByteArray thumbs = "<properties><thumbbasepath>http://h.test/thumbs/</thumbbasepath></properties>";
    std::unique_ptr<SlideLoadContainerMob> player;
    std::vector<SlideLoadContainerMob::Position> announced;
    int errors = 0;
    Lifetime life;
};

TEST_F(Slides, showOneSlideAtATimeAsLargeAsTheBoardAllows)
{
    files[u"http://h.test/t.xml"_s] = document(3);
    put(3);
    auto& now = open();
    EXPECT_EQ(now.slides(), (QStringList{u"1. Part 1"_s, u"2. Part 2"_s, u"3. Part 3"_s}));
    EXPECT_EQ(now.slideTabTextBox(), u"1 / 3"_s);
    EXPECT_EQ(now.slideSize(), QSizeF(1280, 720)); // as the picture has it
    EXPECT_DOUBLE_EQ(now.scale(), 900.0 / 1280);
    EXPECT_FALSE(now.isLoading());

    now.toggleList();
    now.pickSlide(2);
    EXPECT_FALSE(now.isCallOutOpen());
    time.advance(200ms);
    EXPECT_EQ(shown().hue(), 30);
    EXPECT_EQ(announced, (std::vector<SlideLoadContainerMob::Position>{{2, 0, 0, 0}}));
    now.showSlide({.slide = 3}); // beyond the end
    EXPECT_EQ(now.position().slide, 2);
}

TEST_F(Slides, keepTheirOwnProportions)
{
    files[u"http://h.test/t.xml"_s] = document(3);
    put(3);
    files[u"http://h.test/t-slide2.jpg"_s] = picture({600, 800}, Qt::red);
    auto& now = open();
    const auto place = [&] { return std::get<display::Picture>(now.picture()->drawing()[0]).box; };
    EXPECT_EQ(place(), QRectF(0, 0, 1280, 720));
    now.showSlide({.slide = 1});
    time.advance(200ms);
    EXPECT_EQ(place(), QRectF(0, 0, 600, 800));
    EXPECT_EQ(now.slideSize(), QSizeF(600, 800)) << "on which people write";
}

TEST_F(Slides, neverShowALateSlideUnderTheShapesOfAnother)
{
    files[u"http://h.test/t.xml"_s] = document(3);
    put(3);
    auto& now = open();
    now.showSlide({.slide = 1});
    time.advance(5ms);
    now.showSlide({.slide = 2});
    time.advance(200ms);
    EXPECT_EQ(shown().hue(), 30);
}

TEST_F(Slides, beginWhereTheClassIsWhenSomebodyComesLate)
{
    files[u"http://h.test/t.xml"_s] = document(3);
    put(3);
    player = std::make_unique<SlideLoadContainerMob>(
        settings, SlideLoadContainerMob::Document{u"http://h.test/t.xml"_s, u"2"_s, u".jpg"_s});
    player->initPlayer({900, 700});
    player->showSlide({.slide = 1});
    time.advance(200ms);
    EXPECT_EQ(shown().hue(), 20);
    EXPECT_EQ(asked, (QStringList{u"t.xml"_s, u"t-slide2.jpg"_s}));
}

TEST_F(Slides, tellTheStepsOfAnAnimationAsTheirLayoutHasThem)
{
    put(2);
    files[u"http://h.test/t.xml"_s] = document(
        2, "<properties><animations>TRUE</animations></properties>",
        "<totalframes>12</totalframes><animations clkcount=\"4\"><animation/><animation/></animations>");
    open(u"2"_s).pickSlide(1);
    time.advance(1s);
    EXPECT_EQ(announced, (std::vector<SlideLoadContainerMob::Position>{{1, 0, 0, 0}, {1, 10, 0, 3}}));
    announced.clear();
    open(u"2"_s).pickSlide(1);
    time.advance(100ms);
    player->showSlide({.slide = 0}); // by somebody else
    time.advance(1s);
    EXPECT_EQ(announced, (std::vector<SlideLoadContainerMob::Position>{{1, 0, 0, 0}}));
    announced.clear();
    open(u"3"_s).pickSlide(1);
    time.advance(1s);
    EXPECT_EQ(announced, (std::vector<SlideLoadContainerMob::Position>{{1, 0, 1, 3}}));
}

TEST_F(Slides, comeByThemselvesWhenTheirHostIsBack)
{
    files[u"http://h.test/t.xml"_s] = document(3);
    put(1);
    auto& now = open();
    now.showSlide({.slide = 1});
    time.advance(3s);
    EXPECT_TRUE(now.isSlideMissing());
    EXPECT_FALSE(now.isLoading());
    put(3);
    time.advance(5s);
    EXPECT_FALSE(now.isSlideMissing());
    EXPECT_EQ(shown().hue(), 20);
    EXPECT_EQ(logs.filter(u"3810"_s).size(), 1);
    asked.clear();
    time.advance(10min);
    EXPECT_EQ(asked, QStringList());
}

TEST_F(Slides, saySoWhenOneCannotBeHadAndTryAgainWhenAsked)
{
    files[u"http://h.test/t.xml"_s] = document(2);
    put(1);
    auto& now = open();
    now.showSlide({.slide = 1});
    time.advance(200ms);
    EXPECT_TRUE(now.isSlideMissing());
    EXPECT_TRUE(now.showSlideComp()); // the presenter can go to another one
    put(2);
    now.loadAgain();
    time.advance(200ms);
    EXPECT_FALSE(now.isSlideMissing());
    EXPECT_EQ(shown().hue(), 20);
}

TEST_F(Slides, areGivenUpAfterHalfAMinuteOfSilenceAndComeByThemselvesLater)
{
    silent = {u"t.xml"_s};
    auto& now = open(u"3"_s);
    time.advance(31s);
    EXPECT_EQ(errors, 1);
    EXPECT_FALSE(now.isLoading());
    EXPECT_TRUE(now.hasFailed());
    time.advance(5min);
    EXPECT_EQ(errors, 1);
    silent.clear();
    files[u"http://h.test/t.xml"_s] = document(2);
    files[u"http://h.test/t-s1.jpg"_s] = picture({96, 72}, QColor::fromHsv(10, 255, 255));
    time.advance(2min);
    EXPECT_FALSE(now.hasFailed());
    EXPECT_EQ(shown().hue(), 10);
}

// Others may have brought many files at the same time.
TEST_F(Slides, waitForAConversionThatWaitsForItsTurn)
{
    put(5, u"http://h.test/thumbs/slide"_s);
    files[list] = document(5, thumbs);
    for (const QStringList& never : {QStringList(), QStringList(u"77.xml"_s)}) {
        silent = never;
        files.erase(conversion);
        auto& now = open(u"3"_s, list);
        time.advance(10min);
        EXPECT_EQ(errors, 0);
        EXPECT_TRUE(now.isLoading());
        EXPECT_LT(asked.size(), 300);
        silent.clear();
        files[conversion] = "<s state=\"r\" ts=\"5\"/>";
        time.advance(1min);
        EXPECT_EQ(shown().hue(), 10);
    }
}

TEST_F(Slides, areNoMoreThanAnybodyCouldShow)
{
    const auto listOf = [](qsizetype bytes) {
        return "<r><slides>" + QByteArray("<slide/>").repeated(bytes / 8) + "</slides></r>";
    };
    files[u"http://h.test/t.xml"_s] = listOf(2'000'000);
    EXPECT_EQ(open().slides().size(), 10'000);
    files[u"http://h.test/t.xml"_s] = listOf(32'000'000);
    EXPECT_EQ(open().slides().size(), 0);
    EXPECT_EQ(errors, 1);
}

TEST_F(Slides, mayStandInSeveralLists)
{
    files[u"http://h.test/t.xml"_s] = "<r><slides><slide/><slide/></slides><slides><slide/></slides></r>";
    EXPECT_EQ(open().slides().size(), 3);
}

// To lay out a long title, or one in many scripts, stops everybody for seconds.
TEST_F(Slides, haveTitlesThatAnybodyCouldRead)
{
    files[u"http://h.test/t.xml"_s] =
        "<r><slides><slide><title>" + QByteArray(1'800'000, 'a') + "</title></slide></slides></r>";
    put(1);
    EXPECT_LT(open().slides().front().size(), 300);
}

TEST_F(Slides, growWhileAPresentationIsBeingConverted)
{
    auto& now = openHalfConverted();
    EXPECT_EQ(now.slideTabTextBox(), u"1 / 5"_s);
    EXPECT_EQ(now.slides().size(), 3);
    EXPECT_EQ(shown().hue(), 10);

    files[list] = document(5, thumbs);
    time.advance(3s);
    EXPECT_EQ(now.slides().size(), 5);
    asked.clear();
    time.advance(1min);
    EXPECT_EQ(asked, QStringList()); // it is whole
    now.pickSlide(4);
    time.advance(200ms);
    EXPECT_EQ(shown().hue(), 50);
}

TEST_F(Slides, growAlsoAfterALongSilence)
{
    const QString base = u"http://h.test/playerlocal/77/"_s;
    files[base + u"77.xml"_s] = "<s state=\"r\" ts=\"5\"/>";
    files[base + u"x/t.xml"_s] = document(3);
    auto& now = open(u"3"_s, base + u"x/t.xml"_s);
    silent = {u"t.xml"_s, u"77.xml"_s};
    time.advance(5min);
    silent.clear();
    files[base + u"x/t.xml"_s] = document(5);
    time.advance(1min);
    EXPECT_EQ(now.slides().size(), 5);
}

TEST_F(Slides, thatExistCanBeShownThoughTheirConversionFails)
{
    auto& now = openHalfConverted();
    files[conversion] = "<s state=\"f\" ts=\"5\"/>";
    files[list] = QByteArray(document(3, thumbs)).replace("file=\"s3\"", "file=\"s3\" slidestatus=\"f\"");
    time.advance(5s);
    EXPECT_EQ(errors, 1);
    EXPECT_FALSE(now.hasFailed());
    now.pickSlide(2);
    time.advance(1s);
    EXPECT_EQ(shown().hue(), 30);
}

TEST_F(Slides, waitForAConversionWhoseHostStumbles)
{
    const QString base = u"http://h.test/playerlocal/77/"_s;
    files[base + u"x/t.xml"_s] = document(2);
    http.answer = [whole = http.answer, isFirst = true](const HttpRequest& request) mutable {
        return std::exchange(isFirst, false) ? FakeHttp::page({}, 503) : whole(request);
    };
    files[base + u"77.xml"_s] = "<s state=\"r\" ts=\"2\"/>";
    open(u"3"_s, base + u"x/t.xml"_s);
    time.advance(1s);
    EXPECT_EQ(errors, 0);
    EXPECT_EQ(player->slides().size(), 2);
}

TEST_F(Slides, endWithTheirConversion)
{
    const QString base = u"http://h.test/playerlocal/77/"_s;
    files[base + u"77.xml"_s] = "<s state=\"f\" ts=\"5\"/>";
    open(u"3"_s, base + u"x/t.xml"_s);
    EXPECT_EQ(errors, 1);
    EXPECT_EQ(asked, QStringList(u"77.xml"_s));
    EXPECT_EQ(logs.back(), u"3808 "_s + base + u"x/t.xml"_s);
}
