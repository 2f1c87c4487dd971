#include "tests/live/fakeengine.h"

#include "base/delimited.h"
#include "frame/litewindowbox.h"
#include "live/livevideocontainer.h"
#include "live/owndevices.h"
#include "tests/session/testclass.h"

// Somebody on another kind of client arranges the videos, and everybody's window follows.
struct Arranged : testing::Test, TestClass
{
    Arranged()
    {
        connect();
        for (Record& other : others)
            other.set(u"userVideo", "true");
        join(others);
        frame.onMaximize = {0, 0, 1024, 700};
    }
    void open()
    {
        window.classBegan();
        time.advance(100ms);
    }
    void sends(int user, const QString& name, const QString& type = u"a"_s, const QString& group = u"-1"_s)
    {
        const QString stream = u"%1%2_c1_v_-1_1"_s.arg(type).arg(user);
        mainServer().callClient(u"ReceiveStream"_s, {stream, "video",
                                                     Record{{u"userID"_s, user},
                                                            {u"userName"_s, name},
                                                            {u"userType"_s, type},
                                                            {u"groupID"_s, group},
                                                            {u"stream"_s, stream},
                                                            {u"streamType"_s, "video"},
                                                            {u"videoStatus"_s, "videoStarted"},
                                                            {u"audioStatus"_s, "audioUnMuted"}}});
    }
    void write(const QString& slot, int writer, int user, const QString& action)
    {
        media.objects.set(u"rec_receivingFSO"_s, slot,
                          delimited::frame({QString::number(writer), QString::number(user), action}));
        time.advance(100ms);
    }
    void listStreams() // those that the server was asked for have come
    {
        mainServer().callClient(u"ListenAllStreams"_s, {ValueList(), false, "7"});
    }
    void leaves(int id)
    {
        mainServer().callClient(u"OFFLineMessage"_s, {Record{{u"user"_s, person(id, {})}}, ValueList()});
        time.advance(1s);
    }
    void comes(const Record& user)
    {
        mainServer().callClient(u"OnlineMessage"_s, {Record{{u"user"_s, user}}});
        time.advance(1s);
    }
    static QString bigIn(LiveVideoContainer& window)
    {
        return window.roster().big()->isNobody() ? u"nobody"_s : window.roster().big()->name();
    }
    QString big() { return bigIn(window); }
    QString receiving() const // whose picture comes
    {
        QStringList names;
        for (const auto* player : engine.players) {
            if (player->wantsVideo)
                names.append(player->name.section(u'_', 0, 0));
        }
        return names.join(u' ');
    }

    std::vector<Record> others{person(8, u"Ben"_s), person(9, u"Cem"_s)};
    FakeEngine engine;
    LiteWindowBox frame{time};
    LiveVideoContainer window{
        {services, controls, streamingLayer, &frame}, engine, std::make_shared<OwnDevices>(engine, services)};
};

TEST_F(Arranged, followsEveryStepOfTheOther)
{
    open();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    EXPECT_EQ(big(), "Ben");
    EXPECT_EQ(receiving(), "a8");

    const struct
    {
        const char* why;
        int writer, big;
        QString action;
        bool isMaximized;
        QString shown;
    } rows[] = {
        {"one fills the class", 8, 9, u"max"_s, true, u"Cem"_s},
        {"another one", 8, 8, u"click"_s, true, u"Ben"_s},
        {"our own record comes back", 7, 9, u"upd"_s, true, u"Ben"_s},
        {"somebody without a camera, as for who comes later", 8, 50, u"upd"_s, false, u"Ben"_s},
        {"one fills the class again", 8, 9, u"click"_s, true, u"Cem"_s},
        {"small again, with the one from before", 8, 0, u"res"_s, false, u"Ben"_s},
        {"a choice in the small window is no matter of ours", 8, 9, u"click"_s, false, u"Ben"_s},
        {"an arrangement is a large view too", 8, 9, u"ver"_s, true, u"Cem"_s},
    };
    int slot = 100;
    for (const auto& row : rows) {
        write(QString::number(slot++), row.writer, row.big, row.action);
        time.advance(2s);
        EXPECT_EQ(window.roster().isMaximized(), row.isMaximized) << row.why;
        EXPECT_EQ(frame.isMaximized(), row.isMaximized) << row.why;
        EXPECT_EQ(big(), row.shown) << row.why;
    }
    EXPECT_EQ(receiving(), "a9");
}

// The window knows the sign that there is no video by a name, too, and anybody may write that.
TEST_F(Arranged, coversTheBoardWithNoEmptyPicture)
{
    open();
    sends(8, u"Ben"_s);
    media.objects.set(u"rec_receivingFSO"_s, u"100"_s, delimited::frame({u"8"_s, u"noVideo"_s, u"max"_s}));
    time.advance(2s);
    EXPECT_FALSE(frame.isMaximized());
    EXPECT_EQ(big(), "Ben");
}

TEST_F(Arranged, entersAClassThatIsArrangedAlready)
{
    write(u"10_1"_s, 8, 9, u"res"_s);
    write(u"9_1"_s, 8, 9, u"max"_s); // greater as text
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    open();
    EXPECT_FALSE(frame.isMaximized());
    time.advance(1s);
    EXPECT_TRUE(frame.isMaximized());
    time.advance(1s);
    EXPECT_EQ(big(), "Cem");
}

TEST_F(Arranged, isNotDecidedByASlotThatSortsLast)
{
    write(u"000000001000"_s, 8, 9, u"res"_s);
    for (const auto& name : {u"zzz"_s, u"9"_s, u"999999999999"_s, u"1e300"_s, u"NaN"_s})
        write(name, 8, 50, u"max"_s);
    sends(8, u"Ben"_s);
    open();
    time.advance(3s);
    EXPECT_FALSE(frame.isMaximized());
}

TEST_F(Arranged, staysSmallWhenTheLargeViewEndsWhileItIsStillOnItsWay)
{
    window.classLeft(); // each round has a window of its own
    int round = 0;
    for (const auto& action : {u"max"_s, u"ver"_s, u"click"_s}) {
        SCOPED_TRACE(qPrintable(action));
        write(QString::number(++round), 8, 9, action);
        LiteWindowBox small{time};
        small.place({0, 0, 300, 180});
        LiveVideoContainer entered{{services, controls, streamingLayer, &small},
                                   engine,
                                   std::make_shared<OwnDevices>(engine, services)};
        entered.classBegan();
        sends(8, u"Ben"_s);
        time.advance(100ms);
        write(QString::number(++round), 8, 9, u"res"_s);
        time.advance(3s);
        EXPECT_FALSE(small.isMaximized() || entered.roster().isMaximized());
        EXPECT_EQ(small.rectangle(), QRectF(0, 0, 300, 180));
        EXPECT_EQ(receiving(), "a8");
    }
}

TEST_F(Arranged, showsTheBoardWhenNobodyIsLeftToSee)
{
    open();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    int slot = 100;
    const auto enlarge = [&] {
        write(QString::number(slot++), 8, 9, u"max"_s);
        time.advance(2s);
        return big();
    };
    const auto isLarge = [&] {
        time.advance(2s);
        return frame.isMaximized() || window.roster().isMaximized();
    };
    ASSERT_EQ(enlarge(), "Cem");
    mainServer().callClient(u"UpdatePresenterViewAfterTakeback"_s,
                            {Record{{u"clientID"_s, 9}, {u"controlType"_s, "video"}}, "", ValueList()});
    EXPECT_FALSE(isLarge()) << "his camera was taken back";
    sends(9, u"Cem"_s);
    EXPECT_TRUE(isLarge()) << "he has it again, and the class still looks at him";
    leaves(9);
    EXPECT_FALSE(isLarge()) << "he has left";
    write(QString::number(slot++), 8, 8, u"click"_s);
    EXPECT_TRUE(isLarge()) << "another one was chosen";
    EXPECT_EQ(big(), "Ben");
    leaves(8);
    sends(8, u"Ben"_s);
    EXPECT_FALSE(isLarge()) << "nobody is there who could end it";
}

TEST_F(Arranged, canBePutAwayByTheUser)
{
    open();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    EXPECT_FALSE(frame.allowMaximize);
    write(u"1"_s, 8, 9, u"max"_s);
    time.advance(2s);
    ASSERT_TRUE(frame.allowMaximize);
    frame.pressToggle();
    frame.clickToggle();
    time.advance(2s);
    EXPECT_FALSE(frame.isMaximized() || window.roster().isMaximized() || frame.allowMaximize);
    write(u"2"_s, 8, 8, u"click"_s);
    sends(8, u"Ben"_s);
    time.advance(2s);
    EXPECT_FALSE(frame.isMaximized()) << "he works on the board";
    EXPECT_TRUE(info.getIsVideoCntrMaximized()) << "others may see his own camera large";
    leaves(8);
    EXPECT_FALSE(info.getIsVideoCntrMaximized());
    comes(others[0]);
    sends(8, u"Ben"_s);
    time.advance(2s);
    EXPECT_FALSE(frame.isMaximized()) << "whoever comes back has arranged nothing new";
    EXPECT_TRUE(info.getIsVideoCntrMaximized());
    write(u"3"_s, 8, 8, u"res"_s);
    EXPECT_FALSE(info.getIsVideoCntrMaximized());
    write(u"4"_s, 8, 8, u"max"_s);
    time.advance(2s);
    EXPECT_EQ(big(), "Ben");
    EXPECT_TRUE(frame.isMaximized()) << "a new one";
}

TEST_F(Arranged, findsWhatTheClassLooksAtAfterALostConnection)
{
    const struct
    {
        const char* why;
        std::vector<std::pair<int, QString>> meanwhile; // who, and what
        QString large;                                  // or nobody
    } rows[] = {
        {"nothing has changed", {}, u"Ben"_s},
        {"another one", {{8, u"res"_s}, {9, u"max"_s}}, u"Cem"_s},
        {"another one was chosen", {{9, u"click"_s}}, u"Cem"_s},
        {"nobody", {{8, u"res"_s}}, {}},
    };
    int slot = 100;
    open();
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        sends(8, u"Ben"_s);
        sends(9, u"Cem"_s);
        write(QString::number(slot++), 8, 8, u"res"_s);
        write(QString::number(slot++), 8, 8, u"max"_s);
        time.advance(2s);
        ASSERT_EQ(big(), "Ben");
        window.connectionLost();
        for (const auto& [user, action] : row.meanwhile)
            write(QString::number(slot++), 8, user, action);
        join(others);
        open();
        time.advance(3s);
        EXPECT_EQ(frame.isMaximized(), !row.large.isEmpty());
        EXPECT_EQ(big(), row.large.isEmpty() ? u"Ben"_s : row.large);
    }
}

TEST_F(Arranged, isTheSameForEverybodyInWhateverOrderTheyComeBack)
{
    struct Other
    {
        explicit Other(Arranged& by)
            : frame(by.time), window({by.services, by.controls, by.streamingLayer, &frame}, by.engine,
                                     std::make_shared<OwnDevices>(by.engine, by.services))
        {
            frame.onMaximize = by.frame.onMaximize;
            window.classBegan();
            by.sends(9, u"Cem"_s);
            by.time.advance(3s);
        }
        LiteWindowBox frame;
        LiveVideoContainer window;
    };
    open();
    sends(9, u"Cem"_s);
    write(u"1"_s, 8, 9, u"max"_s);
    time.advance(2s);
    ASSERT_TRUE(frame.isMaximized());
    leaves(8); // who has arranged it
    EXPECT_FALSE(frame.isMaximized());
    Other before(*this);
    EXPECT_FALSE(before.frame.isMaximized());
    comes(others[0]);
    Other after(*this);
    EXPECT_TRUE(frame.isMaximized() && before.frame.isMaximized() && after.frame.isMaximized());
    EXPECT_EQ(big(), "Cem");
    EXPECT_EQ(bigIn(before.window), "Cem");
    EXPECT_EQ(bigIn(after.window), "Cem");
    write(u"2"_s, 8, 9, u"res"_s);
    EXPECT_FALSE(frame.isMaximized() || before.frame.isMaximized() || after.frame.isMaximized());
}

TEST_F(Arranged, leavesTheBoardToWhoeverComesAfterTheOneWhoArranged)
{
    const struct
    {
        const char* why;
        int writer;
        QString system; // of Ben
        bool isLarge;
    } rows[] = {
        {"he is here", 8, u"Windows 11"_s, true},
        {"he has left", 50, {}, false},
        {"he is back with a client that arranges nothing", 8, u"Android 14"_s, false},
        {"it was this user, with another client", 7, {}, false},
    };
    int slot = 100;
    window.classLeft();
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        others[0].set(u"OS", row.system);
        join(others);
        write(QString::number(slot++), row.writer, 9, u"max"_s);
        LiteWindowBox entered{time};
        entered.onMaximize = frame.onMaximize;
        LiveVideoContainer late{{services, controls, streamingLayer, &entered},
                                engine,
                                std::make_shared<OwnDevices>(engine, services)};
        late.classBegan();
        sends(9, u"Cem"_s);
        time.advance(3s);
        EXPECT_EQ(entered.isMaximized(), row.isLarge);
        late.classLeft();
    }
}

// Cameras, voices and people with neither, in any order.
TEST_F(Arranged, showsThePresenterFirstUnlessTheUserChoosesSomebody)
{
    open();
    const auto petraSends = [this] { sends(10, u"Petra"_s, u"p"_s); };
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    EXPECT_EQ(big(), "Ben");
    petraSends();
    EXPECT_EQ(big(), "Petra") << "she came last";
    leaves(10);
    EXPECT_NE(big(), "Petra");
    petraSends();
    EXPECT_EQ(big(), "Petra") << "she was lost for a moment";
    window.roster().choose(u"9"_s);
    leaves(10);
    petraSends();
    EXPECT_EQ(big(), "Cem") << "he has chosen him";
    leaves(9);
    EXPECT_EQ(big(), "Petra");
}

TEST_F(Arranged, showsEverybodyToALatecomer)
{
    Record idle = person(10, u"Dan"_s), voice = person(11, u"Eva"_s);
    idle.set(u"videoStatus", "videoStopped");
    idle.set(u"audioStatus", "audioMuted");
    others.push_back(idle);
    join(others);
    open();
    const auto entry = [](int user, const QString& type, const QString& video) {
        return Record{{u"userID"_s, user},        {u"userName"_s, QString::number(user)},
                      {u"userType"_s, type},      {u"groupID"_s, "-1"},
                      {u"streamType"_s, "video"}, {u"stream"_s, u"%1%2_c1_v_-1_1"_s.arg(type).arg(user)},
                      {u"videoStatus"_s, video},  {u"audioStatus"_s, "audioUnMuted"}};
    };
    // One of them has his camera off, so that only his voice comes.
    mainServer().callClient(u"ListenAllStreams"_s, {ValueList{entry(8, u"a"_s, u"videoStarted"_s),
                                                              entry(12, u"p"_s, u"videoStarted"_s),
                                                              entry(9, u"a"_s, u"videoStopped"_s)},
                                                    false, "7"});
    EXPECT_EQ(window.numAllVideos(), 4);
    EXPECT_EQ(big(), "12");
}

TEST_F(Arranged, callsEverybodyByTheNewestName)
{
    open();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    const auto isCalled = [this](int user, const QString& name) {
        mainServer().callClient(u"UpdateUserNameUFS"_s, {user, name});
    };
    isCalled(8, u"Benjamin"_s);
    isCalled(9, u"Cemal"_s);
    EXPECT_EQ(big(), "Benjamin");
    EXPECT_EQ(window.roster().strip.arrListImg.at(1).text(u"userName"), "Cemal");
    leaves(9);
    EXPECT_FALSE(window.roster().strip.hasChoice());
}

TEST_F(Arranged, callsThoseByTheirNewNamesWhoWereRenamedWhileHeWasAway)
{
    open();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    window.connectionLost();
    others[0].set(u"userName", "Benjamin");
    others[1].set(u"userName", "Cemal");
    join(others);
    open();
    EXPECT_EQ(big(), "Benjamin");
    EXPECT_EQ(window.roster().strip.arrListImg.at(1).text(u"userName"), "Cemal");
}

TEST_F(Arranged, seesHisNewGroup)
{
    others[1].set(u"groupID", "3");
    join(others);
    open();
    listStreams();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s, u"a"_s, u"3"_s);
    EXPECT_EQ(big(), "Ben");
    EXPECT_EQ(window.numAllVideos(), 1);
    Record moved = own.copy();
    moved.set(u"groupID", "3");
    mainServer().callClient(u"userGroupUpdated"_s, {Record{{u"user"_s, moved}}, Record()});
    EXPECT_EQ(window.numAllVideos(), 0);
    EXPECT_TRUE(mainServer().lastCall(u"ReceiveStreams"_s)) << "of those whom he may see now";
    sends(9, u"Cem"_s, u"a"_s, u"3"_s);
    EXPECT_EQ(big(), "Cem");
}

TEST_F(Arranged, showsEveryLargeVideoAboveWhatWasOpenedMeanwhile)
{
    int raised = 0, slot = 0;
    window.on<MinimizeAllFromReceivingLayer>(life, [&] { ++raised; });
    open();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    for (const auto& action : {u"max"_s, u"click"_s, u"upd"_s}) {
        write(QString::number(++slot), 8, 9, action);
        time.advance(2s);
    }
    EXPECT_EQ(raised, 3);
}

// Above a film that was opened meanwhile: for him, as for those who were here, it is large from now on.
TEST_F(Arranged, countsAsOpenedAnewWhenWhoIsLargeComesBack)
{
    write(u"1000"_s, 8, 9, u"max"_s);
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    open();
    time.advance(3s);
    ASSERT_TRUE(frame.isMaximized());
    EXPECT_EQ(window.openedAt(), 1000);
    leaves(9);
    ASSERT_FALSE(frame.isMaximized());
    comes(others[1]);
    sends(9, u"Cem"_s);
    time.advance(3s);
    ASSERT_TRUE(frame.isMaximized());
    EXPECT_EQ(window.openedAt(), std::nullopt);
}

TEST_F(Arranged, endsWithTheLastOfManyStepsThatComeAtOnce)
{
    open();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    write(u"1"_s, 8, 8, u"max"_s);
    time.advance(2s);
    ASSERT_EQ(big(), "Ben");
    int slot = 1;
    for (const auto& [user, action] : {std::pair(8, u"click"_s), {8, u"res"_s}, {9, u"max"_s}})
        media.objects.set(u"rec_receivingFSO"_s, QString::number(++slot),
                          delimited::frame({u"8"_s, QString::number(user), action}));
    time.advance(3s);
    EXPECT_TRUE(frame.isMaximized());
    EXPECT_EQ(big(), "Cem");
}

TEST_F(Arranged, staysAsItIsWhileARecordSaysNothingKnown)
{
    open();
    sends(8, u"Ben"_s);
    write(u"1"_s, 8, 8, u"tilt"_s);
    time.advance(2s);
    EXPECT_FALSE(frame.isMaximized());
    write(u"2"_s, 8, 8, u"max"_s);
    EXPECT_TRUE(frame.isMaximized());
}

TEST_F(Arranged, showsWhoSendsNothingOnceTheStreamsAreThere)
{
    const auto idle = [](int id) {
        Record user = person(id, QString::number(id));
        user.set(u"videoStatus", "videoStopped");
        user.set(u"audioStatus", "audioMuted");
        return user;
    };
    for (int id : {10, 11, 12})
        mainServer().callClient(u"OnlineMessage"_s, {Record{{u"user"_s, idle(id)}}});
    mainServer().callClient(u"OFFLineMessage"_s, {Record{{u"user"_s, person(10, {})}}, ValueList()});
    window.connectionLost(); // and 12 goes, too
    join({idle(11)});
    EXPECT_EQ(window.numAllVideos(), 0);
    open();
    listStreams();
    EXPECT_EQ(window.numAllVideos(), 1);
    EXPECT_EQ(big(), "11");
}

TEST_F(Arranged, keepsAPlaceForWhoComesBackWithEverythingOffAlsoForWhoeverCameFirst)
{
    open(); // to a class in which nobody sends yet
    listStreams();
    sends(8, u"Ben"_s);
    Record ben = person(8, u"Ben"_s);
    mainServer().callClient(u"OFFLineMessage"_s, {Record{{u"user"_s, ben}}, ValueList()});
    ASSERT_EQ(window.numAllVideos(), 0);
    ben.set(u"videoStatus", "videoStopped");
    ben.set(u"audioStatus", "audioMuted");
    mainServer().callClient(u"OnlineMessage"_s, {Record{{u"user"_s, ben}}});
    EXPECT_EQ(window.numAllVideos(), 1);
    EXPECT_EQ(big(), "Ben");
}

TEST_F(Arranged, givesTheWindowToWhoeverIsLeft)
{
    open();
    sends(8, u"Ben"_s);
    sends(9, u"Cem"_s);
    EXPECT_TRUE(window.roster().strip.hasChoice());
    mainServer().callClient(u"OFFLineMessage"_s, {Record{{u"user"_s, person(8, u"Ben"_s)}}, ValueList()});
    EXPECT_EQ(big(), "Cem");
    EXPECT_EQ(receiving(), "a9");
    EXPECT_FALSE(window.roster().strip.hasChoice());
    EXPECT_EQ(window.numAllVideos(), 1);
    mainServer().callClient(u"OFFLineMessage"_s, {Record{{u"user"_s, person(9, u"Cem"_s)}}, ValueList()});
    EXPECT_EQ(big(), "nobody");
    EXPECT_TRUE(engine.players.empty());
}
