#include "classroom/classsession.h"

#include "base/singleinstance.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/findingbandwidth.h"
#include "session/scontrolslayer.h"
#include "shell/globalinfo.h"
#include "shell/ipadvc.h"
#include "shell/notices/notificatormanager.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qreal toolColumnWidth = 40;

template <class Layer, class... Arguments>
Layer& instance(const SessionServices& services, Arguments&... arguments)
{
    SingleInstance<Layer>::use(services.platform.scheduler,
                               [&] { return std::make_unique<Layer>(services, arguments...); });
    return Layer::getInstance();
}

} // namespace

ClassSession::ClassSession(const SessionServices& surroundings, Application& application,
                           const ClassroomWindows& windows, const Record& session, double ticksToFailover)
    : services(surroundings), controls(instance<ControlsLayer>(services)),
      streaming(instance<SControlsLayer>(services, controls)),
      container(services, application, controls, streaming, windows), clock(services, controls),
      extendTime(services, controls, clock, container.connections),
      bar(services, controls, container, extendTime), notices(services, controls, container, bar),
      quality(services, controls, streaming, container.connections),
      library(services, controls, *container.panels.wbContainer, *container.panels.mediaLayer),
      m_gate(services, controls, container.connections, ticksToFailover),
      m_beginning(services, session.text(u"sessionId"))
{
    m_gate.onPassed = [this] { loadCompleteVC(); };
    m_beginning.onToolbarDue = [this] { container.layout.slideToolbarAway(); };
    container.connections.on<FmsConnChatBtn>(this, [this] { quality.update(); });
    controls.on<session::LayoutStartLoading>(this, [this] { joined(); });
    controls.on<session::ClassOvered>(this, [this] { closeCntrHandler(); });
    services.info.on<SessionStarts>(this, [this] { sessionStartsHandler(); });
    services.info.on<SilentDisconnection>(this, [this] { silentDisconnectHandler(); });
    connect(&bar, &ControlBar::screenShareStarted, &quality, &ConnectionQuality::closePanel);
    services.info.IsLatencyBtnClicked = true;
}

void ClassSession::resize(const QSizeF& screen)
{
    const QSizeF classroom(screen.width() - toolColumnWidth, screen.height());
    container.layout.resize(classroom);
    quality.placePanel(classroom);
}

void ClassSession::joined()
{
    m_joinedAt = services.platform.scheduler.now();
    container.wiring.close();
    container.panels.attendeeListContainer->loadAttendeeList(controls.clientDetails);
    container.panels.attendeeListContainer->updateMyName(services.info.UserName);
    m_gate.start();
}

void ClassSession::loadCompleteVC()
{
    const GlobalInfo& info = services.info;
    bar.isVCCompsLoaded = true;
    emit loaded();
    info.debug(u"\nStreaming Server IP: %1 ,ServerID: %2, PoolName: %3\n"_s.arg(info.getStreamingServerIP(),
                                                                                info.SFMSVal, info.poolName));
    controls.log(1312, {info.getUserIP(), info.getStreamingServerIP(),
                        container.connections.isPakUser() ? u"Pak_true"_s : u"Pak_false"_s});
    const QString first = info.getFstStrmServerIP();
    if (info.getStrmSChnge() && !first.isEmpty() && first != info.SFMSIP)
        controls.log(8011, {u"Streaming server changed"_s, info.SFMSIP, first});

    if (!controls.findingBandwidth)
        controls.findingBandwidth = std::make_shared<FindingBandwidth>(services, controls);
    // The streaming server may have taken its time.
    const auto sinceJoin = services.platform.scheduler.now() - m_joinedAt;
    clock.startTimeDisplay(info.SessionTime + double(sinceJoin.count()), info.SessionTotalTime);
    container.wiring.open();
    m_show = services.platform.scheduler.after(150ms, [this] { showVCComponents(); });
}

void ClassSession::sessionStartsHandler()
{
    container.layout.leaveToolbar(); // whoever came early may be preparing the board
    container.layout.show();
    if (!container.wiring.isOpen())
        return; // all this comes when it opens
    if (!m_beginning.isConfirmed())
        m_beginning.call2BeginSession();
    container.wiring.connectWhatIsDue();
    showVCComponents();
}

void ClassSession::showVCComponents()
{
    controls.log(1, {u'v' + IpadVC::version()});
    const bool isOn = services.info.IsSessionOn;
    if (!isOn && !services.info.isPresenter()) {
        emit shown(true);
    } else {
        if (isOn && !m_beginning.isConfirmed())
            m_beginning.call2BeginSession();
        if (isOn)
            bar.takeFirstState();
        container.layout.show();
        emit shown(false);
        notices.setClassroomShown();
        bar.showTimerFor(5000ms);
        controls.setIsVCLoadComplete = true;
        quality.update();
        bar.openEchoHeadSetMsg();
    }
    bar.isVCCompsLoaded = false;
}

// Nobody else hears of a lost connection: whatever ends with it is told here, in this order.
void ClassSession::silentDisconnectHandler()
{
    controls.connectionLost();
    clock.connectionLost();
    library.connectionLost();
    m_gate.stop();
    bar.connectionLost();
    notices.closeCPAlrt();
    container.connectionLost();
}

void ClassSession::closeCntrHandler()
{
    services.notices.hide(); // the class can end while its connection is lost
    quality.closePanel();
    bar.closeInfoMsgs();
    notices.closeCPAlrt();
    container.hands.unlock();
    if (container.panels.pollingObj->isOpen()) {
        container.polls.RemovePollComponent();
        controls.isPollResultPublishedToAtt = false;
        controls.nullifyPollSharedObject();
    }
}

void ClassSession::leave()
{
    services.info.off(this);
    controls.off(this);
    m_show.cancel();
    m_gate.stop();
    clock.stopTimer();
    container.disconnectFromFms();
}
