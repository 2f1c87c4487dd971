/*
 * Plays the entry by class link, with its step for a name, and the screen that waits for a
 * permanent link. A link is submitted and resolved; the class is then entered, a name asked for
 * and registered, a reason shown, or the waiting screen opened, which asks again until it can lead
 * on. The world's clock drives the pauses and repeats, so the times advanced here decide which
 * step a case finds. Names, links and the remembered state outlast a screen within one world, and
 * several cases depend on that.
 */
#include "entry/classlinkviewmediator.h"
#include "entry/loginproxy.h"
#include "entry/parmamsgviewmediator.h"
#include "tests/entry/entryworld.h"

using namespace Qt::StringLiterals;

namespace {

// A class without nm, so the screen has to ask for a name unless the device remembers one. The
// empty sd is turned into the static id none.
const QByteArray algebra =
    "<sc>c7</sc><tl>Algebra</tl><ut>a</ut><ip>10.0.0.1</ip><pn>CPool1</pn><sd/><uc>u</uc><a>1</a>";

// Returns straight after submitting, without moving the clock, so that callers can still see the
// busy state. The 500ms before that let the screen settle before the field is filled.
ClassLinkViewMediator& openLink(EntryWorld& world, const QString& link)
{
    auto& screen = world.show<ClassLinkViewMediator>("ClassLinkView");
    world.time.advance(500ms);
    screen.setProperty("link", link);
    screen.submit();
    return screen;
}

} // namespace

// Needs neither a name step nor a registration, since the answer brings nm and ra='n'. The class
// is not yet launched after 2009ms but is after 2310ms, so a pause of about two seconds lies
// between submitting and entering.
TEST(ClassLink, entersAtOnceUnderTheNameThatTheServiceKnows)
{
    EntryWorld world;
    world.replies["resolveurl"] = {EntryWorld::classReply(algebra + "<nm>Ann</nm><ssl>1</ssl>")};
    // The blanks around the link must be gone in the form that is sent.
    openLink(world, "  https://x/1 ");
    world.time.advance(2009ms);
    EXPECT_FALSE(world.app.launched);
    world.time.advance(301ms);
    ASSERT_TRUE(world.app.launched);
    const Record session = *world.app.launched;
    EXPECT_EQ(session.text(u"name"), "Ann");
    EXPECT_EQ(session.text(u"staticId"), "none");
    EXPECT_EQ(session.value(u"p2p"), Value(0));
    EXPECT_EQ(session.text(u"parma"), "0");
    EXPECT_TRUE(world.state->getRTMPE());
    EXPECT_EQ(world.lastForm("resolveurl"), "cu=https://x/1 rr=1");
    EXPECT_EQ(world.count("addattendee"), 0);
    // The name is kept under the static id and the class code, here none and c7, for the next
    // visit.
    EXPECT_EQ(world.stores.plain["userNameSo"].value("none_c7"), Value("Ann"));
}

// With ra='Y' the typed name must be registered before the class is entered. A failed registration
// is repeated without the user: two failures and a success make three requests within 2100ms, and
// the screen stays busy meanwhile.
TEST(ClassLink, asksForANameAndRegistersItUntilTheServiceAgrees)
{
    EntryWorld world;
    world.replies["resolveurl"] = {EntryWorld::classReply(algebra, "ra='Y' ad='AB9'")};
    world.replies["addattendee"] = {"<r st='fail'/>", "<r st='fail'/>",
                                    "<r st='ok'><addattendee st='true'/></r>"};
    auto& screen = openLink(world, "https://x/1");
    world.time.advance(2100ms);
    ASSERT_TRUE(screen.property("nameStep").toBool());
    screen.setProperty("userName", " Ben ");
    screen.submit();
    EXPECT_TRUE(screen.property("busy").toBool());
    world.time.advance(2100ms);
    EXPECT_EQ(world.count("addattendee"), 3);
    // A guest is sent with ud 0 and a single blank as un, hence the two blanks before sc. The name
    // has lost its blanks and ad its capitals.
    EXPECT_EQ(world.lastForm("addattendee"), "ad=ab9 ud=0 un=  sc=c7 sn=Ben");
    ASSERT_TRUE(world.app.launched);
    EXPECT_EQ(world.app.launched->text(u"name"), "Ben");

    // The next time this device knows the name.
    world.app.launched.reset();
    openLink(world, "https://x/1");
    world.time.advance(2100ms);
    EXPECT_TRUE(world.app.launched);
}

// A remembered name holds for the same user alone. It spares Cleo the question the second time,
// but is dropped when Paul signs in, and again when he signs out.
TEST(ClassLink, letsNobodyInUnderTheNameOfWhoeverUsedTheTabletBefore)
{
    EntryWorld world;
    world.replies["resolveurl"] = {EntryWorld::classReply(algebra)};
    // Enters the class once and returns the name used there. An empty argument means that no
    // question is expected, so the class must be on show after the pause; otherwise the screen
    // must still be there, waiting for the name.
    const auto enter = [&](const QString& newName) {
        openLink(world, "https://x/1");
        world.time.advance(2100ms);
        EXPECT_EQ(world.screen(), newName.isEmpty() ? "LiveClass" : "ClassLinkView");
        if (!newName.isEmpty()) {
            world.current<ClassLinkViewMediator>().setProperty("userName", newName);
            world.current<ClassLinkViewMediator>().submit();
        }
        world.time.advance(1s);
        const QString name = world.app.launched ? world.app.launched->text(u"name") : QString();
        world.app.launched.reset();
        // Removes the class from view, so that the next call starts with a new link screen.
        world.app.vwAppOptions.popView();
        return name;
    };
    // His account name is Paul Wood, yet the class gets the Paul that he types.
    const Record paul{{u"ud"_s, u"2"_s}, {u"sn"_s, u"Paul Wood"_s}};
    EXPECT_EQ(enter("Cleo"), "Cleo");
    EXPECT_EQ(enter({}), "Cleo");
    signedIn(world.host, paul);
    EXPECT_EQ(enter("Paul"), "Paul");
    EXPECT_EQ(enter({}), "Paul");

    signedOut(world.host, paul);
    auto& screen = world.show<ClassLinkViewMediator>("ClassLinkView");
    world.time.advance(500ms);
    EXPECT_EQ(screen.property("link").toString(), ""); // which may be a personal one
    world.app.vwAppOptions.popView();
    EXPECT_EQ(enter("Ben"), "Ben");
}

// Each answer leaves a reason in the strip, ends the busy state and empties the field for the next
// link. A paid class has two texts, depending on whether the refusal names the class. Recordings
// are told apart by cs, and with cs='2' also by rs.
TEST(ClassLink, saysWhyAClassCannotBeEnteredAndTakesTheNextLink)
{
    // Added to a refusal, this names the class that was meant and so changes the text for a paid
    // one.
    const QByteArray known = "<rl><rc><sc>c7</sc></rc></rl>";
    const auto recording = [](const QByteArray& state) {
        return "<r st='ok'><resolveurl st='true'><rl ir='t' " + state + "><sc>r1</sc></rl></resolveurl></r>";
    };
    const struct
    {
        QByteArray reply;
        const char* message;
    } rows[] = {
        {"", "DVClsErrorMsg"},
        {"no xml", "DVClsErrorMsg"},
        {"<r/>", "DVClsErrorMsg"},
        {EntryWorld::refusal("InValidURL"), "Invalid class link."},
        {EntryWorld::refusal("InValidTavNoAttendeeSeats"), "DVNoSeats"},
        {EntryWorld::refusal("InValidClassOver"), "DVClsOverMsg"},
        {EntryWorld::refusal("InValidClassExpired"), "DVClsNotHeld"},
        {EntryWorld::refusal("InValidClassCancelled"), "DVClsCancelled"},
        {EntryWorld::refusal("InValidPaidClass", known), "The class is not accessible from this app."},
        {EntryWorld::refusal("InValidPaidClass"), "DVRecNotAcc"},
        {EntryWorld::classReply("<sc>c7</sc><pn>aPool</pn>"), "DVOldVCMsg"},
        {recording("cs='0'"), "DVTimeToStart"},
        {recording("cs='2' rs='0'"), "DVNoRec"},
        {recording("cs='2' rs='1'"), "DVRecInPorgress"},
        {recording("cs='2' rs='7'"), "DVRecNotAvailable"},
        {recording("cs='3'"), "DVRecNotClassUnheld"},
        {recording("cs='4'"), "DVRecNotClsCancel"},
    };
    for (const auto& row : rows) {
        EntryWorld world;
        world.replies["resolveurl"] = {row.reply};
        auto& screen = openLink(world, "https://x/1");
        EXPECT_TRUE(screen.property("busy").toBool());
        // Longer than the pause before entering, so a class that would be launched in spite of its
        // reason would have left the screen by now.
        world.time.advance(3s);
        EXPECT_EQ(screen.strip()->text(), row.message) << row.reply.toStdString();
        EXPECT_FALSE(screen.property("busy").toBool()) << row.reply.toStdString();
        EXPECT_EQ(screen.property("link").toString(), "");
    }
}

// A link from outside takes precedence over the name step and over an open alert. Both are gone as
// soon as the call returns, before the new link has been answered.
TEST(ClassLink, takesALinkFromTheSystemWhateverTheScreenIsDoing)
{
    EntryWorld world;
    world.replies["resolveurl"] = {EntryWorld::classReply(algebra)};
    auto& screen = openLink(world, "https://x/1");
    world.time.advance(2100ms);
    ASSERT_TRUE(screen.property("nameStep").toBool());
    world.alert.show("You were signed out.", {}, "automaticSignOut");
    screen.invokeAppHandler("x/2");
    EXPECT_FALSE(world.alert.isOpen()); // else it would lie over the next class
    EXPECT_FALSE(screen.property("nameStep").toBool());
    world.time.advance(10ms);
    EXPECT_EQ(world.lastForm("resolveurl"), "cu=http://x/2 rr=1");
    EXPECT_EQ(world.count("resolveurl"), 2);
}

// The screen on show is replaced by the link screen, which sends the link once. As the class has
// no name, it then stops at its name step and launches nothing.
TEST(ClassLink, isFollowedFromEveryScreenBeforeAClass)
{
    for (const char* screen :
         {"AppOptionsViewMVC", "LoginView", "ForgetPassView", "ParmaMsgView", "SessionListView"}) {
        EntryWorld world;
        world.replies["resolveurl"] = {EntryWorld::classReply(algebra)};
        world.show<PreClassMediator>(screen).invokeAppHandler("x/2");
        world.time.advance(1s);
        EXPECT_EQ(world.screen(), "ClassLinkView") << screen;
        EXPECT_EQ(world.lastForm("resolveurl"), "cu=http://x/2 rr=1") << screen;
        // Long enough for two more tries by ParmaMsgView, whose timer must end when the screen is
        // left.
        world.time.advance(5min);
        EXPECT_EQ(world.count("resolveurl"), 1) << screen;
        EXPECT_EQ(world.app.vwAppOptions.count(), 1) << screen;
    }
}

// The one failing answer stays in the queue, so the registration would repeat for ever; back() has
// to end it.
TEST(ClassLink, letsTheUserGiveUpARegistrationThatNeverEnds)
{
    EntryWorld world;
    world.replies["resolveurl"] = {EntryWorld::classReply(algebra, "ra='y'"),
                                   EntryWorld::refusal("InValidURL")};
    world.replies["addattendee"] = {"<r st='fail'/>"};
    auto& screen = openLink(world, "https://x/1");
    world.time.advance(2100ms);
    screen.setProperty("userName", "Ben");
    screen.submit();
    world.time.advance(10s);
    screen.back();
    EXPECT_FALSE(screen.property("busy").toBool());
    // A repetition still running would now succeed and launch the class. Instead submitting starts
    // again from the link, whose second answer is a refusal.
    world.replies["addattendee"] = {"<r st='ok'><addattendee st='true'/></r>"};
    screen.submit();
    world.time.advance(10s);
    EXPECT_EQ(screen.strip()->text(), "Invalid class link.");
    EXPECT_FALSE(world.app.launched);

    // Nor does the next guest enter that class with his name.
    screen.goHome();
    world.app.vwAppOptions.popView();
    // With a ud the screen is entered by a guest on the way to the list. Submitting the name opens
    // that list at once, and the class given up before must not get in between.
    world.show<ClassLinkViewMediator>("ClassLinkView", Record{{"ud", "1645"}});
    world.time.advance(500ms);
    world.current<ClassLinkViewMediator>().setProperty("userName", "Gus");
    world.current<ClassLinkViewMediator>().submit();
    EXPECT_EQ(world.screen(), "SessionListView");
}

// The first try of the waiting screen comes after 120s and is refused. The next would be due at
// 240s, but tryNow() asks 10s later without waiting for it.
TEST(PermanentLink, waitsTwoMinutesBetweenTriesAndEntersWhenTheClassIsLive)
{
    EntryWorld world;
    world.replies["resolveurl"] = {EntryWorld::refusal("PermaUrl"), EntryWorld::refusal("PermaUrl"),
                                   EntryWorld::classReply(algebra + "<nm>Ann</nm><prm>1</prm>")};
    openLink(world, "https://x/always");
    world.time.advance(10ms);
    ASSERT_EQ(world.screen(), "ParmaMsgView");
    EXPECT_EQ(world.lastForm("resolveurl"), "cu=https://x/always rr=1");
    world.time.advance(120s + 10ms);
    // The waiting screen asks without the rr=1 that the link screen sends.
    EXPECT_EQ(world.lastForm("resolveurl"), "cu=https://x/always");
    EXPECT_FALSE(world.current<ParmaMsgViewMediator>().property("trying").toBool());
    world.time.advance(10s);
    world.current<ParmaMsgViewMediator>().tryNow();
    world.time.advance(3s);
    ASSERT_TRUE(world.app.launched);
    // Set from the prm element of the answer, which tells a permanent class from a usual one.
    EXPECT_TRUE(world.state->getParmaClass());
    EXPECT_EQ(world.app.vwAppOptions.count(), 1);
}

// While an answer is on its way, back() is ignored; after the failure it leads to the link screen,
// which is ready for a link and not for a name.
TEST(PermanentLink, letsTheUserGoBackAfterAFailureAndTypeAnotherLink)
{
    EntryWorld world;
    world.replies["resolveurl"] = {EntryWorld::refusal("PermaUrl"),
                                   EntryWorld::refusal("InValidClassCancelled"),
                                   EntryWorld::classReply(algebra)};
    openLink(world, "https://x/always");
    world.time.advance(10ms);
    auto& waiting = world.current<ParmaMsgViewMediator>();
    waiting.tryNow();
    waiting.back(); // not while the answer is on its way
    world.time.advance(10ms);
    EXPECT_EQ(waiting.property("problem").toString(), "DVClsCancelled");
    // The screen is left here, so the reference taken above is not used any more.
    waiting.back();
    ASSERT_EQ(world.screen(), "ClassLinkView");
    world.time.advance(500ms);
    auto& screen = world.current<ClassLinkViewMediator>();
    EXPECT_FALSE(screen.property("nameStep").toBool());
    screen.setProperty("link", "https://x/2");
    screen.submit();
    world.time.advance(2100ms);
    EXPECT_TRUE(screen.property("nameStep").toBool());
}

// Some answers end the waiting without a class: a recording is opened, and a refusal of a paid
// class goes back to the link screen. In neither case may a renewed attempt be left in the state,
// or a name would be asked for.
TEST(PermanentLink, leadsOnWhenItIsNoLongerTheLinkOfAClassToWaitFor)
{
    const struct
    {
        QByteArray reply;
        const char* screen;
    } rows[] = {
        {"<r st='ok'><resolveurl st='true'><rl ir='t' cs='2' rs='2'><sc>r1</sc></rl></resolveurl></r>",
         "RecordingView"},
        {EntryWorld::refusal("InValidPaidClass", "<rl><rc><sc>c7</sc></rc></rl>"), "ClassLinkView"},
    };
    for (const auto& row : rows) {
        EntryWorld world;
        world.replies["resolveurl"] = {EntryWorld::refusal("PermaUrl"), row.reply};
        openLink(world, "https://x/always");
        world.time.advance(10ms);
        world.current<ParmaMsgViewMediator>().tryNow();
        world.time.advance(600ms);
        ASSERT_EQ(world.screen(), row.screen);
        EXPECT_FALSE(world.state->getIsReaatemptParma()) << "no name is asked for";
    }
}

// Coming back from the waiting screen keeps the link in its field beside the reason, whereas a
// link that is refused directly is cleared.
TEST(PermanentLink, staysInTheFieldWhenItsClassCannotBeEnteredFromHere)
{
    EntryWorld world;
    world.replies["resolveurl"] = {EntryWorld::refusal("PermaUrl"),
                                   EntryWorld::refusal("InValidPaidClass", "<rl><rc><sc>c7</sc></rc></rl>")};
    openLink(world, "https://x/always");
    world.time.advance(10ms);
    world.current<ParmaMsgViewMediator>().tryNow();
    world.time.advance(600ms);
    auto& screen = world.current<ClassLinkViewMediator>();
    EXPECT_EQ(screen.strip()->text(), "The class is not accessible from this app.");
    EXPECT_EQ(screen.property("link").toString(), "https://x/always");
}
