/*
 * Checks how cameras share their space, from plain arithmetic up to a window on the screen.
 * tileLayout is tried with sizes worked out by hand, MaxViewContainer with the order of its strip,
 * and the last test taps people in a playing class and follows both their tiles and the window
 * around them.
 */
#include "frame/windowboxevent.h"
#include "pastclass.h"
#include "recording/voices/tilelayout.h"
#include "recording/voices/videocontainerbox.h"
#include "tests/support/printing.h"

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

TEST(TileLayout, fillsTheRoom)
{
    const QSizeF area(300, 170);
    // Each row or column costs 5 and the whole another 10. Four wide tiles stand in two rows: (170
    // - 10) / 2 - 5 = 75 high, and 75 * 16 / 9 = 133.33 wide. The others keep 4:3, so three of
    // them are 75 * 4 / 3 = 100 wide.
    const struct
    {
        int count;
        bool isWide;
        QSizeF size;
    } rows[] = {{1, true, {275.56, 155}},  {2, true, {140, 78.75}},   {4, true, {133.33, 75}},
                {5, true, {85.93, 48.33}}, {1, false, {206.67, 155}}, {2, false, {140, 105}},
                {3, false, {100, 75}},     {6, false, {64.44, 48.33}}};
    for (const auto& row : rows) {
        const auto tiles = tileLayout(row.count, area, row.isWide);
        ASSERT_EQ(tiles.size(), size_t(row.count));
        for (const QRectF& tile : tiles) {
            EXPECT_NEAR(tile.width(), row.size.width(), 0.01) << row.count;
            EXPECT_NEAR(tile.height(), row.size.height(), 0.01) << row.count;
            EXPECT_TRUE(QRectF({}, area).contains(tile)) << row.count;
            // The first tile is left out here because it would intersect itself.
            EXPECT_TRUE(&tile == &tiles[0] || !tile.intersects(tiles[0])) << row.count;
        }
    }
}

TEST(MaxViewContainer, keepsOneLargeAndTheOthersInOrder)
{
    MaxViewContainer view;
    const auto expect = [&](const QString& big, const QStringList& strip) {
        EXPECT_EQ(view.bigVideoId(), big);
        EXPECT_EQ(view.strip(), strip);
    };
    view.addVideo(u"a"_s); // somebody has to be it
    view.addVideo(u"b"_s);
    view.addVideo(u"c"_s, true);
    // Whoever loses the large place goes to the end of the strip: "a" was large until "c" came, so
    // it now stands behind "b".
    expect(u"c"_s, {u"b"_s, u"a"_s});
    view.setBigVideo(u"b"_s);
    expect(u"b"_s, {u"a"_s, u"c"_s});
    // Choosing the large one again must not move it through the strip.
    view.setBigVideo(u"b"_s);
    expect(u"b"_s, {u"a"_s, u"c"_s});
    view.removeVideo(u"b"_s);
    // Nobody moves up when the large one leaves. The place stays empty until the next video is
    // added, which takes it even without asking.
    expect({}, {u"a"_s, u"c"_s});
    view.addVideo(u"d"_s);
    expect(u"d"_s, {u"a"_s, u"c"_s});
}

TEST_F(PastClass, givesTheRoomToWhoeverIsTapped)
{
    open(
        R"(<r et="40000"><m m="ann" st="0" et="40000" d="40000"/><m m="ben" st="0" et="40000" d="40000"/></r>)");
    run(1s);
    RecAVContainer& speakers = *voices->container();
    const auto place = [&](int tile) { return static_cast<StreamTile*>(speakers.cameras()[tile])->place(); };
    WindowBox window(fake.time);
    window.onMaximize = {0, 0, 1000, 700};
    window.place({50, 60, 400, 300});
    new VideoContainerBox(window, speakers);

    speakers.clickOperation(u"ben"_s);
    run(1s);
    EXPECT_EQ(window.rectangle(), window.onMaximize);
    speakers.userResizeContainer(1000, 700);
    // The large tile and the strip share the width of 1000: 874, a gap of 6, and 120 for the
    // strip.
    EXPECT_EQ(place(1), QRectF(0, 0, 874, 700));
    EXPECT_EQ(place(0), QRectF(880, 0, 120, 90));
    jump(10s); // nobody changes his place
    run(1s);
    EXPECT_EQ(place(1), QRectF(0, 0, 874, 700));
    speakers.clickOperation(u"ann"_s);
    EXPECT_EQ(place(0), QRectF(0, 0, 874, 700));
    speakers.createRestoredView();
    run(1s);
    // The window returns to its old corner, but with a size of 360 by 400 instead of the 400 by
    // 300 it had.
    EXPECT_EQ(window.rectangle(), QRectF(50, 60, 360, 400));

    window.onMaximize.setHeight(430); // a tablet that is low
    speakers.clickOperation(u"ben"_s);
    speakers.createRestoredView();
    run(1s);
    // At y = 60 the window would reach down to 460, past the height of 430, so it moves up to 430
    // - 400 = 30.
    EXPECT_EQ(window.rectangle(), QRectF(50, 30, 360, 400));
    window.onMaximize.setHeight(700);
    // The last check expects the window at 60 again, so the remembered place is set back by hand.
    window.restoreCoordinates.moveTop(60);

    // From its dock, too.
    window.setPoppedIn(true);
    window.place({720, 0, 280, 190});
    speakers.clickOperation(u"ben"_s);
    EXPECT_TRUE(window.isMaximized());
    EXPECT_FALSE(window.allowPop);
    // Ending while a person is large has to bring the window back as well: floating at its
    // remembered place, not in the dock, and free to be popped again.
    voices->end();
    run(1s);
    EXPECT_EQ(window.rectangle(), QRectF(50, 60, 360, 400));
    EXPECT_TRUE(window.allowPop && !window.isPoppedIn());
}

} // namespace
