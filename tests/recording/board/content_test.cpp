#include "recording/board/content/contentplayer.h"
#include "tests/recording/board/served.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;

namespace {

constexpr auto pages = R"(<p><slides><slide><fileurl>http://h/1.jpg</fileurl></slide>
    <slide><fileurl>http://h/2.jpg</fileurl></slide><slide><fileurl>http://h/3.jpg</fileurl></slide></slides></p>)";

QColor middle(const PastBoard& past) { return display::toImage(*past.canvas(), 0.1).pixelColor(30, 20); }

const QByteArray slides =
    R"(<t l="Water" src="http://h/deck.xml" tt="ppt" scl="" pptw="600" ppth="450" sn="1">
    <s s="rectangle" n="1_1_1" rcx=".9" rcy=".9" t="1"/><s s="slideChange" sn="2" t="10"/>
    <s s="ellipse" n="1_2_2" rcx=".9" rcy=".9" t="11"/><s s="slideChange" sn="9" t="20"/>
    <s s="slideChange" sn="0" t="30"/></t>)";

TEST(RecordedSlides, holdTheClockUntilTheyShow)
{
    PastBoard past(slides, "cType=\"true\"");
    Served served(past, deck);
    past.gate.setWanted(true);
    past.goTo(1);
    EXPECT_FALSE(past.gate.runs());
    past.host.time.advance(1s);
    EXPECT_TRUE(past.gate.runs());
    EXPECT_EQ(middle(past), QColor(Qt::green));
    EXPECT_EQ(past.shapes(), QStringList({u"1_1_1"_s}));

    past.goTo(11); // the shapes come with their slide
    EXPECT_FALSE(past.gate.runs());
    EXPECT_EQ(past.shapes(), QStringList({u"1_1_1"_s}));
    past.host.time.advance(1s);
    EXPECT_TRUE(past.gate.runs());
    EXPECT_EQ(middle(past), QColor(Qt::blue));
    EXPECT_EQ(past.shapes(), QStringList({u"1_2_2"_s}));

    past.goTo(20); // there is no such slide
    past.host.time.advance(1s);
    EXPECT_TRUE(past.gate.runs());
    EXPECT_EQ(middle(past), QColor(Qt::blue));

    past.goBackTo(5); // the document is still known
    past.host.time.advance(1s);
    EXPECT_EQ(middle(past), QColor(Qt::green));
    past.goTo(20); // without the slide before it
    past.host.time.advance(1s);
    EXPECT_EQ(middle(past), QColor(Qt::blue));
    EXPECT_EQ(served.asked.count(u"/deck.xml"_s), 1);
}

TEST(RecordedSlides, goOnWithoutThoseThatAreMissing)
{
    PastBoard past(slides, "cType=\"true\"");
    Served served(past, deck);
    served.missing = {u"slide2"_s};
    past.gate.setWanted(true);
    past.goTo(1);
    past.host.time.advance(1s);
    EXPECT_TRUE(past.gate.runs());
    EXPECT_TRUE(past.board->problem().contains(u"'Water' can't be displayed"_s));
    past.goTo(10);
    past.host.time.advance(1s);
    EXPECT_EQ(past.board->problem(), QString());

    for (const bool isSilent : {false, true}) {
        PastBoard other(slides, "cType=\"true\"");
        Served nowhere(other, deck);
        nowhere.missing = {u"deck"_s};
        nowhere.isSilent = isSilent;
        other.gate.setWanted(true);
        other.goTo(1);
        EXPECT_FALSE(other.gate.runs());
        other.host.time.advance(1min);
        EXPECT_TRUE(other.gate.runs());
        EXPECT_NE(other.board->problem(), QString());
        nowhere.missing.clear();
        nowhere.isSilent = false;
        other.goBackTo(1); // it may have come meanwhile
        other.host.time.advance(1s);
        EXPECT_EQ(other.board->problem(), QString());
        EXPECT_EQ(middle(other), QColor(Qt::green));
    }
}

TEST(RecordedSlides, showWhatWasDrawnOnThoseThatAreMissing)
{
    for (const char* document : {"<p><slides/></p>", "no slides"}) {
        PastBoard past(slides, "cType=\"true\"");
        const Served served(past, document);
        for (const auto& [time, shape] : {std::pair(1, u"1_1_1"_s), std::pair(11, u"1_2_2"_s)}) {
            past.goTo(time);
            past.host.time.advance(1s);
            EXPECT_EQ(past.shapes(), QStringList({shape})) << document << time;
        }
        EXPECT_TRUE(past.board->problem().contains(u"'Water' can't be displayed"_s)) << document;
    }
}

TEST(RecordedSlides, keepNobodyWaitingForLong)
{
    PastBoard past(slides, "cType=\"true\"");
    Served served(past, deck);
    past.gate.setWanted(true);
    past.goTo(1);
    past.host.time.advance(1s);
    served.isSilent = true;
    past.goTo(10);
    past.host.time.advance(9s);
    EXPECT_FALSE(past.gate.runs());
    past.host.time.advance(2s);
    EXPECT_TRUE(past.gate.runs());
    EXPECT_TRUE(past.board->problem().startsWith(u"This takes longer"_s));
    {
        const auto hold = past.gate.hold(recording::ReadinessGate::Connection);
        EXPECT_EQ(past.board->problem(), QString()) << "the class doesn't go on meanwhile";
    }
    EXPECT_TRUE(past.board->problem().startsWith(u"This takes longer"_s));
    past.goTo(30); // the next one is not waited for again
    EXPECT_TRUE(past.gate.runs());

    served.isSilent = false;
    past.goBackTo(10);
    EXPECT_TRUE(past.gate.runs());
    past.host.time.advance(1s);
    EXPECT_EQ(past.board->problem(), QString());
    past.goTo(30);
    EXPECT_FALSE(past.gate.runs());
}

TEST(RecordedSlides, areNeverLargerThanAnyScreen)
{
    PastBoard past(R"(<t src="h/deck" tt="ppt" scl="" pptw="2000000000" ppth="-5"/>)", "cType=\"true\"");
    past.goTo(0);
    EXPECT_EQ(past.board->contentSize(), QSizeF(720, 540));
}

// The address was safe when the class took place; where the file lies now, nobody answers safely.
TEST(RecordedSlides, areFetchedFromWhereTheyHaveMoved)
{
    PastBoard past(R"(<t src="https://cloud/b/x/deck.xml" tt="ppt" scl=""/>)", "cType=\"true\"");
    past.host.settings.set(u"storageHost"_s, u"cloud"_s);
    past.host.settings.set(u"storageBuckets"_s, u"a=http://other b=http://moved"_s);
    past.openAnew();
    const Served served(past, deck);
    past.goTo(0);
    past.host.time.advance(1s);
    ASSERT_EQ(past.host.http.requests.size(), 2u);
    EXPECT_EQ(past.host.http.requests[0].url.toString(), u"http://moved/deck.xml"_s);
    EXPECT_EQ(past.host.http.requests[1].url.toString(), u"http://moved/deck-slide1_960,720.jpg"_s);
}

// It was shown to the class while it was being converted. That is long over.
TEST(RecordedSlides, areReadAtOnceWhateverTheirAddressSays)
{
    PastBoard past(R"(<t src="http://h/playerlocal/77/x/deck.xml" tt="ppt" scl=""/>)", "cType=\"true\"");
    const Served served(past, deck);
    past.goTo(0);
    past.host.time.advance(1s);
    ASSERT_EQ(past.host.http.requests.size(), 2u);
    EXPECT_EQ(past.host.http.requests[0].url.path(), u"/playerlocal/77/x/deck.xml"_s);
    EXPECT_EQ(past.host.http.requests[1].url.path(), u"/playerlocal/77/x/deck-slide1_960,720.jpg"_s);
}

TEST(RecordedSlides, fillTheScreen)
{
    PastBoard past(slides, "cType=\"true\"");
    Served served(past, deck);
    past.board->viewChanged(0, 0, 1200, 1000);
    past.goTo(1);
    past.host.time.advance(1s);
    EXPECT_EQ(past.board->contentSize(), QSizeF(1200, 900));
    EXPECT_EQ(past.canvas()->position(), QPointF(0, 50));
    EXPECT_EQ(past.shape(u"1_1_1"_s)->position(), QPointF(540, 405)); // on the slide
}

const QByteArray document = R"(<t src="http://h/pages.xml" tt="pdf"><s s="scrl" sld="2" sr="90" sy="0" t="1"/>
    <s s="scrl" sld="-1" zv="3" t="2"/><s s="scrl" sld="9" zv="0.5" sr="270" t="3"/><s s="scrl" sld="1" t="4"/></t>)";

TEST(RecordedPages, followTheClass)
{
    PastBoard past(document);
    Served served(past, pages);
    past.board->viewChanged(0, 0, 800, 500);
    past.gate.setWanted(true);
    past.goTo(0);
    EXPECT_FALSE(past.gate.runs());
    past.host.time.advance(1s);
    EXPECT_TRUE(past.gate.runs());
    constexpr double stride = 1.2 * 450 + 8, length = 3 * stride - 8;
    constexpr double rise = 1.2 * (600 - 450) / 2; // of turned pages, which get as much room above and below
    EXPECT_EQ(past.board->contentSize(), QSizeF(1600, length));
    EXPECT_EQ(past.board->scrollPosition(), QPointF(400, 0)); // the middle

    const display::NodePtr column = past.canvas()->childAt(0)->childAt(1);
    const auto angles = [&] {
        return std::array{column->child(u"cont_1"_s)->rotation(), column->child(u"cont_2"_s)->rotation(),
                          column->child(u"cont_3"_s)->rotation()};
    };
    past.goTo(2);
    EXPECT_EQ(past.board->scrollPosition(), QPointF(400, stride));
    EXPECT_THAT(angles(), testing::Each(90)) << "as everybody saw them";
    EXPECT_EQ(column->position(), QPointF(440, 0));
    past.goTo(3); // beyond the last page is the last
    EXPECT_EQ(past.board->contentSize(), QSizeF(800, (length + 2 * rise) / 2));
    EXPECT_THAT(angles(), testing::Each(270));
    past.goTo(4);
    EXPECT_EQ(past.board->scrollPosition(), QPointF(400, 0));
    EXPECT_THAT(angles(), testing::Each(270)) << "scrolling turns none";
    past.goBackTo(1);
    EXPECT_EQ(past.board->scrollPosition(), QPointF(400, stride));
    EXPECT_THAT(angles(), testing::Each(90));
    past.board->viewChanged(0, 0, 360, 500); // a page fits
    EXPECT_EQ(past.board->contentSize(), QSizeF(800, (length + 2 * rise) / 2));
    past.goBackTo(0);
    EXPECT_THAT(angles(), testing::Each(0));
}

TEST(RecordedPages, showAllOfAScanThatTheClassHasTurned)
{
    PastBoard past(R"(<t src="http://h/pages.xml" tt="pdf"><s s="scrl" sld="1" sr="90" sy="0" t="1"/>
        <s s="rectangle" n="a" cx="800" cy="-40" w="20" h="10" t="2"/>
        <s s="scrl" sld="3" sr="90" sy="0" t="3"/></t>)",
                   "et=\"100000\" iz=\"true\"");
    Served served(past, pages);
    past.board->viewChanged(0, 0, 800, 500);
    const auto boxOf = [&](int page) {
        const display::NodePtr column = past.canvas()->childAt(0)->childAt(1);
        const display::NodePtr sheet = column->child(u"cont_"_s + QString::number(page));
        return past.canvas()->transform().mapRect(column->transform().mapRect(sheet->extent()));
    };
    for (const auto& [moment, page] : {std::pair(1, 1), {2, 1}, {3, 3}}) {
        past.goTo(moment);
        past.host.time.advance(1s);
        EXPECT_NEAR(boxOf(page).height(), 680, 5);
        EXPECT_NEAR(boxOf(page).top(), past.board->scrollPosition().y(), 3) << moment;
        EXPECT_LE(boxOf(page).bottom(), past.board->contentSize().height() + 3) << moment;
    }
}

TEST(RecordedPages, staysWithItsLineWhenTheTabletIsTurned)
{
    PastBoard past(R"(<t src="http://h/pages.xml" tt="pdf"/>)", "et=\"100000\" iz=\"true\"");
    const QByteArray page = "<slide><fileurl>http://h/1.jpg</fileurl></slide>";
    Served served(past, "<p><slides>" + page.repeated(20) + "</slides></p>");
    past.board->viewChanged(0, 0, 1000, 600);
    past.goTo(0);
    past.host.time.advance(1s);
    const double length = past.board->contentSize().height();
    past.board->viewChanged(0, length * 11 / 20, 1000, 600); // to page 12
    for (const QSizeF& size : {QSizeF(400, 900), QSizeF(700, 900), QSizeF(1000, 600)}) {
        const QPointF at = past.board->scrollPosition();
        past.board->viewChanged(at.x(), at.y(), size.width(), size.height());
        EXPECT_NEAR(past.board->scrollPosition().y() / past.board->contentSize().height(), 11. / 20, 0.001);
    }
}

TEST(RecordedPages, stayInTheMiddleWhenThereIsMoreRoomBesideThem)
{
    PastBoard past(document);
    Served served(past, pages);
    past.board->viewChanged(0, 0, 800, 500);
    past.goTo(0);
    past.host.time.advance(1s);
    for (const double width : {1200, 900, 800}) {
        const QPointF at = past.board->scrollPosition();
        past.board->viewChanged(at.x(), at.y(), width, 500);
        EXPECT_EQ(past.board->scrollPosition(), QPointF((1600 - width) / 2, 0));
    }
}

TEST(RecordedPages, areFoundAtOnce)
{
    PastBoard past(document);
    Served served(past, pages);
    past.board->viewChanged(0, 0, 800, 500);
    past.goTo(1); // nobody knows yet where the page lies
    past.host.time.advance(1s);
    EXPECT_EQ(past.board->scrollPosition(), QPointF(400, 1.2 * 450 + 8));

    PastBoard returned(R"(<t src="http://h/pages.xml" tt="pdf" pc="before"/>)");
    returned.playback.documents[u"before"_s] =
        *XmlNode::read(R"(<r><s s="scrl" sld="2" sr="90" sy="0"/></r>)");
    Served servedToo(returned, pages);
    returned.board->viewChanged(0, 0, 800, 500);
    returned.goBackTo(0);
    returned.host.time.advance(1s);
    EXPECT_EQ(returned.board->scrollPosition(), past.board->scrollPosition());
}

TEST(RecordedPages, letPeopleScrollWhileTheClassGoesOn)
{
    const QByteArray page = "<slide><fileurl>http://h/1.jpg</fileurl></slide>";
    const QByteArray twenty = "<p><slides>" + page.repeated(20) + "</slides></p>";
    PastBoard past(R"(<t src="http://h/pages.xml" tt="pdf"><s s="scrl" sld="12" t="1"/></t>)");
    Served served(past, twenty.constData());
    past.board->viewChanged(0, 0, 800, 500);
    past.gate.setWanted(true);
    past.goTo(0);
    past.host.time.advance(1s);
    served.isSilent = true;
    past.board->viewChanged(0, 19 * 548, 800, 500); // to the last page
    EXPECT_TRUE(past.gate.runs());
    EXPECT_TRUE(past.board->describe().contains(u"Loading...."_s));
    past.goTo(1); // now the class turns to another one
    EXPECT_FALSE(past.gate.runs());
}

TEST(RecordedPages, goOnWithoutThoseThatAreMissing)
{
    const std::pair<QString, QString> rows[] = {
        {u"pages"_s, u"This document"_s}, {u"1.jpg"_s, u"This document"_s}, {u"2.jpg"_s, u"Page 2"_s}};
    for (const auto& [missing, problem] : rows) {
        PastBoard past(document);
        Served served(past, pages);
        served.missing = {missing};
        past.board->viewChanged(0, 0, 800, 500);
        past.gate.setWanted(true);
        past.goTo(1);
        past.host.time.advance(1min);
        EXPECT_TRUE(past.gate.runs()) << missing.toStdString();
        EXPECT_TRUE(past.board->problem().startsWith(problem)) << past.board->problem().toStdString();
        EXPECT_FALSE(past.board->describe().contains(u"Loading...."_s)) << missing.toStdString();
    }
}

TEST(RecordedPages, areAsLargeAsWhenTheyWereDrawnOn)
{
    const std::pair<QSizeF, QSizeF> rows[] = {{{2000, 1000}, QSizeF(1390, 695) * 1.2},
                                              {{1400, 1000}, {1400, 1000}},
                                              {{800, 600}, {960, 720}},
                                              {{500, 700}, {500, 700}},
                                              {{1000, 2000}, QSizeF(695, 1390) * 1.2}};
    for (const auto& [first, page] : rows)
        EXPECT_EQ(recording::ContentPlayer::olderLayout(first).page, page);
}

} // namespace
