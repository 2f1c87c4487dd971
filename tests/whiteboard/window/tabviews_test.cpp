#include "whiteboard/window/tabviews.h"

#include "practice/board/memoryclass.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

constexpr int tab = 1;

// Somebody whose view lies so far down a board.
struct Viewer
{
    Viewer(practice::MemoryClass& all, const QString& id) : host(all, id), views(host, all.time)
    {
        views.onFirstWord = [this] { follow(); };
        views.onChange = [this](int, TabViews::Change) { follow(); };
        views.join();
    }
    void follow() { place = views.of(tab)->down; }
    void lift() { views.touchEnded(tab, TabView{.down = place}); }
    void turnTo(double down)
    {
        place = down;
        views.propose(tab, {.down = down}, u"fz"_s);
    }

    practice::MemoryUser host;
    TabViews views;
    double place = 0;
};

} // namespace

TEST(TabViews, letNobodyGetInAnothersWay)
{
    // Ann's finger goes down, scrolls to 0.2 and goes up. Ben turns to 0.7, or taps. "at once" is the moment
    // in which Ann's word is on its way, and a second later everything has been told.
    const struct
    {
        const char* why;
        QString steps;
        double ann, all; // where they look in the end
    } rows[] = {
        {"a touch tells where she looks", u"down scroll up later"_s, 0.2, 0.2},
        {"the class has moved on since it began", u"down turn up later"_s, 0.7, 0.7},
        {"also when she scrolled meanwhile", u"down scroll turn up later"_s, 0.7, 0.7},
        {"nothing moves under her finger", u"down turn later"_s, 0, 0.7},
        {"a newer word replaces one that waits", u"down scroll up turn later"_s, 0.7, 0.7},
        {"but not somebody's tap", u"down scroll up tap later"_s, 0.2, 0.2},
        {"nor does hers, when it meets his word", u"down up at-once later"_s, 0.7, 0.7},
        {"a touch on a tab that has gone", u"down scroll gone up later"_s, 0.2, 0},
        {"the next one counts again", u"down turn up down scroll up later"_s, 0.2, 0.2},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        practice::MemoryClass all;
        Viewer ann(all, u"1"_s), ben(all, u"2"_s);
        ben.turnTo(0);
        all.time.settle();
        Timer atOnce;
        for (const QString& step : row.steps.split(u' ')) {
            if (step == "down"_L1)
                ann.views.touchBegan(tab);
            else if (step == "scroll"_L1)
                ann.place = 0.2;
            else if (step == "gone"_L1)
                ann.views.touchIsLost();
            else if (step == "turn"_L1)
                ben.turnTo(0.7);
            else if (step == "tap"_L1)
                ben.turnTo(ben.place);
            else if (step == "later"_L1)
                all.time.advance(2s);
            else if (row.steps.contains(u"at-once"_s) && step == "up"_L1)
                atOnce = all.time.after(1s, [&] { ben.turnTo(0.7); }); // and Ann's word follows
            if (step == "up"_L1)
                ann.lift();
            all.time.settle();
        }
        Viewer late(all, u"3"_s);
        all.time.settle();
        EXPECT_EQ(ann.place, row.ann);
        EXPECT_EQ(ben.place, row.all);
        EXPECT_EQ(late.place, row.all);
    }
}

TEST(TabViews, keepWhoIsWritingWhereHeIs)
{
    practice::MemoryClass all;
    Viewer ann(all, u"1"_s);
    EXPECT_TRUE(ann.views.mayBeLed());
    ann.views.touchBegan(tab);
    all.time.advance(1min);
    EXPECT_FALSE(ann.views.mayBeLed());
    ann.views.touchEnded(tab, {});
    all.time.advance(4s);
    EXPECT_FALSE(ann.views.mayBeLed()) << "she thinks about the next word";
    all.time.advance(1s);
    EXPECT_TRUE(ann.views.mayBeLed());
}
