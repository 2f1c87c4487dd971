#include "tests/session/testclass.h"

namespace {

// What the connection tries, as "protocol port address".
QStringList attempts(const FakeServer::Connection& connection, size_t from = 0)
{
    QStringList tried;
    for (size_t i = from; i < connection.attempts.size(); ++i) {
        const auto address = rtmp::Address::read(connection.attempts[i].name);
        tried.append(u"%1 %2 %3"_s.arg(address.protocol).arg(address.port).arg(address.host));
    }
    return tried;
}

void failFor(TestClass& test, FakeServer::Connection& connection, int times)
{
    for (int i = 0; i < times; ++i) {
        connection.fail();
        test.time.advance(3s);
    }
}

} // namespace

TEST(FMSConnection, walksTheLadderAndThenTheSecondServer)
{
    TestClass test;
    test.openMain(u" main.test "_s);
    EXPECT_EQ(test.mainServer().attempts[0].name, "rtmp://main.test:1935/CPool1/c1");
    EXPECT_EQ(test.mainServer().attempts[0].arguments[0].toRecord().text(u"streamSer"), "0");

    failFor(test, test.mainServer(), 7);
    EXPECT_EQ(attempts(test.mainServer()),
              QStringList({"rtmp 1935 main.test", "rtmp 80 main.test", "rtmp 443 second.test",
                           "rtmpt 1935 second.test", "rtmpt 80 second.test", "rtmpt 443 second.test",
                           "rtmp 1935 second.test", "rtmp 80 second.test"}));
    EXPECT_TRUE(test.mainReports.isEmpty());
}

TEST(SFMSConnection, keepsItsServerAndSendsItsOwnSmallRecord)
{
    TestClass test;
    test.openStreaming();
    failFor(test, test.streamingServer(), 2);
    EXPECT_EQ(attempts(test.streamingServer()).last(), "rtmp 443 stream.test");
    const Record sent = test.streamingServer().attempts[0].arguments[0].toRecord();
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
        test.info.setRTMPE(true);
        test.settings.set(u"mediaPorts"_s, row.ports);
        test.openMain(u"main.test"_s);
        EXPECT_EQ(attempts(test.mainServer()).first(), row.expected);
    }
}

TEST(FMSConnection, comesBackAfterADropAndGivesUpInTheEnd)
{
    TestClass test;
    test.openMain(u"main.test"_s);
    auto& connection = test.mainServer();
    connection.accept();
    connection.drop();
    EXPECT_EQ(test.mainReports, QStringList({"success", "reconnect"}));

    const size_t beforeDrop = connection.attempts.size();
    test.time.advance(3s);
    failFor(test, connection, 5);
    EXPECT_EQ(attempts(connection, beforeDrop),
              QStringList({"rtmp 1935 main.test", "rtmp 1935 main.test", "rtmp 1935 second.test",
                           "rtmp 1935 second.test", "rtmp 1935 second.test"}));
    EXPECT_TRUE(test.main->hasGivenUp());

    // Each phase after "Try again" is two attempts longer; from the second one on the whole ladder is used.
    size_t before = connection.attempts.size();
    test.main->tryReconnectHandler();
    EXPECT_FALSE(test.main->hasGivenUp());
    failFor(test, connection, 10);
    EXPECT_EQ(attempts(connection, before), QStringList(7, u"rtmp 1935 second.test"_s));

    before = connection.attempts.size();
    test.main->tryReconnectHandler();
    failFor(test, connection, 12);
    QStringList ports = attempts(connection, before).replaceInStrings(u" second.test"_s, QString());
    EXPECT_EQ(ports, QStringList({"rtmp 80", "rtmp 443", "rtmpt 1935", "rtmpt 80", "rtmpt 443", "rtmp 1935",
                                  "rtmp 80", "rtmp 443", "rtmpt 1935"}));
}

TEST(FMSConnection, tellsWhereItGotThroughAndStartsThereAnewFromTheFirstEntry)
{
    TestClass test;
    test.openStreaming();
    auto& connection = test.streamingServer();
    failFor(test, connection, 5);
    std::vector<NetConnectionInfo> reports;
    test.streaming->on<SFMSConnectionEvent>(test.life,
                                            [&](const auto& event) { reports.push_back(*event.ncInfo); });
    connection.accept();
    connection.drop();
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_EQ(reports[0].protocol + reports[0].port, "rtmpt443");
    EXPECT_TRUE(reports[0].tunnel);
    EXPECT_EQ(reports[1].protocol + reports[1].port, "rtmp1935");
    test.time.advance(3s);
    EXPECT_EQ(attempts(connection).last(), "rtmp 1935 stream.test");
}

TEST(FMSConnection, reportsARefusalOnceWithItsCode)
{
    const struct
    {
        Value application;
        QString code;
    } rows[] = {{Record{{u"type"_s, "2"}}, u"2"_s}, {Record{{u"type"_s, 3}}, u"3"_s}, {{}, {}}, {"no", {}}};
    for (const auto& row : rows) {
        TestClass test;
        QString code = u"unset"_s;
        test.openMain(u"main.test"_s);
        test.main->on<FMSConnectionEvent>(test.life, [&](const auto& event) {
            EXPECT_EQ(event.ncInfo->type, "reject");
            code = event.ncInfo->errorCode;
        });
        test.mainServer().refuse(row.application);
        EXPECT_EQ(code, row.code);
        test.time.advance(1min);
        EXPECT_EQ(test.mainServer().attempts.size(), 1u);
    }
}

TEST(MediaConnections, takeEachOtherDownOnlyWhenBothAreConfirmed)
{
    enum Cause { DropMain, DropStreaming, CloseMain, Redirect, Teardown };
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

        test.time.advance(3s);
        EXPECT_EQ(test.mainServer().isTrying(), row.mainReports.contains(u"reconnect"_s));
        EXPECT_EQ(test.streamingServer().isTrying(), row.streamingReports.contains(u"reconnect"_s));
    }
}
