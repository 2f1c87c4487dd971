#include "classroom/virtualclassview.h"

#include "base/singleinstance.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/findingbandwidth.h"
#include "session/scontrolslayer.h"
#include "session/userexpdata.h"
#include "shell/application.h"
#include "shell/checkdeviceconfig.h"
#include "shell/getpublicip.h"
#include "shell/globalinfo.h"
#include "shell/ipadvc.h"
#include "shell/notices/alert.h"
#include "shell/notices/notificatormanager.h"
#include "shell/pathutilty.h"
#include "shell/resourceutils.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

// All that belongs to one class. It is freed as a whole, after the event that ends the class.
struct VirtualClassView::Classroom
{
    Classroom(const SessionServices& surroundings, Application& application, const ClassroomWindows& windows,
              const Record& session, double ticksToFailover)
        : services(surroundings), controls(instance<ControlsLayer>(services)),
          streaming(instance<SControlsLayer>(services, controls)),
          container(services, application, controls, streaming, windows), clock(services, controls),
          extendTime(services, controls, clock, container.connections),
          bar(services, controls, container, extendTime), notices(services, controls, container, bar),
          quality(services, controls, streaming),
          library(services, controls, *container.panels.wbContainer, *container.panels.mediaLayer),
          gate(services, controls, container.connections, ticksToFailover),
          beginning(services, session.text(u"sessionId"))
    {}

    template <class Layer, class... Arguments>
    static Layer& instance(const SessionServices& services, Arguments&... arguments)
    {
        SingleInstance<Layer>::use(services.platform.scheduler,
                                   [&] { return std::make_unique<Layer>(services, arguments...); });
        return Layer::getInstance();
    }

    const SessionServices services;
    ControlsLayer& controls;
    SControlsLayer& streaming;
    VirtualClassContainer container;
    TimerContainer clock;
    SettingsPopUpMediator extendTime;
    ControlBar bar;
    InClassNotices notices;
    ConnectionQuality quality;
    ClassLibrary library;
    LoadingGate gate;
    ClassBeginning beginning;
};

VirtualClassView::VirtualClassView(const Record& session, const LiveClassServices& program,
                                   const ClassroomWindows& windows, QObject* parent)
    : QObject(parent), m_record(session), m_program(program), m_windows(windows),
      m_timeStartLoading(program.platform.scheduler.now()),
      m_configLoader(program.platform.scheduler, program.platform.http, program.paths.strVCConfigXmlUrl()),
      m_cameraLoader(program.platform.scheduler, program.platform.http, program.paths.strCamSettingsXmlUrl()),
      m_loadingBar(program.platform.scheduler, [this] { emit loadedChanged(); })
{
    info().SetDataObj(session);
    listenToAnswers();
    m_configLoader.onRequest = [this] {
        m_growBar = m_program.platform.scheduler.after(100ms, [this] { m_loadingBar.grow(); });
    };
    m_configLoader.onLoaded = [this](const XmlNode& document) {
        applyConfiguration(ClassroomConfiguration::read(document));
        m_next = m_program.platform.scheduler.after(700ms, [this] { showVC(); });
    };
    m_configLoader.onGivenUp = [this] { configurationMissing(); };
    m_cameraLoader.onLoaded = [this](const XmlNode& document) {
        applyCameraSettings(CameraSettings::read(document));
    };
    m_cameraLoader.onGivenUp = [] {}; // the publisher does without
}

VirtualClassView::~VirtualClassView()
{
    if (m_left)
        return;
    closeClassroom();
    forgetSession();
}

void VirtualClassView::opened()
{
    if (std::exchange(m_opened, true))
        return;
    m_next = m_program.platform.scheduler.nextFrame([this] { loadConfigFile(); });
    m_lateness = m_program.platform.scheduler.after(15s, [this] {
        m_slow = true;
        emit loadedChanged();
    });
}

void VirtualClassView::loadConfigFile()
{
    setState(Loading);
    m_cameraLoader.load();
    m_next = m_program.platform.scheduler.nextFrame([this] { m_configLoader.load(); });
}

void VirtualClassView::applyConfiguration(const ClassroomConfiguration& configuration)
{
    m_configuration = configuration;
    GlobalInfo& state = info();
    // Where the document is silent, the settings hold.
    const auto told = [](const QString& address, const QString& known) {
        return address.isEmpty() ? known : address;
    };
    state.pollApiBasePath = told(configuration.pollApi, state.pollApiBasePath);
    state.tavloAPIPath = configuration.promotionApi;
    state.SetPptImgWH(u"_960,720.jpg"_s);
    state.orgSessionsBucket = told(configuration.orgBucket, state.orgSessionsBucket);
    state.tavloSessionsBucket = told(configuration.operatorBucket, state.tavloSessionsBucket);
    state.setProtocol(configuration.protocol);
    state.setomw(told(configuration.omw, state.getomw()));
    state.oscw = configuration.oscw;
    state.setonsw(told(configuration.onsw, state.getonsw()));
    state.osw = configuration.osw;
    state.setmw(told(configuration.mw, state.getmw()));
    state.sw = configuration.sw;
    state.setnsw(told(configuration.nsw, state.getnsw()));
    state.scw = configuration.scw;
    state.ContentAPIBasePath = told(configuration.contentApi, state.ContentAPIBasePath);
    state.ConversionAPI = configuration.conversionApi;
    state.cpUserCount = configuration.fewUsers;
    state.cpLowRangeKbps = configuration.fewUsersKbps;
    state.isSixteenNine = configuration.sixteenNine;
    state.D2FMSIP = told(configuration.secondMainServer, state.D2FMSIP);
    state.setH264Publish(false);
    state.setIsCtrlPubApply(true);
    state.setStrmSChnge(configuration.followStreamingServer);
    state.setTxtLogs(configuration.textLogs);
    state.ssServerIndex = configuration.screenShareServer;
}

void VirtualClassView::applyCameraSettings(const CameraSettings& settings)
{
    GlobalInfo& state = info();
    state.setLowBandwidthMatrix(settings.lowBandwidth);
    state.setPopInHDMatrix(settings.popInHD);
    state.setMaxHDMatrix(settings.maxHD);
    state.setPopInH264Matrix(settings.popInH264);
    state.setMaxH264Matrix(settings.maxH264);
}

void VirtualClassView::configurationMissing()
{
    m_loadingBar.stop();
    setState(GivenUp);
    m_program.alert.show(m_program.texts.text(u"classNotLoaded"_s), {}, u"vcExitSession"_s, this);
}

void VirtualClassView::showVC()
{
    m_program.languages.loadLanguage(u"1"_s, info());
    const auto& program = m_program;
    m_classroom = std::make_shared<Classroom>(
        SessionServices{program.platform, info(), program.user, program.logger, program.paths, program.texts,
                        program.application.dispatcher, program.alert, program.notices, program.time,
                        program.figures},
        program.application, m_windows, m_record, m_configuration.ticksToFailover);
    listenToClass();
    resize(m_size.width(), m_size.height());
    emit classroomChanged();

    const auto given = [](const QString& address, const QString& otherwise) {
        return address.isEmpty() || address == "undefined"_L1 ? otherwise : address;
    };
    m_classroom->container.open(
        m_record,
        {given(program.addresses.GetStrmIP(), m_configuration.secondStreamingServer),
         given(program.addresses.GetDomainIP(),
               program.platform.settings.text(u"streamingDomain"_s, u"virtual.classroom.example"_s)),
         m_configuration.routeByDomain});
}

void VirtualClassView::listenToClass()
{
    Classroom& now = *m_classroom;
    now.gate.onPassed = [this] { loadCompleteVC(); };
    now.beginning.onToolbarDue = [&now] { now.container.layout.slideToolbarAway(); };
    now.container.connections.on<FMSConnReject>(this, [this] { refused(); });
    now.container.connections.on<FmsConnChatBtn>(this, [this] { m_classroom->quality.update(); });
    now.controls.on<session::LayoutStartLoading>(this, [this] {
        m_joinedAt = m_program.platform.scheduler.now();
        m_classroom->container.wiring.close();
        m_classroom->gate.start();
    });
    now.controls.on<session::ClassOvered>(this, [this] { closeCntrHandler(); });
    now.controls.on<session::SessionEndedFMS>(this, [this] { exitClassHandler(); });
    info().on<SessionStarts>(this, [this] { sessionStartsHandler(); });
    info().on<SilentDisconnection>(this, [this] { silentDisconnectHandler(); });
    connect(&now.bar, &ControlBar::screenShareStarted, &now.quality, &ConnectionQuality::closePanel);
    info().IsLatencyBtnClicked = true;
}

void VirtualClassView::listenToAnswers()
{
    EventTarget& answers = m_program.application.dispatcher;
    answers.on<EndSessionAnswer>(this, [this] { endClassHandler(); });
    answers.on<ExitSessionAnswer>(this, [this] { exitClassHandler(); });
    answers.on<DeleteWhiteboardAnswer>(this, [this] {
        if (m_classroom)
            m_classroom->container.panels.wbContainer->removeTabFromFso();
    });
}

void VirtualClassView::refused()
{
    m_loadingBar.stop();
    setState(Refused);
}

// Nobody else hears of a lost connection: whatever ends with it is told here, in this order.
void VirtualClassView::silentDisconnectHandler()
{
    Classroom& now = *m_classroom;
    now.controls.connectionLost();
    now.library.connectionLost();
    now.gate.stop();
    now.bar.connectionLost();
    now.notices.closeCPAlrt();
    now.container.connectionLost();
}

void VirtualClassView::loadCompleteVC()
{
    Classroom& now = *m_classroom;
    GlobalInfo& state = info();
    m_program.notices.hide();
    now.bar.isVCCompsLoaded = true;
    m_loadingBar.fill();
    state.debug(u"\nStreaming Server IP: %1 ,ServerID: %2, PoolName: %3\n"_s.arg(
        state.getStreamingServerIP(), state.SFMSVal, state.poolName));
    now.controls.log(1312, {state.getUserIP(), state.getStreamingServerIP(),
                            now.container.connections.isPakUser() ? u"Pak_true"_s : u"Pak_false"_s});
    const QString first = state.getFstStrmServerIP();
    if (state.getStrmSChnge() && !first.isEmpty() && first != state.SFMSIP)
        now.controls.log(8011, {u"Streaming server changed"_s, state.SFMSIP, first});

    if (!now.controls.findingBandwidth)
        now.controls.findingBandwidth = std::make_shared<FindingBandwidth>(now.services, now.controls);
    // The streaming server may have taken its time.
    const auto sinceJoin = m_program.platform.scheduler.now() - m_joinedAt;
    now.clock.startTimeDisplay(state.SessionTime + double(sinceJoin.count()), state.SessionTotalTime);
    now.container.panels.attendeeListContainer->loadAttendeeList(now.controls.clientDetails);
    now.container.panels.attendeeListContainer->updateMyName(state.UserName);
    now.container.wiring.open();
    m_next = m_program.platform.scheduler.after(150ms, [this] { showVCComponents(); });
    if (const auto since = std::exchange(m_timeStartLoading, {}))
        m_program.figures.initLoadingTime = double((m_program.platform.scheduler.now() - *since).count());
}

void VirtualClassView::sessionStartsHandler()
{
    Classroom& now = *m_classroom;
    if (!now.container.wiring.isOpen())
        return; // all this comes when it opens
    if (!now.beginning.isConfirmed())
        now.beginning.call2BeginSession();
    now.container.wiring.connectWhatIsDue();
    showVCComponents();
}

void VirtualClassView::showVCComponents()
{
    Classroom& now = *m_classroom;
    now.controls.log(1, {u'v' + QString::fromLatin1(IpadVC::version)});
    m_lateness.cancel();
    const bool isOn = info().IsSessionOn;
    if (!isOn && !info().isPresenter()) {
        setState(Waiting);
    } else {
        if (isOn && !now.beginning.isConfirmed())
            now.beginning.call2BeginSession();
        if (isOn)
            now.bar.takeFirstState();
        setState(Running);
        now.notices.setClassroomShown();
        now.bar.showTimerFor(5000ms);
        now.controls.setIsVCLoadComplete = true;
        now.quality.update();
        now.bar.openEchoHeadSetMsg();
    }
    now.bar.isVCCompsLoaded = false;
}

void VirtualClassView::btnEndSession_clickHandler()
{
    if (m_left)
        return;
    if (m_classroom)
        m_classroom->bar.removeMsgStrip();
    m_program.alert.isExitBttnClicked = true;
    if (isPresenter())
        m_program.alert.show(m_program.texts.text(u"DVAskMe"_s) + u' ', {}, u"vcEndSession"_s, this);
    else
        m_program.alert.show(m_program.texts.text(u"DVExitCls"_s), {}, u"vcExitSession"_s, this);
    info().SetIsAlertOpen(true);
}

bool VirtualClassView::backPressed()
{
    if (m_left || m_program.device.GetOSType() != "android"_L1)
        return false;
    const bool isOn = info().IsSessionOn;
    if (!isOn && !isPresenter())
        exitClassHandler();
    else if (!info().GetIsAlertOpen() && !(isOn && m_classroom && m_classroom->bar.leaveMaximizedWindow()))
        btnEndSession_clickHandler();
    return true;
}

void VirtualClassView::endClassHandler()
{
    if (m_left || !m_classroom)
        return;
    m_classroom->controls.SessionEndUFC();
    ServiceUtility(m_program.platform.http, m_program.paths, m_program.platform.scheduler)
        .initiateDetached(u"endsession"_s, {{u"sc"_s, m_record.text(u"sessionId")}, {u"isp"_s, u"1"_s}});
    m_classroom->controls.log(8001, {QString::number(info().UserID)});
    exitClassHandler();
}

void VirtualClassView::closeCntrHandler()
{
    Classroom& now = *m_classroom;
    m_program.notices.hide(); // the class can end while its connection is lost
    now.quality.closePanel();
    now.bar.closeInfoMsgs();
    now.notices.closeCPAlrt();
    now.bar.enableRaiseHand();
    if (now.container.panels.pollingObj->isOpen()) {
        now.container.polls.RemovePollComponent();
        now.controls.isPollResultPublishedToAtt = false;
        now.controls.nullifyPollSharedObject();
    }
}

void VirtualClassView::exitClassHandler()
{
    if (m_left)
        return;
    // The event that leads here often comes from the very objects that go now, so they outlast it.
    m_program.platform.scheduler.post([old = closeClassroom()] {});
    forgetSession();
    emit left();
}

std::shared_ptr<VirtualClassView::Classroom> VirtualClassView::closeClassroom()
{
    m_left = true;
    m_program.application.dispatcher.off(this);
    for (Timer* timer : {&m_next, &m_growBar, &m_lateness})
        timer->cancel();
    m_loadingBar.stop();
    info().off(this);

    auto old = std::move(m_classroom);
    if (old) {
        old->controls.off(this);
        old->gate.stop();
        old->clock.stopTimer();
        old->container.disconnectFromFms();
        emit classroomChanged();
        old->controls.removeCLEventListenersSO();
    }
    return old;
}

void VirtualClassView::forgetSession()
{
    m_program.notices.hide();
    info().removeGlInfoObjects();
    SingleInstances::destroy();
}

VirtualClassContainer* VirtualClassView::container() const
{
    return m_classroom ? &m_classroom->container : nullptr;
}
ControlBar* VirtualClassView::bar() const { return m_classroom ? &m_classroom->bar : nullptr; }
InClassNotices* VirtualClassView::notices() const { return m_classroom ? &m_classroom->notices : nullptr; }
ConnectionQuality* VirtualClassView::quality() const { return m_classroom ? &m_classroom->quality : nullptr; }
SettingsPopUpMediator* VirtualClassView::extendTime() const
{
    return m_classroom ? &m_classroom->extendTime : nullptr;
}
ClassLibrary* VirtualClassView::library() const { return m_classroom ? &m_classroom->library : nullptr; }
TimerContainer* VirtualClassView::clock() const { return m_classroom ? &m_classroom->clock : nullptr; }
AttendeeControlAcceptor* VirtualClassView::acceptor() const
{
    return m_classroom ? &m_classroom->controls.acceptor() : nullptr;
}

GlobalInfo& VirtualClassView::info() const { return GlobalInfo::getInstance(); }
bool VirtualClassView::isPresenter() const { return !m_left && info().isPresenter(); }

void VirtualClassView::setState(State state)
{
    if (m_state == state)
        return;
    m_state = state;
    emit stateChanged();
}

void VirtualClassView::resize(qreal width, qreal height)
{
    m_size = {width, height};
    if (!m_classroom)
        return;
    const QSizeF classroom(width - toolColumnWidth, height);
    m_classroom->container.layout.resize(classroom);
    m_classroom->quality.placePanel(classroom);
}
