#include "whiteboard/window/propertycontainer.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;

namespace {

struct Panel : testing::Test
{
    ManualScheduler time;
    PropertyContainer panel{time};
    std::vector<std::string> heard;
    Lifetime life;

    template <class Event>
    void listen()
    {
        panel.on<Event>(life, [this] { heard.push_back(Event::name); });
    }
};

} // namespace

TEST_F(Panel, raisesTheTextOrLowersIt)
{
    listen<ChangeBaseLine>();
    panel.tapSuperScript();
    EXPECT_EQ(panel.BaseLineShift, 2);
    panel.tapSubScript();
    EXPECT_EQ(panel.BaseLineShift, 0);
    panel.tapSubScript();
    EXPECT_EQ(panel.BaseLineShift, 1);
    EXPECT_EQ(heard.size(), 3u);
}

TEST_F(Panel, asksForAPickerWhereItsBoxEnds)
{
    listen<ShowFillColors>();
    panel.tapFillColor({40, 50});
    EXPECT_EQ(panel.propertyName, u"FillColor"_s);
    EXPECT_EQ(panel.globalPointForColorComponent, QPointF(40, 50));
    panel.EnableFillColor = false;
    panel.tapFillColor({60, 70});
    EXPECT_EQ(panel.globalPointForColorComponent, QPointF(40, 50));
    EXPECT_EQ(heard.size(), 1u);
    panel.FillColor = -1;
    EXPECT_EQ(panel.fillColor(), Qt::white);
}

TEST_F(Panel, takesADefaultColourWithTheNextFrame)
{
    listen<LineColorChange>();
    panel.setDefaultIndex(3);
    panel.setDefaultIndex(16);
    EXPECT_TRUE(heard.empty());
    time.advance(Scheduler::frame);
    EXPECT_EQ(panel.LineColor, 0xFF0000);
    EXPECT_EQ(panel.LineSize, 2);
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(Panel, showsWhatAShapeHas)
{
    const struct
    {
        QString type;
        bool text, fill, size, line;
    } rows[] = {{u"text"_s, true, true, true, true},
                {u"rectangle"_s, false, true, true, true},
                {u"freehand"_s, false, false, true, true},
                {u"graph"_s, false, false, false, true},
                {u"winkSmiley"_s, false, false, false, false}};
    for (const auto& row : rows) {
        panel.showFor(row.type);
        EXPECT_EQ(panel.ShowTextStyle, row.text) << row.type.toStdString();
        EXPECT_EQ(panel.ShowFillColor, row.fill) << row.type.toStdString();
        EXPECT_EQ(panel.ShowLineSize, row.size) << row.type.toStdString();
        EXPECT_EQ(panel.ShowLineColor, row.line) << row.type.toStdString();
    }
}
