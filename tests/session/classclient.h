/*
 * Sets up the services, layers and connections of one class for a test and passes link pointers
 * and notices between them as events arrive. prepare() fills the shared GlobalInfo, from which
 * openMain() and openStreaming() take pool name and session, so it comes first. A main connection
 * that succeeds puts its link into that object; the streaming link gets there when the streaming
 * layer reports success. leave() takes the class apart in a fixed order, after which nothing but
 * the destructor may run.
 */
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

// A client of a class without its windows. It does with the connections what the classroom does.
struct ClassClient : FakePlatform
{
    // The program has one class at a time, and single instances for it. Somebody else in the same test has
    // instances of his own.
    enum class Who { User, SomebodyElse };

    explicit ClassClient(Who who = Who::User) : m_who(who)
    {
        dispatcher.on<ExitSessionAnswer>(m_life, [this] { ++timesLeft; });
        streamingLayer.on<session::StreamingConcSuccess>(
            m_life, [this] { info.SFMSConnection = &streaming->link(); });
        // Both steps need the streaming connection of an earlier openStreaming(); the old one
        // closes before it is replaced.
        streamingLayer.on<session::NewSSConc>(m_life, [this] {
            streaming->closeConncOnNewConnection();
            openStreaming();
        });
    }

    ~ClassClient()
    {
        // info points into the connections, which are destroyed before it, so the pointers go
        // first. After leave() both connections are null and info is gone, and these checks keep
        // the destructor from touching it.
        if (main)
            info.FMSConnection = nullptr;
        if (streaming)
            info.SFMSConnection = nullptr;
    }

    // Who enters which class, as its link resolved to.
    void prepare(const Record& entry)
    {
        info.SessionID = entry.text(u"sessionID");
        info.poolName = entry.text(u"poolName", u"CPool1"_s);
        // Swaps the first letter for an S, so CPool1 gives the streaming pool SPool1.
        info.setSPoolName(u'S' + info.poolName.mid(1));
        user.getUserInfo(entry, info);
    }
    void openMain(const QString& address)
    {
        main = std::make_unique<FMSConnection>(services, controls.serverCalls());
        main->setPoolName(info.poolName);
        main->setSessionName(info.SessionID);
        main->on<FMSConnectionEvent>(m_life, [this](const FMSConnectionEvent& event) {
            mainReports.append(event.ncInfo->type);
            if (event.ncInfo->type == "success"_L1) {
                info.FMSConnection = &main->link();
                notices.hide();
            } else if (event.ncInfo->type == "reconnect"_L1) {
                notices.show(u"Your internet connection is lost."_s, u"Trying to reconnect to server..."_s);
                controls.connectionLost();
            }
        });
        main->onNeedsUser = [this] {
            notices.show(u"Your internet connection is lost."_s, u"Try again"_s,
                         NotificatorManager::TryButton::Show);
        };
        // Comes last, so that events raised while connecting find their handlers in place.
        main->createNetConnection(address);
    }
    void openStreaming()
    {
        // The assignment below destroys the previous connection, and info must not keep a pointer
        // to its link.
        info.SFMSConnection = nullptr;
        streaming = std::make_unique<SFMSConnection>(services, streamingLayer.serverCalls());
        streaming->setPoolName(info.getSPoolName());
        streaming->setSessionName(info.SessionID);
        streaming->on<SFMSConnectionEvent>(m_life, [this](const SFMSConnectionEvent& event) {
            streamingReports.append(event.ncInfo->type);
        });
        streaming->createNetConnection(info.SFMSIP);
    }

    void closeScreen() { dispatcher.off(m_life); }
    void leave() // no field of this client may be used afterwards
    {
        closeScreen();
        controls.removeCLEventListenersSO();
        // Pointers first, then the connections, then the layers whose serverCalls() they were
        // given, and GlobalInfo at the end because the steps before it still use it.
        info.FMSConnection = info.SFMSConnection = nullptr;
        main.reset();
        streaming.reset();
        ControlsLayer::destroyInstance();
        SControlsLayer::destroyInstance();
        info.removeGlInfoObjects();
        GlobalInfo::destroyInstance();
    }

    QStringList names() const // of the others
    {
        QStringList names;
        if (controls.participantColl) {
            for (const auto& entry : controls.participantColl->records())
                names.append(entry.record(u"userInfo").text(u"userName"));
        }
        return names;
    }

private:
    // Declared ahead of the Instance members, whose constructors read it.
    Who m_who;
    // Holds the object in own for somebody else, or registers a maker with SingleInstance for the
    // user. Whether own is set decides where get() looks and keeps the destructor from resetting
    // the user's instance.
    template <class T>
    struct Instance
    {
        Instance(ClassClient& client, typename SingleInstance<T>::Maker make)
        {
            if (client.m_who == Who::SomebodyElse)
                own = make();
            else
                SingleInstance<T>::use(client.time, std::move(make));
        }
        ~Instance()
        {
            if (!own)
                SingleInstance<T>::reset();
        }
        T& get() { return own ? *own : SingleInstance<T>::get(); }
        std::unique_ptr<T> own;
    };
    Instance<GlobalInfo> m_info{*this, [this] { return std::make_unique<GlobalInfo>(time, settings); }};
    struct Session final : AlertSession
    {
        bool isKnown() const override { return true; }
        bool canEnd() const override { return true; }
        void setIsAlertOpen(bool) override {}
        void writeLogs(const QString&, bool) override {}
    } m_alertSession;

public:
    // Members are built in the order they stand here: services needs info, the layers need
    // services, and the streaming layer needs controls. Moving a layer up would hand it references
    // to unbuilt objects.
    GlobalInfo& info = m_info.get();
    CheckDeviceConfig config{device};
    UserInformation user{device, config};
    ClassTime classTime{time};
    UserExpData figures;
    ClassLogSource logSource{classTime, figures};
    VCLogger logger{time, logSource};
    PathUtilty paths{settings};
    EventTarget dispatcher;
    IpadAlert alert{time, dispatcher, m_alertSession, [](const QString& key) { return key; }};
    // main and streaming are declared further down; they are read when the callback runs, and both
    // must exist by then.
    NotificatorManager notices{[this] {
        main->tryReconnectHandler();
        streaming->tryReconnectHandler();
    }};
    SessionServices services{platform,   info,  user,    logger,    paths,  Texts::bundle(),
                             dispatcher, alert, notices, classTime, figures};

private:
    Instance<ControlsLayer> m_controls{*this, [this] { return std::make_unique<ControlsLayer>(services); }};

public:
    ControlsLayer& controls = m_controls.get();

private:
    Instance<SControlsLayer> m_streamingLayer{
        *this, [this] { return std::make_unique<SControlsLayer>(services, controls); }};

public:
    SControlsLayer& streamingLayer = m_streamingLayer.get();
    std::unique_ptr<FMSConnection> main;
    std::unique_ptr<SFMSConnection> streaming;

    QStringList mainReports, streamingReports; // the types of the status events
    int timesLeft = 0;                         // the class, through an alert
    Lifetime life;                             // of what a test listens to

private:
    // Last, therefore destroyed first, while the event targets it was registered with still exist.
    Lifetime m_life;
};
