/*
 * Checks how the program addresses its web service, what it sends, and what it makes of the
 * replies. A fake HTTP side records requests as they are made and delivers its answers when the
 * test moves the clock, so a test can look at a request at once and at its outcome after some
 * time. PathUtilty supplies the address, ServiceUtility makes single calls, and GetPublicIP builds
 * its lookups, repeats and stored address on top of them.
 */
#include "shell/getpublicip.h"
#include "shell/pathutilty.h"
#include "shell/serviceutility.h"
#include "tests/support/fakeplatform.h"

#include <QUrlQuery>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct WebService : testing::Test
{
    FakePlatform outside;
    PathUtilty paths{outside.settings};
    GetPublicIP addresses{outside.http, paths, outside.time, outside.stores};

    const std::vector<HttpRequest>& requests() const { return outside.http.requests; }
    // Holds for all requests that follow, until it is set again.
    void answerWith(const QByteArray& xml)
    {
        outside.http.answer = [xml](const HttpRequest&) { return FakeHttp::page(xml); };
    }
};

} // namespace

TEST_F(WebService, asksOverHttpsUnlessTheServerIsOnThisMachine)
{
    // A plain address is turned into https unless the setting is "1" or the host is this machine.
    // The whole host name has to match: localhost.test merely begins like a local name and still
    // gets https.
    const struct
    {
        const char* why;
        QString service;
        QString plainHttp;
        QString address;
    } rows[] = {
        {"nothing set", {}, {}, u"https://classroom.example/RestService.ashx"_s},
        {"a plain address of another machine",
         u"http://school.test"_s,
         {},
         u"https://school.test/RestService.ashx"_s},
        {"plain on purpose", u"http://school.test"_s, u"1"_s, u"http://school.test/RestService.ashx"_s},
        {"the practice classroom",
         u"http://127.0.0.1:8080"_s,
         {},
         u"http://127.0.0.1:8080/RestService.ashx"_s},
        {"a name that only looks local",
         u"http://localhost.test"_s,
         {},
         u"https://localhost.test/RestService.ashx"_s},
    };
    for (const auto& row : rows) {
        // Starts each row without the values of the one before. The first row sets empty strings,
        // which must act like settings that were never made.
        Settings settings;
        settings.set(u"webService"_s, row.service);
        settings.set(u"plainHttp"_s, row.plainHttp);
        EXPECT_EQ(PathUtilty(settings).strIPadRestAPIUrl(), row.address) << row.why;
    }
}

TEST_F(WebService, encodesWhatItSends)
{
    ServiceUtility call(outside.http, paths, outside.time);
    // The clock's 1234 ms come back as the r parameter at the end of the address.
    outside.time.advance(1234ms);
    call.initiateHttpService(u"POST"_s, u"resolveurl"_s, {{u"q"_s, u"a&b=c+d #é"_s}}, {{u"lk"_s, u"x&y"_s}});
    ASSERT_EQ(requests().size(), 1u);
    const HttpRequest& sent = requests().front();
    // Unencoded, & and = would split the value, + could be read as a space and # would cut off the
    // rest as a fragment. The é goes out as its two UTF-8 bytes, C3 A9.
    EXPECT_EQ(sent.url.toEncoded(), "https://classroom.example/RestService.ashx"
                                    "?method=resolveurl&q=a%26b%3Dc%2Bd%20%23%C3%A9&r=1234");
    EXPECT_EQ(sent.form, (ServiceUtility::Fields{{u"lk"_s, u"x&y"_s}}));
}

TEST_F(WebService, maySendTwiceOnlyWhatChangesNothing)
{
    // Methods that look something up may be repeated after a failure; those that add, send or
    // begin something must not be, as they could take effect twice.
    for (const auto& [method, isHarmless] : {std::pair(u"resolveurl"_s, true),
                                             {u"authenticate"_s, true},
                                             {u"addattendee"_s, false},
                                             {u"forgotpassword"_s, false},
                                             {u"beginsession"_s, false}}) {
        // The object lives only for this statement, which is enough because the request is
        // recorded before the call returns.
        ServiceUtility(outside.http, paths, outside.time).initiateHttpService(u"POST"_s, method);
        EXPECT_EQ(requests().back().changesNothing, isHarmless) << method.toStdString();
    }
}

TEST_F(WebService, sendsTheBareAddressWithoutAMethodAndNothingButPosts)
{
    ServiceUtility call(outside.http, paths, outside.time);
    // A method of blanks counts as none, and then even the r parameter is left out.
    call.initiateHttpService(u"POST"_s, u"  "_s);
    ASSERT_EQ(requests().size(), 1u);
    EXPECT_FALSE(requests().front().url.hasQuery());
    call.initiateHttpService(u"GET"_s, u"resolveurl"_s);
    EXPECT_EQ(requests().size(), 1u);
}

TEST_F(WebService, tellsWhetherThereIsAReplyThatCanBeRead)
{
    // The status says whether the reply could be read, not whether the service agreed: a refusal
    // gives 1. Well-formed XML that comes with an error 500 still gives 0.
    const struct
    {
        const char* why;
        HttpReply reply;
        int status;
    } rows[] = {
        {"a refusal is a reply", FakeHttp::page("<r st='Fail'><err msg='InValidURL'/></r>"), 1},
        {"no XML", FakeHttp::page("Service unavailable"), 0},
        {"an error of the server", FakeHttp::page("<r st='ok'/>", 500), 0},
        {"nobody there", {}, 0},
    };
    for (const auto& row : rows) {
        outside.http.answer = [&](const HttpRequest&) { return row.reply; };
        ServiceUtility call(outside.http, paths, outside.time);
        int heard = 0;
        call.on<ServiceResult>(&outside.device, [&] { ++heard; });
        call.initiateHttpService(u"POST"_s, u"resolveurl"_s);
        // The second call follows while the first is unanswered. If the first still reported,
        // heard would be 2.
        outside.time.advance(5ms);
        call.initiateHttpService(u"POST"_s, u"resolveurl"_s); // the first one is forgotten
        outside.time.advance(1s);
        EXPECT_EQ(heard, 1) << row.why;
        EXPECT_EQ(call.resultStatus, row.status) << row.why;
        EXPECT_EQ(bool(call.resultData), row.status == 1) << row.why;
        if (row.status == 1) {
            EXPECT_EQ(reply::status(call.resultData), reply::Status::Fail);
            EXPECT_EQ(reply::errorCode(call.resultData), u"InValidURL"_s);
        }
    }
}

TEST_F(WebService, hearsNothingOfACallWhoseObjectIsGone)
{
    int answered = 0;
    outside.http.answer = [&](const HttpRequest&) {
        ++answered;
        return FakeHttp::page("<r st='ok'/>");
    };
    {
        // The object is gone before the clock moves, so its own request is dropped on the way. The
        // detached one does not depend on it and arrives.
        ServiceUtility call(outside.http, paths, outside.time);
        call.initiateHttpService(u"POST"_s, u"resolveurl"_s);
        call.initiateDetached(u"endsession"_s, {{u"sc"_s, u"77"_s}});
    }
    outside.time.advance(1s);
    EXPECT_EQ(answered, 1) << "only the detached one reaches the server";
}

TEST_F(WebService, findsTheStreamingServerOfTheClass)
{
    // The lookup sends these values as form fields, so they are set before it.
    addresses.SetPubIP(u"192.0.2.7"_s);
    addresses.SetSessionCode(u"77"_s);
    addresses.SetUserType(u"1"_s);
    addresses.SetUserCode(u"ab"_s);
    addresses.SetAccount(u"9"_s);
    // OK and True are written with capitals here and in small letters elsewhere; both have to be
    // understood.
    answerWith("<r st='OK'><streamingip st='True'><sip dip='live.test'>198.51.100.3</sip></streamingip></r>");
    addresses.getStreamingIP();
    outside.time.advance(1s);
    EXPECT_EQ(requests().front().form, (ServiceUtility::Fields{{u"uip"_s, u"192.0.2.7"_s},
                                                               {u"ud"_s, u"0"_s},
                                                               {u"sc"_s, u"77"_s},
                                                               {u"ut"_s, u"1"_s},
                                                               {u"uc"_s, u"ab"_s},
                                                               {u"a"_s, u"9"_s}}));
    EXPECT_EQ(addresses.GetStrmIP(), u"198.51.100.3"_s);
    EXPECT_EQ(addresses.GetDomainIP(), u"live.test"_s);

    // The service answers properly but has no server to offer. That is a final result, unlike the
    // failure in the next test, which leads to repeats.
    answerWith("<r st='ok'><streamingip st='false'><sip>203.0.113.1</sip></streamingip></r>");
    addresses.getStreamingIP();
    outside.time.advance(10s);
    EXPECT_EQ(addresses.GetStrmIP(), u"198.51.100.3"_s)
        << "a lookup that found nothing keeps the earlier one";
    EXPECT_EQ(requests().size(), 2u) << "and is not repeated";
}

TEST_F(WebService, repeatsTheLookupThreeTimesInItsLife)
{
    answerWith("<r st='fail'/>");
    addresses.getStreamingIP();
    // The pause before the first repeat is not over yet at this point.
    outside.time.advance(1005ms);
    EXPECT_EQ(requests().size(), 1u);
    outside.time.advance(10s);
    // One request and its three repeats.
    EXPECT_EQ(requests().size(), 4u);
    // The repeats are counted for the object, not for the lookup. They are used up, so this one
    // adds a single request: 4 + 1 = 5.
    addresses.getStreamingIP();
    outside.time.advance(10s);
    EXPECT_EQ(requests().size(), 5u);
}

TEST_F(WebService, remembersThePublicAddressOnlyWhenItIsNew)
{
    addresses.SetPubIP(u"192.0.2.7"_s);
    addresses.SetPubIP(u"192.0.2.7"_s);
    const auto& store = outside.stores.open(u"soPubIP_sip"_s);
    EXPECT_EQ(store.content, (Record{{u"pip"_s, u"192.0.2.7"_s}}));
    // Setting the same address again must not write to the store a second time.
    EXPECT_EQ(store.writes, 1);
}
