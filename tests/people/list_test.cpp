#include "people/list/attendeelistlayer.h"
#include "people/list/sessionlisthost.h"
#include "tests/session/practiceclass.h"

using namespace people;
using practice::Classmate;

namespace {

// Petra Stone's list, in a class of the practice classroom that Ben is in.
class ListTest : public testing::Test
{
protected:
    ListTest()
    {
        ben.join(test.room.attendeeLink(), u"Ben"_s);
        test.enter(u"Petra"_s, true);
        test.info.IsSessionOn = true;
        wait(1s);
        load();
    }
    void load() { list.loadAttendeeList(test.controls.clientDetails); }
    void wait(Scheduler::Duration time) { test.time.advance(time); }
    AttendeeRow row(int index = 0)
    {
        const auto& attendees = *list.property("attendees").value<Attendees*>();
        return attendees.data(attendees.index(index, 0), Qt::UserRole).value<AttendeeRow>();
    }
    QString names()
    {
        const auto& attendees = *list.property("attendees").value<Attendees*>();
        QStringList names;
        for (int i = 0; i < attendees.rowCount(); ++i)
            names.append(row(i).name);
        return names.join(u' ');
    }
    // Of Ben.
    QString icons()
    {
        return row().video.picture + u' ' + row().audio.picture + u' ' + row().writing.picture;
    }
    bool isBusy() { return row().video.isBusy || row().audio.isBusy || row().writing.isBusy; }
    void raiseHand(const Classmate& mate, bool up)
    {
        test.controls.updateParticipantControls(mate.id(), u"raiseHand"_s, {}, {}, up ? "1" : "0");
    }

    PracticeClass test;
    Classmate ben{test.time, {test.room.http(), test.room.connector()}};
    AttendeeListLayer list{
        std::make_unique<SessionListHost>(test.info, test.controls),
        {.scheduler = test.time, .textOf = [](const QString& key) { return key; }, .desktopApp = u"linux"_s}};
};

const QString nothing = u"NoVideoCtrl NoAudioCtrl NoWritingCtrl"_s;

} // namespace

TEST_F(ListTest, givesAndTakesEveryControl)
{
    ben.offers = Classmate::Offers::Accept;
    EXPECT_EQ(list.property("title"), "LMTTAttList (1)");
    EXPECT_EQ(icons(), nothing);
    const struct
    {
        const char *control, *given;
    } rows[] = {{"writing", "NoVideoCtrl NoAudioCtrl WithWritingCtrl"},
                {"audio", "NoVideoCtrl WithAudio NoWritingCtrl"},
                {"video", "WithVideo WithAudio NoWritingCtrl"}};
    for (const auto& row : rows) {
        for (const QString& after : {QString::fromLatin1(row.given), nothing}) {
            list.tapControl(0, QString::fromLatin1(row.control));
            EXPECT_TRUE(isBusy());
            wait(1s);
            EXPECT_FALSE(isBusy());
            EXPECT_EQ(icons(), after);
        }
    }
}

TEST(Attendees, seeWhoIsInTheirGroup)
{
    const struct
    {
        Value mine, his;
        int seen;
    } rows[] = {{"-1", "-1", 1}, {"-1", "3", 0}, {"3", 3, 1}, {{}, {}, 1}, {"-1", {}, 1}, {"3", nullptr, 0}};
    for (const auto& row : rows) {
        const auto others = std::make_shared<RecordList>(QStringList{u"userInfo.userName"_s});
        others->append({{u"userInfo"_s, Record{{u"userID"_s, 5}, {u"groupID"_s, row.his}}}});
        Attendees attendees;
        attendees.follow(others, {{u"userID"_s, 6}, {u"userType"_s, "a"}, {u"groupID"_s, row.mine}}, {});
        EXPECT_EQ(attendees.rowCount(), row.seen)
            << (row.mine.describe() + ' ' + row.his.describe()).toStdString();
    }
}

TEST_F(ListTest, whatIsAskedEnds)
{
    ben.offers = Classmate::Offers::Refuse;
    test.info.showControlAcceptComp = true;
    list.tapControl(0, u"video"_s);
    wait(1s);
    EXPECT_EQ(icons(), nothing);
    EXPECT_FALSE(isBusy());

    ben.offers = Classmate::Offers::Ignore;
    list.tapControl(0, u"video"_s);
    wait(Handover::patience - 1s);
    EXPECT_TRUE(isBusy());
    wait(2s);
    EXPECT_FALSE(isBusy());
    EXPECT_EQ(icons(), nothing);

    list.tapControl(0, u"writing"_s);
    wait(1s);
    test.info.IsSessionOn = false; // then nothing can be taken back
    list.tapControl(0, u"writing"_s);
    EXPECT_FALSE(isBusy());
    EXPECT_EQ(icons(), "NoVideoCtrl NoAudioCtrl WithWritingCtrl");

    test.main->link().close();
    list.tapControl(0, u"audio"_s);
    EXPECT_FALSE(isBusy());
}

TEST_F(ListTest, whoComesBackWithoutHisCameraHasNone)
{
    ben.offers = Classmate::Offers::Accept;
    list.tapControl(0, u"video"_s);
    wait(1s);
    ben.leave();
    wait(1s);
    ben.join(test.room.attendeeLink(), u"Ben"_s);
    wait(1s);
    EXPECT_TRUE(isBusy());
    wait(Handover::patience);
    EXPECT_FALSE(isBusy());
    EXPECT_EQ(icons(), nothing);
}

TEST_F(ListTest, startsOnlySoManyVideos)
{
    const struct
    {
        const char *group, *role;
        int running;
        bool isGiven;
    } rows[] = {{"-1", "a", 5, false}, {"-1", "a", 4, true}, {"3", "a", 4, false}, {"3", "gl", 4, true}};
    for (const auto& row : rows) {
        const QString group = QString::fromLatin1(row.group);
        test.info.UserGroupID = group;
        test.controls.dicVidCount = {{group, row.running}};
        test.controls.participantColl->at(0).record(u"userInfo").set(u"groupUserType", row.role);
        list.tapControl(0, u"video"_s);
        EXPECT_EQ(isBusy(), row.isGiven);
        EXPECT_EQ(list.property("notice").toString().isEmpty(), row.isGiven);
        wait(100s);
    }
}

TEST_F(ListTest, countsAVideoOnlyUntilItIsRefused)
{
    Classmate cem{test.time, {test.room.http(), test.room.connector()}};
    cem.join(test.room.attendeeLink(), u"Cem"_s);
    wait(1s);
    test.controls.dicVidCount = {{u"-1"_s, 4}};
    list.tapControl(0, u"video"_s);
    list.tapControl(1, u"video"_s);
    EXPECT_EQ(list.property("notice"), "DVLiveVidNotAllowed");
    ben.call(u"AttendeeDeniedVideoControl"_s, {false, Record()});
    wait(1s);
    list.tapControl(1, u"video"_s);
    EXPECT_TRUE(row(1).video.isBusy);
}

TEST_F(ListTest, countsAVideoOnlyAWhileAfterItsOwnerHasLeft)
{
    Classmate cem{test.time, {test.room.http(), test.room.connector()}};
    cem.join(test.room.attendeeLink(), u"Cem"_s);
    wait(1s);
    test.controls.dicVidCount = {{u"-1"_s, 4}};
    list.tapControl(0, u"video"_s);
    ben.leave();
    wait(10s);
    test.controls.dicVidCount = {{u"-1"_s, 4}};
    list.tapControl(0, u"video"_s);
    EXPECT_FALSE(row().video.isBusy) << "the server still has his stream";
    wait(10s);
    test.controls.dicVidCount = {{u"-1"_s, 4}};
    list.tapControl(0, u"video"_s);
    EXPECT_TRUE(row().video.isBusy);
}

TEST_F(ListTest, showsRaisedHandsAloneUntilTheyAreAnswered)
{
    Classmate ann(test.time, {test.room.http(), test.room.connector()});
    wait(1s);
    ann.join(test.room.attendeeLink(), u"Ann"_s);
    wait(1s);
    EXPECT_EQ(names(), "Ben Ann"); // as they came
    QStringList answered;
    Lifetime life;
    list.on<AcknowledgeAttendeeRequest>(life, [&](const AcknowledgeAttendeeRequest& request) {
        answered.append(request.userName);
        raiseHand(request.userName == "Ann"_L1 ? ann : ben, false);
    });
    raiseHand(ann, true);
    list.setEnableDisableRhBtn(u" 1 "_s);
    EXPECT_EQ(list.property("raisedHands"), "1");
    list.showRaiseHandView();
    EXPECT_EQ(names(), "Ann");
    EXPECT_EQ(list.property("title"), "DVRaiseHandList (1)");
    raiseHand(ben, true);
    EXPECT_EQ(names(), "Ben Ann");
    list.select(0, true);
    EXPECT_EQ(list.property("selected"), 1);
    test.controls.updateParticipantControls(ben.id(), u"blk"_s, {}, {}, "blocked");
    list.select(0, true);
    EXPECT_EQ(list.property("selected"), 0);
    test.controls.updateParticipantControls(ben.id(), u"blk"_s, {}, {}, "unBlock");
    list.select(0, true);
    list.select(1, true);
    list.acknowledge();
    EXPECT_EQ(answered, QStringList({u"Ben"_s, u"Ann"_s}));
    EXPECT_EQ(list.property("title"), "LMTTAttList (2)");

    list.showRaiseHandView(); // somebody else has answered the last one meanwhile
    wait(0s);
    EXPECT_EQ(names(), "Ben Ann");
}
