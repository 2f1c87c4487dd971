/*
 * Plays the ways into the program against a fake world: signing in by name and password, asking
 * for a forgotten password, and entering as a guest. A test first stores the reply for a command,
 * then drives the mediator on screen as a user would, and moves the clock by hand so that the
 * reply can arrive. What counts afterwards is the screen that shows, the message in the form's
 * strip, the user in the shared state and the number of requests. Replies have to be in place
 * before the clock moves past the request they answer.
 */
#include "entry/appoptionviewmvcmediator.h"
#include "entry/forgetpass.h"
#include "entry/guest.h"
#include "entry/loginviewmediator.h"
#include "entry/sessionlistviewmediator.h"
#include "tests/entry/entryworld.h"

namespace {

// The tests read this reply back as user id 77 and, from first and last name joined by a space, as
// "Ann Lee".
const QByteArray ann =
    "<r st='ok'><authenticate st='true'><ud>77</ud><fn>Ann</fn><ln>Lee</ln><ot>0</ot></authenticate></r>";

// The login form has to be the current screen already. Without the step in time at the end the
// request would still be under way when the caller looks at the result.
void signIn(EntryWorld& world, const QString& name, const QString& password)
{
    auto& form = world.current<LoginViewMediator>();
    form.setProperty("userName", name);
    form.setProperty("password", password);
    form.signIn();
    world.time.advance(100ms);
}

} // namespace

TEST(SignIn, remembersTheUserUntilHeSignsOut)
{
    EntryWorld world;
    world.replies["authenticate"] = {ann};
    world.show<AppOptionViewMVCMediator>("AppOptionsViewMVC").signIn();
    ASSERT_EQ(world.screen(), "LoginView");
    // The blanks around the name are there to be cut off: after signing out the form offers
    // "ann@school".
    signIn(world, " ann@school ", "secret horse");
    ASSERT_EQ(world.screen(), "SessionListView");
    EXPECT_EQ(world.state->getLgnName(), "Ann Lee");
    EXPECT_EQ(world.state->UserID, 77);
    // Looks through the whole content of both kinds of store, whatever the key, so a password kept
    // under a new name is found too. It is a lambda because it is needed twice, after signing in
    // and after signing out.
    const auto expectNoPassword = [&] {
        for (const auto* stores : {&world.stores.plain, &world.stores.secrets}) {
            for (const auto& [name, store] : *stores)
                EXPECT_FALSE(Value(store.content).describe().contains("secret horse")) << name.toStdString();
        }
    };
    expectNoPassword();

    // The password contains a blank, which an address carries in encoded form. Decoding the
    // address fully lets the plain text match.
    for (const auto& request : world.http.requests)
        EXPECT_FALSE(request.url.toString(QUrl::FullyDecoded).contains("secret horse"));

    // The next start goes to the classes without asking anybody, also where an earlier version kept the
    // password.
    world.stores.secret("loginData_iPad").set("pd", "secret horse");
    // Leaving the view and opening the options afresh stands for the next start, with the stores
    // as they are.
    world.app.vwAppOptions.popView();
    world.show<AppOptionViewMVCMediator>("AppOptionsViewMVC").signIn();
    ASSERT_EQ(world.screen(), "SessionListView");
    // The count is still that of the first sign-in, so the second entry sent no password.
    EXPECT_EQ(world.count("authenticate"), 1);

    world.current<SessionListViewMediator>().signOut();
    // Signing out goes through an alert, whose first button confirms it.
    world.alert.pressFirst();
    ASSERT_EQ(world.screen(), "LoginView");
    expectNoPassword();
    EXPECT_EQ(world.current<LoginViewMediator>().property("userName").toString(), "ann@school");
    EXPECT_EQ(world.current<LoginViewMediator>().property("password").toString(), "");
    EXPECT_EQ(world.state->getLgnName(), ""); // the next person here is somebody else
    EXPECT_EQ(world.state->UserID, 0);
}

TEST(SignIn, tellsWhatIsWrongAndLeavesTheFormUsable)
{
    // With requests 0 the form refuses the input by itself, and a password of blanks counts as
    // none. With 1 the server was asked: an empty or foreign page gives the general error, a
    // well-formed refusal the message about name and password.
    const struct
    {
        QByteArray reply;
        const char* name;
        const char* password;
        const char* message;
        int requests;
    } rows[] = {
        {ann, "", "x", "DVChkUsrPass", 0},
        {ann, "ann", "  ", "DVChkUsrPass", 0},
        {"", "ann", "x", "DVClsErrorMsg", 1},
        {"<html><body>Welcome to our hotel</body></html>", "ann", "x", "DVClsErrorMsg", 1},
        {"<r st='fail'/>", "ann", "x", "DVChkUsrPass", 1},
        {"<r st='ok'><authenticate st='false'/></r>", "ann", "x", "DVChkUsrPass", 1},
    };
    for (const auto& row : rows) {
        EntryWorld world;
        world.replies["authenticate"] = {row.reply};
        auto& form = world.show<LoginViewMediator>("LoginView");
        signIn(world, row.name, row.password);
        EXPECT_EQ(form.strip()->text(), row.message);
        EXPECT_FALSE(form.property("busy").toBool());
        EXPECT_EQ(world.count("authenticate"), row.requests);
        // The password is cleared just for the message about wrong input. After an unreadable
        // answer it stays, so the user can try again without typing it.
        const bool isWrong = form.strip()->text() == "DVChkUsrPass";
        EXPECT_EQ(form.property("password").toString(), isWrong ? "" : row.password);
    }
}

TEST(SignIn, thatSucceedsTooLateLeavesTheNextScreenItsMessages)
{
    EntryWorld world;
    world.replies["authenticate"] = {ann};
    world.replies["resolveurl"] = {EntryWorld::refusal("InValidURL")};
    auto& form = world.show<LoginViewMediator>("LoginView");
    form.setProperty("userName", "ann");
    form.setProperty("password", "x");
    form.signIn();
    // The form is left while its request is still on the way, so the success arrives when another
    // screen is showing.
    form.back();
    world.current<AppOptionViewMVCMediator>().enterLink();
    world.time.advance(500ms);
    auto& link = *world.app.vwAppOptions.activeView()->component();
    link.setProperty("link", "https://x/1");
    // The view is held here as a plain component, so its method is called by name through the
    // meta-object.
    QMetaObject::invokeMethod(&link, "submit");
    world.time.advance(1s);
    // The link's own refusal must still reach this screen. If the late sign-in had taken over its
    // messages, the view would stay busy.
    EXPECT_FALSE(link.property("busy").toBool());
}

TEST(SignIn, thatSucceedsTooLateLeavesARunningClassItsUser)
{
    EntryWorld world;
    world.replies["authenticate"] = {ann};
    auto& form = world.show<LoginViewMediator>("LoginView");
    form.setProperty("userName", "ann");
    form.setProperty("password", "x");
    form.signIn();
    form.back();
    // A class has begun before the reply comes. The late reply may fill in the name, but the id
    // has to remain 4 and not become 77, as the class goes by it.
    world.state->SetDataObj({{"sessionId", "s1"}});
    world.state->UserID = 4; // the media server's
    world.time.advance(1s);
    EXPECT_EQ(world.state->getLgnName(), "Ann Lee");
    EXPECT_EQ(world.state->UserID, 4);
}

TEST(ForgottenPassword, isSentAndLeadsBackToTheForm)
{
    EntryWorld world;
    // The replies are taken in order: a refusal first, then the success.
    world.replies["forgotpassword"] = {"<r st='fail'/>", "<r st='ok'><forgotpassword st='true'/></r>"};
    world.show<LoginViewMediator>("LoginView").forgotPassword();
    auto& form = world.current<ForgetPassViewMediator>();
    // No address is given yet, so the form answers by itself. The refusal is left over for the
    // next attempt, which shows it.
    form.submit();
    world.time.advance(50ms);
    EXPECT_EQ(form.strip()->text(), "DVGiveEmail");
    form.setProperty("email", " ann@school ");
    form.submit();
    world.time.advance(20ms);
    EXPECT_EQ(form.strip()->text(), "DVUsrNotExist");
    form.submit();
    world.time.advance(20ms);
    EXPECT_EQ(world.lastForm("forgotpassword"), "un=ann@school");
    ASSERT_EQ(world.screen(), "LoginView");
    EXPECT_EQ(world.current<LoginViewMediator>().strip()->text(), "DVPasswdSentMail");
}

TEST(Guest, givesHisNameOnceAndThenSeesHisClasses)
{
    EntryWorld world;
    world.show<AppOptionViewMVCMediator>("AppOptionsViewMVC").enterAsGuest();
    ASSERT_EQ(world.screen(), "ClassLinkView");
    world.time.advance(500ms);
    auto& name = *world.app.vwAppOptions.activeView()->component();
    ASSERT_TRUE(name.property("nameStep").toBool());
    name.setProperty("userName", "Gus");
    QMetaObject::invokeMethod(&name, "submit");
    ASSERT_EQ(world.screen(), "SessionListView");
    EXPECT_EQ(world.app.vwAppOptions.activeView()->data.toRecord().text(u"ud"), guest::id);
    // The second entry goes straight to the classes because the name is remembered. Signing out
    // below forgets it, and so the question comes back.
    world.app.vwAppOptions.popView();
    world.show<AppOptionViewMVCMediator>("AppOptionsViewMVC").enterAsGuest();
    ASSERT_EQ(world.screen(), "SessionListView");

    world.current<SessionListViewMediator>().signOut();
    world.alert.pressFirst();
    world.current<AppOptionViewMVCMediator>().enterAsGuest();
    EXPECT_EQ(world.screen(), "ClassLinkView"); // who is it now?
}
