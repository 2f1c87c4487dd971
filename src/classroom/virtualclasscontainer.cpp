#include "classroom/virtualclasscontainer.h"

#include "base/numbers.h"
#include "session/controlslayer.h"
#include "session/usagelog.h"
#include "shell/application.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

VirtualClassContainer::VirtualClassContainer(const SessionServices& services, Application& application,
                                             ControlsLayer& controls, SControlsLayer& streaming,
                                             const ClassroomWindows& windows)
    : panels(services, controls, streaming, windows), msgObj(services.platform.scheduler, 160),
      layout(panels, controls, msgObj), polls(services, controls, panels),
      hands(services, controls, panels, msgObj, *this), connections(services, controls, streaming),
      wiring(services, controls, panels, *this), m_services(services), m_controls(controls)
{
    application.on<TryReconnect>(this, [this] { connections.tryReconnectFMS(); });
    connections.on<FmsConnChatBtn>(this, [this] { emit enabledChanged(); });
    services.info.on<WrittingPermission>(this, [this] { writtingPermissionChanged(); });
    services.dispatcher.on<DeleteWhiteboardAnswer>(this, [this] { panels.wbContainer->removeTabFromFso(); });
    controls.activity = [this] {
        return ClassActivity{.isMPrunning = panels.mediaLayer->isMPrunning(),
                             .isSSRunning = panels.objSSLayer->isOn(),
                             .ShapeToDraw = panels.wbContainer->ShapeToDraw()};
    };
    panels.objSSLayer->on<AdobeScreenSharing>(this, [this] {
        layout.followScreenShare();
        if (!panels.objSSLayer->isOn())
            panels.wbContainer->setTabListEnabled(!panels.objSSLayer->isUnsupported() &&
                                                  m_services.info.HasWrittingControl());
        raise<ScrnShLaunched>();
    });
    hearVideo();
    hearMediaPlayer();
    hearPublisher();
}

void VirtualClassContainer::open(const Record& session, const ClassroomConnections::Route& route)
{
    layout.setAspectRatio(m_services.info.isSixteenNine);
    connections.open(session, route);
}

void VirtualClassContainer::hearVideo()
{
    panels.videoContainer->on<NumAllVideosChanged>(this, [this] { layout.show(); });
    panels.videoContainer->on<MinimizeAllFromReceivingLayer>(this, [this] {
        layout.restoreAll();
        layout.videoToTop();
    });
    panels.videoContainer->on<VideoSizeFSOEvent>(this, [this] { panels.pbCom->videoSizeFSOEventHandler(); });
    panels.videoContainer.on<LiteWindowBoxEvent::Maximize>(this, [this] {
        if (m_controls.getIsBwCode())
            panels.pbCom->checkVideoBandwidth();
    });
    panels.videoContainer.on<LiteWindowBoxEvent::Restore>(
        this, [this] { panels.pbCom->videoCntrRestoredHandler(); });
    panels.pbCom->setUpBwValueToFso();
}

void VirtualClassContainer::hearMediaPlayer()
{
    const auto launched = [this] { raise<MediaPlayerLaunched>(); };
    panels.mediaLayer->on<MediaPlayerReady>(this, launched);
    panels.mediaLayer->on<ChangePlayerIndexToTop>(this, [this, launched] {
        layout.mediaToTop();
        launched();
    });
    panels.mediaLayer->on<MaxmizeMediaPlayer>(this, [this] { layout.maximizeMedia(); });
    panels.mediaLayer->on<ChangePlayerIndexToBottom>(this, [this] { panels.mediaLayer.hideWindowBox(); });
    panels.mediaLayer->on<CloseMediaPlayer>(this, [this] { panels.mediaLayer.hideWindowBox(); });
}

void VirtualClassContainer::hearPublisher()
{
    panels.pbCom->on<PublishSuccessfully>(this, [this] { publishedSuccessfully(); });
    panels.pbCom->on<NoAccessOnVideo>(this, [this] { noAccessOnVideo(); });
    panels.pbCom->on<StopAllStreams>(this, [this] {
        m_streamsAgain = m_services.platform.scheduler.after(1000ms, [this] { wiring.listenAllStreams(); });
    });
}

void VirtualClassContainer::connectionLost()
{
    wiring.close();
    panels.all(&IClassPart::connectionLost);
    polls.RemovePollComponent();
}

void VirtualClassContainer::writtingPermissionChanged()
{
    const bool mayWrite = m_services.info.HasWrittingControl();
    panels.wbContainer->writingControlChanged(mayWrite);
    if (mayWrite && !m_services.info.isPresenter())
        layout.showToolbar();
    if (panels.mediaLayer->isOpen())
        raise<MediaPlayerLaunched>();
}

void VirtualClassContainer::publishedSuccessfully()
{
    const Record& control = m_controls.audioVideoGlobalObj;
    const QString type = control.text(u"controlType");
    const auto camera = type == "video"_L1 ? panels.pbCom->camera() : std::nullopt;
    const auto microphone =
        type == "video"_L1 || type == "audio"_L1 ? panels.pbCom->microphone() : std::nullopt;
    if (camera) {
        m_services.user.userInformationObj.set(u"userVideoDevice", camera->name);
        m_services.info.debug(
            u"Camera %1: %2 x %3, %4 frames/s, %5 bytes/s (%6 kbit/s), quality %7"_s.arg(camera->name)
                .arg(camera->width)
                .arg(camera->height)
                .arg(camera->fps)
                .arg(camera->bandwidth)
                .arg(camera->bandwidth / 128)
                .arg(camera->quality));
    }
    if (microphone) {
        if (type == "audio"_L1)
            m_controls.log(3610, {microphone->name, microphone->codec, numberText(microphone->rate),
                                  numberText(microphone->gain), numberText(microphone->encodeQuality)});
        m_services.user.userInformationObj.set(u"userAudioDevice", microphone->name);
        if (!m_controls.getIsBwCode())
            panels.pbCom->setEncodeQuality(m_services.info.getMicEncodeQuality());
        m_services.info.debug(u"Microphone %1: encode quality %2, gain %3, %4 at %5 kHz, silence level %6"_s
                                  .arg(microphone->name)
                                  .arg(microphone->encodeQuality)
                                  .arg(microphone->gain)
                                  .arg(microphone->codec)
                                  .arg(microphone->rate)
                                  .arg(microphone->silenceLevel));
    }
    m_controls.SuccessfullyPublishStream(control);
}

void VirtualClassContainer::noAccessOnVideo()
{
    const Record& control = m_controls.audioVideoGlobalObj;
    const auto flag = [](bool on) { return on ? u"1"_s : u"0"_s; };
    m_controls.writeLogs(
        usageLine(u"cp"_s, u"1"_s,
                  {flag(control.text(u"videoStatus") == "videoStarted"_L1),
                   flag(control.text(u"audioStatus") == "audioUnMuted"_L1), numberText(m_controls.bwInUse)}),
        true);
    m_controls.UserControlUFC(control);
}

void VirtualClassContainer::blockedByPresenter()
{
    if (!panels.objSSLayer->isOn())
        layout.restoreAll();
    panels.chatContainer->blockedByPresenterHandler();
}

void VirtualClassContainer::unblockedByPresenter() { panels.chatContainer->unBlockedByPresenterHandler(); }

void VirtualClassContainer::disconnectFromFms()
{
    m_services.info.off(this);
    polls.removePollEventListeners();
    panels.all(&IClassPart::classLeft);
    m_streamsAgain.cancel();
    connections.close();
}
