/*
 * Tests signing in through a social network: a page opens in the browser, a link brings back a
 * token, the token fetches a profile, and the profile goes to the service as "fblogin". The world
 * below plays the network, the browser's answer and the service. The link has to carry the state
 * word that the page was opened with, which ties an answer to its question. Later sign-ins use the
 * kept token until the network refuses it.
 */
#include "entry/appoptionviewmvcmediator.h"
#include "tests/entry/entryworld.h"

#include <QUrlQuery>

namespace {

struct SocialWorld : EntryWorld
{
    SocialWorld()
    {
        settings.set("socialDialog", "https://social.example");
        // Given as http, while the request below is expected at https.
        settings.set("socialProfile", "http://graph.example");
        // This reads the two settings above, so it has to come after them.
        paths = PathUtilty(settings);
        // The former answer is copied before it is replaced. The new one passes on to it whatever
        // is not a profile request; calling http.answer there instead would call itself without
        // end.
        const auto service = http.answer;
        http.answer = [this, service](const HttpRequest& request) -> std::optional<HttpReply> {
            if (request.url.path() != "/me")
                return service(request);
            EXPECT_EQ(request.url, QUrl("https://graph.example/me")); // encrypted, and no token in it
            EXPECT_EQ(request.method, HttpRequest::Get);
            EXPECT_EQ(request.token, "T1");
            // Read anew at each profile request, so a test can revoke the token in the middle.
            if (revoked)
                return FakeHttp::page("{}", 401);
            return FakeHttp::page(R"({"id":"5","name":"Ann","email":"ann@x","verified":true,"home":"Rome"})");
        };
    }
    bool revoked = false; // the network knows the token no more
    AppOptionViewMVCMediator& start()
    {
        auto& home = show<AppOptionViewMVCMediator>("AppOptionsViewMVC");
        home.signInSocially();
        return home;
    }
    void comeBack(const QString& answer) { comeBack(answer, asked()); }
    // Hands over the link as the browser would, with the answer and the state behind the #, for
    // example "access_token=T1&expires_in=3600&state=...". The shorter overload takes the state
    // from the page opened last.
    void comeBack(const QString& answer, const QString& state)
    {
        emit system.linkReceived("fb" + paths.strFBId() + "://authorize#" + answer + "&state=" + state);
    }
    // The word that the login page was opened with, and gives back.
    QString asked() const
    {
        // Before a page was opened there is no last entry to read, hence the check.
        return system.opened.isEmpty() ? QString()
                                       : QUrlQuery(QUrl(system.opened.last())).queryItemValue("state");
    }
};

const QByteArray known = "<r st='ok'><fblogin st='true'><ud>5</ud><fn>Ann</fn><ln/><ot>0</ot></fblogin></r>";

} // namespace

TEST(SocialSignIn, goesThroughTheBrowserOnceAndThenByItsToken)
{
    SocialWorld world;
    // Two failures come before the success, so three requests are expected. The five seconds below
    // leave room for the repeats.
    world.replies["fblogin"] = {"<r st='fail'/>", "", known};
    world.start();
    ASSERT_EQ(world.system.opened.size(), 1);
    EXPECT_TRUE(world.system.opened.first().startsWith("https://social.example/dialog/oauth?"));
    world.comeBack("access_token=T1&expires_in=3600");
    world.time.advance(5s);
    EXPECT_EQ(world.count("fblogin"), 3);
    ASSERT_EQ(world.screen(), "SessionListView");
    EXPECT_EQ(world.app.vwAppOptions.activeView()->data.toRecord().text(u"un"), "ann@x");
    const QString profile = world.lastForm("fblogin");
    EXPECT_TRUE(profile.contains("email,ann@x|") && profile.contains("verified,true|"));
    // The network's profile also has a home town, which must not be passed on to the service.
    EXPECT_FALSE(profile.contains("Rome"));

    world.app.vwAppOptions.popView();
    world.start();
    world.time.advance(1s);
    // Still the one page from before: the second sign-in went by the kept token.
    EXPECT_EQ(world.system.opened.size(), 1);
    EXPECT_EQ(world.screen(), "SessionListView");
}

TEST(SocialSignIn, givesTheButtonBackWhateverTheAnswerIs)
{
    for (const char* answer : {"error=access_denied", "error=.", "error=x&error_code=7", "access_token=T2",
                               "access_token=SEEN&expires_in=9"}) {
        SocialWorld world;
        // The last answer in the list brings the very token that is already noted here as used.
        world.stores.secrets["oldData"].content =
            Record{{"value", ValueList{"fb://x#access_token=SEEN"}}, {"lastToken", "old"}};
        auto& home = world.start();
        EXPECT_TRUE(home.property("socialBusy").toBool());
        world.comeBack(answer);
        world.time.advance(1s);
        EXPECT_FALSE(home.property("socialBusy").toBool()) << answer;
    }
    SocialWorld world;
    // Here the service keeps refusing. The sign-in gives up after three requests, tells the user
    // and frees the button.
    world.replies["fblogin"] = {"<r st='fail'/>"};
    auto& home = world.start();
    world.comeBack("access_token=T1&expires_in=3600");
    world.time.advance(10s);
    EXPECT_EQ(world.count("fblogin"), 3);
    EXPECT_TRUE(world.alert.message().startsWith("socialProblem"));
    EXPECT_FALSE(home.property("socialBusy").toBool());
}

TEST(SocialSignIn, asksAgainWhenThePageWasClosedOrItsTokenRevoked)
{
    SocialWorld world;
    world.replies["fblogin"] = {known};
    auto& home = world.start();
    // The user is back without an answer. The button is given back after a while, but the page's
    // state stays valid, so the late answer below still signs him in.
    home.comeBack();
    world.time.advance(3s);
    EXPECT_FALSE(home.property("socialBusy").toBool());
    world.comeBack("access_token=T1&expires_in=3600"); // after all
    world.time.advance(1s);
    ASSERT_EQ(world.screen(), "SessionListView");

    world.app.vwAppOptions.popView();
    // The kept token now gets a 401 for the profile. The user is told, and the two pages in all
    // show that a new one was opened for a new token.
    world.revoked = true;
    auto& again = world.start();
    world.time.advance(1s);
    EXPECT_TRUE(world.alert.isOpen());
    again.signInSocially();
    EXPECT_EQ(world.system.opened.size(), 2);
}

TEST(SocialSignIn, takesNoTokenThatSomeOtherPageHandsOver)
{
    SocialWorld world, other;
    world.replies["fblogin"] = {known};
    world.start();
    other.start();
    // Neither a missing state nor one from another running program may lead to a request, and
    // neither may spoil the user's own page, whose answer is accepted afterwards.
    for (const QString& state : {QString(), other.asked()})
        world.comeBack("access_token=FOREIGN&expires_in=3600", state);
    world.time.advance(1s);
    EXPECT_EQ(world.count("fblogin"), 0);
    world.comeBack("access_token=T1&expires_in=3600"); // the user's own page is still open
    world.time.advance(1s);
    EXPECT_EQ(world.screen(), "SessionListView");
}

TEST(SocialSignIn, saysSoWhenThereIsNoNetworkToAsk)
{
    // The plain world lacks the settings for the network, which SocialWorld would add.
    EntryWorld world;
    auto& home = world.show<AppOptionViewMVCMediator>("AppOptionsViewMVC");
    home.signInSocially();
    EXPECT_TRUE(world.alert.isOpen());
    EXPECT_FALSE(home.property("socialBusy").toBool());
}

TEST(SocialSignIn, saysSoWhenNoBrowserOpens)
{
    SocialWorld world;
    world.system.hasBrowser = false;
    auto& home = world.start();
    EXPECT_TRUE(world.alert.message().startsWith("socialProblem"));
    EXPECT_FALSE(home.property("socialBusy").toBool());
}

TEST(SocialSignIn, goesOnWhenTheTabletHasEndedTheProgramMeanwhile)
{
    // The column away is the time between opening the page and the answer. Two minutes are
    // accepted, an hour is too long.
    const struct
    {
        const char* why;
        Scheduler::Duration away;
        QString screen;
    } rows[] = {
        {"the page was answered", 2min, "SessionListView"},
        {"nobody here asks any more", 1h, "AppOptionsViewMVC"},
    };
    for (const auto& row : rows) {
        SocialWorld before, after;
        before.start();
        // Two worlds stand for the program before and after it was ended. The second gets nothing
        // but the stored note of the question and a later clock; it opens no page, so the state
        // has to come from the first.
        after.stores.secrets["diskCacheFB"].content = before.stores.secrets["diskCacheFB"].content;
        after.time.setWallClock(before.time.wallClock().addMSecs(row.away.count()));
        after.replies["fblogin"] = {known};
        after.show<AppOptionViewMVCMediator>("AppOptionsViewMVC");
        after.comeBack("access_token=T1&expires_in=3600", before.asked());
        after.time.advance(1s);
        EXPECT_EQ(after.screen(), row.screen) << row.why;
    }
}
