/*
 * Plays the server's side of the main and the streaming connection by hand and checks what the
 * client tries next and what it reports. A test opens a connection through TestClass and answers
 * the latest attempt with accept, fail or refuse, or ends a connection with drop. Time is
 * simulated, and the next attempt shows up within the 3 seconds that the tests let pass after a
 * failure or a drop. The attempts pile up in FakeServer::Connection, where ways and servers read
 * them, while mainReports and streamingReports gather what listeners were told.
 */
#include "tests/session/testclass.h"

namespace {

// The ways of the latest attempt, as "protocol port address".
QStringList ways(const FakeServer::Connection& connection)
{
    // back() needs at least one attempt, so the connection has to be opened before this is called.
    QStringList tried;
    for (const QString& way : connection.attempts.back().addresses) {
        const auto address = rtmp::Address::read(way);
        tried.append(u"%1 %2 %3"_s.arg(address.protocol).arg(address.port).arg(address.host));
    }
    return tried;
}

// Those of the attempts since this one, in the order in which they are asked.
QStringList servers(const FakeServer::Connection& connection, size_t from = 0)
{
    // One entry per attempt, with its hosts in the order of their first way. Six ways to main.test
    // followed by six to second.test become "main.test second.test". Ways that alternated between
    // the two hosts would give the same text, so this shows which host comes first and not how the
    // ways are mixed.
    QStringList tried;
    for (size_t i = from; i < connection.attempts.size(); ++i) {
        QStringList hosts;
        for (const QString& way : connection.attempts[i].addresses)
            hosts.append(rtmp::Address::read(way).host);
        hosts.removeDuplicates();
        tried.append(hosts.join(u' '));
    }
    return tried;
}

void failFor(TestClass& test, FakeServer::Connection& connection, int times)
{
    // The pause lets the following attempt begin, so n rounds leave n + 1 attempts behind when one
    // was waiting at the start.
    for (int i = 0; i < times; ++i) {
        connection.fail();
        test.time.advance(3s);
    }
}

} // namespace

TEST(FMSConnection, triesEveryWayAndThenAlsoTheSecondServer)
{
    TestClass test;
    // The blanks around the address must be gone from the name that is sent.
    test.openMain(u" main.test "_s);
    EXPECT_EQ(test.mainServer().attempts[0].name, "rtmp://main.test:1935/CPool1/c1");
    EXPECT_EQ(test.mainServer().attempts[0].arguments[0].toRecord().text(u"streamSer"), "0");
    EXPECT_EQ(ways(test.mainServer()),
              QStringList({"rtmp 1935 main.test", "rtmp 80 main.test", "rtmp 443 main.test",
                           "rtmpt 1935 main.test", "rtmpt 80 main.test", "rtmpt 443 main.test"}));

    // 20 failures make 21 attempts: two with the first server alone, then 19 that go on to the
    // second one.
    failFor(test, test.mainServer(), 20);
    EXPECT_EQ(servers(test.mainServer()),
              QStringList({"main.test", "main.test"}) + QStringList(19, u"main.test second.test"_s));
    // A client that was never let in stays quiet through all of this, while one that was dropped
    // asks for the user at the fifth failure, as a later test shows.
    EXPECT_TRUE(test.mainReports.isEmpty());
    EXPECT_FALSE(test.main->needsUser());
}

TEST(SFMSConnection, keepsItsServerAndSendsItsOwnSmallRecord)
{
    TestClass test;
    test.openStreaming();
    failFor(test, test.streamingServer(), 3);
    EXPECT_EQ(servers(test.streamingServer()), QStringList(4, u"stream.test"_s));
    const Record sent = test.streamingServer().attempts[0].arguments[0].toRecord();
    // The full list of keys is compared, so a field that is added to this record later fails here
    // too.
    EXPECT_EQ(sent.keys(), QStringList({"OS", "ip", "poolName", "sessionID", "streamSer"}));
    EXPECT_EQ(sent.text(u"streamSer"), "1");
}

TEST(FMSConnection, encryptsOnlyOnAndroidAndTakesItsPortsFromTheSettings)
{
    const struct
    {
        QString os, ports, expected;
    } rows[] = {{u"android"_s, {}, u"rtmpe 1935 main.test"_s},
                {u"ios"_s, {}, u"rtmp 1935 main.test"_s},
                {{}, u"4021,4022"_s, u"rtmp 4021 main.test"_s}};
    for (const auto& row : rows) {
        TestClass test;
        test.device.os = row.os;
        // RTMPE is switched on in every row, so the system has its say as well: ios still gets
        // plain rtmp.
        test.info.setRTMPE(true);
        // Empty text leaves the usual ports, with 1935 first. Of "4021,4022" the first one is
        // tried first.
        test.settings.set(u"mediaPorts"_s, row.ports);
        test.openMain(u"main.test"_s);
        EXPECT_EQ(ways(test.mainServer()).first(), row.expected);
    }
}

TEST(FMSConnection, comesBackAfterADropHoweverLongItTakesAndAsksTheUserMeanwhile)
{
    TestClass test;
    test.openMain(u"main.test"_s);
    auto& connection = test.mainServer();
    connection.accept();
    connection.drop();
    EXPECT_EQ(test.mainReports, QStringList({"success", "reconnect"}));

    // Starts the first attempt after the drop. Four failures from here leave the user alone and
    // the fifth calls for him, but the attempts go on without waiting for his answer.
    test.time.advance(3s);
    failFor(test, connection, 4);
    EXPECT_FALSE(test.main->needsUser());
    failFor(test, connection, 1);
    EXPECT_TRUE(test.main->needsUser());
    EXPECT_TRUE(connection.isTrying());

    // After "Try again" he is left in peace for two attempts longer.
    test.main->tryReconnectHandler();
    failFor(test, connection, 6);
    EXPECT_FALSE(test.main->needsUser());
    failFor(test, connection, 100);
    EXPECT_TRUE(test.main->needsUser());
    // An accepted connection withdraws the question by itself. The failures in between add nothing
    // to the reports: one reconnect stands for the whole outage.
    connection.accept();
    EXPECT_FALSE(test.main->needsUser());
    EXPECT_EQ(test.mainReports, QStringList({"success", "reconnect", "success"}));
}

// The one that the class is on now comes first from then on, and the other one isn't forgotten.
TEST(FMSConnection, staysWithTheServerThatWorkedLast)
{
    TestClass test;
    test.openMain(u"main.test"_s);
    auto& connection = test.mainServer();
    failFor(test, connection, 2);
    // Two failures have brought the third attempt, the first to list both servers. Its ways 0 to 5
    // lead to main.test, so 6 is the first way to second.test.
    connection.accept(6);
    connection.drop();
    // Taken before the clock moves, while the drop has started nothing yet. What counts from here
    // is the attempt after 3 seconds and one after each of the two failures, three in all.
    const size_t before = connection.attempts.size();
    test.time.advance(3s);
    failFor(test, connection, 2);
    EXPECT_EQ(servers(connection, before),
              QStringList({"second.test", "second.test", "second.test main.test"}));
}

// A server can be up and its application down.
TEST(FMSConnection, asksTheSecondServerFirstWhereTheFirstOneAnswersInVain)
{
    TestClass test;
    test.openMain(u"main.test"_s);
    auto& connection = test.mainServer();
    for (int i = 0; i < 4; ++i) {
        // A plain failure keeps main.test in front, attempt after attempt. This kind makes the two
        // servers change places from the third attempt on.
        connection.fail(true);
        test.time.advance(3s);
    }
    EXPECT_EQ(servers(connection), QStringList({"main.test", "main.test", "second.test main.test",
                                                "main.test second.test", "second.test main.test"}));
}

// It may be stale, or know other classes only.
TEST(FMSConnection, isNotSentAwayByAServerThatTheClassIsNotOn)
{
    // Code "0" after a visit and a refusal without a code are passed over, and the client keeps
    // trying. Code "3" for a client that was never inside is final.
    const struct
    {
        bool wasInside;
        Value application;
        bool isFinal;
    } rows[] = {
        {true, Record{{u"type"_s, "0"}}, false}, {false, {}, false}, {false, Record{{u"type"_s, "3"}}, true}};
    for (const auto& row : rows) {
        TestClass test;
        test.openMain(u"main.test"_s);
        auto& connection = test.mainServer();
        if (row.wasInside) {
            connection.accept();
            connection.drop();
            test.time.advance(3s);
        }
        // Both servers are listed from the third attempt in a row, counted afresh after a drop.
        // Without these failures there would be no way 6, the first one to second.test, for refuse
        // to answer on.
        failFor(test, connection, 2);
        connection.refuse(row.application, 6);
        test.time.advance(3s);
        EXPECT_EQ(test.mainReports.contains(u"reject"_s), row.isFinal);
        EXPECT_EQ(connection.isTrying(), !row.isFinal);
    }
}

TEST(FMSConnection, tellsWhereItGotThrough)
{
    TestClass test;
    test.openStreaming();
    auto& connection = test.streamingServer();
    std::vector<NetConnectionInfo> reports;
    test.streaming->on<SFMSConnectionEvent>(test.life,
                                            [&](const auto& event) { reports.push_back(*event.ncInfo); });
    // Way 5 is the last of the first server's six, rtmpt on port 443. The report of the drop has
    // to name it as well as the report of the success.
    connection.accept(5);
    connection.drop();
    ASSERT_EQ(reports.size(), 2u);
    for (const auto& report : reports) {
        EXPECT_EQ(report.protocol + report.port, "rtmpt443");
        EXPECT_TRUE(report.tunnel);
    }
}

TEST(FMSConnection, reportsARefusalOnceWithItsCode)
{
    // The code may arrive as text or as a number and is reported as text. An answer without a
    // record gives an empty code.
    const struct
    {
        Value application;
        QString code;
    } rows[] = {{Record{{u"type"_s, "2"}}, u"2"_s}, {Record{{u"type"_s, 3}}, u"3"_s}, {{}, {}}, {"no", {}}};
    for (const auto& row : rows) {
        TestClass test;
        // Tells a listener that was never called from one that was given an empty code.
        QString code = u"unset"_s;
        test.openMain(u"main.test"_s);
        test.main->on<FMSConnectionEvent>(test.life, [&](const auto& event) {
            EXPECT_EQ(event.ncInfo->type, "reject");
            code = event.ncInfo->errorCode;
        });
        test.mainServer().refuse(row.application);
        EXPECT_EQ(code, row.code);
        // Far longer than the pause before a retry, so a second attempt would have shown up by
        // now.
        test.time.advance(1min);
        EXPECT_EQ(test.mainServer().attempts.size(), 1u);
    }
}

TEST(MediaConnections, takeEachOtherDownOnlyWhenBothAreConfirmed)
{
    enum Cause { DropMain, DropStreaming, CloseMain, Redirect, Teardown };
    // Each row cuts or closes one side of a connected pair and lists what both sides report from
    // the start. The leading "success" comes from connect, so a row with nothing after it means
    // that this side stayed silent.
    const struct
    {
        const char* why;
        Cause cause;
        bool confirmed;
        QStringList mainReports, streamingReports;
    } rows[] = {
        {"a drop takes the other down", DropMain, true, {"success", "reconnect"}, {"success", "reconnect"}},
        {"in both directions", DropStreaming, true, {"success", "reconnect"}, {"success", "reconnect"}},
        {"an unconfirmed one stays", DropMain, false, {"success", "reconnect"}, {"success"}},
        {"a requested close is silent itself", CloseMain, true, {"success"}, {"success", "reconnect"}},
        {"a redirect concerns the streaming side alone", Redirect, true, {"success"}, {"success"}},
        {"nor does a teardown touch the other", Teardown, true, {"success"}, {"success"}},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        TestClass test;
        test.connect();
        // The main side finds its partner through this pointer. Once it is cleared, a drop of the
        // main connection leaves the streaming one alone.
        if (!row.confirmed)
            test.info.SFMSConnection = nullptr;
        switch (row.cause) {
        case DropMain:
            test.mainServer().drop();
            break;
        case DropStreaming:
            test.streamingServer().drop();
            break;
        case CloseMain:
            test.main->closeNetConnection();
            break;
        case Redirect:
            test.streaming->closeConncOnNewConnection();
            break;
        case Teardown:
            test.streaming->removeListener();
            break;
        }
        EXPECT_EQ(test.mainReports, row.mainReports);
        EXPECT_EQ(test.streamingReports, row.streamingReports);

        // Only a side that reported "reconnect" may be trying again by now. A closed or redirected
        // one must not come back by itself.
        test.time.advance(3s);
        EXPECT_EQ(test.mainServer().isTrying(), row.mainReports.contains(u"reconnect"_s));
        EXPECT_EQ(test.streamingServer().isTrying(), row.streamingReports.contains(u"reconnect"_s));
    }
}
