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
        window.classBegan();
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
    window.classBegan(); // joined again, with the same group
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

TEST_F(Peers, areInTheFiguresOfEachMinute)
{
    const auto receive = [this](int user, const QString& stream, const QString& type, bool isPeer) {
        mainServer().callClient(u"ReceiveStream"_s, {stream, type,
                                                     Record{{u"userID"_s, user},
                                                            {u"userType"_s, "a"},
                                                            {u"groupID"_s, "-1"},
                                                            {u"stream"_s, stream},
                                                            {u"streamType"_s, type},
                                                            {u"p2pStatus"_s, isPeer ? "true" : "false"},
                                                            {u"videoStatus"_s, "videoStarted"},
                                                            {u"audioStatus"_s, "audioUnMuted"}}});
    };
    receive(8, u"a8_c1_a_-1_81_s1"_s, u"audio"_s, true);
    receive(9, u"a9_c1_v_-1_91_s1"_s, u"video"_s, false);
    receive(10, u"a10_c1_a_-1_101_s1"_s, u"audio"_s, false);
    const auto tell = [this](int user, const char* video) { // as their clients do each second
        streamingServer().callClient(u"fmsMetaDataHandlerControlLogic"_s,
                                     {Record{{u"userID"_s, QString::number(user)},
                                             {u"userType"_s, ""},
                                             {u"audioControl"_s, "1"},
                                             {u"videoControl"_s, video},
                                             {u"streamType"_s, video[0] == '1' ? "v" : "a"},
                                             {u"pMaxB"_s, "1"},
                                             {u"df"_s, 0}}});
    };
    const auto second = [&] {
        for (auto* player : engine.players) {
            player->counted.audioBytes += 100;
            player->counted.videoBytes += player->name.contains("_v_"_L1) ? 1000 : 0;
            player->counted.shownPictures += player->name.contains("_v_"_L1) ? 15 : 0;
        }
        controls.raise(session::EachSecond{});
    };
    second(); // before the line is measured nothing counts
    figures.isReady = true;
    tell(9, "1");
    for (int i = 0; i < 10; ++i)
        second();
    controls.raise(session::EachMinute{});
    EXPECT_EQ(figures.numVideoRunning, 1);
    EXPECT_EQ(figures.numAudioRunning, 0) << "nobody has told about Dee yet";
    EXPECT_EQ(figures.modeOfVideo, 0);
    EXPECT_EQ(figures.receiveStreamInfo, "9_v_91_0,10000,1000,1100,15,0:a8_a_81_1,0,1000,100,0,0:");

    tell(10, "0");
    second();
    controls.raise(session::EachMinute{});
    EXPECT_EQ(figures.numAudioRunning, 1);
    EXPECT_EQ(figures.receiveStreamInfo, "10_a_101_0,0,1100,100,0,0:9_v_91_0,1000,100,1100,15,0:"
                                         "a8_a_81_1,0,100,100,0,0:")
        << "with all of Dee's seconds";

    engine.players.at(1)->onReport(media::Report::SlowLine);
    EXPECT_TRUE(logged().contains("3758"));
}

TEST_F(Peers, hearThisUserToo)
{
    Record control = controls.audioVideoGlobalObj.toRecord();
    for (const auto& [field, value] :
         {std::pair{"clientID", "7"}, {"audioControl", "true"}, {"audioStatus", "audioUnMuted"}})
        control.set(QString::fromLatin1(field), value);
    for (int stream = 0; stream < 2; ++stream)
        mainServer().callClient(u"TransferUserControlUFS"_s, {control, "audio", "true", "p7_c1_a_-1_5"});
    ASSERT_EQ(engine.senders.size(), 2);
    EXPECT_TRUE(engine.senders[1]->microphone);
    group->close();
    EXPECT_EQ(engine.senders.size(), 1);
}
