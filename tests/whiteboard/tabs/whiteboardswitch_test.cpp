#include "practice/board/memoryclass.h"

#include "tests/support/otherhabits.h"
#include "whiteboard/tabs/whiteboardswitch.h"

#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;

namespace {

struct Tabs
{
    Tabs(practice::MemoryClass& all, const QString& userId)
        : host(all, userId), bar(host, all.time, [](const QString&) { return u"Whiteboard"_s; })
    {
        bar.on<TabClick>(life, [this] { clicks.append(bar.objSelectedTab.label); });
        bar.InitializeTabBar();
    }
    std::string describe() const
    {
        QString text;
        for (int i = 0; i < bar.tabCount(); ++i) {
            const TabItem& tab = bar.arrMasterCollection.at(i);
            text += QString::number(tab.uniqueId) + u':' + tab.label +
                    (i == bar.selectedTab() ? u"* "_s : u" "_s);
        }
        return text.toStdString();
    }
    practice::MemoryUser host;
    WhiteboardSwitch bar;
    QStringList clicks;
    Lifetime life;
};

class TwoTabBars : public testing::Test
{
protected:
    void SetUp() override { settle(); }
    void settle() { all.time.advance(3s); }
    practice::MemoryClass all;
    Tabs ann{all, u"1"_s};
    Tabs ben{all, u"2"_s};
};

} // namespace

TEST_F(TwoTabBars, followEachOther)
{
    EXPECT_EQ(ann.describe(), "0:WhiteBoard 1* ");
    ann.bar.btnPlusClickHandler();
    EXPECT_EQ(ann.describe(), "0:WhiteBoard 1 1:Whiteboard 2* ") << "at once";
    settle();
    EXPECT_EQ(ben.describe(), ann.describe());
    ben.bar.createTabWithFso(u"Area in m²"_s, u".pdf"_s, u"none"_s, u"http://host/a.xml"_s);
    ben.bar.selectTab(0);
    settle();
    EXPECT_EQ(ann.describe(), "0:WhiteBoard 1* 1:Whiteboard 2 2:Area in m2 ");
    EXPECT_EQ(ann.bar.arrMasterCollection.at(2).contentPath, u"http://host/a.xml"_s);
    ann.bar.removeTabFromFso();
    settle();
    EXPECT_EQ(ann.describe(), "1:Whiteboard 2* 2:Area in m2 ");
    Tabs late(all, u"3"_s);
    settle();
    EXPECT_EQ(late.describe(), ben.describe());
    late.bar.btnPlusClickHandler();
    EXPECT_EQ(late.bar.objSelectedTab.uniqueId, 3) << "no id is given twice";
}

TEST(TabBars, beginWithoutATab)
{
    practice::MemoryClass all;
    all.objects.set(u"tabCreation_Fso"_s, {{u"tab100000"_s, {}}, {u"tabselected"_s, {}}});
    Tabs ann(all, u"1"_s), ben(all, u"2"_s);
    all.time.advance(1s);
    ASSERT_EQ(ann.describe(), "");
    ann.bar.btnPlusClickHandler();
    ann.bar.btnPlusClickHandler();
    all.time.advance(1s);
    EXPECT_EQ(ann.describe(), "0:Whiteboard 1 1:Whiteboard 2* ");
    EXPECT_EQ(ben.describe(), ann.describe());
}

// The deletion of a tab may come in one message with the selection of the next.
TEST_F(TwoTabBars, learnEverythingThatIsToldTogether)
{
    takeHabits(all.habits);
    ann.bar.btnPlusClickHandler();
    ann.bar.btnPlusClickHandler();
    settle();
    ann.bar.removeTabFromFso();
    settle();
    EXPECT_EQ(ann.describe(), "0:WhiteBoard 1 1:Whiteboard 2* ");
    EXPECT_EQ(ben.describe(), ann.describe());
}

// Each deletes the tab that the other one goes on to, so that neither selection counts.
TEST_F(TwoTabBars, learnOfDeletionsThatNoActionFollows)
{
    takeHabits(all.habits);
    ann.bar.btnPlusClickHandler();
    ann.bar.btnPlusClickHandler();
    ann.bar.selectTab(1);
    settle();
    ann.bar.removeTabFromFso();
    ben.bar.removeTabFromFso(2);
    settle();
    EXPECT_EQ(ann.describe(), "0:WhiteBoard 1* ");
    EXPECT_EQ(ben.describe(), ann.describe());
}

// One by one, thousands of them would stop whoever comes later.
TEST_F(TwoTabBars, showAllTabsOfARunningClassTogether)
{
    for (int i = 0; i < 20; ++i)
        ann.bar.btnPlusClickHandler();
    settle();
    ben.bar.InitializeTabBar();
    int told = 0;
    ben.bar.on<TabCountChange>(ben.life, [&] { ++told; });
    settle();
    EXPECT_EQ(ben.describe(), ann.describe());
    EXPECT_EQ(told, 1);
}

TEST_F(TwoTabBars, showTheNextTabWhenWhoDeletedTheSelectedOneIsGone)
{
    ann.bar.btnPlusClickHandler();
    ann.bar.btnPlusClickHandler();
    ann.bar.selectTab(1);
    settle();
    ann.bar.removeTabFromFso();
    ann.bar.disconnectFso();
    settle();
    Tabs late(all, u"3"_s);
    settle();
    EXPECT_EQ(late.bar.objSelectedTab.uniqueId, 2);
    EXPECT_EQ(late.describe(), ben.describe());
}

TEST_F(TwoTabBars, addNothingBeforeTheyKnowTheOthersTabs)
{
    ann.bar.InitializeTabBar();
    ann.bar.btnPlusClickHandler();
    settle();
    EXPECT_EQ(ben.bar.tabCount(), 1);
    EXPECT_EQ(ben.bar.objSelectedTab.label, u"WhiteBoard 1"_s);

    ben.bar.createTabWithFso(u"Lesson"_s, u".pdf"_s, u"none"_s, u"http://host/a.xml"_s);
    settle();
    const std::string before = ben.describe();
    ann.bar.disconnectFso(); // one of two servers is back
    ann.bar.btnPlusClickHandler();
    ann.bar.btnPlusClickHandler();
    settle();
    EXPECT_EQ(ben.describe(), before);
    EXPECT_EQ(ben.bar.arrMasterCollection.at(1).contentType, u".pdf"_s);
}

// Somebody looks whether an upload is there, in the moment in which it is.
TEST_F(TwoTabBars, keepTheAddressOfWhatHasJustArrived)
{
    TabItem tab{.uniqueId = 1,
                .label = u"Lesson"_s,
                .contentType = u".pdf"_s,
                .contentPath = u"somePath"_s,
                .userId = u"9"_s};
    const auto tell = [&](const QString& code) {
        all.call(u"9"_s, u"TabCreation.vantel7_0.PlotTabFso"_s, tabCall(tab, {1, 1, code}, {}));
    };
    tell(u"a"_s);
    settle();
    ann.bar.selectTab(0);
    settle();
    tab.contentPath = u"http://host/lesson.xml"_s;
    tell(u"cd"_s);
    ann.bar.selectTab(1);
    settle();
    Tabs late(all, u"3"_s);
    settle();
    for (Tabs* each : {&ann, &ben, &late}) {
        EXPECT_EQ(each->bar.arrMasterCollection.at(1).contentPath, tab.contentPath);
        EXPECT_EQ(each->bar.selectedTab(), 1);
        EXPECT_EQ(each->bar.objSelectedTab.contentPath, tab.contentPath);
    }
}

TEST_F(TwoTabBars, renameColourAndCompleteWhatOthersTell)
{
    ann.bar.createTabWithFso(u"Lesson"_s, u".pdf"_s);
    settle();
    const auto tell = [&](const QString& code, const QString& label, double colour, const QString& path) {
        TabItem tab = ann.bar.arrMasterCollection.at(1);
        tab.userId = u"9"_s;
        tab.label = label;
        tab.backgroundColor = colour;
        tab.contentPath = path;
        all.call(u"9"_s, u"TabCreation.vantel7_0.PlotTabFso"_s, tabCall(tab, {1, 1, code}, {}));
        settle();
        return ben.bar.arrMasterCollection.at(1);
    };
    EXPECT_EQ(tell(u"r"_s, u"Lesson 7"_s, 0, {}).label, u"Lesson 7"_s);
    EXPECT_EQ(tell(u"c"_s, u"Lesson 7"_s, 255, {}).backgroundColor, 255);
    EXPECT_EQ(tell(u"cd"_s, u"Lesson 7"_s, 255, u"http://a"_s).contentPath, u"http://a"_s);
    EXPECT_EQ(tell(u"cd"_s, u"Lesson 7"_s, 255, u"http://b"_s).contentPath, u"http://a"_s)
        << "it has content";
}

TEST_F(TwoTabBars, surviveAMadeUpId)
{
    TabItem tab;
    tab.uniqueId = std::numeric_limits<int>::max();
    tab.userId = u"9"_s;
    all.call(u"9"_s, u"TabCreation.vantel7_0.PlotTabFso"_s,
             tabCall(tab, {tab.uniqueId, tab.uniqueId, u"a"_s}, {}));
    settle();
    Tabs late(all, u"3"_s);
    settle();
    late.bar.btnPlusClickHandler();
    late.bar.btnPlusClickHandler();
    settle();
    EXPECT_EQ(late.bar.tabCount(), 3);
    EXPECT_EQ(ann.describe(), late.describe());
}

TEST(TabBars, endAlikeWhateverTheirUsersDoAtOnce)
{
    for (unsigned seed = 1; seed <= 50; ++seed) {
        practice::MemoryClass all;
        if (seed % 2 == 0)
            takeHabits(all.habits);
        Tabs ann(all, u"1"_s), ben(all, u"2"_s), cleo(all, u"3"_s);
        all.time.advance(1s);
        Tabs* const users[] = {&ann, &ben, &cleo};
        std::mt19937 chance(seed);
        const auto upTo = [&](int limit) { return int(chance() % unsigned(limit)); };
        for (int step = 0; step < 100; ++step) {
            WhiteboardSwitch& bar = users[upTo(3)]->bar;
            const int what = upTo(5);
            if (what == 0)
                bar.createTabWithFso(upTo(2) ? QString() : u"Lesson "_s + QString::number(step));
            else if (what == 1 && bar.tabCount() > 1) // the button asks for more than one
                bar.removeTabFromFso();
            else
                bar.selectTab(upTo(std::max(1, bar.tabCount())));
            if (upTo(2) == 0)
                all.time.advance(std::chrono::milliseconds(upTo(150)));
        }
        all.time.advance(3s);
        Tabs late(all, u"4"_s);
        all.time.advance(1s);
        for (const Tabs* tabs : {&ben, &cleo, &late})
            ASSERT_EQ(tabs->describe(), ann.describe()) << "seed " << seed;
        EXPECT_GT(ann.bar.tabCount(), 0);
    }
}
