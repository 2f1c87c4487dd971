#include "base/delimited.h"
#include "people/hands/raisehandnotification.h"
#include "tests/people/member.h"

using namespace Qt::StringLiterals;
using people::RaiseHandNotification;

namespace {

class HandsTest : public testing::Test
{
protected:
    struct Person
    {
        Person(HandsTest& test, const QString& link, const QString& name)
            : Person(test, std::make_unique<Member>(test.time, test.room, test.room.connector(), link, name))
        {}
        Person(HandsTest& test, std::unique_ptr<Member> who) : member(*who), hands(test.time, std::move(who))
        {
            member.mate.onJoined = [this] { hands.classBegan(); };
            member.mate.onOut = [this](const QString&) { hands.connectionLost(); };
            hands.on<RaiseHandAcknowledged>(life, [this](const RaiseHandAcknowledged& event) {
                if (event.isSeen && event.attendeeId == id())
                    ++timesSeen; // what the user is told
            });
            member.enter();
            test.time.settle();
        }
        QString id() const { return QString::number(member.userId()); }
        void raise() { hands.raiseHandToPresenter(id(), member.userName()); }

        Member& member;
        RaiseHandNotification hands;
        int timesSeen = 0;
        Lifetime life;
    };
    void lower(const Person& person)
    {
        petra.hands.acknowledgeByPresenter(person.id(), person.member.userName());
        time.settle();
    }
    void comesBack(Person& person)
    {
        person.member.enter();
        time.settle();
    }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    Person petra{*this, room.presenterLink(), {}};
    Person ann{*this, room.attendeeLink(), u"Ann²"_s};
    Person ben{*this, room.attendeeLink(), u"Ben"_s};
};

} // namespace

TEST_F(HandsTest, aHandIsUpUntilThePresenterHasSeenIt)
{
    ann.raise();
    ben.raise();
    time.settle();
    EXPECT_EQ(petra.hands.raisedHands(), 2);
    lower(ann);
    EXPECT_EQ(petra.hands.raisedHands(), 1);
    EXPECT_EQ(ann.timesSeen, 1);
    EXPECT_EQ(ben.timesSeen, 0);
}

// Each report makes the presenter's list look for the person.
TEST_F(HandsTest, handsOfThousandsWhoAreNotHereCountTogether)
{
    ann.raise();
    time.settle();
    int told = 0;
    const Lifetime life;
    petra.hands.on<RaiseHandAcknowledged>(life, [&] { ++told; });
    std::vector<practice::SharedObjects::Change> hands;
    for (int id = 5000; id < 6000; ++id) {
        const QString user = QString::number(id);
        hands.push_back({u"rh_"_s + user, delimited::frame({user, u"Nobody"_s, u"0"_s, u"on"_s})});
    }
    room.classroom().objects().change(u"raiseHand_fso"_s, hands);
    time.settle();
    EXPECT_LE(told, 1);
    EXPECT_EQ(petra.hands.raisedHands(), 1);
}

TEST_F(HandsTest, aLostConnectionIsNoAnswer)
{
    ann.raise();
    time.settle();
    room.dropConnections(ann.member.userName());
    time.settle();
    EXPECT_EQ(petra.hands.raisedHands(), 0);
    comesBack(ann);
    EXPECT_EQ(petra.hands.raisedHands(), 1);
    EXPECT_EQ(ann.timesSeen, 0);

    // Lowered while she was away.
    room.dropConnections(ann.member.userName());
    time.settle();
    lower(ann);
    comesBack(ann);
    EXPECT_EQ(petra.hands.raisedHands(), 0);
    EXPECT_EQ(ann.timesSeen, 1);
}

TEST_F(HandsTest, aHandThatTheClassHasNotSeenIsRaisedOnceItIsBack)
{
    ann.raise();
    room.dropConnections(ann.member.userName()); // with the hand on its way
    time.settle();
    EXPECT_EQ(petra.hands.raisedHands(), 0);
    comesBack(ann);
    EXPECT_EQ(petra.hands.raisedHands(), 1);

    lower(ann);
    room.dropConnections(ann.member.userName());
    time.settle();
    ann.raise(); // while nobody can hear of it
    comesBack(ann);
    EXPECT_EQ(petra.hands.raisedHands(), 1);

    lower(ann);
    room.dropConnections(ann.member.userName());
    time.settle();
    comesBack(ann);
    EXPECT_EQ(petra.hands.raisedHands(), 0) << "she has had her answer";
}

TEST_F(HandsTest, thePresenterFindsWhatHappenedWhileHeWasAway)
{
    ann.raise();
    time.settle();
    room.dropConnections(petra.member.userName());
    time.settle();
    ben.raise();
    ann.member.mate.leave();
    time.settle();
    comesBack(petra);
    EXPECT_EQ(petra.hands.raisedHands(), 1); // Ann's is no longer there to be seen
    lower(ben);
    EXPECT_EQ(petra.hands.raisedHands(), 0);
}

TEST_F(HandsTest, nobodySaysOfSomebodyWhoIsHereThatHeHasLeft)
{
    ann.raise();
    time.settle();
    const auto hands = ben.member.sharedObject(u"raiseHand_fso"_s);
    hands->set(u"rh_"_s + ann.id(), delimited::frame({ann.id(), u"Ann"_s, u"1"_s, u"off"_s}));
    time.settle();
    EXPECT_EQ(petra.hands.raisedHands(), 1);
    room.dropConnections(petra.member.userName());
    time.settle();
    comesBack(petra);
    EXPECT_EQ(petra.hands.raisedHands(), 1);
}

// Another kind of server may let anybody write anything.
TEST_F(HandsTest, handsOfPeopleWhoAreNotHereCountForNothing)
{
    std::vector<practice::SharedObjects::Change> hands;
    for (int id = 1000; id < 3000; ++id) {
        const QString who = QString::number(id);
        hands.push_back({u"rh_"_s + who, delimited::frame({who, u"Nobody"_s, u"1"_s, u"on"_s})});
    }
    ann.raise();
    room.classroom().objects().change(u"raiseHand_fso"_s, hands);
    time.settle();
    EXPECT_EQ(petra.hands.raisedHands(), 1);
}
