// What happens in a class, with all windows of the client in it. Every story also runs with a connection that
// is lost at one of its steps, and ends as it does without that.

#include "base/delimited.h"
#include "mediaplayer/window/medialayer.h"
#include "mediaplayer/window/sessionmediahost.h"
#include "people/chat/chatcontainer.h"
#include "people/hands/raisehandnotification.h"
#include "people/list/attendeelistlayer.h"
#include "people/polls/poll.h"
#include "practice/classmate/pen.h"
#include "tests/live/inclass.h"
#include "tests/whiteboard/support/board.h"
#include "whiteboard/window/whiteboardwindow.h"

namespace {

// A class with its real windows, which the stories work by hand. The accessors go through view(),
// so they are for use only after somebody has entered and while the program still has a view. What
// a story leaves behind is written down by describe(), line by line, so that a run with a lost
// connection can be compared with one without; anything that may rightly differ between the two
// has to stay out of those lines.
struct WholeClass : InClass
{
    WholeClass()
    {
        // The counter belongs to the type and outlives each fixture. Setting it back lets every
        // run number its shapes from the same start, whatever ran before.
        WorkSpace::uniqueNameIncrementer = 1;
        windows = withLiveWindows({.whiteboard = makeWhiteboard,
                                   .chat = people::makeChat,
                                   .raiseHand = people::makeRaiseHand,
                                   .attendees = people::makeAttendeeList,
                                   .media = mediaplayer::makeMediaPlayer,
                                   .poll = people::makePoll},
                                  engine);
    }
    ClassroomPanels& panels() { return view().container()->panels; }
    template <class Window>
    Window& window(auto& panel)
    {
        // Window must be the type that the panel really holds: qobject_cast gives null for any
        // other object, and the result is dereferenced at once.
        return *qobject_cast<Window*>(panel->object());
    }
    WhiteboardWindow& board() { return window<WhiteboardWindow>(panels().wbContainer); }
    WorkSpace& canvas() { return board().board()->workspace(); }
    people::ChatContainer& chat() { return window<people::ChatContainer>(panels().chatContainer); }
    people::Poll& poll() { return window<people::Poll>(panels().pollingObj); }
    QString own() const { return QString::number(GlobalInfo::getInstance().UserID); }

    void draw(QPointF from, QPointF to)
    {
        board().tools()->toolChange(u"freehand"_s);
        drag(from, to);
    }
    // Plays one finger from press to release, with a stop halfway: from (100, 100) to (200, 150)
    // it moves through (150, 125). The dispatcher lives only for this gesture, so none of its
    // state reaches the next one.
    void drag(QPointF from, QPointF to)
    {
        display::PointerDispatcher finger(canvas().shared_from_this());
        finger.press(from, true);
        finger.move(from, true);
        finger.move((from + to) / 2, true);
        finger.move(to, true);
        finger.release(to, true);
        wait();
    }
    void seeBoard() // as its view does
    {
        WhiteBoardContainer& shown = *board().board();
        // There is no real view to tell the board which part of it can be seen, so this reports an
        // area of 730 by 700 at the scroll position, once now and again after each scroll. The
        // board is also the context of the connection, which therefore ends with it.
        const auto show = [&shown] {
            const QPointF at = shown.scrollPosition();
            shown.viewChanged(at.x(), at.y(), 730, 700);
        };
        QObject::connect(&shown, &WhiteBoardContainer::scrolled, &shown, show);
        show();
    }
    // Somebody who loses the connection draws again what the class has not seen.
    void drawOne(QPointF from)
    {
        // Counted once, before the first attempt: the goal is one shape more than there was, so a
        // stroke that has arrived isn't drawn a second time. From (300, 100) the stroke goes to
        // (400, 150).
        const size_t before = shapes();
        insist([&] { return shapes() > before; }, [&] { draw(from, from + QPointF(100, 50)); });
    }
    // Counts the selected tab only; with one stroke on each of two tabs it gives 1 on either.
    size_t shapes() { return canvas().shapes().onCanvas().size(); }

    void describe(Outcome& outcome) override
    {
        // Once the class is left there are no windows to ask, and everything below goes through
        // the view. Such a run is described by this single line, so it can't equal one that is
        // still in class.
        if (!program.view) {
            outcome.add("left", {program.timesLeft, program.alert.isOpen(), program.notices.isShown()});
            return;
        }
        InClass::describe(outcome);
        describeBoard(outcome);
        const ControlBar& bar = *view().bar();
        for (const char* control : {"raiseHand", "mediaPlayer", "boardActivity", "messages"}) {
            const auto state = bar.property(control).value<BarControl>();
            outcome.add(control, {state.shown, state.selected, state.enabled});
        }
        outcome.add("bar",
                    {bar.property("messageCount").toString(), bar.property("raisedHands").toString(),
                     bar.vGrpUserControls, bar.isConnected(), bar.property("echoAdviceShown").toBool()});
        outcome.add("chat", {chat().property("closed").toBool(), chat().property("notice").toString()});
        for (const auto& message : chat().conversation()->messages())
            outcome.add("said", {message.record.senderName, message.chatMessage(), int(message.state)});
        outcome.add("poll", {poll().isOpen(), poll().property("showsResults").toBool()});
        auto* const film = window<mediaplayer::MediaLayer>(panels().mediaLayer).player();
        outcome.add("film", {film ? film->currentUrl.section(u'/', -1) : QString(), // whichever server has it
                             film && film->controls()->isPaused(), film && film->controls()->isMuted()});
        for (const ClassroomPanel* panel : panels().windows)
            outcome.add("window", {panel->isShown(), panel->isMaximized()});
        const auto& list = window<people::AttendeeListLayer>(panels().attendeeListContainer);
        const auto me = list.property("me").value<people::AttendeeRow>();
        outcome.add("list", {me.name, me.picture, list.property("handsOver").toBool()});
        const auto& rows = *list.property("attendees").value<people::Attendees*>();
        for (int row = 0; row < rows.rowCount(); ++row)
            outcome.add("listed", {rows.user(row).value(u"userName")});
        // Only the verdict is written down, not the time, because two runs may end some seconds
        // apart. A clock at 00:10:05 is 605 seconds; with 603 elapsed the difference is 2 and
        // still right, with 602 it is not.
        const auto clock = QTime::fromString(view().clock()->strSessionTime(), u"hh:mm:ss"_s);
        const auto elapsed = std::chrono::duration_cast<std::chrono::seconds>(room.lesson().elapsed());
        outcome.add("clock is right", {std::abs(QTime(0, 0).secsTo(clock) - elapsed.count()) < 3});
    }
    void describeBoard(Outcome& outcome)
    {
        const WhiteboardTitle& title = *board().title();
        outcome.add("tab", {title.titleText, title.txtTablistNum, title.isDeleteEnabled,
                            title.isTabListEnabled, title.isUndoButtonSelected, title.isRedoButtonSelected});
        outcome.add("tools", {board().tools()->tool(), board().tools()->isEnabled()});
        const QPointF place = board().board()->scrollPosition();
        outcome.add("place", {place.x(), place.y()});
        // Only a tab with slides has this line, so a run that ends on another kind of tab differs
        // by its absence.
        if (const auto* slides = board().board()->slides())
            outcome.add("slide", {slides->slideTabTextBox()});
        const ButtonContainerComp& pages = *board().board()->pageBar();
        outcome.add("page", {pages.getCurrentPage(), pages.getZoomValue(), pages.isShown()});
        // What matches shapeNames is cut out, so that shapes are compared by their other traits:
        // one that had to be drawn again may bear another name.
        outcome.add("shapes", {canvas().describeShapes().remove(shapeNames)});
    }
};

} // namespace

TEST_F(WholeClass, showsWhoIsHereAlsoWhilePicturesAndVoicesAreLost)
{
    enterAsPresenter();
    joinBen();
    // The handler goes first, so that it can't answer when the client tries to connect again after
    // the drop. The main connection is left alone, and the list must live from that: its one row
    // is Ben, as the presenter isn't a row in her own list.
    streamingWire.onAccept = {};
    streamingWire.drop();
    wait(7s);
    const auto& list = window<people::AttendeeListLayer>(panels().attendeeListContainer);
    EXPECT_EQ(list.property("attendees").value<people::Attendees*>()->rowCount(), 1);
}

// The teacher's line dies without a word, and she goes on.
TEST_F(WholeClass, keepsWhatIsDoneOnADeadLine)
{
    enterAsPresenter();
    joinBen();
    // Taken before anything is sent, to compare with at the end: the 600 seconds asked for on the
    // dead line must add exactly 10 minutes, neither lost nor counted twice.
    const auto length = room.lesson().length();
    wait(5s); // the reports have begun
    mainWire.fallSilent();
    streamingWire.fallSilent();
    draw({100, 100}, {200, 150});
    board().title()->clickAdd();
    draw({100, 300}, {200, 350});
    controls().SendTimerUpdate(u"600"_s);
    // Silence isn't noticed at once. All the work above is done while the client still believes in
    // its connection, and the notice comes up only during the next 7 seconds.
    EXPECT_FALSE(program.notices.isShown());
    wait(7s);
    EXPECT_TRUE(program.notices.isShown());
    EXPECT_FALSE(program.notices.canTry());
    wait(20s);
    loseConnection();
    EXPECT_FALSE(program.notices.isShown());
    EXPECT_EQ(board().title()->txtTablistNum, u"2"_s);
    EXPECT_EQ(room.lesson().length(), length + 10min);
    // One stroke was made before the new tab was added and one after, so each tab must hold
    // exactly one. The name is read from the client's canvas and looked up in the room's board,
    // which proves that both sides hold the same shape.
    for (const int tab : {1, 0}) {
        board().pickTab(tab);
        wait();
        EXPECT_EQ(shapes(), 1u) << tab;
        EXPECT_TRUE(room.classroom().board().shape(tab, canvas().shapes().onCanvas().front()->name()));
    }
}

// 1 Mbit/s for 2.3 MB.
TEST_F(WholeClass, getsAFullBoardOnceOnASlowLine)
{
    practice::BoardStorage& storage = room.classroom().board();
    constexpr int count = 2300;
    for (int i = 0; i < count; ++i) {
        ShapeRecord text;
        text.userId = u"900"_s;
        text.parentId = u"content_0"_s;
        text.type = u"textLanguage"_s;
        text.uniqueName = u"900_%1"_s.arg(i);
        text.start = u"10:10"_s;
        text.end = u"60:60"_s;
        // The 900 letters bring each record to about 1 kB, and so the 2300 of them to the 2.3 MB.
        text.shapeRatios = u"0.1~&~0.1~&~0.2~&~0.2~&~"_s + QString(900, u'a') + u"~#~n~#~n~#~n"_s;
        room.classroom().objects().apply(storage.write(text, u"addTimeStamp"_s));
    }
    // Counted in bytes per second: 125,000 times 8 is 1 Mbit. The board then takes about 18 of the
    // 40 seconds below. The line is narrowed before the entry, so that the whole load has to pass
    // through it.
    mainWire.narrow(125'000);
    enterAsPresenter();
    wait(40s);
    EXPECT_EQ(shapes(), size_t(count));
    // Tells one delivery from two: 2.3 MB stay below the limit, while a second copy would make 4.6
    // MB, for which the 40 seconds leave time enough.
    EXPECT_LT(GlobalInfo::getInstance().FMSConnection->bytesReceived(), 3'000'000u);
    EXPECT_FALSE(program.notices.isShown()) << "slow, but not silent";
}

STORY(WholeClass, aPupilWritesWhileHeMay)
{
    enterAsAttendee();
    joinPetra();
    const auto mayWrite = [] { return GlobalInfo::getInstance().HasWrittingControl(); };
    const auto give = [&] {
        // The goal is asked of the client and not of the room, because a right that was granted
        // while the connection was down is of no use to the pupil until he knows of it.
        insist(mayWrite, [&] {
            room.grant(own(), u"writing"_s);
            wait();
        });
    };
    give();
    seeBoard();
    drawOne({100, 100});
    petraSays(u"TakebackControls"_s); // his camera, which he has not
    EXPECT_TRUE(mayWrite());
    // This time the call names writing as the type of control, and only now the right is gone. The
    // shape drawn under it stays, which is why two are counted at the end.
    petra.call(u"TakebackControls"_s,
               {Record{{u"clientID"_s, own()}, {u"controlType"_s, "writing"}}, QString()});
    wait();
    EXPECT_FALSE(mayWrite());
    give();
    drawOne({300, 100});
    EXPECT_EQ(shapes(), 2u);
}

STORY(WholeClass, whoIsBlockedHoldsNothing)
{
    enterAsAttendee();
    joinPetra();
    takeOffer();
    room.grant(own(), u"writing"_s);
    wait();
    room.block(own());
    wait();
    EXPECT_EQ(sent(), "");
    EXPECT_TRUE(chat().property("closed").toBool());
    // Letting him in again opens the chat, but what he held before the block doesn't return by
    // itself: to write he would need a new grant.
    room.block(own(), false);
    wait();
    EXPECT_FALSE(chat().property("closed").toBool());
    EXPECT_FALSE(GlobalInfo::getInstance().HasWrittingControl());
}

STORY(WholeClass, aPollIsAskedAnsweredAndShown)
{
    enterAsAttendee();
    joinPetra();
    joinBen();
    const auto form = [&] { return poll().property("form").value<people::PollViewer*>(); };
    room.publishPoll(u"Petra"_s, {1, u"1001"_s, u"77"_s});
    wait();
    ASSERT_TRUE(form());
    // A form that is gone counts as answered. Asking for that first also keeps the second half,
    // and the action after it, from using a null form.
    insist([&] { return !form() || form()->property("answered").toBool(); },
           [&] {
               form()->choose(2);
               form()->submit();
               wait();
           });
    wait(10s);
    EXPECT_FALSE(panels().pollingObj.isShown());
    const auto showsResults = [&] { return poll().property("showsResults").toBool(); };
    // Who comes to results that are there already doesn't get them.
    insist(showsResults, [&] {
        // Sharing is first taken back and then switched on, so that each attempt is a fresh
        // change, also for somebody who was away during the last one.
        for (const bool shared : {false, true}) {
            room.shareResults(shared);
            wait(3s);
        }
    });
    ASSERT_TRUE(showsResults());
    // Choices count from 1 and votes from 0: choose(2) gives the second of three answers its one
    // vote.
    EXPECT_EQ(poll().property("results").value<people::TabViewer*>()->votes(), QList<int>({0, 1, 0}));
    room.closePoll();
    wait(2s);
    EXPECT_FALSE(panels().pollingObj.isShown());
}

STORY(WholeClass, theClassBecomesLonger)
{
    enterAsPresenter();
    joinBen();
    const auto length = room.lesson().length();
    insist([&] { return room.lesson().length() > length; },
           [&] {
               controls().SendTimerUpdate(u"600"_s);
               wait();
           });
    // Here length is still the old one. If it was 60 minutes and 2 have passed, this advances 63,
    // to minute 65, when the class would be over but for the 10 minutes more. The second jump goes
    // to 70 minutes and 20 seconds, just past the new end.
    outside.time.advance(length - room.lesson().elapsed() + 5min);
    ASSERT_TRUE(program.view);
    wait();
    outside.time.advance(length - room.lesson().elapsed() + 10min + 20s);
    EXPECT_FALSE(program.view);
}

STORY(WholeClass, thePresenterEndsTheClass)
{
    enterAsAttendee();
    joinPetra();
    takeOffer();
    room.endClass();
    // Nobody on this side leaves; the end comes from the room alone. With the view gone,
    // describe() writes only its short line, which also tells whether an alert or a notice is left
    // standing.
    wait(1min);
    EXPECT_FALSE(program.view);
}

STORY(WholeClass, peopleAreCalledAndGroupedAnew)
{
    enterAsAttendee();
    joinPetra();
    joinBen();
    room.rename(u"Ben"_s, u"Benjamin"_s);
    wait();
    room.setGroup(QString::number(ben.id()), u"grp1"_s, u"Group 1"_s);
    wait();
    // The last argument makes him the leader of the group. Petra is in the class too, but his list
    // now has only Ben, whom he shares the group with.
    room.setGroup(own(), u"grp1"_s, u"Group 1"_s, true);
    wait();
    room.rename(own(), u"Anna"_s);
    wait();
    auto& list = window<people::AttendeeListLayer>(panels().attendeeListContainer);
    EXPECT_EQ(list.property("attendees").value<people::Attendees*>()->rowCount(), 1) << "Ben is in his group";
    EXPECT_TRUE(list.property("handsOver").toBool()) << "which he leads";
}

// A video that fills the classroom, an arrow on the board, a shared screen.
STORY(WholeClass, whatSomebodyHasBroughtGoesWithHim)
{
    petra.offers = practice::Classmate::Offers::Accept;
    enterAsAttendee();
    seeBoard();
    joinPetra();
    joinBen();
    petraSays(u"RequestVideoControlAccess"_s, ben.id());
    practice::Pen pen(petra);
    pen.pointTo({100, 100});
    pen.pointTo({200, 200});
    wait();
    petra.arrangeVideos(u"max"_s, QString::number(ben.id()));
    wait(3s);
    EXPECT_TRUE(panels().videoContainer.isMaximized());
    const QString arrow = u"sprPointer"_s + QString::number(petra.id());
    petra.leave();
    wait(3s);
    EXPECT_FALSE(panels().videoContainer.isMaximized());
    // It doesn't matter whether the arrow was removed or merely hidden, so both a missing child
    // and an invisible one will do.
    EXPECT_FALSE(canvas().child(arrow) && canvas().child(arrow)->isVisible());

    joinPetra();
    petra.shareScreen();
    wait(3s);
    EXPECT_TRUE(panels().objSSLayer.isMaximized());
    // Unlike after leave(), the class has to find out by itself that she is gone, so it gets 15
    // seconds instead of 3 to take her screen away.
    room.vanish(QString::number(petra.id()));
    wait(15s);
    EXPECT_FALSE(panels().objSSLayer->isOn());
    joinPetra(); // or only whoever was cut off would know that she has gone
    petra.leave();
    wait(3s);
}

STORY(WholeClass, whoComesLateSeesWhatTheOthersSee)
{
    petra.offers = practice::Classmate::Offers::Accept;
    joinPetra();
    joinBen();
    petraSays(u"RequestVideoControlAccess"_s, ben.id());
    petra.arrangeVideos(u"max"_s, QString::number(ben.id()));
    petra.shareScreen();
    wait(3s);
    petra.leave(); // and nobody who is here can end it for her
    wait(3s);
    enterAsAttendee();
    wait(15s);
    // With no presenter there, neither the large video nor the shared screen may hold the
    // classroom of somebody who comes in, though Ben keeps the big place that he was given.
    EXPECT_FALSE(panels().videoContainer.isMaximized());
    EXPECT_FALSE(panels().objSSLayer->isOn());
    EXPECT_EQ(video().roster().big()->name(), "Ben");
    joinPetra(); // now somebody can, and what she had arranged holds again for all
    wait(3s);
    EXPECT_TRUE(panels().videoContainer.isMaximized());
    // Her return brings back the arrangement of the videos but not the screen, which she would
    // have to share anew.
    EXPECT_FALSE(panels().objSSLayer->isOn());
    petra.arrangeVideos(u"res"_s, QString::number(ben.id()));
    wait(3s);
    petraSays(u"TransferControl"_s, petra.id());
    EXPECT_EQ(video().roster().big()->name(), "Petra");
}

STORY(WholeClass, whoComesLateSeesTheScreenThatIsSharedNow)
{
    joinPetra();
    petra.shareScreen();
    wait(2s);
    petra.closeScreen();
    // Leaves a share that is closed and two minutes old beside the one that begins next. Whoever
    // enters must go by the later one and not take the closing of the first for the state of now.
    wait(2min);
    petra.shareScreen();
    wait(3s);
    enterAsAttendee();
    wait(3s);
    EXPECT_TRUE(panels().objSSLayer->isOn());
}

STORY(WholeClass, whoComesLateSeesTheFilmThatIsOnNow)
{
    const QString address = u"rtmp://127.0.0.1/cfx/st/mp4:films/"_s;
    joinPetra();
    outside.time.advance(2min);
    petra.showFilm(u"Parabola"_s, address + u"Parabola"_s);
    wait(3s);
    // She goes and comes back between the films, so the class has seen one from an earlier visit.
    // The newcomer must get Hyperbola, not the film that was opened first.
    petra.leave();
    joinPetra();
    petra.showFilm(u"Hyperbola"_s, address + u"Hyperbola"_s);
    wait(7s);
    enterAsAttendee();
    wait(3s);
    // Asked anew each time and not kept, as the layer may have another player, or none, after a
    // change of films.
    const auto film = [&] { return window<mediaplayer::MediaLayer>(panels().mediaLayer).player(); };
    ASSERT_TRUE(film());
    EXPECT_EQ(film()->currentUrl, address + u"Hyperbola"_s);
    EXPECT_FALSE(film()->controls()->isPaused());
    petra.showFilm(u"Parabola"_s, address + u"Parabola"_s);
    wait(3s);
    EXPECT_EQ(film()->currentUrl, address + u"Parabola"_s);
}

STORY(WholeClass, whoComesLateHasItsWindowsInTheOrderOfTheClass)
{
    joinPetra();
    outside.time.advance(2min);
    petra.shareScreen();
    wait(3s);
    petra.showFilm(u"Parabola"_s, u"rtmp://127.0.0.1/cfx/st/mp4:films/Parabola"_s);
    wait(3s);
    enterAsAttendee();
    wait(5s);
    // References, so order() gives the present place at each comparison below. The higher number
    // belongs to the window opened later: first the film, then the screen once it has been closed
    // and shared again.
    const LiteWindowBox &share = panels().objSSLayer, &film = panels().mediaLayer;
    ASSERT_TRUE(share.isShown() && film.isShown());
    if (!room.school().habits[practice::Habit::filmsTimedFromZero]) { // nobody can tell when it was opened
        EXPECT_GT(film.order(), share.order());
    }
    petra.closeScreen();
    wait();
    petra.shareScreen();
    wait(3s);
    EXPECT_GT(share.order(), film.order());
}

STORY(WholeClass, whatIsSaidIsReadOnce)
{
    enterAsPresenter();
    joinBen();
    ben.say(u"Hello"_s);
    wait();
    // A reference to the live list, which therefore also has what is said after this line.
    const auto& said = chat().conversation()->messages();
    insist([&] { return std::ranges::count(said, true, &people::ChatMessage::isOwn) == 1; },
           [&] {
               // A draft that survived a failed attempt is sent as it stands; the text is written
               // again only when the field is empty.
               if (chat().draft().isEmpty())
                   chat().setDraft(u"Good morning"_s);
               chat().sendText();
               wait();
           });
    ben.say(u"How are you?"_s);
    wait(10s);
    // Ben's two messages and the presenter's one. If a new connection brought the conversation a
    // second time, or the presenter's message went out twice, there would be more.
    EXPECT_EQ(said.size(), 3u);
}

STORY(WholeClass, aRaisedHandIsSeen)
{
    enterAsAttendee();
    joinPetra();
    view().bar()->tapRaiseHand();
    wait();
    // Petra's side answers in the object that holds the raised hands, under a key made from the
    // pupil's id: for 1005 it is rh_1005. The story expects nothing itself, since describe()
    // already takes the state of the button and the count of hands into the comparison.
    const auto hands = petra.main().sharedObject(u"raiseHand_fso"_s);
    outside.time.advance(1s);
    hands->set(u"rh_"_s + own(), delimited::frame({own(), {}, u"0"_s, u"on"_s}));
    wait();
}

STORY(WholeClass, theBoardAndItsTabs)
{
    enterAsPresenter();
    joinBen();
    seeBoard();
    drawOne({100, 100});
    const auto tabs = [&] { return board().tabs()->rowCount(); };
    insist([&] { return tabs() == 2; },
           [&] {
               board().title()->clickAdd();
               wait(2s);
           });
    drawOne({300, 100});
    insist([&] { return board().selectedTab() == 0; },
           [&] {
               board().pickTab(0);
               wait(2s);
           });
    // The first tab is selected again and holds one stroke, so the goal is an empty canvas. The
    // stroke on the second tab has no part in this count.
    insist([&] { return shapes() == 0; },
           [&] {
               board().title()->clickUndo();
               wait();
           });
    EXPECT_EQ(shapes(), 0u);
}

STORY(WholeClass, thePresenterGivesAndTakesFromHisList)
{
    enterAsPresenter();
    joinBen();
    auto& list = window<people::AttendeeListLayer>(panels().attendeeListContainer);
    // Asks the room and not the list on the screen. While Ben can't be found there he holds
    // nothing, so a lost user reads as a control not given.
    const auto holds = [&](const QString& type) {
        const practice::User* const user = room.findOnline(QString::number(ben.id()));
        return user && user->controls.contains(type);
    };
    for (const QString& type : {u"writing"_s, u"audio"_s}) {
        for (const bool given : {true, false}) {
            // The same tap both gives and takes, so it must not be repeated once the goal is
            // reached: a second one would undo the first.
            insist([&] { return holds(type) == given; },
                   [&] {
                       list.tapControl(0, type);
                       wait();
                   });
            EXPECT_EQ(holds(type), given) << type.toStdString();
        }
    }
    // After the loop Ben holds nothing. Giving him audio once more leaves a control in force at
    // the end, which a lost connection could then spoil.
    insist([&] { return holds(u"audio"_s); },
           [&] {
               list.tapControl(0, u"audio"_s);
               wait();
           });
}

STORY(WholeClass, theClassTurnsSlidesAndPages)
{
    enterAsPresenter();
    joinBen();
    seeBoard();
    const int slides = room.openFile(u"The water cycle"_s);
    room.classroom().tabs().select(slides);
    wait(3s);
    // An assertion and not an expectation, because slides() is null on a tab without slides and
    // the lambda below dereferences it.
    ASSERT_TRUE(board().board()->slides());
    const auto slide = [&] { return board().board()->slides()->selectedSlide(); };
    insist([&] { return slide() == 2; },
           [&] {
               board().board()->slides()->pickSlide(2);
               wait();
           });
    drawOne({100, 100});
    insist([&] { return slide() == 3; },
           [&] {
               board().board()->slides()->pickSlide(3);
               wait();
           });
    const int document = room.openFile(u"Mental arithmetic"_s);
    // Another file has been opened in the meantime. Going back to the slides must show the third
    // one again, not the first.
    room.classroom().tabs().select(slides);
    wait(3s);
    EXPECT_EQ(slide(), 3) << "where the class is";
    room.classroom().tabs().select(document);
    wait(3s);
    ButtonContainerComp& pages = *board().board()->pageBar();
    insist([&] { return pages.getCurrentPage() == 3; },
           [&] {
               pages.lastBtn();
               wait();
           });
    // It is zoomOutBtn() that raises the value above 1.
    insist([&] { return pages.getZoomValue() > 1; },
           [&] {
               pages.zoomOutBtn();
               wait();
           });
    // Far below the 700 that seeBoard() reports as visible, so this stroke has to reach a part of
    // the page that isn't in view.
    drawOne({100, 2000});
}

STORY(WholeClass, aFilmIsShownAndStopped)
{
    enterAsPresenter();
    joinBen();
    auto& player = window<mediaplayer::MediaLayer>(panels().mediaLayer);
    const auto film = [&] { return player.player(); };
    insist([&] { return film() && !film()->currentUrl.isEmpty(); },
           [&] {
               player.addFileFromContentLibrary(
                   {u"Tides"_s, u"flv"_s, u"http://os.storage.example/Tides.flv"_s});
               wait(2s);
           });
    insist([&] { return film()->controls()->isPaused(); },
           [&] {
               film()->changePlayPause(true);
               wait();
           });
    insist([&] { return film()->controls()->isMuted(); },
           [&] {
               film()->changeMute(true);
               wait();
           });
    // The calls before this take the wanted state and can be repeated without harm. This one flips
    // it, so it may run only while the window isn't maximized.
    insist([&] { return panels().mediaLayer.isMaximized(); },
           [&] {
               film()->toggleMaximized();
               wait();
           });
}

STORY(WholeClass, oneWindowTakesTheClassroom)
{
    enterAsPresenter();
    joinBen();
    panels().chatContainer.maximizeWindow();
    wait();
    // Said while the chat fills the classroom, so that a message also arrives in that state. The
    // story ends with the board maximized, which describe() notes for every panel.
    ben.say(u"Hello"_s);
    wait();
    panels().chatContainer.restoreWindow();
    wait();
    panels().wbContainer.maximizeWindow();
    wait();
}

STORY(WholeClass, thePresenterTurnsTheChatOff)
{
    enterAsPresenter();
    joinBen();
    // The switch flips, so the goal guards against turning the chat on again. The draft below
    // shows that the presenter's own unsent text isn't touched by it.
    insist([&] { return !chat().allowAttendeeChat; },
           [&] {
               chat().switchAttendeeChat();
               wait();
           });
    chat().setDraft(u"Not yet said"_s);
    wait();
    EXPECT_EQ(chat().draft(), "Not yet said");
}

STORY(WholeClass, anAttendeeIsWhereTheClassIs)
{
    enterAsAttendee();
    seeBoard();
    joinPetra();
    const int board = room.addTab(u"Homework"_s, u"wb"_s, {});
    room.classroom().tabs().select(board);
    practice::Pen pen(petra);
    // The pen draws on the tab it is told, whichever one the class has selected, so this has to be
    // set again after each change of tab.
    pen.tab = board;
    pen.draw(u"rectangle"_s, {100, 100}, {200, 200});
    wait();
    pen.moveLast({50, 50});
    wait();
    pen.begin(u"freehand"_s, {300, 100});
    pen.extend({400, 200});
    // The line is waited for when only half drawn, so the pupil gets it in pieces, and a
    // connection may be lost between its beginning and its end.
    wait();
    pen.extend({500, 100});
    pen.finish();
    wait();
    const int slides = room.openFile(u"The water cycle"_s);
    room.classroom().tabs().select(slides);
    wait(3s);
    pen.tab = slides;
    pen.draw(u"ellipse"_s, {100, 100}, {200, 200});
    wait();
    pen.removeLast();
    wait();
    room.classroom().tabs().select(board);
    wait(2s);
    petra.arrangeVideos(u"max"_s, QString::number(petra.id()));
    wait();
    petra.leave();
    wait();
}

// The way into a class takes some seconds, in which a tablet may lose its network as well.
TEST(WholeClassStory, whoLosesTheConnectionOnHisWayInIsInTheClassAllTheSame)
{
    // A fixture made by hand, since each combination of moment and way needs a fresh class within
    // one test. TestBody() is pure virtual in the test class of GoogleTest and has to be there for
    // an object to be made, but live() does the work and returns the outcome as one text.
    struct Joining : WholeClass
    {
        void TestBody() override {}
        std::string live(Scheduler::Duration moment, int way)
        {
            joinPetra();
            program.enter(resolve(room.attendeeLink()), windows);
            outside.time.advance(moment);
            // A way of -1 leaves the connection whole, for the run that the others are measured
            // against. The 30 seconds afterwards are there to connect again and finish the entry.
            if (way >= 0)
                breakConnection(way);
            outside.time.advance(30s);
            Outcome outcome;
            describe(outcome);
            // Who went before he was told his id comes back as somebody else.
            outcome.lines.removeIf([](const QString& line) { return line.startsWith("server false"_L1); });
            return outcome.lines.join(u'\n').toStdString();
        }
    };
    const std::string undisturbed = std::make_unique<Joining>()->live(3s, -1);
    // Tries 40 moments, from 700 to 1480 ms in steps of 20, each with every way to break. These
    // runs are shorter than the undisturbed one with its 3 seconds, which is one reason why the
    // clock is described only as right or wrong.
    for (auto moment = 700ms; moment < 1500ms; moment += 20ms) {
        for (int way = 0; way < Joining::waysToBreak; ++way)
            EXPECT_EQ(std::make_unique<Joining>()->live(moment, way), undisturbed)
                << "lost after " << moment.count() << " ms, way " << way;
    }
}
