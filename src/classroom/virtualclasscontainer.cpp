#include "classroom/virtualclasscontainer.h"

#include "session/controlslayer.h"
#include "shell/application.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"

using namespace Qt::StringLiterals;

VirtualClassContainer::VirtualClassContainer(const SessionServices& services, Application& application,
                                             ControlsLayer& controls, SControlsLayer& streaming,
                                             const ClassroomWindows& windows)
    : panels(services, controls, streaming, windows), msgObj(services.platform.scheduler, 160),
      layout(panels, controls, msgObj, services.time), polls(services, controls, panels),
      hands(services, controls, panels, msgObj, *this), stream(services, controls, *panels.pbCom),
      connections(services, controls, streaming), wiring(services, controls, panels, *this),
      m_services(services), m_controls(controls)
{
    application.on<TryReconnect>(this, [this] { connections.tryReconnectFMS(); });
    connections.on<FmsConnChatBtn>(this, [this] { emit enabledChanged(); });
    services.info.on<WrittingPermission>(this, [this] { writtingPermissionChanged(); });
    services.dispatcher.on<DeleteWhiteboardAnswer>(this, [this] { panels.wbContainer->removeTabFromFso(); });
    panels.wbContainer->on<BoardRead>(this, [this] { m_controls.openLog(); });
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
    panels.pbCom->on<StopAllStreams>(this, [this] {
        m_streamsAgain = m_services.platform.scheduler.after(1000ms, [this] { wiring.listenAllStreams(); });
    });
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
    const auto away = [this] {
        panels.mediaLayer.hideWindowBox();
        layout.show();
    };
    panels.mediaLayer->on<ChangePlayerIndexToBottom>(this, away);
    panels.mediaLayer->on<CloseMediaPlayer>(this, away);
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

void VirtualClassContainer::blockedByPresenter()
{
    if (!panels.objSSLayer->isOn())
        layout.restoreAll();
    panels.wbContainer->setToolbarEnabled(false);
    panels.chatContainer->blockedByPresenterHandler();
}

void VirtualClassContainer::unblockedByPresenter()
{
    panels.wbContainer->setToolbarEnabled(true);
    panels.chatContainer->unBlockedByPresenterHandler();
}

void VirtualClassContainer::disconnectFromFms()
{
    m_services.info.off(this);
    polls.removePollEventListeners();
    panels.all(&IClassPart::classLeft);
    m_streamsAgain.cancel();
    connections.close();
}
