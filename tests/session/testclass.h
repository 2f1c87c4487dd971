#pragma once

#include "base/singleinstance.h"
#include "session/classlogsource.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/fmsconnection.h"
#include "session/scontrolslayer.h"
#include "shell/checkdeviceconfig.h"
#include "shell/notices/alert.h"
#include "shell/notices/notificatormanager.h"
#include "shell/pathutilty.h"
#include "shell/texts.h"
#include "shell/userinformation.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// A client in a class whose media servers are played by the test: Ann, user 7, and the others that the test
// lets in. It does with the connections what the classroom does.
struct TestClass : FakePlatform
{
    explicit TestClass(const QString& userType = u"p"_s)
    {
        info.SessionID = u"c1"_s;
        info.SFMSIP = u"stream.test"_s;
        info.D2FMSIP = u"second.test"_s;
        user.getUserInfo({{u"sessionID"_s, "c1"}, {u"userName"_s, "Ann"}, {u"userType"_s, userType}}, info);
        own = person(7, u"Ann"_s, userType);
        dispatcher.on<ExitSessionAnswer>(life, [this] { ++timesLeft; });

        main.setPoolName(u"CPool1"_s);
        main.setSessionName(u"c1"_s);
        main.on<FMSConnectionEvent>(life, [this](const FMSConnectionEvent& event) {
            mainReports.append(event.ncInfo->type);
            if (event.ncInfo->type == "success"_L1)
                info.FMSConnection = &main.link();
            else if (event.ncInfo->type == "reconnect"_L1)
                info.DisconnectedSilently();
        });
        streaming.setPoolName(u"SPool1"_s);
        streaming.setSessionName(u"c1"_s);
        streaming.on<SFMSConnectionEvent>(
            life, [this](const SFMSConnectionEvent& event) { streamingReports.append(event.ncInfo->type); });
        streamingLayer.on<session::StreamingConcSuccess>(life,
                                                         [this] { info.SFMSConnection = &streaming.link(); });
    }

    // The servers' ends.
    FakeServer::Connection& mainServer() { return *media.connections.at(0); }
    FakeServer::Connection& streamingServer() { return *media.connections.at(1); }

    void connect()
    {
        main.createNetConnection(u"main.test"_s);
        mainServer().accept();
        streaming.createNetConnection(u"stream.test"_s);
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
    QStringList names() const
    {
        QStringList names;
        for (const auto& entry : controls.participantColl->records())
            names.append(entry.record(u"userInfo").text(u"userName"));
        return names;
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

private:
    // The session state is one for the program.
    struct State
    {
        explicit State(FakePlatform& outside)
        {
            SingleInstance<GlobalInfo>::use(outside.time, [&outside] {
                return std::make_unique<GlobalInfo>(outside.time, outside.settings);
            });
        }
        ~State() { SingleInstance<GlobalInfo>::reset(); }
    } m_state{*this};
    struct Session final : AlertSession
    {
        bool isKnown() const override { return true; }
        bool isOn() const override { return true; }
        void setIsAlertOpen(bool) override {}
        void writeLogs(const QString&, bool) override {}
    } m_alertSession;

public:
    GlobalInfo& info = GlobalInfo::getInstance();
    CheckDeviceConfig config{device};
    UserInformation user{device, config};
    ClassTime classTime{time};
    UserExpData figures;
    ClassLogSource logSource{classTime, figures};
    VCLogger logger{time, logSource};
    PathUtilty paths{settings};
    EventTarget dispatcher;
    IpadAlert alert{time, dispatcher, m_alertSession, [](const QString& key) { return key; }};
    NotificatorManager notices{[this] {
        main.tryReconnectHandler();
        streaming.tryReconnectHandler();
    }};
    SessionServices services{platform,   info,  user,    logger,    paths,  Texts::bundle(),
                             dispatcher, alert, notices, classTime, figures};
    ControlsLayer controls{services};
    SControlsLayer streamingLayer{services, controls};
    FMSConnection main{services, controls.serverCalls()};
    SFMSConnection streaming{services, streamingLayer.serverCalls()};

    Record own;                                // as the server keeps it
    QStringList mainReports, streamingReports; // the types of the status events
    int timesLeft = 0;                         // the class, through an alert
    Lifetime life;
};
