#include "classroom/controlbar.h"

#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

ControlBar::ControlBar(const SessionServices& services, ControlsLayer& controls,
                       VirtualClassContainer& container)
    : m_services(services), m_controls(controls), m_panels(container.panels), m_layout(container.layout),
      m_strip(services.platform.scheduler, 160)
{
    cbRaisehandTopBarBtn = {!services.info.isPresenter(), true, false};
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
    container.on<UpdateRHCount>(this, [this] {
        m_panels.attendeeListContainer->setEnableDisableRhBtn(numRaiseHands());
        emit changed();
    });
    m_panels.chatContainer.on<LiteWindowBoxEvent::Restore>(this, [this] { restoreChat(); });
    m_panels.raiseHandNotification->on<RaiseHandGenerated>(
        this, [this](const RaiseHandGenerated& event) { showOwnHand(event.attendeeId, true); });
    m_panels.raiseHandNotification->on<RaiseHandAcknowledged>(
        this, [this](const RaiseHandAcknowledged& event) { showOwnHand(event.attendeeId, false); });
    m_panels.attendeeListContainer->on<AcknowledgeAttendeeRequest>(
        this, [this](const AcknowledgeAttendeeRequest& request) {
            m_panels.raiseHandNotification->acknowledgeByPresenter(request.userId, request.userName);
        });
    connect(&m_layout, &WindowLayout::changed, this, &ControlBar::changed);
}

void ControlBar::showUserCtrlInfo(const QString& textKey, Scheduler::Duration time)
{
    m_strip.showTextualMsg(m_services.texts.text(textKey), true, time);
}

void ControlBar::updateIconsControl(const Record& control, const QString& controlType)
{
    if (!m_services.info.IsSessionOn || isVCCompsLoaded)
        return;
    QString message;
    if (!control.flag(u"isAudioStatusSet") && !control.flag(u"isVideoStatusSet"))
        message = controlHandedOver(control, controlType);
    if (!m_controls.isRecStatusSet) {
        const QString own = ownSwitch(control);
        message = own.isEmpty() ? message : own;
    }
    if (!message.isEmpty())
        showUserCtrlInfo(message, 2500ms);
    m_controls.isRecStatusSet = false;
    emit changed();
}

QString ControlBar::controlHandedOver(const Record& control, const QString& controlType)
{
    if (controlType == "audio"_L1)
        return audioHandedOver(control.text(u"audioControl") == "true"_L1);
    if (controlType == "video"_L1)
        return videoHandedOver(control.text(u"videoControl") == "true"_L1,
                               control.text(u"audioStatus") == "audioMuted"_L1);
    if (controlType != "writing"_L1 || m_services.info.isPresenter())
        return {};
    return m_services.info.HasWrittingControl() ? u"DVWritingControls"_s : u"DVNoWritingControls"_s;
}

QString ControlBar::audioHandedOver(bool given)
{
    if (given) {
        if (!togBttnAudio.selected)
            openEchoAdvice();
        togBttnAudio.shown = togBttnAudio.enabled = true;
        return {};
    }
    const bool had = togBttnAudio.enabled;
    togBttnAudio = {};
    return had ? u"DVNoAudioControls"_s : QString();
}

QString ControlBar::videoHandedOver(bool given, bool muted)
{
    if (!given) {
        const bool had = togBttnVideo.enabled;
        togBttnAudio = togBttnVideo = {};
        return had ? u"DVNoVideoControls"_s : QString();
    }
    const bool advised = m_echoAdviceGiven;
    if (!togBttnVideo.enabled)
        openEchoAdvice();
    const bool advisedNow = m_echoAdviceGiven && !advised;
    togBttnAudio.selected = std::exchange(m_audioTakenFromRecord, false) && muted && !advisedNow;
    togBttnAudio.shown = togBttnAudio.enabled = true;
    togBttnVideo.shown = togBttnVideo.enabled = true;
    return {};
}

// What this user has switched himself. The camera has the last word: it starts with sound.
QString ControlBar::ownSwitch(const Record& control)
{
    QString message;
    if (control.flag(u"isAudioStatusSet")) {
        const QString status = control.text(u"audioStatus");
        if (status == "audioMuted"_L1 || status == "audioUnMuted"_L1) {
            togBttnAudio.selected = status == "audioMuted"_L1;
            message = togBttnAudio.selected ? u"DVAudioOff"_s : u"DVAudioOn"_s;
        }
    }
    if (control.flag(u"isVideoStatusSet")) {
        const QString status = control.text(u"videoStatus");
        if (status == "videoStopped"_L1) {
            togBttnVideo.selected = true;
            message = u"DVVideoOff"_s;
        } else if (status == "videoStarted"_L1) {
            togBttnAudio.selected = togBttnVideo.selected = false;
            message = u"DVVideoOn"_s;
        }
    }
    return message;
}

void ControlBar::takeFirstState()
{
    Record control = m_controls.audioVideoGlobalObj;
    const bool presenter = m_services.info.isPresenter();
    const auto take = [&](BarControl& toggle, QStringView right, QStringView status, const QString& off) {
        const QString held = control.text(right);
        if (!presenter && held != "true"_L1)
            return false;
        if (held == "false"_L1)
            control.set(status, off);
        toggle = {true, true, control.text(status) == off || !m_panels.pbCom->hasDevices()};
        return true;
    };
    take(togBttnVideo, u"videoControl", u"videoStatus", u"videoStopped"_s);
    if (take(togBttnAudio, u"audioControl", u"audioStatus", u"audioMuted"_s))
        m_audioTakenFromRecord = true;
    emit changed();
}

void ControlBar::takeControlsAway()
{
    togBttnAudio = togBttnVideo = {};
    vGrpUserControls = false;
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
        m_controls.audioVideoGlobalObj.text(u"audioStatus") == "audioUnMuted"_L1)
        openEchoAdvice();
}

void ControlBar::openEchoAdvice()
{
    if (m_echoAdviceGiven)
        return;
    m_echoAdvice = m_echoAdviceGiven = true;
    emit changed();
}

void ControlBar::okEchoAdvice()
{
    m_echoAdvice = false;
    emit changed();
}

void ControlBar::closeEchoAdvice()
{
    m_echoAdvice = m_echoAdviceGiven = false;
    emit changed();
}

void ControlBar::closeInfoMsgs()
{
    closeAttListComp();
    closeEchoAdvice();
    removeMsgStrip();
}

// The class that comes back is the same one: who has read the advice needn't read it again.
void ControlBar::connectionLost()
{
    const bool isAdviceRead = m_echoAdviceGiven && !m_echoAdvice;
    closeInfoMsgs();
    m_echoAdviceGiven = isAdviceRead;
}

void ControlBar::tapRaiseHand()
{
    m_controls.log(4400);
    if (!cbRaisehandTopBarBtn.enabled)
        return;
    cbRaisehandTopBarBtn.enabled = false;
    m_raiseHandAgain = m_services.platform.scheduler.after(10000ms, [this] { enableRaiseHand(); });
    showUserCtrlInfo(u"rhTeacher"_s, 2500ms);
    m_panels.raiseHandNotification->raiseHandToPresenter(QString::number(m_services.info.UserID),
                                                         m_services.info.UserName);
    emit changed();
}

void ControlBar::showOwnHand(const QString& attendeeId, bool raised)
{
    if (!sameId(attendeeId, m_services.info.UserID))
        return;
    cbRaisehandTopBarBtn.selected = raised;
    emit changed();
}

void ControlBar::enableRaiseHand()
{
    cbRaisehandTopBarBtn.enabled = true;
    emit changed();
}

QString ControlBar::numRaiseHands() const
{
    const int hands = m_services.info.isPresenter() ? m_panels.raiseHandNotification->raisedHands() : 0;
    return hands > 0 ? QString::number(hands) : QString();
}

void ControlBar::tapAttendees()
{
    m_controls.log(3219);
    m_panels.wbContainer->closeCallOut();
    if (areAttendeesShown()) {
        closeAttListComp();
        return;
    }
    if (!numRaiseHands().isEmpty())
        m_panels.attendeeListContainer->showRaiseHandView();
    m_panels.attendeeListContainer.showWindowBox();
    emit changed();
}

void ControlBar::closeAttListComp()
{
    m_panels.attendeeListContainer.hideWindowBox();
    emit changed();
}

void ControlBar::tapBeside()
{
    closeAttListComp();
    m_panels.wbContainer->closeCallOut();
    m_panels.wbContainer->closeToolPopUps();
}

BarControl ControlBar::imgMsgCount() const { return {m_layout.isWbMax, connected, m_chatOpenedHere}; }

QString ControlBar::lblMsgCnt() const
{
    return m_layout.chatMessageCount > 0 && !m_chatOpenedHere ? QString::number(m_layout.chatMessageCount)
                                                              : QString();
}

void ControlBar::tapMessages()
{
    m_controls.log(2106);
    if (m_chatOpenedHere) {
        m_panels.chatContainer.restoreWindow();
        return;
    }
    if (m_panels.objSSLayer->isOn() || m_panels.videoContainer.isMaximized()) {
        m_chatOpenedHere = true;
        m_panels.chatContainer.maximizeWindow();
        m_panels.chatContainer.selectToggle(true);
    } else {
        m_layout.chatMessageCount = 0;
        m_layout.isWbMax = false;
        if (m_panels.wbContainer.isMaximized())
            m_panels.wbContainer.restoreWindow();
    }
    m_layout.update();
}

void ControlBar::restoreChat()
{
    m_chatOpenedHere = false;
    m_layout.chatMessageCount = 0;
    emit changed();
}

BarControl ControlBar::wbIconMsg() const { return {m_layout.isChatMax, !m_panels.objSSLayer->isOn(), false}; }

void ControlBar::tapBoardActivity()
{
    m_controls.log(3312);
    m_layout.isChatMax = false;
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
    const GlobalInfo& info = m_services.info;
    if (info.isPresenter() && info.IsSessionOn && !info.getParmaClass())
        emit extensionWanted();
    else
        toggleTimer();
}

void ControlBar::toggleTimer()
{
    m_timerShown = !m_timerShown;
    m_hideTimer.cancel();
    emit changed();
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
    m_panels.mediaLayer->showMediaPlayer();
}

void ControlBar::scrnShLaunched_closeCompHandler()
{
    const bool presenter = m_services.info.isPresenter();
    if (m_panels.objSSLayer->isOn()) {
        emit screenShareStarted();
        closeAttListComp();
        removeMsgStrip();
        hideTimer();
        m_panels.wbContainer->closeCallOut();
        m_raiseHandAgain.cancel();
        cbRaisehandTopBarBtn = {!presenter, false, false};
    } else {
        cbRaisehandTopBarBtn = {!presenter, true, false};
        if (m_chatOpenedHere) // it was to lie over the screen, not over the class
            m_panels.chatContainer.restoreWindow();
        else if (m_panels.chatContainer.isMaximized())
            m_layout.isWbMax = false;
    }
    m_layout.update();
}
