/*
 * Checks the state behind the two kinds of notice strips without drawing them. For MsgStrip it
 * compares the computed box of each form with fixed numbers and follows timed messages on a clock
 * moved by hand. For NotificatorManager it goes through showing, updating, trying and hiding,
 * where updates count only while a notice is shown.
 */
#include "shell/notices/msgstrip.h"
#include "shell/notices/notificatormanager.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

static constexpr QSizeF screen{1024, 768};

TEST(MsgStrip, standsWhereItsFormSays)
{
    ManualScheduler time;
    // The inner function copies width and icon, because it runs from the table after this call has
    // returned.
    const auto top = [](double width, const QString& icon) {
        return [=](MsgStrip& strip) { strip.showTopAlignMsg(u"x"_s, true, width, icon); };
    };
    const auto timed = [](bool central) {
        return [=](MsgStrip& strip) { strip.showTextualMsg(u"x"_s, central, 1s); };
    };
    const auto heading = [](MsgStrip& strip) { strip.showMsgWithHeading(u"x"_s, 56, 1024); };
    const auto information = [](MsgStrip& strip) { strip.showInfoMsgWithHeading(u"x"_s); };
    // A text 300 wide gives a box of 335, centred at (1024 - 335) / 2 = 344.5 and (768 - 40) / 2 =
    // 364. In the corner the box ends at the lower edge: 735 + 33 = 768. The information box takes
    // 82 percent of the width, 839.68, and leaves 92.16 on either side.
    const struct
    {
        const char* why;
        std::function<void(MsgStrip&)> show;
        int density;
        double textWidth, labelHeight;
        QRectF box;
    } rows[] = {
        {"top, plain", top(660, {}), 240, 0, 0, {34, 7, 625, 42}},
        {"top, with an icon, centred", top(360, u"i"_s), 240, 0, 0, {258, 8, 508, 40}},
        {"top, with an icon, fine screen", top(360, u"i"_s), 320, 0, 0, {182, 8, 660, 45}},
        {"top, with an icon, beside the way back", top(900, u"i"_s), 320, 0, 0, {56, 8, 912, 45}},
        {"short text", timed(true), 160, 300, 25, {344.5, 364, 335, 40}},
        {"long text", timed(true), 160, 361, 25, {302, 364, 420, 40}},
        {"tall text", timed(true), 320, 361, 136, {302, 294, 420, 180}},
        {"in the corner", timed(false), 160, 300, 25, {0, 735, 335, 33}},
        {"heading box", heading, 320, 0, 0, {0, 56, 1024, 140}},
        {"information box", information, 160, 0, 0, {92.16, 174.24, 839.68, 240}},
    };
    for (const auto& row : rows) {
        MsgStrip strip(time, row.density);
        row.show(strip);
        const QRectF box = strip.box(screen, row.textWidth, row.labelHeight);
        const auto where = ::testing::Message() << row.why;
        // Compares with a small tolerance, since values such as 92.16 have no exact binary form.
        EXPECT_DOUBLE_EQ(box.x(), row.box.x()) << where;
        EXPECT_DOUBLE_EQ(box.y(), row.box.y()) << where;
        EXPECT_DOUBLE_EQ(box.width(), row.box.width()) << where;
        EXPECT_DOUBLE_EQ(box.height(), row.box.height()) << where;
    }
}

TEST(MsgStrip, hidesOnlyTheMessageWhoseTimeIsOver)
{
    ManualScheduler time;
    MsgStrip strip(time, 160);
    strip.showTextualMsg(u"first"_s, true, 2500ms);
    time.advance(2s);
    // The first message would end at 2500 ms. The second, shown at 2000, must outlast that and go
    // at 4500.
    strip.showTextualMsg(u"second"_s, true, 2500ms);
    time.advance(2499ms);
    EXPECT_EQ(strip.text(), u"second"_s);
    time.advance(1ms);
    EXPECT_EQ(strip.form(), MsgStrip::None);

    strip.showTextualMsg(u"third"_s, true, 2500ms);
    // A message without a time limit takes over, and the limit of the one before must not hide it.
    strip.showTopAlignMsg(u"stays"_s, true);
    time.advance(1h);
    EXPECT_EQ(strip.form(), MsgStrip::TopStrip);
}

TEST(NotificatorManager, showsOneNoticeAndOffersToTryWhenToldTo)
{
    int tries = 0;
    NotificatorManager notice([&] { ++tries; });
    // An update alone does not bring up a notice that was not shown.
    notice.updateMsg(u"lost"_s, u"Try again"_s, NotificatorManager::TryButton::Show);
    EXPECT_FALSE(notice.isShown());

    notice.show(u"lost"_s, u"Trying"_s);
    notice.updateMsg(u"lost"_s, u"Try again"_s, NotificatorManager::TryButton::Show);
    EXPECT_TRUE(notice.canTry());
    // Keep changes the text and leaves the button as the last update set it.
    notice.updateMsg(u"lost"_s, u"Still there"_s, NotificatorManager::TryButton::Keep);
    EXPECT_TRUE(notice.canTry());
    EXPECT_EQ(notice.strMsg(), u"Still there"_s);
    notice.pressTry();
    notice.pressTry();
    EXPECT_EQ(tries, 2);

    // Showing anew takes the button away until an update offers it again.
    notice.show(u"lost anew"_s, u"Trying"_s);
    EXPECT_FALSE(notice.canTry());
    notice.hide();
    // An update that comes after hiding changes nothing, so the main message is still the last one
    // shown.
    notice.updateMsg(u"late"_s, {}, NotificatorManager::TryButton::Show);
    EXPECT_FALSE(notice.isShown());
    EXPECT_EQ(notice.strMainMsg(), u"lost anew"_s);
}
