/*
 * Starts the whole program on a fake platform and checks what the user meets: an offered update,
 * notices about the network, class links and the first screen. The fixture answers the request for
 * the version with a given document and other requests with a public address. After the start,
 * tests play the outside world by changing the device, emitting links or pressing the update's
 * buttons, and then look at the program's state and at what the platform was asked to do.
 */
#include "shell/linktaker.h"
#include "tests/shell/program.h"
#include "tests/support/fakeplatform.h"

#include <QCoreApplication>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Stands in for the screen that takes class links. The list belongs to the test, because the
// screen itself is made by the registered factory and handed over to the program.
struct ClassLinkScreen final : Mediator, LinkTaker
{
    ClassLinkScreen(NavigatorView& view, QStringList& theLinks) : links(theLinks) { view.setComponent(this); }
    QString mediatorName() const override { return u"ClassLinkViewMediator"_s; }
    void invokeAppHandler(const QString& link) override { links.append(link); }
    QStringList& links;
};

struct StartUp : testing::Test
{
    // The default document announces no version, so tests about other things start without an
    // update on view.
    void start(const QByteArray& updateConfiguration = "<c/>")
    {
        // The document is copied, but publicAddress is read when a request comes in, so a test can
        // change it beforehand.
        outside.http.answer = [this, updateConfiguration](const HttpRequest& request) {
            const bool isForVersion = request.url == QUrl(program.paths.strChkAppUpdateXmlUrl());
            return isForVersion ? FakeHttp::page(updateConfiguration) : publicAddress;
        };
        program.start();
        outside.time.advance(20ms);
    }

    FakePlatform outside;
    // The blanks and the line end around the address have to be removed by the program.
    HttpReply publicAddress = FakeHttp::page(" 192.0.2.7\r\n");
    Program program{outside.platform};
    IpadVC& app = program.app;
};

} // namespace

TEST_F(StartUp, offersAnyOtherVersionThatIsAnnounced)
{
    // Any difference counts, so an older version is offered too. The part after the dash matters
    // only if the announced version has one: 1.6.6 equals 1.6.6-20261224, while 1.6.6-20261225 is
    // another package. The offer needs a small t, and a document that breaks off offers nothing.
    const struct
    {
        const char* why;
        QByteArray document;
        bool open;
        bool mandatory;
    } rows[] = {
        {"newer", "<c><x><upd v='1.7.0'>t</upd></x><impupd>f</impupd></c>", true, false},
        {"older, and it must be", "<c><upd v='1.0'>t</upd><impupd>t</impupd></c>", true, true},
        {"without a number", "<c><upd>t</upd></c>", true, false},
        {"the same", "<c><upd v='1.6.6'>t</upd></c>", false, false},
        {"the same package", "<c><upd v='1.6.6-20261224'>t</upd></c>", false, false},
        {"another package", "<c><upd v='1.6.6-20261225'>t</upd></c>", true, false},
        {"not offered", "<c><upd v='1.7.0'>T</upd></c>", false, false},
        {"no XML", "<c><upd v='1.7.0'>t", false, false},
    };
    QCoreApplication::setApplicationVersion(u"1.6.6-20261224"_s);
    for (const auto& row : rows) {
        // The rows share one program. An update left open by the row before would spoil those that
        // expect none.
        app.update.close();
        start(row.document);
        EXPECT_EQ(app.update.isOpen(), row.open) << row.why;
        if (row.open) {
            EXPECT_EQ(app.update.isMandatory(), row.mandatory) << row.why;
        }
    }
}

TEST_F(StartUp, keepsAMandatoryUpdateOpenOutsideAndroid)
{
    start("<c><upd v='2'>t</upd><impupd>t</impupd></c>");
    // Neither cancelling nor installing closes a mandatory update. The single opened address shows
    // that only the second of them leads to the store.
    app.update.cancel();
    app.update.install();
    EXPECT_TRUE(app.update.isOpen());
    EXPECT_EQ(outside.system.opened, QStringList{program.paths.strAppleStoreAppUrl()});
    EXPECT_FALSE(outside.system.hasQuit);
}

TEST_F(StartUp, endsOnAndroidWhenTheUserInstalls)
{
    // The program is already built at this point, so the system's name must be read later than
    // that.
    outside.device.os = u"android"_s;
    start("<c><upd v='2'>t</upd></c>");
    app.update.install();
    EXPECT_FALSE(app.update.isOpen());
    EXPECT_EQ(outside.system.opened, QStringList{program.paths.strGooglePlayAppUrl()});
    EXPECT_TRUE(outside.system.hasQuit);
}

TEST_F(StartUp, learnsItsPublicAddress)
{
    start();
    EXPECT_EQ(program.addresses.GetPubIP(), u"192.0.2.7"_s);
    EXPECT_TRUE(outside.system.isAwake);
}

TEST_F(StartUp, asksFourTimesForItsPublicAddress)
{
    // An empty reply stands for no answer. The first request and three repeats make four, and the
    // version makes five.
    publicAddress = HttpReply{};
    start();
    outside.time.advance(20s);
    EXPECT_EQ(outside.http.requests.size(), 5u) << "one of them is for the version";
    EXPECT_TRUE(program.addresses.GetPubIP().isEmpty());
}

TEST_F(StartUp, watchesTheNetwork)
{
    start();
    // The rows build on each other: notices is a running total, and a change without any active
    // interface adds one. An active but unknown interface such as tun0 counts as no connection,
    // yet adds no notice.
    const struct
    {
        const char* why;
        QList<NetworkInterface> interfaces;
        bool connected;
        bool wifi;
        int notices;
    } rows[] = {
        {"mobile data take over", {{u"wifi"_s, false}, {u"mobile"_s, true}}, true, true, 0},
        {"nothing is active", {{u"WiFi"_s, false}, {u"mobile"_s, false}}, false, false, 1},
        {"still nothing", {{u"en0"_s, false}}, false, false, 2},
        {"only unknown ones", {{u"tun0"_s, true}}, false, false, 2},
        {"only mobile data", {{u"en0"_s, false}, {u"pdp_ip0"_s, true}}, true, false, 2},
        {"wireless again", {{u"en1"_s, true}}, true, true, 2},
    };
    EXPECT_TRUE(app.hasWiFi);
    for (const auto& row : rows) {
        outside.device.change(row.interfaces);
        EXPECT_EQ(app.isNetConnected, row.connected) << row.why;
        EXPECT_EQ(app.hasWiFi, row.wifi) << row.why;
        EXPECT_EQ(program.alert.notices.size(), row.notices) << row.why;
    }
    EXPECT_EQ(program.alert.notices.front(), u"text of DVInternetDisConnected"_s);
}

TEST_F(StartUp, handsClassLinksToTheScreenThatTakesThem)
{
    QStringList links;
    app.facade.registerView(u"ClassLinkView"_s, [&](NavigatorView& view) {
        return std::make_unique<ClassLinkScreen>(view, links);
    });
    start();
    // This link is neither handed over nor kept for the screen that is pushed next.
    emit outside.system.linkReceived(u"openclassroom-invites://http://host/early"_s); // nobody on view
    app.vwAppOptions.pushView(u"ClassLinkView"_s);
    for (const QString& argument :
         {u"openclassroom-invites://http://host/c/7?a=b//c"_s, u"openclassroom-invites://host/c/9"_s,
          u"http://127.0.0.1:8080/c/8"_s, u"short"_s, QString(), u"fb://authorize#access_token=secret"_s})
        emit outside.system.linkReceived(argument);
    const QStringList followed{u"host/c/7?a=b//c"_s, u"host/c/9"_s, u"127.0.0.1:8080/c/8"_s, QString()};
    EXPECT_EQ(links, followed);
    EXPECT_TRUE(program.alert.notices.isEmpty());

    // During a class a real link brings a notice and is not followed, and an empty one has no
    // effect.
    app.vwAppOptions.pushView(u"VirtualClassView"_s);
    emit outside.system.linkReceived({}); // he only comes back to his class
    EXPECT_TRUE(program.alert.notices.isEmpty());
    emit outside.system.linkReceived(u"openclassroom-invites://http://host/c/10"_s);
    EXPECT_EQ(links, followed);
    EXPECT_EQ(program.alert.notices, QStringList{u"text of linkInClass"_s});
}

TEST_F(StartUp, beginsWithTheScreenThatTheUserCameFor)
{
    QStringList links;
    app.facade.registerView(u"ClassLinkView"_s, [&](NavigatorView& view) {
        return std::make_unique<ClassLinkScreen>(view, links);
    });
    start();
    // With a class link the program opens the link screen itself and hands the link over; without
    // one it goes to the options screen.
    app.showFirstScreen(u"http://host/c/7"_s);
    EXPECT_EQ(links, QStringList{u"host/c/7"_s});
    app.showFirstScreen();
    EXPECT_EQ(app.vwAppOptions.activeView()->id, u"AppOptionsViewMVC"_s);

    // An answer to the sign-in that was asked for before this start.
    const QString answer = u"fb://authorize#access_token=secret"_s;
    QStringList heard;
    // Listens as the part waiting for the sign-in would. The answer has to be sent out again
    // through this signal, and must not end up among the class links.
    QObject::connect(&outside.system, &System::linkReceived, &outside.system,
                     [&](const QString& link) { heard.append(link); });
    app.showFirstScreen(answer);
    EXPECT_EQ(app.vwAppOptions.activeView()->id, u"AppOptionsViewMVC"_s);
    EXPECT_EQ(heard, QStringList{answer});
    EXPECT_EQ(links.size(), 1);
}

TEST_F(StartUp, pushesTheLiveClass)
{
    start();
    // The record given here travels with the pushed view, and the speaker's view name, "sl" until
    // now, is emptied.
    app.launchSession({{u"sessionId"_s, u"500"_s}});
    EXPECT_TRUE(program.alert.view.isEmpty());
    EXPECT_EQ(app.vwAppOptions.activeView()->id, u"VirtualClassView"_s);
    EXPECT_EQ(app.vwAppOptions.activeView()->data.toRecord().text(u"sessionId"), u"500"_s);
}
