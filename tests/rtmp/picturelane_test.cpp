#include "rtmp/picturelane.h"

#include <gtest/gtest.h>

using namespace rtmp;

// A camera is switched off while its pictures wait for a line that was busy and is free again.
TEST(PictureLane, restsOnceAllItsPicturesHadToGo)
{
    ManualScheduler time;
    ChunkWriter writer;
    qint64 ahead = 5000, written = 0;
    PictureLane lane(time, writer,
                     {[&](const QByteArray& bytes) { written += bytes.size(); }, [&] { return ahead; },
                      [&](quint32 size) { writer.setChunkSize(size); }});
    const Message picture{Message::Video, 1, 0, QByteArray(20'000, 'x')};
    lane.send(picture);
    time.advance(150ms);
    lane.send(picture);
    EXPECT_FALSE(lane.isEmpty());
    lane.sendAll();
    EXPECT_TRUE(lane.isEmpty());
    const qint64 all = written;
    EXPECT_GT(all, 40'000);

    ahead = 0;
    time.advance(1s);
    EXPECT_EQ(written, all);
    lane.send(picture);
    time.advance(1s);
    EXPECT_TRUE(lane.isEmpty());
    EXPECT_GT(written, all + 20'000);
}
