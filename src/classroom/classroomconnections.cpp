#include "classroom/classroomconnections.h"

#include "classroom/lostnotice.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/scontrolslayer.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/notices/notificatormanager.h"
#include "shell/texts.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

namespace {

struct Refusal
{
    int logCode;
    QString message;
};

Standing standing(ClassroomConnections::Status status, const MediaConnection& connection, bool isSilent)
{
    return status == ClassroomConnections::Confirmed && !isSilent ? Standing::Up
           : connection.needsUser()                               ? Standing::NeedsUser
                                                                  : Standing::Trying;
}

Refusal refusal(const QString& code, const Texts& texts)
{
    if (code == "0"_L1)
        return {8, texts.text(u"DVThisClsOverMsg"_s)};
    if (code == "1"_L1)
        return {9, texts.text(u"DVThisClsOverMsg"_s)};
    if (code == "2"_L1)
        return {10, texts.text(u"attendeeLimitReached"_s)};
    if (code == "3"_L1)
        return {11, texts.text(u"clsLocked"_s)};
    if (code == "4"_L1)
        return {12, texts.text(u"attendeeKicked"_s) + u'.'};
    return {0, texts.text(u"DVFMSConnRej"_s)};
}

} // namespace

ClassroomConnections::ClassroomConnections(const SessionServices& services, ControlsLayer& controls,
                                           SControlsLayer& streaming)
    : m_services(services), m_controls(controls), m_streamingControls(streaming)
{
    m_streamingControls.on<session::NewSSConc>(m_life, [this] { redirected(); });
    m_streamingControls.on<session::StreamingConcSuccess>(m_life, [this] { confirmed(); });
    const auto hearSilence = [this](EventTarget& layer, bool& isSilent) {
        layer.on<session::ServerSilence>(m_life, [this, &isSilent](const session::ServerSilence& server) {
            isSilent = server.isSilent;
            showNotice();
        });
    };
    hearSilence(m_controls, m_isMainSilent);
    hearSilence(m_streamingControls, m_isStreamingSilent);
}

ClassroomConnections::~ClassroomConnections()
{
    m_services.info.FMSConnection = nullptr;
    m_services.info.SFMSConnection = nullptr;
}

void ClassroomConnections::open(const Record& session, const Route& route)
{
    GlobalInfo& info = m_services.info;
    m_route = route;
    m_isPakUser = session.text(u"cabv").compare("pk"_L1, Qt::CaseInsensitive) == 0;
    describeUser(session);

    // The class runs without a peer-to-peer group. The record is shared, so everybody reads that.
    Record(session).set(u"p2p", "0");
    m_controls.leavePeers();

    info.DFMSIP = session.text(u"ip");
    info.SFMSIP = route.streaming;
    info.DIP = route.domain;
    if (!route.domain.contains(m_services.platform.settings.text(u"streamingDomainMarker"_s, u"virtual"_s)))
        info.setStrmSChnge(false);

    m_fms = std::make_unique<FMSConnection>(m_services, m_controls.serverCalls());
    m_fms->on<FMSConnectionEvent>(m_life,
                                  [this](const FMSConnectionEvent& event) { hearMain(*event.ncInfo); });
    m_fms->onNeedsUser = [this] { showNotice(); };
    m_fms->setPoolName(info.poolName);
    m_fms->setSessionName(info.SessionID);
    m_fms->createNetConnection(m_isPakUser ? info.D2FMSIP : info.DFMSIP);
    createSFMSConnection(route.byDomain ? route.domain : route.streaming);
}

void ClassroomConnections::describeUser(const Record& session)
{
    GlobalInfo& info = m_services.info;
    info.localSessionInfo = &m_services.platform.stores.open(u"VC_iPadVc"_s);
    info.staticId = session.integer(u"staticId");
    info.AccountNo = session.text(u"accountNo");
    info.poolName = session.text(u"pool");
    info.setSPoolName(u'S' + info.poolName.mid(1));
    info.showControlAcceptComp = session.contains(u"ca") && session.text(u"ca") != "0"_L1;

    Record input{{u"userType"_s, session.value(u"userType")},
                 {u"sessionID"_s, session.value(u"sessionId")},
                 {u"userCode"_s, session.value(u"userCode")},
                 {u"userStaticID"_s, session.value(u"staticId")},
                 {u"userName"_s, session.value(u"name")},
                 {u"isSessionUpdated"_s, session.value(u"isUpdated")},
                 {u"userSettings"_s, "allow"},
                 {u"userVideoDevice"_s, info.getVideoDeviceName()},
                 {u"userAudioDevice"_s, info.getAudioDeviceName()},
                 {u"ip"_s, session.value(u"ip")},
                 {u"poolName"_s, session.value(u"pool")}};
    if (session.contains(u"t"))
        input.set(u"udt", session.value(u"t"));
    m_services.user.getUserInfo(input, info);
    info.SessionID = session.text(u"sessionId");
}

void ClassroomConnections::createSFMSConnection(const QString& address)
{
    m_services.info.SFMSConnection = nullptr;
    // The old one may be the very connection whose report leads here.
    if (m_sfms)
        m_services.platform.scheduler.post([old = std::move(m_sfms)] {});
    m_sfms = std::make_shared<SFMSConnection>(m_services, m_streamingControls.serverCalls());
    m_sfms->on<FMSConnectionEvent>(m_life, [this](const auto& event) { hearStreaming(*event.ncInfo); });
    m_sfms->onNeedsUser = [this] { showNotice(); };
    m_sfms->setPoolName(m_services.info.getSPoolName());
    m_sfms->setSessionName(m_services.info.SessionID);
    m_sfms->createNetConnection(address);
}

void ClassroomConnections::hearMain(const NetConnectionInfo& attempt)
{
    if (!m_services.user.objUserExtraInfo.isEmpty())
        m_services.user.objUserExtraInfo.set(u"userPortNum", attempt.port);
    if (attempt.type == "success"_L1) {
        connectedSuccessfully();
        return;
    }
    m_main = Gone;
    if (attempt.type == "reject"_L1)
        refused(attempt.errorCode);
    else
        lost();
}

void ClassroomConnections::connectedSuccessfully()
{
    m_main = Confirmed;
    m_services.info.FMSConnection = &m_fms->link();
    if (!m_firstEntry)
        m_controls.log(4);
    showNotice();
    raise<FmsConnChatBtn>();
}

void ClassroomConnections::lost()
{
    m_firstEntry = false;
    if (m_sfms->needsUser()) // nobody has to ask for it: everything begins anew
        m_sfms->tryReconnectHandler();
    showNotice();
    m_controls.log(7, {u"false"_s});
    m_services.info.DisconnectedSilently();
    raise<FmsConnChatBtn>();
}

void ClassroomConnections::refused(const QString& code)
{
    const auto [logCode, message] = refusal(code, m_services.texts);
    m_services.notices.hide(); // the alert says what matters now
    raise<FMSConnReject>();
    if (logCode > 0)
        m_controls.log(logCode);
    m_services.alert.show(message, {}, u"SessionEnd"_s);
}

void ClassroomConnections::hearStreaming(const NetConnectionInfo& attempt)
{
    if (attempt.type == "reconnect"_L1) {
        m_streaming = NotConfirmed;
    } else if (attempt.type == "reject"_L1) {
        m_streaming = Gone;
        // Without this connection the class never opens, and nobody would say so.
        if (!isOver())
            m_services.alert.show(m_services.texts.text(u"streamingRefused"_s), {}, u"vcExitSession"_s);
    }
    showNotice();
}

// On the way into the class its door says that it is loading, and while the domain's streaming server is
// given up for another one a loss may be our own doing: then the notice opens only for what the user has to
// do.
void ClassroomConnections::showNotice()
{
    NotificatorManager& notices = m_services.notices;
    const LostNotice now = lostNotice(standing(m_main, *m_fms, m_isMainSilent),
                                      standing(m_streaming, *m_sfms, m_isStreamingSilent));
    const bool canTry = now == LostNotice::TryAgain;
    const bool isSilent = m_isMainSilent || m_isStreamingSilent;
    const bool isDue = canTry || isSilent || notices.isShown() || (!m_firstEntry && !isRoute53Failed);
    if (now == LostNotice::None || isOver() || !isDue)
        notices.hide();
    else
        notices.show(m_services.texts.text(u"connectionLost"_s),
                     m_services.texts.text(canTry ? u"tryLabel"_s : u"reconnecting"_s),
                     canTry ? NotificatorManager::TryButton::Show : NotificatorManager::TryButton::Hide);
}

bool ClassroomConnections::isOver() const { return m_services.alert.parent_name == "SessionEnd"_L1; }

void ClassroomConnections::confirmed()
{
    m_streaming = Confirmed;
    if (m_sfms)
        m_services.info.SFMSConnection = &m_sfms->link();
    showNotice();
}

void ClassroomConnections::redirected()
{
    if (!m_sfms)
        return;
    m_sfms->closeConncOnNewConnection();
    createSFMSConnection(m_services.info.SFMSIP);
}

void ClassroomConnections::sFmsFailover()
{
    m_services.info.SFMSIP = m_route.streaming;
    m_sfms->removeListener();
    createSFMSConnection(m_route.streaming);
}

void ClassroomConnections::tryReconnectFMS()
{
    if (!m_fms)
        return;
    m_fms->tryReconnectHandler();
    m_sfms->tryReconnectHandler();
    showNotice();
}

void ClassroomConnections::close()
{
    m_main = m_streaming = NotConfirmed;
    m_controls.off(m_life);
    m_streamingControls.off(m_life);
    if (m_fms) {
        m_fms->off(m_life);
        m_fms->removeFMSObjects();
        m_fms->closeNetConnection();
    }
    if (m_sfms) {
        m_sfms->off(m_life);
        m_sfms->removeListener();
    }
}
