#include "live/livevideocontainer.h"
#include "live/owndevices.h"
#include "live/publishavcom.h"
#include "session/p2pconnection.h"
#include "tests/live/fakeengine.h"
#include "tests/session/testclass.h"

#include "frame/litewindowbox.h"

// A class with a peer group, over which voices travel.
struct Peers : testing::Test, TestClass
{
    struct Group final : P2PConnection
    {
        explicit Group(rtmp::Connection& wire) : wire(wire) {}
        bool isConnected() const override { return up; }
        void close() override
        {
            up = false;
            raise<P2pClosed>();
        }
        std::unique_ptr<rtmp::Stream> stream() override
        {
            ++streams;
            return wire.stream();
        }
        rtmp::Connection& wire;
        bool up = true;
        int streams = 0;
    };
    Peers()
    {
        connect();
        group = std::make_unique<Group>(streaming->link());
        info.P2PConnection = group.get();
        info.UserP2PStatus = 2;
        join({person(8, u"Ben"_s)});
        window.createFSO();
    }
    ~Peers() override { info.P2PConnection = nullptr; }

    std::unique_ptr<Group> group;
    FakeEngine engine;
    LiteWindowBox frame{time};
    std::shared_ptr<OwnDevices> devices = std::make_shared<OwnDevices>(engine, services);
    LiveVideoContainer window{{services, controls, streamingLayer, &frame}, engine, devices};
    publishAVCom publisher{{services, controls, streamingLayer, nullptr}, engine, devices};
};

TEST_F(Peers, areHeardThroughTheServerOnceTheGroupIsGone)
{
    mainServer().callClient(u"ReceiveStream"_s, {"a8_c1_a_-1_1", "audio",
                                                 Record{{u"userID"_s, 8},
                                                        {u"groupID"_s, "-1"},
                                                        {u"stream"_s, "a8_c1_a_-1_1"},
                                                        {u"streamType"_s, "audio"},
                                                        {u"p2pStatus"_s, "true"},
                                                        {u"audioStatus"_s, "audioUnMuted"}}});
    ASSERT_EQ(engine.players.size(), 1);
    EXPECT_EQ(group->streams, 1);
    group->close();
    ASSERT_EQ(engine.players.size(), 1);
    EXPECT_EQ(engine.players[0]->name, "a8_c1_a_-1_1");
    EXPECT_EQ(group->streams, 1);
}

TEST_F(Peers, hearThisUserToo)
{
    Record control = controls.audioVideoGlobalObj.copy();
    for (const auto& [field, value] :
         {std::pair{"clientID", "7"}, {"audioControl", "true"}, {"audioStatus", "audioUnMuted"}})
        control.set(QString::fromLatin1(field), value);
    mainServer().callClient(u"TransferUserControlUFS"_s, {control, "audio", "true", "p7_c1_a_-1_5"});
    ASSERT_EQ(engine.senders.size(), 2);
    EXPECT_TRUE(engine.senders[1]->microphone);
    group->close();
    EXPECT_EQ(engine.senders.size(), 1);
}
