#pragma once

#include "tests/session/classclient.h"

// A client in a class whose media servers are played by the test: Ann, user 7, and the others that the test
// lets in.
struct TestClass : ClassClient
{
    explicit TestClass(const QString& userType = u"p"_s) : own(person(7, u"Ann"_s, userType))
    {
        prepare({{u"sessionID"_s, "c1"}, {u"userName"_s, "Ann"}, {u"userType"_s, userType}});
        info.SFMSIP = u"stream.test"_s;
        info.D2FMSIP = u"second.test"_s;
    }

    // The servers' ends.
    FakeServer::Connection& mainServer() { return static_cast<FakeServer::Connection&>(main->link()); }
    FakeServer::Connection& streamingServer()
    {
        return static_cast<FakeServer::Connection&>(streaming->link());
    }

    void connect()
    {
        openMain(u"main.test"_s);
        mainServer().accept();
        openStreaming();
        streamingServer().accept();
        streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    }
    void join(const std::vector<Record>& others = {}, double sessionTime = 60000)
    {
        Record users{{u"0"_s, Record{{u"user"_s, own}}}};
        for (const auto& other : others)
            users.set(QString::number(users.size()), Record{{u"user"_s, other}});
        mainServer().callClient(
            u"LoadClientInfoFromServer"_s,
            {Record{{u"user"_s, own}}, users, sessionTime, "", "", Record(),
             Record{{u"ip"_s, "10.0.0.7"}, {u"uri"_s, "rtmp://main.test"}, {u"time"_s, 5}}});
        controls.openLog(); // there is no board to wait for
    }
    // The user record that the server keeps of somebody.
    static Record person(int id, const QString& name, const QString& type = u"a"_s)
    {
        return {{u"userID"_s, id},           {u"userServerID"_s, u"srv%1"_s.arg(id)},
                {u"userName"_s, name},       {u"userType"_s, type},
                {u"userAudio"_s, "false"},   {u"userVideo"_s, "false"},
                {u"userWriting"_s, "false"}, {u"audioStatus"_s, ""},
                {u"videoStatus"_s, ""},      {u"userSettings"_s, "allow"},
                {u"userBlocked"_s, "0"},     {u"groupID"_s, "-1"},
                {u"groupName"_s, "Group"},   {u"groupUserType"_s, type}};
    }
    // The codes of the usage log lines that reached the server.
    QStringList logged()
    {
        QStringList codes;
        const auto log = media.objects.open(u"rec_c1"_s);
        time.settle();
        for (const auto& slot : log->slotNames())
            codes.append(log->value(slot).toText().section(u'²', 8, 8));
        return codes;
    }

    Record own; // as the server keeps it
};
