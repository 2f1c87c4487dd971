#include "classroom/inclassnotices.h"

#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

InClassNotices::InClassNotices(const SessionServices& services, ControlsLayer& controls,
                               VirtualClassContainer& container, ControlBar& bar)
    : m_services(services), m_controls(controls), m_container(container), m_bar(bar)
{
    controls.on<session::BlockedByPresenter>(this, [this] { blockedByPresenterHandler(); });
    controls.on<session::UnBlockedByPresenter>(this, [this] { unBlockedByPresenterHandler(); });
    controls.on<session::LowBandwidthAlert>(this, [this] { showMessage(); });
    controls.on<session::ControlTakeBack>(this, [this] { closeCPAlrt(); });
}

// The server repeats with every rejoin whether this user is blocked. That is no news.
void InClassNotices::blockedByPresenterHandler()
{
    m_bar.takeControlsAway();
    m_bar.closeInfoMsgs();
    closeCPAlrt();
    m_container.blockedByPresenter();
    m_bar.isVCCompsLoaded = true;
    if (!std::exchange(m_services.info.isDisConnSilently, false) && m_classroomShown &&
        !m_services.info.isPresenter())
        m_bar.showUserCtrlInfo(u"DVBlockedByPres"_s, 3000ms);
}

void InClassNotices::unBlockedByPresenterHandler()
{
    m_bar.giveControlsBack();
    m_container.unblockedByPresenter();
    if (std::exchange(m_services.info.isDisConnSilently, false))
        return;
    if (m_classroomShown || m_bar.isVCCompsLoaded) {
        if (!m_services.info.isPresenter())
            m_bar.showUserCtrlInfo(u"DVUnblockedByPres"_s, 2500ms);
        m_bar.isVCCompsLoaded = false;
    }
}

void InClassNotices::showMessage()
{
    if (m_container.panels.videoContainer->numAllVideos() == 0 || m_controls.alertType == 1)
        return;
    m_alert = Neutral;
    if (m_controls.isUserVideoPublisher() && m_controls.isOneOnOneSession())
        m_alert = m_controls.isDegradeDueToRec ? DegradeDueToRec : DegradeDueToPub;
    emit changed();
}

void InClassNotices::stopVideo()
{
    if (!m_services.info.FMSConnection)
        return;
    if (m_controls.audioVideoGlobalObj.sends(Medium::Picture))
        m_container.panels.pbCom->playPauseVideo();
    closeCPAlrt();
}

void InClassNotices::closeCPAlrt()
{
    m_alert = Closed;
    emit changed();
}
