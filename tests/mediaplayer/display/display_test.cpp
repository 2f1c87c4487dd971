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
        {u"rtmp://media.test/cfx/st/Tune"_s, u"rtmp://media.test/cfx/st"_s, u"play Tune"_s}};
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
