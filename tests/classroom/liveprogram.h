/*
 * Builds what a live class needs on a given Platform and puts a VirtualClassView on top of it.
 * GlobalInfo is registered first, then the members are built from the platform and from one
 * another, and LiveClassServices gathers them for the view. Calling enter creates and opens a
 * view; when that view reports that it was left, it is counted and handed to the scheduler to be
 * destroyed.
 */
#pragma once

#include "base/singleinstance.h"
#include "classroom/virtualclassview.h"
#include "session/classlogsource.h"
#include "session/controlslayer.h"
#include "session/scontrolslayer.h"
#include "session/userexpdata.h"
#include "shell/application.h"
#include "shell/checkdeviceconfig.h"
#include "shell/getpublicip.h"
#include "shell/notices/alert.h"
#include "shell/notices/notificatormanager.h"
#include "shell/pathutilty.h"
#include "shell/resourceutils.h"
#include "shell/texts.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

// The program around a live class, put together on any platform, with its user in that class.
class LiveProgram
{
    // The single instances are the program's; each test brings its own.
    struct Instances
    {
        explicit Instances(Platform& platform)
        {
            // The factory holds a reference to platform, so the platform has to outlive this
            // object.
            SingleInstance<GlobalInfo>::use(platform.scheduler, [&platform] {
                return std::make_unique<GlobalInfo>(platform.scheduler, platform.settings);
            });
        }
        ~Instances() { SingleInstances::reset(); }
    } m_instances;
    struct Session final : AlertSession
    {
        bool isKnown() const override { return !GlobalInfo::getInstance().GetDataObj().isEmpty(); }
        bool canEnd() const override
        {
            const GlobalInfo& info = GlobalInfo::getInstance();
            // FMSConnection can be null, so it is tested before isConnected is called.
            return info.IsSessionOn && info.FMSConnection && info.FMSConnection->isConnected();
        }
        void setIsAlertOpen(bool open) override { GlobalInfo::getInstance().SetIsAlertOpen(open); }
        void writeLogs(const QString&, bool) override {}
    } m_alertSession;
    struct Program final : Application
    {
        using Application::Application;
        void launchSession(const Record&) override {}
    };
    Platform& m_platform;

public:
    // m_instances is declared first, so GlobalInfo is registered before the other members are
    // built and reset after they are gone.
    explicit LiveProgram(Platform& platform) : m_instances(platform), m_platform(platform) {}

    void enter(const Record& record, const ClassroomWindows& windows = {})
    {
        view = std::make_unique<VirtualClassView>(record, services, windows);
        QObject::connect(view.get(), &VirtualClassView::left, [this] {
            ++timesLeft;
            // The view is still emitting left here, so it must not be destroyed yet. It moves into
            // an empty task and dies with it; from now on view is null. The shared_ptr keeps the
            // lambda copyable, which a captured unique_ptr would not.
            m_platform.scheduler.post([old = std::shared_ptr<VirtualClassView>(std::move(view))] {});
        });
        view->resize(1024, 768);
        // Comes after the handler is connected, so that leaving during opened is counted too.
        view->opened();
    }

    int timesLeft = 0;
    Program application{m_platform.scheduler};
    CheckDeviceConfig config{m_platform.device};
    PathUtilty paths{m_platform.settings};
    GetPublicIP addresses{m_platform.http, paths, m_platform.scheduler, m_platform.stores};
    ResourceUtils languages{Texts::bundle(), m_platform.device};
    UserInformation user{m_platform.device, config};
    ClassTime classTime{m_platform.scheduler};
    UserExpData figures;
    ClassLogSource logSource{classTime, figures};
    VCLogger logger{m_platform.scheduler, logSource};
    IpadAlert alert{m_platform.scheduler, application.dispatcher, m_alertSession,
                    [](const QString& key) { return Texts::bundle().text(key); }};
    NotificatorManager notices{[this] { application.tryReconnect(); }};
    LiveClassServices services{m_platform, application, config, addresses, languages, paths,  Texts::bundle(),
                               alert,      notices,     logger, user,      classTime, figures};
    // Declared last and so destroyed first, while the services it was given still exist.
    std::unique_ptr<VirtualClassView> view;
};
