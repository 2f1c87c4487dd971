#include "base/singleinstance.h"
#include "shell/globalinfo.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct Panel final : DebugPanel
{
    QString text;
    bool shown = false;
    void setText(const QString& line, bool append) override { text = append ? text + u'\n' + line : line; }
    void setP2PText(const QString&) override {}
    void clearDebuggerText() override { text.clear(); }
    bool isShown() const override { return shown; }
    void setShown(bool on) override { shown = on; }
};

struct SessionState : testing::Test
{
    SessionState()
    {
        SingleInstance<GlobalInfo>::use(outside.time, [this] {
            return std::make_unique<GlobalInfo>(outside.time, outside.settings,
                                                [] { return std::make_unique<Panel>(); });
        });
    }
    ~SessionState() override { SingleInstance<GlobalInfo>::reset(); }

    FakePlatform outside;
};

} // namespace

TEST_F(SessionState, beginsAnewWhenAClassIsLeftEvenInsideItsOwnEvent)
{
    GlobalInfo& old = GlobalInfo::getInstance();
    old.setLgnName(u"Ann"_s);
    old.SetDataObj({{u"userType"_s, u"A"_s}});
    EXPECT_EQ(old.UserType(), u"a"_s);
    int heard = 0;
    old.on<SilentDisconnection>(&outside.device, [&] {
        ++heard;
        GlobalInfo::destroyInstance();
        EXPECT_EQ(old.getLgnName(), u"Ann"_s) << "the old state lives until its event has returned";
    });
    old.DisconnectedSilently();

    GlobalInfo& fresh = GlobalInfo::getInstance();
    outside.time.settle();
    EXPECT_TRUE(fresh.getLgnName().isEmpty());
    EXPECT_TRUE(fresh.GetDataObj().isEmpty());
    EXPECT_EQ(fresh.UserType(), u"p"_s);
    fresh.DisconnectedSilently();
    EXPECT_EQ(heard, 1) << "listeners belong to one state";
}

TEST_F(SessionState, refusesASecondOne)
{
    GlobalInfo::getInstance();
    EXPECT_THROW(GlobalInfo(outside.time, outside.settings), std::logic_error);
}

TEST_F(SessionState, letsGoOfWhatBelongsToOthersWhenAClassEnds)
{
    GlobalInfo& info = GlobalInfo::getInstance();
    const auto connection = outside.platform.connections();
    info.FMSConnection = info.SFMSConnection = connection.get();
    info.localSessionInfo = &outside.stores.open(u"VC_iPadVc"_s);
    info.localSessionInfo->set(u"500_p"_s, u"17|²|205"_s);
    info.setPopInHDMatrix({{320, 240, 80, 15, 300}});
    info.dicServerInfo.set(u"a", Record{{u"wip"_s, u"192.0.2.1"_s}});
    info.removeGlInfoObjects();
    EXPECT_FALSE(info.FMSConnection || info.SFMSConnection || info.localSessionInfo);
    EXPECT_TRUE(info.getPopInHDMatrix().empty());
    EXPECT_TRUE(info.dicServerInfo.isEmpty());
    EXPECT_EQ(outside.stores.open(u"VC_iPadVc"_s).keys(), QStringList{u"500_p"_s}) << "the device remembers";
}

TEST_F(SessionState, countsNoVideosBelowZero)
{
    GlobalInfo& info = GlobalInfo::getInstance();
    info.setNumAllVideos(-1);
    EXPECT_EQ(info.getNumAllVideos(), 0);
}

TEST_F(SessionState, tellsEveryStoreOfTheWritingPermission)
{
    GlobalInfo& info = GlobalInfo::getInstance();
    int heard = 0;
    info.on<WrittingPermission>(&outside.device, [&] { ++heard; });
    info.setHasWrittingControl(false);
    info.setHasWrittingControl(false);
    EXPECT_EQ(heard, 2);
}

TEST_F(SessionState, hasItsDebugPanelAMomentLater)
{
    GlobalInfo& info = GlobalInfo::getInstance();
    info.debug(u"lost"_s);
    info.custumDebuggerHandler();
    outside.time.advance(300ms);
    ASSERT_TRUE(info.debugger());
    EXPECT_FALSE(info.debugger()->isShown());
    info.debug(u"kept"_s);
    EXPECT_EQ(static_cast<Panel*>(info.debugger())->text, u"\nkept"_s);
    info.custumDebuggerHandler();
    EXPECT_TRUE(info.debugger()->isShown());
    info.custumDebuggerHandler();
    EXPECT_FALSE(info.debugger()->isShown());
}
