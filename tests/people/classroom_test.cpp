#include "base/delimited.h"
#include "people/chat/chatcontainer.h"
#include "people/chat/chatmarkup.h"
#include "people/hands/raisehandnotification.h"
#include "people/list/attendeelistlayer.h"
#include "tests/classroom/practicevisit.h"

namespace {

// The whole classroom with the windows about its people.
struct PeopleInClass : AtThePracticeClassroom
{
    void enter(const QString& link)
    {
        AtThePracticeClassroom::enter(link, {.chat = people::makeChat,
                                             .raiseHand = people::makeRaiseHand,
                                             .attendees = people::makeAttendeeList});
        ben.join(room.attendeeLink(), u"Ben"_s);
        outside.time.advance(1s);
    }
    ClassroomPanels& panels() { return view().container()->panels; }
    QString message() { return view().container()->msgObj.text(); }
};

} // namespace

TEST_F(PeopleInClass, thePresenterSeesARaisedHandAndLowersIt)
{
    enter(room.presenterLink());
    const QString id = QString::number(ben.id());
    const auto hands = ben.main().sharedObject(u"raiseHand_fso"_s);
    outside.time.advance(1s);
    hands->set(u"rh_"_s + id, delimited::frame({id, u"Ben"_s, u"1"_s, u"on"_s}));
    outside.time.advance(1s);
    EXPECT_EQ(view().bar()->property("raisedHands"), "1");
    view().bar()->tapAttendees();
    QObject* const list = panels().attendeeListContainer->object();
    EXPECT_TRUE(list->property("raisedHandsOnly").toBool());

    QMetaObject::invokeMethod(list, "select", Q_ARG(int, 0), Q_ARG(bool, true));
    QMetaObject::invokeMethod(list, "acknowledge");
    outside.time.advance(1s);
    EXPECT_EQ(view().bar()->property("raisedHands"), "");
    EXPECT_EQ(list->property("raisedHands"), "");
    EXPECT_EQ(hands->value(u"rh_"_s + id).toText(), delimited::frame({id, u"Ben"_s, u"0"_s, u"on"_s}));
}

TEST_F(PeopleInClass, whoeverLeavesTakesHisRaisedHandAlong)
{
    enter(room.presenterLink());
    const auto hands = [&] {
        QObject* const list = panels().attendeeListContainer->object();
        EXPECT_EQ(list->property("raisedHands"), view().bar()->property("raisedHands"));
        return list->property("raisedHands").toString();
    };
    const auto raise = [&] {
        const QString id = QString::number(ben.id());
        const auto object = ben.main().sharedObject(u"raiseHand_fso"_s);
        outside.time.advance(1s);
        object->set(u"rh_"_s + id, delimited::frame({id, u"Ben"_s, u"1"_s, u"on"_s}));
        outside.time.advance(1s);
    };
    raise();
    EXPECT_EQ(hands(), "1");
    ben.leave();
    outside.time.advance(1s);
    EXPECT_EQ(hands(), "");

    ben.join(room.attendeeLink(), u"Ben"_s);
    outside.time.advance(1s);
    raise();
    EXPECT_EQ(hands(), "1");
    room.dropConnections(GlobalInfo::getInstance().UserName);
    ben.leave(); // nobody is there to see it
    outside.time.advance(20s);
    EXPECT_EQ(hands(), "");
}

TEST_F(PeopleInClass, newsAreMarkedUntilTheyWereReadAlsoForWhoComesBack)
{
    const auto enterAgain = [&] {
        program.view.reset();
        outside.time.advance(1s);
        AtThePracticeClassroom::enter(room.attendeeLink(), {.chat = people::makeChat});
    };
    enterAgain();
    practice::Classmate petra{outside.time, {room.http(), room.connector()}};
    petra.join(room.presenterLink(), {});
    outside.time.advance(1s);
    const QString id = QString::number(petra.id());
    const auto sayTo = [&](const QString& receiver, const char* words) {
        const people::ChatRecord record{.senderId = id,
                                        .senderName = u"Petra"_s,
                                        .markup = people::markupOf(QString::fromLatin1(words)),
                                        .receiverId = receiver};
        petra.call(record.isPrivate() ? u"ChatManager.vantel7_0.SendPrivateChat"_s
                                      : u"ChatManager.vantel7_0.SendChat"_s,
                   {record.text(), id, receiver, u"m"_s});
        outside.time.advance(1s);
    };
    const QString own = QString::number(GlobalInfo::getInstance().UserID);
    const auto chat = [&] { return qobject_cast<people::ChatContainer*>(panels().chatContainer->object()); };
    const auto unread = [&] { return chat()->property("unread").toInt(); };
    panels().chatContainer.showWindowBox();
    sayTo(own, "Well done");
    EXPECT_EQ(unread(), 1);
    chat()->setMaximized(true);
    chat()->chooseReceiver(id, u"Petra"_s);
    EXPECT_EQ(unread(), 0);
    sayTo(people::ChatRecord::everybody, "Page 7, please");
    EXPECT_EQ(unread(), 1);
    EXPECT_TRUE(chat()->property("classUnread").toBool());
    chat()->chooseEverybody();
    EXPECT_EQ(unread(), 0);

    enterAgain();
    ASSERT_EQ(QString::number(GlobalInfo::getInstance().UserID), own);
    EXPECT_EQ(unread(), 0) << "he has read it";
    program.view.reset();
    sayTo(own, "Where are you?");
    enterAgain();
    EXPECT_EQ(unread(), 1);
}

TEST_F(PeopleInClass, aPupilIsToldWhenHisHandWasSeenAndOnlyThen)
{
    const QString seen = Texts::bundle().text(u"rhTeacherAck"_s);
    enter(room.attendeeLink());
    practice::Classmate petra{outside.time, {room.http(), room.connector()}};
    petra.join(room.presenterLink(), {});
    outside.time.advance(1s);
    view().bar()->tapRaiseHand();
    outside.time.advance(1s);
    room.dropConnections(GlobalInfo::getInstance().UserName);
    outside.time.advance(20s);
    EXPECT_NE(message(), seen);

    const QString id = QString::number(GlobalInfo::getInstance().UserID);
    const auto hands = petra.main().sharedObject(u"raiseHand_fso"_s);
    outside.time.advance(1s);
    hands->set(u"rh_"_s + id, delimited::frame({id, {}, u"0"_s, u"on"_s}));
    outside.time.advance(1s);
    EXPECT_EQ(message(), seen);
}
