#include "content/documents/buttoncontainercomp.h"
#include "content/documents/sparkcontentplayer.h"
#include "tests/content/contentweb.h"

using namespace Qt::StringLiterals;

struct Document : testing::Test, ContentWeb
{
    Document()
    {
        player.on<pages::PlayerLoadComplete>(life, [this] { events.append(u"complete"_s); });
        player.on<pages::RotateEffectStart>(life, [this] { events.append(u"turning"_s); });
        player.on<pages::RotateEffectEnd>(life, [this] { events.append(u"turned"_s); });
        player.on<pages::Error>(life, [this](const pages::Error& e) { events.append(e.errorMessageStr); });
        player.on<pages::FirstSlideError>(life, [this] { events.append(u"first page"_s); });
        player.on<pages::SlideError>(
            life, [this](const pages::SlideError& e) { events.append(e.slideErrorMessageStr); });
    }
    void put(int pages, QSize size)
    {
        QByteArray list = "<r><slides>";
        for (int i = 1; i <= pages; ++i) {
            const QByteArray name = "p" + QByteArray::number(i) + ".png";
            list += "<slide><fileurl>http://h.test/" + name + "</fileurl></slide>";
            files[u"http://h.test/"_s + QString::fromLatin1(name)] = picture(size);
        }
        files[u"http://h.test/d.xml"_s] = list + "</slides></r>";
    }
    void open()
    {
        player.loadXml(u"http://h.test/d.xml"_s);
        time.advance(1s);
    }
    QList<int> loaded() const // pages whose picture is there
    {
        QList<int> numbers;
        for (const auto& page : player.column()->children()) {
            if (page->drawing().size() == 2 && std::holds_alternative<display::Picture>(page->drawing()[1]))
                numbers.append(page->name().section(u'_', 1).toInt());
        }
        return numbers;
    }

    SparkContentPlayer player{settings};
    QStringList events;
    Lifetime life;
};

TEST_F(Document, givesAllPagesTheSizeOfTheFirst)
{
    put(3, {1024, 768});
    open();
    EXPECT_EQ(player.pageSize(), QSizeF(680, 510));
    EXPECT_NEAR(player.stride(), 510 + 122.88, 1e-9);
    EXPECT_EQ(events, QStringList(u"complete"_s));

    SparkContentPlayer other(settings);
    put(3, {595, 842});
    other.loadXml(u"http://h.test/d.xml"_s);
    time.advance(1s);
    EXPECT_EQ(other.pageSize(), QSizeF(595, 842));
    EXPECT_EQ(other.stride(), 847);
}

TEST_F(Document, holdsOnlyThePagesAroundTheOneOnView)
{
    put(200, {60, 80});
    open();
    EXPECT_EQ(loaded(), (QList<int>{1, 2, 3, 4}));
    const struct
    {
        int page;
        QList<int> loaded;
    } rows[] = {{10, {8, 9, 10, 11, 12, 13}}, {11, {9, 10, 11, 12, 13, 14}}, {200, {198, 199, 200}}};
    for (const auto& row : rows) {
        player.loadPageNo(row.page);
        time.advance(1s);
        EXPECT_EQ(loaded(), row.loaded);
    }
}

TEST_F(Document, turnsPagesAlsoThoseThatComeLater)
{
    put(20, {60, 80});
    open();
    events.clear();
    for (int page = 1; page <= 20; ++page)
        player.rotateSlide(page, 0, 90, false);
    time.advance(200ms);
    EXPECT_GT(player.column()->childAt(0)->rotation(), 0);
    EXPECT_LT(player.column()->childAt(0)->rotation(), 90);
    time.advance(400ms);
    EXPECT_EQ(player.column()->childAt(0)->rotation(), 90);
    EXPECT_EQ(player.column()->childAt(19)->rotation(), 90);
    EXPECT_EQ(events, (QStringList{u"turning"_s, u"turned"_s}));
}

TEST_F(Document, givesUpWhatCannotBeHad)
{
    const struct
    {
        const char* why;
        QByteArray list;
        QStringList silentFiles;
        QString last;
    } rows[] = {
        {"no list", {}, {u"d.xml"_s}, u"XmlLoadingIOError"_s},
        {"no document", "<r", {}, u"Catch Xml loading Error in xmlLoadCompleteHandler."_s},
        {"no pages", "<r><slides/></r>", {}, u"Catch Xml loading Error in xmlLoadCompleteHandler."_s},
        {"no first page",
         "<r><slides><slide><fileurl>http://h.test/q.png</fileurl></slide></slides></r>",
         {},
         u"first page"_s},
        {"silent first page",
         "<r><slides><slide><fileurl>http://h.test/q.png</fileurl></slide></slides></r>",
         {u"q.png"_s},
         u"first page"_s},
    };
    for (const auto& row : rows) {
        files[u"http://h.test/d.xml"_s] = row.list;
        silent = row.silentFiles;
        events.clear();
        open();
        time.advance(30s);
        ASSERT_FALSE(events.empty()) << row.why;
        EXPECT_EQ(events.back(), row.last) << row.why;
        EXPECT_TRUE(player.getPlayerError()) << row.why;
    }
    put(2, {60, 80});
    player.loadAgain();
    time.advance(1s);
    EXPECT_EQ(events.back(), u"complete"_s);
}

TEST_F(Document, comesByItselfWhenItsHostIsBack)
{
    put(2, {60, 80});
    for (const QString& lost : {u"http://h.test/d.xml"_s, u"http://h.test/p1.png"_s}) {
        SparkContentPlayer late(settings);
        const QByteArray file = files[lost];
        files.erase(lost);
        late.loadXml(u"http://h.test/d.xml"_s);
        time.advance(5s);
        EXPECT_TRUE(late.hasFailed());
        files[lost] = file;
        time.advance(5s);
        EXPECT_FALSE(late.hasFailed());
        EXPECT_EQ(late.getTotalSlides(), 2);
    }
}

TEST_F(Document, waitsForALargePageOnASlowLine)
{
    put(1, {60, 80});
    files[u"http://h.test/p1.png"_s] += QByteArray(1'000'000, ' ');
    http.perSecond = 20'000;
    open();
    time.advance(45s);
    EXPECT_EQ(loaded(), QList<int>());
    time.advance(10s);
    EXPECT_EQ(loaded(), QList<int>{1});
}

TEST_F(Document, loadsThePageOnViewAloneAndThenItsNeighboursOneByOne)
{
    put(20, {60, 80});
    open();
    EXPECT_EQ(asked, (QStringList{u"d.xml"_s, u"p1.png"_s, u"p2.png"_s, u"p3.png"_s, u"p4.png"_s}));
    const auto sent = [this] {
        QStringList names;
        for (const HttpRequest& request : std::exchange(http.requests, {}))
            names.append(request.url.fileName());
        return names;
    };
    sent();
    player.loadPageNo(10);
    EXPECT_EQ(sent(), QStringList(u"p10.png"_s));
    time.advance(http.latency);
    EXPECT_EQ(sent(), QStringList(u"p8.png"_s));
    player.loadPageNo(11); // page 8 gives way, and isn't needed any more
    EXPECT_EQ(sent(), QStringList(u"p11.png"_s));
    time.advance(http.latency);
    EXPECT_EQ(sent(), QStringList(u"p9.png"_s));
    player.loadPageNo(9); // it is on its way
    EXPECT_EQ(sent(), QStringList());
    time.advance(http.latency);
    EXPECT_EQ(loaded(), (QList<int>{9, 10, 11}));
}

// The line brings ten kilobytes a second, and each page has 200.
TEST_F(Document, showsALatecomerThePageOfTheClassWithoutWaitingForTheFirstOne)
{
    put(20, {60, 80});
    for (int page = 1; page <= 20; ++page)
        files[u"http://h.test/p%1.png"_s.arg(page)] += QByteArray(200'000, '\0');
    http.perSecond = 10'000;
    Lifetime board;
    player.on<pages::PlayerLoadComplete>(board, [this] { player.loadPageNo(10); });
    player.loadXml(u"http://h.test/d.xml"_s);
    time.advance(23s);
    EXPECT_EQ(loaded(), QList<int>{10});
    EXPECT_EQ(asked, (QStringList{u"d.xml"_s, u"p1.png"_s, u"p10.png"_s, u"p9.png"_s}));

    SparkContentPlayer other(settings);
    asked.clear();
    other.loadXml(u"http://h.test/d.xml"_s);
    time.advance(22s);
    EXPECT_FALSE(other.isPageLoading(1));
    EXPECT_EQ(asked.count(u"p1.png"_s), 1) << "what came to measure it is kept";
}

// Pictures of cameras share the line, and tear the voices.
TEST_F(Document, saysThatPeopleWaitForAPageThatComesSlowly)
{
    QList<bool> awaited;
    player.on<ContentAwaited>(life, [&](const ContentAwaited& event) { awaited.append(event.isAwaited); });
    put(20, {60, 80});
    for (int page = 1; page <= 20; ++page)
        files[u"http://h.test/p%1.png"_s.arg(page)] += QByteArray(200'000, '\0');
    open();
    EXPECT_EQ(awaited, QList<bool>());
    http.perSecond = 10'000;
    asked.clear();
    player.loadPageNo(10);
    time.advance(3s);
    EXPECT_EQ(awaited, QList<bool>{true});
    time.advance(5min);
    EXPECT_EQ(awaited, (QList<bool>{true, false}));
    EXPECT_EQ(asked, (QStringList{u"p10.png"_s, u"p9.png"_s, u"p11.png"_s})) << "and no more on such a line";

    silent = {u"p12.png"_s};
    player.loadPageNo(12);
    time.advance(10s);
    EXPECT_EQ(awaited.size(), 2) << "a host that is silent needs no line";
}

TEST_F(Document, asksAgainForAPageWhoseConnectionBreaksLate)
{
    put(1, {60, 80});
    files[u"http://h.test/p1.png"_s] += QByteArray(1'000'000, ' ');
    http.perSecond = 20'000;
    http.answer = [whole = http.answer, isFirst = true](const HttpRequest& request) mutable {
        auto reply = whole(request);
        if (reply && request.url.fileName() == u"p1.png" && std::exchange(isFirst, false))
            *reply = {HttpReply::NoAnswer, 200, {}, reply->body.first(900'000)};
        return reply;
    };
    open();
    time.advance(100s);
    EXPECT_EQ(events.back(), u"complete"_s);
    EXPECT_EQ(asked.count(u"p1.png"_s), 2);
}

TEST_F(Document, asksTenTimesForAPageAndGoesOnAskingWithGrowingPauses)
{
    put(3, {60, 80});
    const QByteArray page = std::exchange(files[u"http://h.test/p2.png"_s], {});
    files.erase(u"http://h.test/p2.png"_s);
    open();
    EXPECT_EQ(asked.count(u"p2.png"_s), 10);
    EXPECT_EQ(events.count(u"Slide HTTP Error_2"_s), 9);
    EXPECT_EQ(loaded(), (QList<int>{1, 3})) << "nobody waits for it";
    EXPECT_FALSE(player.isPageMissing());
    player.loadPageNo(2);
    EXPECT_TRUE(player.isPageLoading(2)) << "tried at once when somebody wants to see it";
    time.advance(1s);
    EXPECT_TRUE(player.isPageMissing());

    asked.clear();
    events.clear();
    time.advance(1min);
    EXPECT_GE(asked.size(), 4);
    EXPECT_LE(asked.size(), 6);
    EXPECT_EQ(events, QStringList()) << "it has been told";
    EXPECT_TRUE(player.isPageMissing());
    files[u"http://h.test/p2.png"_s] = page;
    time.advance(1min);
    EXPECT_FALSE(player.isPageMissing());
    EXPECT_EQ(loaded(), (QList<int>{1, 2, 3}));
    asked.clear();
    time.advance(10min);
    EXPECT_EQ(asked, QStringList());
}

TEST_F(Document, doesNotFetchAgainWhatNobodyCanRead)
{
    put(3, {60, 80});
    files[u"http://h.test/p2.png"_s] = QByteArray(100, 'x');
    open();
    player.loadPageNo(2);
    time.advance(1s);
    EXPECT_TRUE(player.isPageMissing());
    EXPECT_EQ(loaded(), (QList<int>{1, 3}));
    asked.clear();
    time.advance(10min);
    EXPECT_EQ(asked, QStringList());

    files[u"http://h.test/p1.png"_s] = QByteArray(100, 'x');
    SparkContentPlayer other(settings);
    other.loadXml(u"http://h.test/d.xml"_s);
    time.advance(10min);
    EXPECT_TRUE(other.hasFailed());
    EXPECT_EQ(asked, (QStringList{u"d.xml"_s, u"p1.png"_s}));
}

TEST_F(Document, triesAgainAtOnceWhenTheUserWantsIt)
{
    put(2, {60, 80});
    files.erase(u"http://h.test/p2.png"_s);
    open();
    player.loadPageNo(2);
    time.advance(1min);
    put(2, {60, 80});
    player.loadAgain();
    time.advance(1s);
    EXPECT_EQ(loaded(), (QList<int>{1, 2}));
}

// The first page was on its way again by itself, and its first bytes come right after.
TEST_F(Document, hasEachPageOnceAlsoWhenTheUserTriesAgainMeanwhile)
{
    put(2, {60, 80});
    const QByteArray page = files[u"http://h.test/p1.png"_s] + QByteArray(20'000, '\0');
    files.erase(u"http://h.test/p1.png"_s);
    open();
    ASSERT_TRUE(player.hasFailed());
    files[u"http://h.test/p1.png"_s] = page;
    http.perSecond = 10'000;
    asked.clear();
    while (!asked.contains(u"p1.png"_s))
        time.advance(1ms);
    time.advance(999ms);
    ASSERT_TRUE(player.hasFailed());
    player.loadAgain();
    time.advance(10s);
    EXPECT_EQ(player.getTotalSlides(), 2);
    EXPECT_EQ(events.count(u"complete"_s), 1);
}

TEST_F(Document, mayHaveItsPagesInSeveralLists)
{
    put(3, {60, 80});
    files[u"http://h.test/d.xml"_s].replace("</slide><slide>", "</slide></slides><slides><slide>");
    open();
    EXPECT_EQ(player.getTotalSlides(), 3);
}

TEST_F(Document, hasNoMorePagesThanAnybodyCouldRead)
{
    put(1, {60, 80});
    QByteArray& list = files[u"http://h.test/d.xml"_s];
    const QByteArray page = "<slide><fileurl>http://h.test/p1.png</fileurl></slide>";
    list.replace(page, page.repeated(30'000));
    open();
    EXPECT_EQ(player.getTotalSlides(), 5000);
    list.replace(page, page.repeated(20));
    open();
    EXPECT_TRUE(player.hasFailed());
}

TEST(PageBar, knowsWhichButtonsMakeSense)
{
    const struct
    {
        int page, pages;
        bool back, on;
    } rows[] = {{1, 1, false, false},
                {1, 10, false, true},
                {5, 10, true, true},
                {10, 10, true, false},
                {12, 10, true, false}};
    ButtonContainerComp bar;
    for (const auto& row : rows) {
        bar.setPage(row.page, row.pages);
        EXPECT_EQ(bar.canGoBack(), row.back) << row.page;
        EXPECT_EQ(bar.canGoOn(), row.on) << row.page;
    }
    EXPECT_EQ(bar.getCurrentPage(), 10);
}

TEST(PageBar, zoomsByQuarters)
{
    const struct
    {
        double from, smaller, larger;
    } rows[] = {{1, 0.75, 1.25}, {0.87, 0.75, 1}, {0.3, 0.25, 0.5}, {4.2, 4, 4.25}};
    for (const auto& row : rows) {
        ButtonContainerComp bar;
        bar.setZoomValue(row.from);
        bar.zoomInBtn();
        EXPECT_DOUBLE_EQ(bar.getZoomValue(), row.smaller);
        bar.setZoomValue(row.from);
        bar.zoomOutBtn();
        EXPECT_DOUBLE_EQ(bar.getZoomValue(), row.larger);
    }
    ButtonContainerComp bar;
    bar.setZoomValue(0.9); // fitted to a board of that width
    bar.zoomOutBtn();
    bar.zoomOutBtn();
    EXPECT_EQ(bar.zoomText(), u"125%"_s);
}
