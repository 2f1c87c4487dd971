/*
 * Drives a whole recorded board through PastBoard and checks that what it shows follows from the
 * moment in the recording, not from the way there. One test compares a board that is played with
 * one that jumps about, on random records. The others use short tabs to pin down the ground, the
 * content held from before, the scrolling and the pointers. Going back always means opening the
 * tab again and replaying it, so each state must be rebuilt from the records alone.
 */
#include "tests/recording/board/randomclass.h"
#include "tests/recording/board/served.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

TEST(RecordedBoard, showsTheSameWhetherPlayedOrJumpedTo)
{
    constexpr int length = 60'000;
    const std::pair<QByteArray, int> tabs[] = {
        {"<t>", 0}, {"<t src=\"http://h/deck.xml\" tt=\"ppt\" scl=\"\" sn=\"1\">", 3}};
    for (const auto& [tab, slides] : tabs) {
        RandomClass people(7, slides);
        const QByteArray records = tab + people.records(3000, length) + "</t>";
        PastBoard played(records, "cType=\"true\""), jumped(records, "cType=\"true\"");
        const Served served(played, deck), servedToo(jumped, deck);
        int now = 0;
        for (int i = 0; i < 15; ++i) {
            // The records are 20 ms apart, so the played board gets them about one at a time,
            // while the jumped one gets them in large portions.
            for (const int moment = now + people.upTo(1500); now < moment; now += 20)
                played.goTo(now);
            played.goTo(now);
            jumped.goBackTo(people.upTo(length));
            // goTo only adds records and cannot take them back. The random moment may be anywhere
            // in the 60 seconds, so if it lies beyond now, the board has to start over.
            if (jumped.now <= now)
                jumped.goTo(now);
            else
                jumped.goBackTo(now);
            // Gives both boards the same time to finish what they put off or fetch, before they
            // are compared.
            played.host.time.advance(1s);
            jumped.host.time.advance(1s);
            ASSERT_EQ(played.board->describe(), jumped.board->describe()) << now;
            ASSERT_EQ(display::toImage(*played.canvas(), 0.5), display::toImage(*jumped.canvas(), 0.5))
                << now;
            ASSERT_EQ(played.board->scrollPosition(), jumped.board->scrollPosition()) << now;
        }
    }
}

TEST(RecordedBoard, hasTheGroundThatTheClassGaveIt)
{
    // Colours are numbers with blue in the lowest byte: 255 is blue and 16711680, or 0xFF0000, is
    // red. A change without a colour gives black. The grid needs "true" in small letters, so
    // "TRUE" at 3 ms switches it off.
    PastBoard past(
        R"(<t c="255"><s s="cc" c="16711680" t="1"/><s s="g" h="true" t="2"/><s s="g" h="TRUE" t="3"/>
        <s s="cc" t="4"/></t>)");
    const auto ground = [&past] { return display::toImage(*past.canvas()).pixelColor(3, 3); };
    const auto hasGrid = [&past] {
        return !past.canvas()->childAt(0)->child(u"gridSprite"_s)->drawing().empty();
    };
    past.goTo(0);
    EXPECT_EQ(ground(), QColor(Qt::blue));
    past.goTo(2);
    EXPECT_EQ(ground(), QColor(Qt::red));
    EXPECT_TRUE(hasGrid());
    past.goTo(4);
    EXPECT_FALSE(hasGrid());
    EXPECT_EQ(ground(), QColor(Qt::black));
}

TEST(RecordedBoard, beginsWithWhatTheTabHeld)
{
    PastBoard past(R"(<t c="" pc="before"><s s="ellipse" n="b" t="1"/></t>)");
    // The document is put in place after the constructor has already opened the tab, so it only
    // takes effect when goBackTo opens the tab again. Its shapes count at once, whatever their own
    // times say: c shows at 1 ms although it bears 5.
    past.playback.documents[u"before"_s] = *XmlNode::read(
        R"(<r><s s="rectangle" n="a"/><s s="p" n="7" sx="5" sy="5"/><s s="fh" a="f" n="x"/>
        <s s="group" n="G" t="9"/><s s="line" n="c" g="G" cx="1500" t="5"/></r>)"); // the group was moved
    past.board->viewChanged(0, 0, 800, 600);
    past.goBackTo(1);
    EXPECT_EQ(past.shapes(), QStringList({u"a"_s, u"G"_s, u"b"_s}));
    EXPECT_TRUE(past.shape(u"G"_s)->child(u"c"_s));
    EXPECT_EQ(past.board->scrollPosition(), QPointF()); // nobody draws it now
    EXPECT_EQ(display::toImage(*past.canvas()).pixelColor(900, 900), QColor(Qt::white));
}

TEST(RecordedBoard, followsWhatHappens)
{
    PastBoard past(
        R"(<t><s s="line" n="a" cx="900" cy="100" t="1"/><s s="line" n="b" cx="850" cy="1590" t="2"/>
        <s s="line" n="c" cx="100" cy="1500" t="3"/><s s="line" n="d" cx="30" cy="30" d="1" t="4"/>
        <s s="scrl" sld="1" sx="0" sy="0" t="5"/>
        <s s="line" n="e" g="n" cx="900" cy="1500" t="6"/><s s="line" n="f" g="G" cx="30" cy="30" t="7"/>
        <s s="fh" n="h" a="f" g="G" sx="30" sy="1500" t="8"/></t>)"); // the fifth is for pages
    past.board->viewChanged(0, 0, 800, 600);
    // The numbers fit a corner placed 50 before a point that lies out of view, kept within 0 to
    // 800 across and 0 to 1000 down. At 3 ms x = 100 gives 50, and y = 1500 is already in view.
    // The removal at 4 and the line in group G at 7 move nothing, while the stroke begun at 8
    // does: 30 - 50 is held at 0.
    const std::pair<int, QPointF> expected[] = {{1, {800, 0}},    {2, {800, 1000}}, {3, {50, 1000}},
                                                {4, {50, 1000}},  {5, {50, 1000}},  {6, {800, 1000}},
                                                {7, {800, 1000}}, {8, {0, 1000}}};
    for (const auto& [time, corner] : expected) {
        past.goTo(time);
        EXPECT_EQ(past.board->scrollPosition(), corner) << time;
    }
    past.goBackTo(0);
    EXPECT_EQ(past.board->scrollPosition(), QPointF());
}

TEST(RecordedPointers, followTheRecordingsTime)
{
    PastBoard past(
        R"(<t><s s="p" n="7" sx="10" sy="10" fc="255" t="0"/><s s="p" n="7" sx="40" sy="50" un="Ana" t="100"/>
        <s s="p" n="7" sx="-10" sy="-10" t="200"/><s s="p" n="7" sx="-1" sy="-1" t="600"/></t>)");
    // The layer is fetched once and used even after goBackTo, so opening the tab again must keep
    // this node.
    const display::NodePtr layer = past.canvas()->childAt(past.canvas()->childCount() - 1);
    const auto arrow = [&] { return layer->childAt(0); };
    const auto rings = [&] { return layer->child(u"sprPointerClick"_s); };
    past.goTo(0);
    EXPECT_FALSE(arrow()->isVisible());
    past.goTo(100);
    EXPECT_TRUE(arrow()->isVisible());
    EXPECT_EQ(arrow()->position(), QPointF(40, 50));
    EXPECT_TRUE(arrow()->describe().contains(u"Ana"_s));
    // The record at 200 ms with -10, -10 is a click, not a place. Its rings are still absent at
    // 260 and gone again by 500.
    past.goTo(260);
    EXPECT_TRUE(rings()->drawing().empty());
    past.goTo(270);
    const QString first = rings()->describe();
    past.goTo(280); // a moment in which the ring has not changed
    EXPECT_EQ(rings()->describe(), first);
    past.goTo(400);
    EXPECT_NE(rings()->describe(), first);
    past.goTo(500);
    EXPECT_TRUE(rings()->drawing().empty());
    // Coordinates of -1, -1 take the pointer away.
    past.goTo(600);
    EXPECT_FALSE(arrow()->isVisible());
    // The host's time is never advanced here, so the rings must be worked out from the recording's
    // time for this to match.
    past.goBackTo(270);
    EXPECT_EQ(rings()->describe(), first);
}

} // namespace
