/*
 * Checks how older slide decks are read, stepped through and shown on the board, and how the
 * bridge to a slide film talks over a local channel. The deck tests call SlideDeck directly. The
 * board tests build a PastBoard, let Served answer its requests from the same olderDeck, and then
 * look at pixels, slide controls and requests. The host's time stands still until it is advanced,
 * so a jump that needs a download is followed by an advance before its picture is examined.
 */
#include "recording/board/content/slidedeck.h"
#include "recording/board/content/slidemoviebridge.h"
#include "tests/recording/board/served.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

// One has clicked steps at frames 1 and 9 and an animation at 20 without onclick. Two has onclick
// on the list but false on the animation in it. Three names a film instead of a picture. The board
// tests use this deck too, so a change here reaches them.
constexpr auto olderDeck = R"(<p><slides>
    <slide index="1"><width>0</width><height>600</height><a><title> One </title></a><fileurl>http://h/slide1.jpg</fileurl>
        <animations><animation frame="1" onclick="true"/><animation frame="9" onclick="true"/><animation frame="20"/></animations></slide>
    <slide id="2"><title>Two</title><fileurl>http://h/slide2.jpg</fileurl>
        <animations frame="3" onclick="true"><animation frame="1" onclick="false"/></animations></slide>
    <slide id="3"><title>Three</title><fileurl>http://h/three.swf</fileurl></slide></slides></p>)";

TEST(SlideDeck, readsTheStepsOfEachSlide)
{
    const auto deck = SlideDeck::read(olderDeck);
    ASSERT_TRUE(deck);
    // A width of 0 counts as not given and becomes 720, while the height of 600 is taken as it
    // stands.
    EXPECT_EQ(deck->size, QSizeF(720, 600));
    ASSERT_EQ(deck->slides.size(), 3u);
    EXPECT_EQ(deck->slides[0].id, 1);
    EXPECT_EQ(deck->slides[0].title, u"One"_s);
    // Only an animation with onclick="true" is a step, so frame 20 is left out.
    EXPECT_EQ(deck->slides[0].steps, std::vector({1, 9}));
    EXPECT_FALSE(deck->slides[0].playsAtOnce);
    // The onclick on the list makes no step, as the animation inside says false.
    EXPECT_EQ(deck->slides[1].steps, std::vector<int>());
    EXPECT_TRUE(deck->slides[1].playsAtOnce);
    // Broken XML and a deck without slides both give no deck, so a caller must test the result
    // before using it.
    EXPECT_FALSE(SlideDeck::read("<p>"));
    EXPECT_FALSE(SlideDeck::read("<p><slides/></p>"));
    const auto endless = SlideDeck::read(
        R"(<p><slides><slide><animations><animation frame="9e99" onclick="true"/></animations></slide></slides></p>)");
    // 9e99 is far beyond an int, and the frame must still come out positive instead of wrapping
    // round.
    EXPECT_GT(endless->frameOf({0, 1}), 0);
}

TEST(SlideDeck, knowsWhereAnActionLeads)
{
    const auto deck = *SlideDeck::read(olderDeck);
    // Each row holds the place that is left, the number of steps there according to the action,
    // the way, and the place expected. Going on from {1, 1} with 3 steps leads to {1, 2}, although
    // the deck has no steps for that slide: the action's number counts. Going back from {1, 0}
    // leads to {0, 2}, and that 2 can only come from the deck. Slides outside the deck, such as
    // INT_MAX and -9, end at the last or the first one.
    const std::pair<SlideDeck::Action, SlideDeck::Place> rows[] = {
        {{{0, 0}, 2, u"n"_s}, {0, 1}},  {{{0, 2}, 2, u"n"_s}, {1, 0}}, {{{2, 0}, 0, u"n"_s}, {2, 0}},
        {{{1, 0}, 0, u"p"_s}, {0, 2}},  {{{0, 1}, 2, u"p"_s}, {0, 0}}, {{{0, 0}, 2, u"p"_s}, {0, 0}},
        {{{1, 5}, 9, u"c"_s}, {1, 0}},  {{{1, 1}, 3, u"n"_s}, {1, 2}}, {{{INT_MAX, 0}, 0, u"n"_s}, {2, 0}},
        {{{-9, -9}, 0, u"c"_s}, {0, 0}}};
    for (const auto& [action, place] : rows) {
        EXPECT_EQ(deck.after(action), place)
            << action.from.slide << ' ' << action.from.step << ' ' << action.way.toStdString();
    }
}

// The first change leaves slide 0 at step 2 of 2 with "n", so slide 1 shows from 10 ms. The second
// names slide 2 with "c" and shows that slide itself from 20 ms.
const QByteArray slides = R"(<t l="Water" src="http://h/deck.xml" tt="ppt" scl="" >
    <s s="slideChange" sn="0" an="2" ac="2" nt="n" t="10"/><s s="slideChange" sn="2" nt="c" t="20"/></t>)";

TEST(OlderSlides, followWhatSomebodyDid)
{
    PastBoard past(slides, "cType=\"false\"");
    Served served(past, olderDeck);
    past.gate.setWanted(true);
    const auto middle = [&past] { return display::toImage(*past.canvas(), 0.1).pixelColor(30, 20); };
    past.goTo(0);
    // Playing has to wait for the picture, which can only arrive once the host's time moves.
    EXPECT_FALSE(past.gate.runs());
    past.host.time.advance(1s);
    EXPECT_TRUE(past.gate.runs());
    EXPECT_EQ(middle(), QColor(Qt::red));
    past.goTo(10);
    past.host.time.advance(1s);
    EXPECT_EQ(middle(), QColor(Qt::green));

    // A slide that is a program is not even fetched: only its title shows.
    past.goTo(20);
    past.host.time.advance(1s);
    EXPECT_TRUE(past.gate.runs());
    EXPECT_EQ(past.board->problem(), QString());
    EXPECT_TRUE(past.board->describe().contains(u"Three"_s));
    EXPECT_FALSE(served.asked.contains(u"/three.swf"_s));

    past.goBackTo(0); // a slide that was there is kept
    past.host.time.advance(1s);
    EXPECT_EQ(middle(), QColor(Qt::red));
    // Going back opens the board again and replays its records, yet the picture is not requested a
    // second time.
    EXPECT_EQ(served.asked.count(u"/slide1.jpg"_s), 1);
}

TEST(OlderSlides, goWherePeopleWantUntilTheClassDoesSomething)
{
    PastBoard past(slides, "cType=\"false\"");
    Served served(past, olderDeck);
    past.gate.setWanted(true);
    const auto turn = [&past](const char* button) {
        // The method is looked up by its name at run time, so renaming it breaks no build, only
        // the expectations below.
        QMetaObject::invokeMethod(past.board->slideControls(), button);
        past.host.time.advance(1s);
        return past.board->slideControls()->property("place").toString();
    };
    const auto can = [&past](const char* what) {
        return past.board->slideControls()->property(what).toBool();
    };
    const auto middle = [&past] { return display::toImage(*past.canvas(), 0.1).pixelColor(30, 20); };
    past.goTo(0);
    past.host.time.advance(1s);
    EXPECT_FALSE(can("canGoBack"));
    EXPECT_EQ(turn("NextClickHandle"), u"2 / 3"_s) << "a picture has no steps to see";
    EXPECT_TRUE(can("canGoBack"));
    EXPECT_EQ(middle(), QColor(Qt::green));
    EXPECT_EQ(turn("NextClickHandle"), u"3 / 3"_s);
    EXPECT_FALSE(can("canGoOn"));
    // No record lies between 0 and 5 ms, so the viewer's own choice of slide stands. The change at
    // 10 ms then overrides it.
    past.goTo(5);
    EXPECT_TRUE(past.board->describe().contains(u"Three"_s)) << "nothing has happened in the class";
    past.goTo(10);
    past.host.time.advance(1s);
    EXPECT_EQ(middle(), QColor(Qt::green));
    EXPECT_EQ(turn("PreviousClickHandle"), u"1 / 3"_s);
    EXPECT_EQ(middle(), QColor(Qt::red));
    // Replaying from the start forgets that the viewer had turned back to the first slide.
    past.goBackTo(10);
    past.host.time.advance(1s);
    EXPECT_EQ(middle(), QColor(Qt::green));
}

TEST(OlderSlides, goOnWithoutThoseThatAreMissing)
{
    // Without the deck no slide is known at all, without slide1 just one picture fails. Either way
    // playing must go on within the minute, and the message names the tab by its l attribute.
    for (const QString& missing : {u"deck"_s, u"slide1"_s}) {
        PastBoard past(slides, "cType=\"false\"");
        Served served(past, olderDeck);
        served.missing = {missing};
        past.gate.setWanted(true);
        past.goTo(0);
        past.host.time.advance(1min);
        EXPECT_TRUE(past.gate.runs()) << missing.toStdString();
        EXPECT_TRUE(past.board->problem().contains(u"'Water' can't be displayed"_s));
        served.missing.clear();
        // Opening again asks anew for what failed, so the message goes once the file can be had.
        past.goBackTo(0);
        past.host.time.advance(1s);
        EXPECT_EQ(past.board->problem(), QString());
    }
}

TEST(OlderSlides, showWhatWasDrawnOnThoseThatAreMissing)
{
    PastBoard past(R"(<t src="http://h/deck.xml" tt="ppt" scl=""><s s="line" n="1_1_0" t="0"/>
        <s s="line" n="1_2_1" t="0"/><s s="slideChange" sn="0" an="0" ac="0" nt="n" t="10"/></t>)");
    Served served(past, olderDeck);
    served.missing = {u"deck"_s};
    // The last number in a shape's name is its slide, counted from 0. The change at 10 ms leads
    // from slide 0 to 1 without a deck, as the record itself says that there are no steps left.
    for (const auto& [time, shape] : {std::pair(0, u"1_1_0"_s), std::pair(10, u"1_2_1"_s)}) {
        past.goTo(time);
        past.host.time.advance(1s);
        EXPECT_EQ(past.shapes(), QStringList({shape})) << time;
    }
}

TEST(OlderSlides, areFetchedFromWhereTheyHaveMoved)
{
    PastBoard past(slides, "cType=\"false\"");
    past.host.settings.set(u"slideStorage"_s, u"x=http://other/ h=http://cloud/bucket/"_s);
    past.openAnew();
    const Served served(past, olderDeck);
    past.goTo(0);
    past.host.time.advance(1s);
    EXPECT_EQ(past.host.http.requests.back().url.toString(), u"http://cloud/bucket/slide1.jpg"_s);
}

TEST(SlideMovieBridge, tellsEverythingInTheAddress)
{
    PastBoard past("<t/>");
    LocalChannel channel(past.host.time);
    const PlayerSettings settings{past.host.time, past.host.http, past.worker, {{}, u"http://"_s}, {}};
    SlideMovieBridge bridge(settings, channel, u"http://base"_s);
    bridge.InitPlayer({.path = u"http://h/a.swf?x=1&sn=5"_s, .slide = 2, .size = {720, 540.5}});
    QString address = bridge.movieAddress();
    // The time is part of both channel names. It is replaced by NOW for the comparison and used
    // again below to reach the same channels.
    const QString now = QString::number(past.host.time.wallClock().toMSecsSinceEpoch());
    // The film's own query is kept, so its sn=5 stands before the sn=2 that the bridge adds.
    EXPECT_EQ(
        address.replace(now, u"NOW"_s),
        u"http://base/SlidePlayer?u=http://h/a.swf?x=1&sn=5&isPlay=false&sn=2&r=boardNOW2_7&s=slideNOW2_7"
        "&fn=1&wd=-1&ht=-1&swd=720&sht=540.5&scl=false"_s);
    QStringList commands;
    // Here the test plays the film: it listens on the slide channel and later speaks on the board
    // channel.
    const auto movie = channel.open(u"slide%1%2"_s.arg(now, u"2_7"_s),
                                    [&](const QString& command, const QVariantMap& fields) {
                                        commands.append(command + u' ' + fields[u"frame2move"_s].toString());
                                    });
    bridge.StartSlide(false, false, 7); // lost: the film has not said its first word
    past.host.time.settle();
    EXPECT_FALSE(bridge.isLoading());
    EXPECT_EQ(bridge.movieSize(), QSizeF(720, 540.5));
    bridge.NextAnimation(9, 1, false);
    past.host.time.settle();
    // The lost StartSlide is not sent later either. The first argument of NextAnimation arrives as
    // frame2move.
    EXPECT_EQ(commands, QStringList({u"NextAnimation 9"_s}));

    channel.send(u"board%1%2"_s.arg(now, u"2_7"_s), u"ShowHyperLinkToolTip"_s,
                 {{u"text"_s, u"To the sea"_s}});
    channel.send(u"board%1%2"_s.arg(now, u"2_7"_s), u"JumpToSlide"_s, {{u"slide"_s, u"4"_s}});
    past.host.time.settle();
    EXPECT_EQ(bridge.linkTip(), u"To the sea"_s);
    EXPECT_EQ(bridge.slideToJumpNo(), 4);
    channel.send(u"board%1%2"_s.arg(now, u"2_7"_s), u"HideHyperLinkToolTip"_s);
    past.host.time.settle();
    EXPECT_EQ(bridge.linkTip(), QString());
}

} // namespace
