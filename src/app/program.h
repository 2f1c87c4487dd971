#pragma once

#include "classroom/virtualclassview.h"
#include "entry/entryhost.h"
#include "recording/screen/recordingview.h"
#include "session/classlogsource.h"
#include "shell/alertspeaker.h"
#include "shell/ipadvc.h"
#include "shell/notices/customdebugger.h"
#include "shell/notices/notificatormanager.h"
#include "shell/resourceutils.h"
#include "shell/texts.h"
#include "shell/userinformation.h"
#include "shell/vclogger.h"

// The whole client without its window: puts the subsystems together once, and a live class each time one is
// entered.
class Program : public QObject
{
    Q_OBJECT
    Q_PROPERTY(ViewNavigator* navigator READ navigator CONSTANT)
    Q_PROPERTY(IpadAlert* alert READ alert CONSTANT)
    Q_PROPERTY(NotificatorManager* notices READ notices CONSTANT)
    Q_PROPERTY(QObject* update READ update CONSTANT)
    // Comes and goes with the session state.
    Q_PROPERTY(CustomDebugger* tracer READ tracer NOTIFY tracerChanged)
public:
    explicit Program(Platform& platform);
    ~Program() override;

    // With a class link to open, and the name to enter it with, or at the home screen.
    void start(const QString& link = {}, const QString& name = {});

    ViewNavigator* navigator() { return &m_application.vwAppOptions; }
    IpadAlert* alert() { return &m_alert; }
    NotificatorManager* notices() { return &m_notices; }
    QObject* update() { return &m_application.update; }
    IpadVC& application() { return m_application; }
    CustomDebugger* tracer() const { return m_tracer; }
    VirtualClassView* liveClass() const { return m_liveClass.get(); }

signals:
    void tracerChanged();
    void called(); // somebody has opened the program again, maybe with a link

private:
    // The alert needs the application's dispatcher, and the application the alert.
    struct Speaker final : AlertSpeaker
    {
        void showNotice(const QString& message) override { alert->show(message); }
        void setCurrView(const QString& view) override { alert->CurrView = view; }
        IpadAlert* alert = nullptr;
    };
    struct ClassOfAlert final : AlertSession
    {
        bool isKnown() const override;
        bool canEnd() const override;
        void setIsAlertOpen(bool open) override;
        void writeLogs(const QString& line, bool important) override;
    };

    static QString textOf(const QString& key) { return Texts::bundle().text(key); }
    std::unique_ptr<GlobalInfo> makeState();
    void enterWithName(const QString& name);
    void enterClass(NavigatorView& view);
    void leaveClass();
    void openRecording(NavigatorView& view);
    void leaveRecording();

    Platform& m_platform;
    Texts& m_texts;
    CheckDeviceConfig m_device;
    PathUtilty m_paths;
    GetPublicIP m_addresses;
    ResourceUtils m_languages;
    Speaker m_speaker;
    IpadVC m_application;
    ClassOfAlert m_classOfAlert;
    IpadAlert m_alert;
    NotificatorManager m_notices;
    EntryHost m_entry{m_platform, m_application,           m_alert, m_addresses, m_paths,
                      m_device,   GlobalInfo::getInstance, textOf};
    UserInformation m_user;
    ClassTime m_time;
    UserExpData m_figures;
    ClassLogSource m_classOfLog{m_time, m_figures};
    VCLogger m_logger;
    const LiveClassServices m_classServices{m_platform, m_application, m_device, m_addresses, m_languages,
                                            m_paths,    m_texts,       m_alert,  m_notices,   m_logger,
                                            m_user,     m_time,        m_figures};
    std::unique_ptr<VirtualClassView> m_liveClass;
    std::unique_ptr<recording::RecordingView> m_recording;
    QPointer<CustomDebugger> m_tracer;
};
