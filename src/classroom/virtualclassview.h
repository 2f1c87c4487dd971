#pragma once

#include "base/writing.h"
#include "classroom/classsession.h"
#include "classroom/configuration.h"
#include "classroom/documentloader.h"
#include "classroom/loadingbar.h"
#include "session/attendeecontrolacceptor.h"

class Application;
class CheckDeviceConfig;
class GetPublicIP;
class ResourceUtils;

// What a live class needs of the program around it. All of it outlives the class.
struct LiveClassServices
{
    Platform& platform;
    Application& application;
    const CheckDeviceConfig& device;
    const GetPublicIP& addresses;
    ResourceUtils& languages;
    const PathUtilty& paths;
    const Texts& texts;
    IpadAlert& alert;
    NotificatorManager& notices;
    VCLogger& logger;
    UserInformation& user;
    ClassTime& time;
    UserExpData& figures;
};

// The way into a live class, from its loading bar on, and out of it again. LiveClassScreen.qml shows it.
class VirtualClassView : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("entering a class makes it")
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(State state READ state NOTIFY stateChanged)
    Q_PROPERTY(bool presenter READ isPresenter NOTIFY stateChanged)
    Q_PROPERTY(double loaded READ loaded NOTIFY loadedChanged) // 0 to 1
    Q_PROPERTY(bool slow READ isSlow NOTIFY loadedChanged)     // loading takes longer than it should
    // Everything below is none before the classroom is built and after it is left.
    Q_PROPERTY(VirtualClassContainer* container READ container NOTIFY classroomChanged)
    Q_PROPERTY(ControlBar* bar READ bar NOTIFY classroomChanged)
    Q_PROPERTY(InClassNotices* notices READ notices NOTIFY classroomChanged)
    Q_PROPERTY(ConnectionQuality* quality READ quality NOTIFY classroomChanged)
    Q_PROPERTY(QObject* clock READ clock NOTIFY classroomChanged)
    Q_PROPERTY(AttendeeControlAcceptor* acceptor READ acceptor NOTIFY classroomChanged)
    Q_PROPERTY(ClassLibrary* library READ library NOTIFY classroomChanged)
    Q_PROPERTY(SettingsPopUpMediator* extendTime READ extendTime NOTIFY classroomChanged)
public:
    enum State { Opening, Loading, GivenUp, Refused, Waiting, Running };
    Q_ENUM(State)

    // The session record is the one that the entry screens build.
    VirtualClassView(const Record& session, const LiveClassServices& program,
                     const ClassroomWindows& windows = {}, QObject* parent = nullptr);
    ~VirtualClassView() override;

    Q_INVOKABLE void opened(); // the screen stands still
    Q_INVOKABLE void resize(qreal width, qreal height);
    Q_INVOKABLE void btnEndSession_clickHandler();
    Q_INVOKABLE void exitClassHandler();
    Q_INVOKABLE bool backPressed(); // the system's back key; false where there is none

    State state() const { return m_state; }
    VirtualClassContainer* container() const;
    ControlBar* bar() const;
    InClassNotices* notices() const;
    ConnectionQuality* quality() const;
    TimerContainer* clock() const;
    AttendeeControlAcceptor* acceptor() const;
    ClassLibrary* library() const;
    SettingsPopUpMediator* extendTime() const;

signals:
    // Everything that belonged to the class is gone: show the class-link screen and free this object when the
    // running event has returned.
    void left();
    void stateChanged();
    void loadedChanged();
    void classroomChanged();

private:
    void loadConfigFile();
    void configurationMissing();
    void showVC(const ClassroomConfiguration& configuration);
    void listenToClass();
    void classLoaded();
    void refused();

    void listenToAnswers();
    void endClassHandler();
    std::shared_ptr<ClassSession> closeClassroom(); // gives what has to be freed
    void forgetSession();

    QString title() const { return readName(m_record.text(u"sessionTitle")); }
    bool isPresenter() const;
    double loaded() const { return m_loadingBar.width() / LoadingBar::full; }
    bool isSlow() const { return m_slow; }
    void setState(State state);
    GlobalInfo& info() const;

    const Record m_record;
    const LiveClassServices m_program;
    const ClassroomWindows m_windows;
    std::optional<Scheduler::Duration> m_timeStartLoading; // until the class has been loaded once
    State m_state = Opening;
    QSizeF m_size;
    bool m_opened = false;
    bool m_slow = false;
    bool m_left = false;

    DocumentLoader m_configLoader, m_cameraLoader;
    LoadingBar m_loadingBar;
    std::shared_ptr<ClassSession> m_class;
    Timer m_next; // step on the way into the class
    Timer m_lateness;
};
