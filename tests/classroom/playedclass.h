/*
 * Lets a test play both media servers and the web service around a live class. The platform is
 * built first and the program on top of it; HTTP requests are then answered from the fields below.
 * A test sets those fields, then calls enterClass, or goes through enter, connect and join in that
 * order to stop in between. Time moves when the clock is advanced, so each step of the way in is
 * under the test's control.
 */
#pragma once

#include "session/events.h"
#include "tests/classroom/liveprogram.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>

// A live class whose web service and media servers are played by the test. Ann, user 7, is in it.
struct PlayedClass : FakePlatform, LiveProgram
{
    // FakePlatform is the first base, so platform already exists when LiveProgram is built from
    // it.
    explicit PlayedClass(const QString& userType = u"p"_s, const ClassroomWindows& makers = {})
        : LiveProgram(platform), record{{u"sessionId"_s, "c1"},    {u"sessionTitle"_s, "Algebra, lesson 7"},
                                        {u"userType"_s, userType}, {u"ip"_s, "main.test"},
                                        {u"pool"_s, "CPool1"},     {u"name"_s, "Ann"},
                                        {u"staticId"_s, "70"},     {u"p2p"_s, "1"}},
          windows(makers)
    {
        // The handler captures this, so the object must stay where it was built.
        http.answer = [this](const HttpRequest& request) { return answer(request); };
    }

    ~PlayedClass() { time.settle(); } // lets go of a class that was left just now

    void enter() { LiveProgram::enter(record, windows); }
    // Up to the moment when both servers have let the user in.
    void connect()
    {
        // Gives the view time to open its connections; mainServer and streamingServer need a list
        // that is not empty.
        time.advance(1s);
        mainServer().accept();
        streamingServer().accept();
        streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    }
    void join(double sessionTimeMs)
    {
        // The one flag held decides five fields: three rights and two statuses. It has to be set
        // before join is called.
        const auto right = [this](const char* ifHeld, const char* otherwise) {
            return held ? ifHeld : otherwise;
        };
        const Record own{{u"userID"_s, 7},
                         {u"userServerID"_s, "srv7"},
                         {u"userName"_s, "Ann"},
                         {u"userType"_s, record.text(u"userType")},
                         {u"userAudio"_s, right("true", "false")},
                         {u"userVideo"_s, right("true", "false")},
                         {u"userWriting"_s, right("true", "false")},
                         {u"audioStatus"_s, right("audioUnMuted", "")},
                         {u"videoStatus"_s, right("videoStarted", "")},
                         {u"userSettings"_s, "allow"},
                         {u"userBlocked"_s, "0"},
                         {u"groupID"_s, "-1"},
                         {u"sessionDuration"_s, 3600},
                         {u"sessionExtendTime"_s, 60}};
        // The user himself is in the list too, under key 0, with the same record that is sent as
        // his own.
        Record users{{u"0"_s, Record{{u"user"_s, own}}}};
        for (const auto& name : classmates) {
            // The list already holds the user, so the first classmate gets 10 + 1 = 11, the next
            // 12, and so on. None of them can collide with user 7.
            const int id = 10 + int(users.size());
            users.set(QString::number(id), Record{{u"user"_s, Record{{u"userID"_s, id},
                                                                     {u"userName"_s, name},
                                                                     {u"userType"_s, "a"},
                                                                     {u"userSettings"_s, "allow"}}}});
        }
        mainServer().callClient(
            u"LoadClientInfoFromServer"_s,
            {Record{{u"user"_s, own}}, users, sessionTimeMs, "", "", Record(),
             Record{{u"ip"_s, "10.0.0.7"}, {u"uri"_s, "rtmp://main.test"}, {u"time"_s, 5}}});
    }
    // The whole way in: 60 seconds after the start, unless told otherwise.
    void enterClass(double sessionTimeMs = 60000)
    {
        // The order matters: connect needs the connections that follow from enter, and join calls
        // the client over the main one. The last second lets the class act on what it was told.
        enter();
        connect();
        join(sessionTimeMs);
        time.advance(1s);
    }

    // The main server is the first connection in the list and the streaming server the last, so
    // with a single connection both names mean the same one.
    FakeServer::Connection& mainServer() { return *media.connections.front(); }
    FakeServer::Connection& streamingServer() { return *media.connections.back(); }

    int asked(const QString& method) const
    {
        // Looks for a part of the query, so a shorter name counts longer ones as well: asking for
        // begin also counts method=beginsession.
        return int(std::count_if(http.requests.begin(), http.requests.end(), [&](const HttpRequest& request) {
            return request.url.query().contains(u"method="_s + method);
        }));
    }

    Record record;
    ClassroomWindows windows;
    QByteArray configuration = "<c><api><s2Server>stream.test</s2Server></api></c>"; // empty: nobody answers
    QByteArray beginsession = "<r st='ok'><beginsession st='true'/></r>";
    bool held = true; // the server has given this user all controls
    QStringList classmates;

private:
    std::optional<HttpReply> answer(const HttpRequest& request) const
    {
        const QString address = request.url.toString();
        // The tests run from top to bottom over the whole address, and the first match wins. The
        // fields are read at each request, so a test can change a reply between two requests.
        if (address.contains("DevVCconfigssl"_L1))
            return configuration.isEmpty() ? HttpReply{} : FakeHttp::page(configuration);
        if (address.contains("CamSettings"_L1))
            return FakeHttp::page("<c/>");
        // Everything else succeeds with a bare ok; beginsession alone has a reply that a test can
        // replace.
        return FakeHttp::page(address.contains("beginsession"_L1) ? beginsession : "<r st='ok'/>");
    }
};
