#pragma once

#include "base/singleinstance.h"
#include "classroom/virtualclassview.h"
#include "session/classlogsource.h"
#include "session/controlslayer.h"
#include "session/scontrolslayer.h"
#include "shell/application.h"
#include "shell/checkdeviceconfig.h"
#include "shell/getpublicip.h"
#include "shell/notices/alert.h"
#include "shell/notices/notificatormanager.h"
#include "shell/pathutilty.h"
#include "shell/resourceutils.h"
#include "shell/texts.h"
#include "shell/userinformation.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// A program in which a user enters a live class, while the test plays the web service and the media servers:
// Ann, user 7. The classroom around her is the real one.
struct PlayedClass : FakePlatform
{
    explicit PlayedClass(const QString& userType = u"p"_s, const ClassroomWindows& makers = {})
        : record{{u"sessionId"_s, "c1"},    {u"sessionTitle"_s, "Algebra, lesson 7"},
                 {u"userType"_s, userType}, {u"ip"_s, "main.test"},
                 {u"pool"_s, "CPool1"},     {u"name"_s, "Ann"},
                 {u"staticId"_s, "70"},     {u"p2p"_s, "1"},
                 {u"accountNo"_s, "a1"},    {u"userCode"_s, "u1"},
                 {u"isUpdated"_s, "0"}},
          windows(makers)
    {
        http.answer = [this](const HttpRequest& request) { return answer(request); };
        device.os = u""_s;
    }

    void enter()
    {
        view = std::make_unique<VirtualClassView>(record, services, windows);
        QObject::connect(view.get(), &VirtualClassView::left, [this] {
            ++timesLeft;
            time.post([old = std::shared_ptr<VirtualClassView>(std::move(view))] {});
        });
        view->resize(1024, 768);
        view->opened();
    }
    // Up to the moment when both servers have let the user in.
    void connect()
    {
        time.advance(1s);
        mainServer().accept();
        streamingServer().accept();
        streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    }
    void join(double sessionTimeMs, double classSeconds = 3600)
    {
        const Record own{{u"userID"_s, 7},
                         {u"userServerID"_s, "srv7"},
                         {u"userName"_s, "Ann"},
                         {u"userType"_s, record.text(u"userType")},
                         {u"userAudio"_s, held ? "true" : "false"},
                         {u"userVideo"_s, held ? "true" : "false"},
                         {u"userWriting"_s, held ? "true" : "false"},
                         {u"audioStatus"_s, held ? "audioUnMuted" : ""},
                         {u"videoStatus"_s, held ? "videoStarted" : ""},
                         {u"userSettings"_s, "allow"},
                         {u"userBlocked"_s, "0"},
                         {u"groupID"_s, "-1"},
                         {u"sessionDuration"_s, classSeconds},
                         {u"sessionExtendTime"_s, 60}};
        Record users{{u"0"_s, Record{{u"user"_s, own}}}};
        for (const auto& name : classmates) {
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
        enter();
        connect();
        join(sessionTimeMs);
        time.advance(1s);
    }

    FakeServer::Connection& mainServer() { return *media.connections.at(0); }
    FakeServer::Connection& streamingServer() { return *media.connections.back(); }

    int asked(const QString& method) const
    {
        return int(std::count_if(http.requests.begin(), http.requests.end(), [&](const HttpRequest& request) {
            return request.url.query().contains(u"method="_s + method);
        }));
    }

    Record record;
    ClassroomWindows windows;
    QByteArray configuration =
        "<c><api><s2Server>stream.test</s2Server><d2Server>second.test</d2Server></api></c>";
    QByteArray beginsession = "<r st='ok'><beginsession st='true'/></r>";
    bool held = true; // the server has given this user all controls
    QStringList classmates;
    int timesLeft = 0;

private:
    std::optional<HttpReply> answer(const HttpRequest& request)
    {
        const QString address = request.url.toString();
        if (address.contains("DevVCconfigssl"_L1))
            return configuration.isEmpty() ? HttpReply{} : FakeHttp::page(configuration);
        if (address.contains("CamSettings"_L1))
            return FakeHttp::page("<c/>");
        if (address.contains("beginsession"_L1))
            return beginsession.isEmpty() ? HttpReply{} : FakeHttp::page(beginsession);
        return FakeHttp::page("<r st='ok'/>");
    }

    // The single instances are the program's; each test brings its own.
    struct Instances
    {
        explicit Instances(FakePlatform& outside)
        {
            SingleInstance<GlobalInfo>::use(outside.time, [&outside] {
                return std::make_unique<GlobalInfo>(outside.time, outside.settings);
            });
        }
        ~Instances()
        {
            SingleInstance<SControlsLayer>::reset();
            SingleInstance<ControlsLayer>::reset();
            SingleInstance<GlobalInfo>::reset();
        }
    } m_instances{*this};
    struct Session final : AlertSession
    {
        bool isKnown() const override { return !GlobalInfo::getInstance().GetDataObj().isEmpty(); }
        bool isOn() const override { return GlobalInfo::getInstance().IsSessionOn; }
        void setIsAlertOpen(bool open) override { GlobalInfo::getInstance().SetIsAlertOpen(open); }
        void writeLogs(const QString&, bool) override {}
    } m_alertSession;
    struct Program final : Application
    {
        using Application::Application;
        void launchSession(const Record&) override {}
    };

public:
    Program application{time};
    CheckDeviceConfig config{device};
    PathUtilty paths{settings};
    GetPublicIP addresses{http, paths, time, stores};
    ResourceUtils languages{Texts::bundle(), device};
    UserInformation user{device, config};
    ClassTime classTime{time};
    UserExpData figures;
    ClassLogSource logSource{classTime, figures};
    VCLogger logger{time, logSource};
    IpadAlert alert{time, application.dispatcher, m_alertSession,
                    [](const QString& key) { return Texts::bundle().text(key); }};
    NotificatorManager notices{[this] { application.tryReconnect(); }};
    LiveClassServices services{platform, application, config, addresses, languages, paths,  Texts::bundle(),
                               alert,    notices,     logger, user,      classTime, figures};
    std::unique_ptr<VirtualClassView> view;
};
