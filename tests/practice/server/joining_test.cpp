/*
 * Takes clients into a practice room and out again and checks what they are told: the records of
 * themselves and the others, the reason of a refusal, and whether someone who returns keeps the
 * old id. The clock moves only when a test moves it, so each outcome is read after settle or
 * advance. Two tests connect without a Visit, to choose for themselves what they send about the
 * user.
 */
#include "visit.h"

TEST(Joining, leadsFromTheLinkThroughBothConnectionsIntoTheClass)
{
    ManualScheduler time;
    PracticeRoom room(time);
    // These 90 seconds come back below as 90'000, the third argument of the join message, which
    // therefore counts the class time in milliseconds.
    time.advance(90s);
    Visit petra(time, room);
    petra.mate.join(room.presenterLink(), {});
    time.settle();
    ASSERT_TRUE(petra.mate.isIn()) << petra.outBecause.toStdString();

    const ValueList join = petra.last(u"LoadClientInfoFromServer"_s);
    ASSERT_EQ(join.size(), 7u);
    const Record own = join[0].toRecord().record(u"user");
    EXPECT_EQ(own.text(u"userName"), "Petra Stone");
    EXPECT_EQ(own.text(u"userType"), "p");
    EXPECT_EQ(own.text(u"videoStatus"), "videoStarted");
    EXPECT_EQ(own.integer(u"sessionDuration"), 3600);
    // Petra is alone in the class, so the first entry of the list is her own and has to equal what
    // she was told about herself.
    EXPECT_EQ(join[1].toRecord().valueAt(0).toRecord().record(u"user"), own);
    EXPECT_EQ(join[2], Value(90'000));
}

TEST_F(InClass, everybodyLearnsWhoComesAndGoes)
{
    EXPECT_EQ(petra.last(u"OnlineMessage"_s).at(0).toRecord().record(u"user").text(u"userName"), "Ann");
    ann.mate.leave();
    time.settle();
    EXPECT_EQ(petra.last(u"OFFLineMessage"_s).at(0).toRecord().record(u"user").integer(u"userID"),
              ann.mate.id());
}

TEST_F(InClass, somebodyCanBeGoneWithoutAWord)
{
    // Forgetting what Petra heard while everybody came in lets the check below cover the vanishing
    // alone.
    petra.forget();
    room.vanish(u"Ann"_s);
    time.settle();
    EXPECT_TRUE(petra.heard.empty());
    EXPECT_FALSE(room.findOnline(u"Ann"_s));
    EXPECT_FALSE(ann.mate.isIn());
}

TEST_F(InClass, nobodyLearnsWhatBuysBackAnIdentityOfOthers)
{
    // Coming back as the same user takes both ids, so each is hidden from the others: the server
    // id is blank in what Petra hears of Ann, and the static id is -1 in the list that Ann gets.
    const Record seen = petra.last(u"OnlineMessage"_s).at(0).toRecord().record(u"user");
    EXPECT_EQ(seen.text(u"userServerID"), "");
    const Record all = ann.last(u"LoadClientInfoFromServer"_s).at(1).toRecord();
    EXPECT_EQ(all.record(QString::number(petra.mate.id())).record(u"user").text(u"userStaticID"), "-1");
}

TEST_F(InClass, whoComesBackWithBothIdsIsTheSameUser)
{
    const int id = ann.mate.id();
    // Ann does not leave here but loses her connections, and joining again under the same name
    // gives her the old id.
    room.dropConnections(u"Ann"_s);
    time.settle();
    EXPECT_FALSE(ann.mate.isIn());
    ann.mate.join(room.attendeeLink(), u"Ann"_s);
    time.settle();
    EXPECT_EQ(ann.mate.id(), id);

    // Ben has the same tablet, and so the same remembered ids.
    ann.mate.leave();
    // The name is what differs now, and it has to be enough to keep Ben from becoming Ann.
    ann.mate.join(room.attendeeLink(), u"Ben"_s);
    time.settle();
    EXPECT_TRUE(ann.mate.isIn());
    EXPECT_NE(ann.mate.id(), id);
}

TEST_F(InClass, aSecondSignInEndsTheFirst)
{
    Visit elsewhere(time, room);
    elsewhere.mate.join(room.presenterLink(), {});
    time.settle();
    EXPECT_EQ(petra.outBecause, "Signed in elsewhere.");
    EXPECT_TRUE(elsewhere.mate.isIn());
    EXPECT_EQ(elsewhere.mate.id(), petra.mate.id());
}

TEST(Joining, isRefusedWithTheReasonThatClientsKnow)
{
    ManualScheduler time;
    PracticeRoom room(time);
    // Each of these lessons turns an attendee away for a reason of its own: no seats, cancelled,
    // or permanent and not yet opened by its presenter.
    auto& small = room.school().addLesson({.title = u"Small"_s, .start = time.wallClock(), .seats = 0});
    auto& cancelled =
        room.school().addLesson({.title = u"Off"_s, .start = time.wallClock(), .cancelled = true});
    auto& permanent = room.school().addLesson({.title = u"Open house"_s, .permanent = true});
    const struct
    {
        const Lesson& lesson;
        QString reason;
    } rows[] = {{small, u"InValidTavNoAttendeeSeats"_s},
                {cancelled, u"InValidClassCancelled"_s},
                {permanent, u"PermaUrl"_s}};
    for (const auto& row : rows) {
        // A new visit for each row, so that no reason is left over from the row before.
        Visit ann(time, room);
        ann.mate.join(room.link(row.lesson, false), u"Ann"_s);
        time.settle();
        EXPECT_EQ(ann.outBecause, row.reason);
    }
    // This has to come after the rows, because the permanent class must not be live yet when Ann
    // is turned away from it.
    Visit petra(time, room);
    petra.mate.join(room.link(permanent, true), {});
    time.settle();
    EXPECT_TRUE(petra.mate.isIn()) << "its presenter makes a permanent class live";

    room.refuseNext(u"4"_s);
    Visit ann(time, room);
    ann.mate.join(room.attendeeLink(), u"Ann"_s);
    time.settle();
    EXPECT_EQ(ann.outBecause, "4");
}

TEST(Joining, asPresenterNeedsMoreThanSayingSo)
{
    ManualScheduler time;
    PracticeRoom room(time);
    const auto connection = rtmp::makeConnection(time, room.connector());
    Record self;
    // The handler is set before connecting so that the server's first call is not missed. It takes
    // the user record from the first argument, and a later call would replace it.
    connection->onCall = [&](const QString&, const ValueList& arguments) {
        self = arguments.at(0).toRecord().record(u"user");
        return Value();
    };
    // The connection claims the type p and a static id without having either from a presenter's
    // link. The server must answer with type a and without writing control.
    connection->connect(
        "rtmp://127.0.0.1/CPool1/"_L1 + room.lesson().plan().code,
        {Record{{u"userType"_s, u"p"_s}, {u"userStaticID"_s, u"1"_s}, {u"userName"_s, u"Eve"_s}}});
    time.settle();
    EXPECT_EQ(self.text(u"userType"), "a");
    EXPECT_EQ(self.text(u"userWriting"), "false");
}

TEST(Joining, worksHoweverMuchTheOthersHaveToSayAboutThemselves)
{
    ManualScheduler time;
    PracticeRoom room(time);
    // Holds the connections until the test ends; otherwise each would close at the end of its turn
    // in the loop and Ann would find nobody.
    std::vector<std::unique_ptr<rtmp::Connection>> talkers;
    for (const QString& name : {u"Ed"_s, u"Flo"_s}) {
        const auto& connection = talkers.emplace_back(rtmp::makeConnection(time, room.connector()));
        // Each talker sends 9 << 20 = 9,437,184 characters about itself. Ann must still get in,
        // and her list must have three entries: Ed, Flo and herself.
        connection->connect(u"rtmp://practice/CPool1/"_s + room.lesson().plan().code,
                            {Record{{u"userName"_s, name}, {u"hobbies"_s, QString(9 << 20, u'x')}}});
        time.advance(1s);
        EXPECT_TRUE(connection->isConnected());
    }
    Visit ann(time, room);
    ann.mate.join(room.attendeeLink(), u"Ann"_s);
    time.advance(1s);
    EXPECT_TRUE(ann.mate.isIn());
    EXPECT_EQ(ann.last(u"LoadClientInfoFromServer"_s).at(1).toRecord().keys().size(), 3);
}

TEST(Joining, findsAPermanentClassEmptyEachTime)
{
    ManualScheduler time;
    PracticeRoom room(time);
    auto& house = room.school().addLesson({.title = u"Open house"_s, .permanent = true});
    room.use(house);
    Visit petra(time, room);
    for (int day = 0; day < 4; ++day) {
        petra.mate.join(room.presenterLink(), {});
        time.settle();
        ASSERT_TRUE(petra.mate.isIn()) << petra.outBecause.toStdString();
        const auto hands = petra.mate.main().sharedObject(u"raiseHand_fso"_s);
        time.settle();
        // The hand raised at the end of one day must be gone on the next, so the first day only
        // shows that a new class starts empty.
        EXPECT_EQ(hands->slotNames(), QStringList()) << "day " << day;
        hands->set(u"rh_1"_s, u"²1²Ann²1²on²"_s);
        time.settle();
        // Days 0 and 2 end by leaving, days 1 and 3 by the call. The check on day 1 thus covers a
        // class that ran out, and the one on day 2 a class that was ended.
        if (day % 2)
            petra.mate.call(u"SessionEnd"_s);
        else
            petra.mate.leave(); // the class ends when its time is over
        time.advance(24h);
    }
}
