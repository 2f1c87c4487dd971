/*
 * Plays the class list screen, its class link pop-up, the presentation of a row, the entry of
 * guests and the loading of photos against scripted answers and a clock that moves on request. A
 * case queues replies by method, shows the screen, acts on it, advances the clock and then reads
 * the form last sent, the rows, the alert or the launched session. Replies must be queued before
 * the action that asks for them, and a result is read after enough time has been advanced for the
 * answer and any pause that follows it.
 */
#include "entry/classrow.h"
#include "entry/guest.h"
#include "entry/parmamsgviewmediator.h"
#include "entry/photos.h"
#include "entry/sessionlistviewmediator.h"
#include "shell/texts.h"
#include "tests/entry/entryworld.h"

#include <QBuffer>

namespace {

// The keys turn up again in what is sent and launched: ud and ot go into the classlist form, un
// into flashvars and addattendee, and sn becomes the name in the class.
const Record user{{"ud", "77"}, {"un", "ann@school"}, {"sn", "Ann Lee"}, {"ot", "0"}};

// The total is independent of the rows that are written, so page(21, 5, 25) is the last page of 25
// classes: Class 21 to Class 25 with the codes c21 to c25. What is given as more goes into each
// row; with <ia>1</ia><pr>Free</pr> the rows offer to join instead of to launch.
QByteArray page(int first, int rows, int total, const QByteArray& more = "<ia>2</ia>")
{
    QByteArray text = "<r st='ok'><classlist st='true'><rl tr='" + QByteArray::number(total) + "'>";
    for (int i = first; i < first + rows; ++i) {
        const QByteArray number = QByteArray::number(i);
        text += "<rc><tl>Class " + number + "</tl><sc>c" + number + "</sc>" + more + "</rc>";
    }
    return text + "</rl></classlist></r>";
}

// Returns once the first list has been answered, so callers can read rows and tabs at once. A case
// that needs slow answers sets the latency after this call.
SessionListViewMediator& open(EntryWorld& world)
{
    auto& screen = world.show<SessionListViewMediator>("SessionListView", user);
    world.time.advance(1100ms);
    return screen;
}

// Pulls the list to this position and lets it go.
void pull(EntryWorld& world, SessionListViewMediator& screen, double scroll, bool atEnd = false)
{
    // Press, move and release have to come in this order, as one gesture of a finger. With a list
    // of 1000 in a view of 500 the lowest regular position is 500: 700 pulls 200 beyond the end,
    // and -40 pulls 40 beyond the top.
    screen.pages()->pressList();
    screen.pages()->moveList(scroll, 1000, 500, atEnd);
    screen.pages()->releaseList(scroll);
    // Long enough for an answer at the usual latency; with a latency of 1s the request is still on
    // its way when this returns.
    world.time.advance(400ms);
}

} // namespace

// A page counts as turned when its rows have arrived, not when it is asked for. Were the start
// moved on by the unanswered request, the next pull would ask for si=31 and classes 21 to 25 would
// be skipped.
TEST(ClassList, turnsPagesByPullingAndNeverSkipsOne)
{
    EntryWorld world;
    // The empty third entry is the request that nobody answers. The same page is then asked for
    // again and gets the fourth entry.
    world.replies["classlist"] = {page(1, 10, 25), page(11, 10, 25), "", page(21, 5, 25), page(11, 10, 25)};
    auto& screen = open(world);
    EXPECT_EQ(screen.pages()->tabs().first(), "DVLiveAndUPCmngCls (1 - 10 of 25)");
    pull(world, screen, 700, true);
    EXPECT_EQ(world.lastForm("classlist"), "ud=77 si=11 ot=0");
    pull(world, screen, 700, true); // nobody answers
    EXPECT_TRUE(world.alert.isOpen());
    world.alert.removeComp();
    pull(world, screen, 700, true);
    EXPECT_EQ(world.lastForm("classlist"), "ud=77 si=21 ot=0");
    // The last page is short: 25 classes less the 20 on the pages before it.
    EXPECT_EQ(screen.pages()->rows()->count(), 5);
    EXPECT_EQ(screen.pages()->tabs().first(), "DVLiveAndUPCmngCls (21 - 25 of 25)");
    // Pulling beyond the top goes back one page, from 21 to 11. On the first page the same gesture
    // refreshes instead.
    pull(world, screen, -40);
    EXPECT_EQ(world.lastForm("classlist"), "ud=77 si=11 ot=0");
}

// Each tab has its own position. Neither the failed request for the second page nor the visit to
// the past classes may move the first tab from its place, so the next pull asks for si=11 once
// more.
TEST(ClassList, keepsThePageOfEachTabAlsoAfterAFailure)
{
    EntryWorld world;
    world.replies["classlist"] = {page(1, 10, 25), "", page(11, 10, 25)};
    world.replies["pastclasslist"] = {page(1, 2, 2)};
    auto& screen = open(world);
    pull(world, screen, 700, true); // nobody answers
    world.alert.removeComp();
    screen.pages()->pickTab(1);
    world.time.advance(20ms);
    EXPECT_EQ(screen.pages()->rows()->count(), 2);
    // No time passes between the return to this tab and the pull, so its rows must be at hand from
    // before and not be loaded again.
    screen.pages()->pickTab(0);
    pull(world, screen, 700, true);
    EXPECT_EQ(world.lastForm("classlist"), "ud=77 si=11 ot=0");
    // A tall screen shows the whole page: pulling it down is no wish for the next one.
    screen.pages()->pressList();
    // The list of 1040 fits into a view of 1500, so it is at its end wherever it stands. Being at
    // the end is therefore not enough to announce the next page; the direction of the pull counts
    // too.
    screen.pages()->moveList(-60, 1040, 1500, true);
    EXPECT_FALSE(screen.pages()->property("moreShown").toBool());
}

// With exactly 20 classes the second page is full, and the list does ask for si=21. The answer
// without a list must leave rows, tab title and position as they were.
TEST(ClassList, staysOnItsLastPageWhenThereIsNoNextOne)
{
    EntryWorld world;
    // The third answer stays for later requests as well, so the pull back at the end is judged by
    // its form and not by its rows.
    world.replies["classlist"] = {page(1, 10, 20), page(11, 10, 20),
                                  "<r st='ok'><classlist st='false'/></r>"};
    auto& screen = open(world);
    for (int i = 0; i < 2; ++i)
        pull(world, screen, 700, true);
    EXPECT_EQ(world.lastForm("classlist"), "ud=77 si=21 ot=0");
    EXPECT_EQ(screen.pages()->rows()->count(), 10);
    EXPECT_EQ(screen.pages()->tabs().first(), "DVLiveAndUPCmngCls (11 - 20 of 20)");
    // Going back starts from the page on show: 11 less 10 gives si=1. Had the failed request
    // counted, this would ask for si=11.
    pull(world, screen, -40);
    EXPECT_EQ(world.lastForm("classlist"), "ud=77 si=1 ot=0");
}

// The answer to a join belongs to a class and not to a position in the list on show. When it
// arrives, the other tab has a single row, so index 1 means nothing there; back on the first tab
// the second class can be launched and the first still offers to join.
TEST(ClassList, remembersAJoinThatIsAnsweredWhileTheOtherTabIsOnShow)
{
    EntryWorld world;
    world.replies["classlist"] = {page(1, 2, 2, "<ia>1</ia><pr>Free</pr>")};
    world.replies["pastclasslist"] = {page(7, 1, 1)};
    world.replies["addattendee"] = {"<r st='ok'/>"};
    auto& screen = open(world);
    // Set after the list has loaded, so that the join and the past classes are both under way
    // during the next second.
    world.http.latency = 1s;
    screen.act(1);
    screen.pages()->pickTab(1);
    // Has no effect while the past classes are loading, which is why the same tab is picked again
    // after the answers.
    screen.pages()->pickTab(0); // still loading the other
    world.time.advance(1s);
    screen.pages()->pickTab(0);
    EXPECT_EQ(screen.pages()->rows()->at(0).text(u"action"), "join");
    EXPECT_EQ(screen.pages()->rows()->at(1).text(u"action"), "launch");
}

// A join and a page can be under way together, and the failure of one must not end the wait for
// the other. Counted from the join, the page is asked for at 500ms, the join fails at 1000ms, the
// clock stands at 1100ms when the alert is seen, and the page arrives at about 1500ms.
TEST(ClassList, keepsLoadingAPageWhileAJoinFails)
{
    EntryWorld world;
    world.replies["classlist"] = {page(1, 10, 25, "<ia>1</ia><pr>Free</pr>"), page(11, 10, 25)};
    world.replies["pastclasslist"] = {page(90, 2, 2)};
    auto& screen = open(world);
    // Loads the past classes beforehand. Without this visit, picking their tab at the end would
    // need a request and its rows could not be read at once.
    screen.pages()->pickTab(1);
    world.time.advance(20ms);
    screen.pages()->pickTab(0);
    world.http.latency = 1s;
    // No answers are queued for addattendee, so the request goes unanswered after its latency of
    // one second.
    screen.act(0); // nobody answers
    world.time.advance(500ms);
    pull(world, screen, 700, true);
    world.time.advance(200ms);
    EXPECT_TRUE(world.alert.isOpen());
    world.alert.removeComp();
    // The alert is gone but the page is still on its way, so the tab has to stay where it is; the
    // rows would otherwise land under the wrong title.
    screen.pages()->pickTab(1); // too early: the page would end up on it
    world.time.advance(1s);
    EXPECT_EQ(screen.pages()->selectedTab(), 0);
    EXPECT_EQ(screen.pages()->tabs().first(), "DVLiveAndUPCmngCls (11 - 20 of 25)");
    screen.pages()->pickTab(1);
    EXPECT_EQ(screen.pages()->rows()->at(0).text(u"title"), "Class 90");
}

// Four ways to end without rows: a refusal with a message, a failure without one, an answer
// without a status, and a good status with an empty list. In each of them the strip must say
// something and its refresh must load the list.
TEST(ClassList, offersToAskAgainWhateverWentWrong)
{
    for (const QByteArray& answer :
         {EntryWorld::refusal("Busy"), QByteArray("<r st='fail'/>"), QByteArray("<r/>"),
          QByteArray("<r st='ok'><classlist st='true'><rl tr='0'/></classlist></r>")}) {
        // A new world for each answer, so that neither an open alert nor the rest of a queue is
        // carried over.
        EntryWorld world;
        world.replies["classlist"] = {answer, page(1, 1, 1)};
        auto& screen = open(world);
        EXPECT_NE(screen.strip()->text(), "") << answer.toStdString();
        // An alert is optional here, but one that opens must not be blank, as it could be for a
        // failure that brings no message.
        EXPECT_TRUE(!world.alert.isOpen() || !world.alert.message().isEmpty()) << answer.toStdString();
        emit screen.strip()->refreshPressed();
        world.time.advance(20ms);
        EXPECT_EQ(screen.pages()->rows()->count(), 1) << answer.toStdString();
    }
}

// On the first page a pull beyond the top refreshes, if it goes far enough: 30 is too little, 40
// will do. After a refresh the next one has to wait; the first loading of the list does not start
// that wait, since the first refresh is granted about 1.5s after opening.
TEST(ClassList, refusesToRefreshAgainAndAgain)
{
    EntryWorld world;
    world.replies["classlist"] = {page(1, 3, 3)};
    auto& screen = open(world);
    pull(world, screen, -30);
    EXPECT_EQ(world.count("classlist"), 1);
    pull(world, screen, -40);
    EXPECT_EQ(world.count("classlist"), 2);
    world.time.advance(5s);
    // About 5.4s after the last refresh: the 400ms inside pull() and the 5s above. This is still
    // too soon.
    pull(world, screen, -40);
    EXPECT_EQ(world.count("classlist"), 2);
    world.time.advance(6s);
    // Now about 11.8s have passed since the refresh that was granted, and the next one goes
    // through.
    pull(world, screen, -40);
    EXPECT_EQ(world.count("classlist"), 3);
    // Without a network nothing is sent, even though 20s are more than the wait that was enough
    // before.
    world.app.isNetConnected = false;
    world.time.advance(20s);
    pull(world, screen, -40);
    EXPECT_EQ(world.count("classlist"), 3);
}

// An answer that there are no classes gives a count of 0, while silence gives an error and a tab
// title without a count. Both texts appear as their keys because the world's text lookup returns
// the key itself.
TEST(ClassList, tellsAnEmptyListFromALostNetwork)
{
    EntryWorld world;
    world.replies["classlist"] = {"<r st='ok'><classlist st='false'/></r>"};
    auto& screen = open(world);
    EXPECT_EQ(screen.strip()->text(), "classMsg2");
    EXPECT_EQ(screen.pages()->tabs().first(), "DVLiveAndUPCmngCls (0)");
    // Nothing is queued for pastclasslist yet, so this request gets no answer.
    screen.pages()->pickTab(1);
    world.time.advance(200ms);
    EXPECT_EQ(screen.strip()->text(), "DVClsErrorMsg");
    EXPECT_EQ(screen.pages()->tabs().last(), "DVPastCls") << "nobody knows how many there are";
    world.replies["pastclasslist"] = {page(1, 1, 1, "<recst>2</recst>")};
    // Refreshing asks for the tab on show, here the past classes, and not for the first one.
    emit screen.strip()->refreshPressed();
    world.time.advance(200ms);
    ASSERT_EQ(screen.pages()->rows()->count(), 1);
    screen.act(0);
    EXPECT_EQ(world.screen(), "RecordingView");
    // The recording is opened by the code of its row, c1, which page() writes for class number 1.
    EXPECT_EQ(world.app.vwAppOptions.activeView()->data.toRecord().text(u"resId"), "c1");
}

// Follows one row from a refused join through a granted one to a launch, which also fails once
// before it succeeds. After each failure the row or the screen must be free again, or the next
// act() would do nothing.
TEST(ClassList, joinsAClassAndThenLaunchesIt)
{
    EntryWorld world;
    world.replies["classlist"] = {
        page(1, 2, 2, "<ia>1</ia><pr>Free</pr><isr>0</isr><isp>1</isp><cu>link</cu>")};
    world.replies["addattendee"] = {EntryWorld::refusal("Full"), "<r st='ok'/>"};
    world.replies["flashvars"] = {"<r st='fail'/>",
                                  "<r st='ok'><flashvars st='true'><rl><rc><sc>c1</sc><nm/><pn>CPool1</pn>"
                                  "<sd/><ip>10.0.0.1</ip></rc></rl></flashvars></r>"};
    auto& screen = open(world);
    screen.act(0);
    // Ignored while the first join is under way, hence the single request counted below. It is not
    // kept for later either.
    screen.act(1); // one after the other
    world.time.advance(10ms);
    EXPECT_EQ(world.count("addattendee"), 1);
    EXPECT_EQ(world.alert.message(), "Full");
    // The flag must fall on refusal too; the same row is joined again right after the alert is
    // closed.
    EXPECT_FALSE(screen.pages()->rows()->at(0).flag(u"waiting"));
    world.alert.removeComp();
    screen.act(0);
    world.time.advance(10ms);
    EXPECT_EQ(screen.pages()->rows()->at(0).text(u"action"), "launch");

    screen.act(0);
    EXPECT_TRUE(screen.property("launching").toBool());
    world.time.advance(10ms);
    // A failed flashvars answer is told as a class that is over, and the screen stops launching so
    // that the row can be used again.
    EXPECT_EQ(world.alert.message(), "DVThisClsOver");
    EXPECT_FALSE(screen.property("launching").toBool());
    world.alert.removeComp();
    screen.act(0);
    // The launch follows the answer after a pause of about two seconds, so less time than this
    // would find nothing launched.
    world.time.advance(2100ms);
    ASSERT_TRUE(world.app.launched);
    // The class code, cu and isp are taken from the row, the rest from the user. A row without its
    // link or isp would be asked for differently.
    EXPECT_EQ(world.lastForm("flashvars"), "un=ann@school sc=c1 ud=77 ot=0 cu=link isp=1");
    // The answer leaves nm empty, so the name comes from the user's sn. The title is the one in
    // the list, as the answer has none.
    EXPECT_EQ(world.app.launched->text(u"name"), "Ann Lee");
    EXPECT_EQ(world.app.launched->text(u"sessionTitle"), "Class 1");
    EXPECT_EQ(world.app.launched->text(u"staticId"), "");
    // Launching pushes the class onto the view stack, so a count of one means that the list has
    // left it.
    EXPECT_EQ(world.app.vwAppOptions.count(), 1);
}

// A row with isr 2 has no fixed time: its link is resolved first, and PermaUrl leads to the
// waiting screen.
TEST(ClassList, waitsForAPermanentClassAndLaunchesItWhenItIsLive)
{
    EntryWorld world;
    world.replies["classlist"] = {page(1, 1, 1, "<isr>2</isr>")};
    world.replies["resolveurl"] = {EntryWorld::refusal("PermaUrl"), EntryWorld::refusal("PermaUrl"),
                                   EntryWorld::classReply("<sc>c1</sc><pn>CPool1</pn><prm>1</prm>")};
    open(world).act(0);
    world.time.advance(10ms);
    ASSERT_EQ(world.screen(), "ParmaMsgView");
    // The list asks once, the waiting screen again after 120s and after 240s, which makes three.
    // The 3s on top cover the pause between a good answer and the launch.
    world.time.advance(240s + 3s);
    EXPECT_EQ(world.count("resolveurl"), 3);
    ASSERT_TRUE(world.app.launched);
    EXPECT_EQ(world.app.launched->text(u"name"), "Ann Lee");
}

// Cancelling must stop whatever comes next: the answer, the pause after it, the registration or
// the launch. The first submission fails on its own and shows that the address in the refusal is
// put between two texts.
TEST(ClassLinkPopUp, endsEveryStepWhenItIsCancelled)
{
    EntryWorld world;
    world.replies["classlist"] = {page(1, 1, 1)};
    world.replies["resolveurl"] = {
        EntryWorld::refusal("InValidDifferentAttendeeIDInSecureURL", "<rl><rc><aem>b@x</aem></rc></rl>"),
        EntryWorld::classReply("<sc>c9</sc><pn>CPool1</pn>", "ra='y' ad='Q'")};
    world.replies["addattendee"] = {"<r st='ok'><addattendee st='true'/></r>"};
    auto& screen = open(world);
    auto& popUp = *screen.popUp();
    screen.openClassLink();
    popUp.setProperty("link", "https://x/9");
    popUp.submit();
    world.time.advance(10ms);
    EXPECT_EQ(popUp.property("error").toString(), "DVLoginMsg b@x DVLoginMsg1");
    // The moments range from just after submitting to just past the pause of about two seconds, so
    // that the cancellation meets different steps. The 5s that follow would be ample for a launch
    // that had been left running.
    for (const auto moment : {5ms, 1500ms, 2015ms, 2100ms}) {
        popUp.submit();
        world.time.advance(moment);
        popUp.hidePopUp();
        world.time.advance(5s);
        EXPECT_FALSE(world.app.launched) << moment.count();
        screen.openClassLink();
        // The link is typed anew after each opening; the last round thereby prepares the
        // submission after the loop, which is not cancelled and does launch.
        popUp.setProperty("link", "https://x/9");
    }
    popUp.submit();
    world.time.advance(3s);
    ASSERT_TRUE(world.app.launched);
    // The pop-up registers the signed-in user without asking for a name. The ad attribute arrives
    // as Q and is sent in lower case.
    EXPECT_EQ(world.lastForm("addattendee"), "cu=https://x/9 ud=77 sn=Ann Lee ot=0 ad=q un=ann@school sc=c9");
}

// Two links arrive without any time between them and the later one wins. The scheme is added to a
// bare x/9, and the account goes with the request and into the session.
TEST(ClassLinkPopUp, followsALinkFromTheSystemAsTheSignedInUser)
{
    EntryWorld world;
    world.replies["classlist"] = {page(1, 1, 1)};
    world.replies["resolveurl"] = {EntryWorld::classReply("<sc>c9</sc><pn>CPool1</pn>")};
    auto& screen = open(world);
    screen.invokeAppHandler("x/8");
    screen.invokeAppHandler("x/9");
    world.time.advance(3s);
    ASSERT_TRUE(world.app.launched);
    EXPECT_EQ(world.lastForm("resolveurl"), "cu=http://x/9 ud=77 sn=Ann Lee ot=0");
    EXPECT_EQ(world.app.launched->text(u"ud"), "77");
}

// The second submission comes while the first is under way and is ignored, although the field
// already holds another text. The waiting screen must therefore get the link that was sent and not
// read the field again.
TEST(ClassLinkPopUp, waitsForThePermanentLinkThatWasSubmitted)
{
    EntryWorld world;
    world.replies["classlist"] = {page(1, 1, 1)};
    world.replies["resolveurl"] = {EntryWorld::refusal("PermaUrl")};
    auto& screen = open(world);
    screen.openClassLink();
    for (const char* link : {"https://x/always", "https://x/typed on meanwhile"}) {
        screen.popUp()->setProperty("link", link);
        screen.popUp()->submit();
    }
    world.time.advance(20ms);
    ASSERT_EQ(world.screen(), "ParmaMsgView");
    EXPECT_EQ(world.state->getClsLnkParmaURL(), "https://x/always");
}

// A row and a typed link both end at the recording. One resolveurl request in 10s shows that
// nobody goes on waiting for the class, and no addattendee that nobody is registered for it.
TEST(ClassList, opensTheRecordingWhenALinkLeadsToOne)
{
    // Here ir='t' marks a recording, where classReply() writes ir='f' for a class. With rs='2' it
    // can be viewed; rs='1' is refused as still in progress in the table of messages below.
    const QByteArray recorded =
        "<r st='ok'><resolveurl st='true'><rl ir='t' cs='2' rs='2'><sc>r7</sc></rl></resolveurl></r>";
    for (const bool launched : {true, false}) {
        EntryWorld world;
        world.replies["classlist"] = {page(1, 1, 1, "<isr>2</isr><cu>link</cu>")};
        world.replies["resolveurl"] = {recorded};
        auto& screen = open(world);
        if (launched) {
            screen.act(0); // a permanent class that has been held meanwhile
        } else {
            screen.openClassLink();
            screen.popUp()->setProperty("link", "https://x/7");
            screen.popUp()->submit();
        }
        world.time.advance(10s);
        EXPECT_EQ(world.screen(), "RecordingView") << launched;
        EXPECT_EQ(world.app.vwAppOptions.activeView()->data.toRecord().text(u"resId"), "r7");
        EXPECT_EQ(world.count("resolveurl"), 1);
        EXPECT_EQ(world.count("addattendee"), 0);
    }
}

// Each answer must end the busy state and leave a text in the pop-up. Codes that are unknown or
// empty fall back to the general error, as do silence, text that is no XML and a false status.
TEST(ClassLinkPopUp, saysWhyAndTakesTheNextLink)
{
    const struct
    {
        QByteArray reply;
        const char* message;
    } rows[] = {
        {"", "DVClsErrorMsg"},
        {"no xml", "DVClsErrorMsg"},
        {"<r st='ok'><resolveurl st='false'/></r>", "DVClsErrorMsg"},
        {EntryWorld::refusal("InValidURL"), "DVInvalidClsLnk"},
        {EntryWorld::refusal("InValidTavNoAttendeeSeats"), "DVNoSeats"},
        {EntryWorld::refusal("InValidClassOver"), "DVClsOverMsg"},
        {EntryWorld::refusal("InValidClassExpired"), "DVClsNotHeld"},
        {EntryWorld::refusal("InValidClassCancelled"), "DVClsCancelled"},
        {EntryWorld::refusal("InValidPaidClass"), "DVPaymentMsg"},
        {EntryWorld::refusal("SomethingNew"), "DVClsErrorMsg"},
        {"<r st='ok'><resolveurl st='true'><rl ir='t' cs='2' rs='1'/></resolveurl></r>", "DVRecInPorgress"},
        {EntryWorld::refusal(""), "DVClsErrorMsg"},
    };
    for (const auto& row : rows) {
        EntryWorld world;
        world.replies["classlist"] = {page(1, 1, 1)};
        world.replies["resolveurl"] = {row.reply};
        auto& screen = open(world);
        screen.openClassLink();
        screen.popUp()->setProperty("link", "https://x/9");
        screen.popUp()->submit();
        // Read before the clock moves: the pop-up is busy from the submission itself and not from
        // the moment the request goes out.
        EXPECT_TRUE(screen.popUp()->isBusy());
        world.time.advance(20ms);
        EXPECT_EQ(screen.popUp()->property("error").toString(), row.message) << row.reply.toStdString();
        EXPECT_FALSE(screen.popUp()->isBusy()) << row.reply.toStdString();
    }
}

// Checks the action and one further field for each kind of row. Joining takes isaccepted 1 and the
// price Free; with $5 there is no action but a payment mark. Rows with isaccepted 2 can be
// launched, and so can a permanent one without it, whose 45 minutes are left out.
TEST(ClassRow, offersTheOneThingThatCanBeDone)
{
    const struct
    {
        const char* why;
        Record row;
        // Whether the row belongs to the past classes. The rows with a recording status set it,
        // and among them status 2 alone gives something to view.
        bool past;
        const char* action;
        // Names the one field of the shown record that is compared with value; an empty value
        // means that nothing is to be displayed there.
        const char* field;
        const char* value;
    } rows[] = {
        {"free", {{"isaccepted", "1"}, {"price", "Free"}, {"isrecurring", "2"}}, false, "join", "marker", ""},
        {"to be paid", {{"isaccepted", "1"}, {"price", "$5"}}, false, "", "payment", "true"},
        {"joined", {{"isaccepted", "2"}, {"duration", "45"}}, false, "launch", "duration", "45 Minutes"},
        {"short", {{"isaccepted", "2"}, {"duration", "1"}}, false, "launch", "duration", "1 Minute"},
        {"permanent", {{"isrecurring", "2"}, {"duration", "45"}}, false, "launch", "duration", ""},
        {"of untold length", {{"recstatus", "2"}}, true, "view", "duration", ""},
        {"live", {{"timeRemaining", "The class is in progress"}}, false, "", "live", "true"},
        {"recorded", {{"recstatus", "2"}}, true, "view", "recording", ""},
        {"being recorded", {{"recstatus", "1"}}, true, "", "recording", "Recording is in progress"},
        {"unknown status", {{"recstatus", "5"}}, true, "", "recording", "Recording not available"},
        {"the school's own teacher", {{"ot", "1"}, {"presentedBy", "Eve"}}, false, "", "presenter", ""},
        {"nobody registered", {{"registrations", "0"}}, false, "", "registrations", ""},
    };
    for (const auto& row : rows) {
        // Uses the real texts and not their keys, which is why the table expects words such as 45
        // Minutes, and 1 Minute in the singular.
        const Record shown = classrow::present(row.row, row.past,
                                               [](const QString& key) { return Texts::bundle().text(key); });
        EXPECT_EQ(shown.text(u"action"), row.action) << row.why;
        EXPECT_EQ(shown.text(QString(row.field)), row.value) << row.why;
    }
}

// They share an account, and on one tablet all that it remembers.
TEST(Guests, enterUnderTheNamesThatTheyHaveToldWhicheverWayTheyTake)
{
    // Brings no nm, so the name in the class has to come from the guest and not from the service.
    const QByteArray found = EntryWorld::classReply("<sc>c1</sc><pn>CPool1</pn>");
    enum Way { List, Link, Wait };
    for (const Way way : {List, Link, Wait}) {
        // One world for both guests, so that settings and stores written for Anna are still there
        // when Ben enters. A world for each name would prove nothing.
        EntryWorld world;
        world.replies["classlist"] = {page(1, 1, 1)};
        world.replies["flashvars"] = {"<r st='ok'><flashvars st='true'><rl><rc><sc>c1</sc><pn>CPool1</pn>"
                                      "<sd>none</sd></rc></rl></flashvars></r>"};
        for (const QString name : {"Anna", "Ben"}) {
            // Filled again for each guest because answers are used up: after Anna has waited, the
            // queue would hold the class alone and Ben would not reach the waiting screen.
            world.replies["resolveurl"] =
                way == Wait ? std::vector{EntryWorld::refusal("PermaUrl"), found} : std::vector{found};
            auto& screen = world.show<SessionListViewMediator>("SessionListView", guest::user(name));
            world.time.advance(1100ms);
            if (way == List) {
                screen.act(0);
            } else {
                screen.openClassLink();
                screen.popUp()->setProperty("link", "https://x/9");
                screen.popUp()->submit();
            }
            // Enough for a launch from the list or by link. On the third way the waiting screen is
            // on show by now, and tryNow() saves its two minutes.
            world.time.advance(5s);
            if (way == Wait)
                world.current<ParmaMsgViewMediator>().tryNow();
            world.time.advance(5s);
            ASSERT_TRUE(world.app.launched) << way;
            EXPECT_EQ(world.app.launched->text(u"name"), name) << way;
            world.app.launched.reset();
            // Takes away the LiveClass view that the launch has pushed, so that the next guest
            // starts as after leaving a class.
            world.app.vwAppOptions.popView();
            world.state = std::make_unique<GlobalInfo>(world.time, world.settings); // as after every class
        }
    }
}

// Whoever presents a class chooses the photo, and everybody's list shows it.
TEST(Photos, costLittleHoweverLargeTheyAre)
{
    // The photos need the platform alone, so no screens are set up here.
    FakePlatform tablet;
    QByteArray file;
    QBuffer buffer(&file);
    // Unpacked, this picture takes 2000 x 2000 x 4 = 16,000,000 bytes, however small the file is.
    QImage(2000, 2000, QImage::Format_RGB32).save(&buffer, "png");
    tablet.http.answer = [&](const HttpRequest&) { return FakeHttp::page(file); };
    Photos photos(tablet.platform);
    // The picture is handed out before it is loaded and is filled in later, so a list can keep the
    // pointer. Asking for the same address again gives the same picture without a second request.
    const media::Picture* photo = photos.of("https://school.example/ann.png");
    // An address that is a local file is not fetched; the single request counted at the end
    // belongs to the photo above.
    photos.of("file:///home/ann.png");
    EXPECT_TRUE(photo->image().isNull());
    tablet.time.advance(1s);
    EXPECT_FALSE(photo->image().isNull());
    // What is kept is a reduced copy, less than a hundredth of the original in area.
    EXPECT_LT(photo->image().width(), 100);
    EXPECT_EQ(photos.of("https://school.example/ann.png"), photo);
    EXPECT_EQ(tablet.http.requests.size(), 1);
}
