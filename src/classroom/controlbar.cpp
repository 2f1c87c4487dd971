#include "classroom/controlbar.h"

#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

ControlBar::ControlBar(const SessionServices& services, ControlsLayer& controls,
                       VirtualClassContainer& container, SettingsPopUpMediator& extendTime)
    : m_services(services), m_controls(controls), m_panels(container.panels), m_layout(container.layout),
      m_hands(container.hands), m_connections(container.connections), m_extendTime(extendTime),
      m_strip(container.msgObj)
{
    controls.on<session::UpdateIconsOfControlBar>(this,
                                                  [this](const session::UpdateIconsOfControlBar& change) {
                                                      updateIconsControl(change.control, change.controlType);
                                                  });
    controls.on<session::ControlTakeBack>(this, [this] { closeInfoMsgs(); });
    container.on<ScrnShLaunched>(this, [this] { scrnShLaunched_closeCompHandler(); });
    container.on<MediaPlayerLaunched>(this, [this] {
        if (m_panels.mediaLayer->isOpen())
            iconMP = {true, true, false};
        emit changed();
    });
    container.on<UpdateRHCount>(this, [this] { emit changed(); });
    container.connections.on<FmsConnChatBtn>(this, [this] { emit changed(); });
    connect(&m_layout, &WindowLayout::changed, this, &ControlBar::changed);
}

SceneView ControlBar::scene() const
{
    Scene now = m_layout.scene();
    now.isConnected = isConnected();
    now.isPresenter = m_services.info.isPresenter();
    now.isHandUp = m_hands.isOwnUp();
    now.isHandLocked = m_hands.isLocked();
    return look(now);
}

void ControlBar::showUserCtrlInfo(const QString& textKey, Scheduler::Duration time)
{
    m_strip.showTextualMsg(m_services.texts.text(textKey), true, time);
}

void ControlBar::updateIconsControl(const ControlRecord& control, const QString& controlType)
{
    const GlobalInfo& info = m_services.info;
    if (!info.IsSessionOn || isVCCompsLoaded)
        return;
    const bool isRecordingNews = std::exchange(m_controls.isRecStatusSet, false);
    const ControlNews news =
        newsOf({control, controlType, info.isPresenter(), info.HasWrittingControl(), isRecordingNews},
               {togBttnAudio, togBttnVideo});
    if (news.bringsVoice)
        openEchoAdvice();
    if (!news.text.isEmpty())
        showUserCtrlInfo(news.text, 2500ms);
    showSwitches(control);
}

void ControlBar::showSwitches(const ControlRecord& control)
{
    const OwnSwitches now = switchesOf(control, m_services.info.isPresenter());
    togBttnAudio = now.audio;
    togBttnVideo = now.video;
    emit changed();
}

void ControlBar::takeFirstState()
{
    ControlRecord& control = m_controls.audioVideoGlobalObj;
    const bool hasDevices = m_panels.pbCom->hasDevices();
    if (m_services.info.isPresenter()) {
        for (const Medium medium : ControlRecord::media()) {
            if (!control.may(medium) || !hasDevices)
                control.turn(medium, ControlRecord::Off);
        }
    }
    showSwitches(control);
}

void ControlBar::takeControlsAway()
{
    togBttnAudio = togBttnVideo = {};
    vGrpUserControls = false;
    emit changed();
}

void ControlBar::giveControlsBack()
{
    vGrpUserControls = true;
    emit changed();
}

bool ControlBar::hasDevices()
{
    removeMsgStrip();
    if (m_panels.pbCom->hasDevices())
        return true;
    showUserCtrlInfo(u"noDevices"_s, 2500ms);
    return false;
}

void ControlBar::tapAudio()
{
    if (!hasDevices())
        return;
    m_panels.pbCom->playPauseAudio();
    openEchoHeadSetMsg(); // only when that has turned the microphone on
}

void ControlBar::tapVideo()
{
    if (hasDevices())
        m_panels.pbCom->playPauseVideo();
}

void ControlBar::openEchoHeadSetMsg()
{
    if (m_services.info.IsSessionOn && m_services.info.isPresenter() && m_panels.pbCom->hasDevices() &&
        m_controls.audioVideoGlobalObj.sends(Medium::Voice))
        openEchoAdvice();
}

void ControlBar::openEchoAdvice()
{
    if (m_echoAdvice != Due)
        return;
    closeAttListComp(); // it would hang above; closed by the view, it would change the bar while that is read
    setEchoAdvice(Open);
}

void ControlBar::okEchoAdvice()
{
    if (m_echoAdvice == Open)
        setEchoAdvice(Read);
}

void ControlBar::setEchoAdvice(EchoAdvice advice)
{
    m_echoAdvice = advice;
    emit changed();
}

void ControlBar::closeInfoMsgs()
{
    closeAttListComp();
    setEchoAdvice(Due);
    removeMsgStrip();
}

// The class that comes back is the same one: who has read the advice needn't read it again.
void ControlBar::connectionLost()
{
    const bool isAdviceRead = m_echoAdvice == Read;
    closeInfoMsgs();
    if (isAdviceRead)
        setEchoAdvice(Read);
}

void ControlBar::tapRaiseHand()
{
    m_controls.log(4400);
    if (!cbRaisehandTopBarBtn().enabled)
        return;
    showUserCtrlInfo(u"rhTeacher"_s, 2500ms);
    m_hands.raiseOwn();
}

void ControlBar::tapAttendees()
{
    m_controls.log(3219);
    if (areAttendeesShown()) {
        closeAttListComp();
        return;
    }
    if (!m_hands.count().isEmpty())
        m_panels.attendeeListContainer->showRaiseHandView();
    m_panels.attendeeListContainer.showWindowBox();
    emit changed();
}

void ControlBar::closeAttListComp()
{
    m_panels.attendeeListContainer.hideWindowBox();
    emit changed();
}

QString ControlBar::lblMsgCnt() const
{
    const int count = scene().messageCount;
    return count > 0 ? QString::number(count) : QString();
}

void ControlBar::tapMessages()
{
    m_controls.log(2106);
    if (m_panels.chatContainer.isMaximized()) {
        m_panels.chatContainer.restoreWindow();
    } else if (m_panels.objSSLayer->isOn() || m_panels.videoContainer.isMaximized()) {
        m_panels.chatContainer.maximizeWindow();
        m_panels.chatContainer.selectToggle(true);
    } else if (m_panels.wbContainer.isMaximized()) {
        m_panels.wbContainer.restoreWindow();
    }
}

void ControlBar::tapBoardActivity()
{
    m_controls.log(3312);
    m_panels.chatContainer.restoreWindow();
}

bool ControlBar::leaveMaximizedWindow()
{
    const bool board = m_panels.wbContainer.isMaximized();
    const bool chat = m_panels.chatContainer.isMaximized();
    if (board)
        tapMessages();
    if (chat)
        tapBoardActivity();
    return board || chat;
}

void ControlBar::tapSessionTime()
{
    m_controls.log(3408);
    if (m_extendTime.open())
        return;
    if (m_timerShown)
        hideTimer();
    else
        showTimerFor(5000ms); // it lies over the chat or the user's own picture
}

void ControlBar::showTimerFor(Scheduler::Duration time)
{
    m_timerShown = true;
    m_hideTimer = m_services.platform.scheduler.after(time, [this] { hideTimer(); });
    emit changed();
}

void ControlBar::hideTimer()
{
    m_timerShown = false;
    emit changed();
}

void ControlBar::tapMediaPlayer()
{
    m_controls.log(1621);
    if (m_layout.isMediaCovered())
        m_layout.mediaToTop();
    else
        m_panels.mediaLayer->showMediaPlayer();
}

void ControlBar::scrnShLaunched_closeCompHandler()
{
    if (m_panels.objSSLayer->isOn()) {
        emit screenShareStarted();
        closeAttListComp();
        removeMsgStrip();
        hideTimer();
        m_hands.unlock();
    }
    emit changed();
}
