#include "live/screenshare/screensharewindow.h"

#include "frame/litewindowbox.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/scontrolslayer.h"
#include "session/usagelog.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace {

constexpr QSizeF waitingSize{430, 140}; // of the small window before the first picture
constexpr auto patience = 10s;

} // namespace

ScreenShareWindow::ScreenShareWindow(const WindowContext& context, media::Engine& engine)
    : m_services(context.services), m_controls(context.controls), m_frame(*context.frame),
      m_records(m_services), m_receiver({m_services, m_controls, engine})
{
    m_frame.allowMaximize = false;
    m_frame.allowShadow = true;
    m_frame.loaderVisible = false;
    m_records.on<AdobeScreenSharing>(this, [this] { recordChanged(); });
    m_receiver.on<SsViewerInit>(this, [this] {
        if (!m_frame.isMaximized())
            m_frame.maximizeWindow();
    });
    m_receiver.onUnpublished = [this] { expectPicture(); };
    m_controls.on<session::RemoveOfflineUserInfo>(
        this, [this](const session::RemoveOfflineUserInfo& event) { left(event.user.value(u"userID")); });
    context.streaming.on<session::StreamingConcSuccess>(this, [this] {
        // By then all others know it.
        m_again = m_services.platform.scheduler.after(0ms, [this] { viewAgain(); });
    });
}

QUrl ScreenShareWindow::view() const { return QUrl(u"qrc:/Classroom/ScreenShare/ScreenShareView.qml"_s); }

void ScreenShareWindow::createFso()
{
    if (!m_records.objInfo())
        m_records.createFso();
}

void ScreenShareWindow::disconnectFso()
{
    m_records.reset();
    end();
}

void ScreenShareWindow::recordChanged()
{
    const ScreenShareFso::Info share = *m_records.objInfo();
    const bool isOwn = sameId(share.uID, m_services.info.UserID);
    if (share.status == "On"_L1 && !isOwn &&
        m_controls.participant(share.uID)) // nobody ends it for who has left
        begin(share);
    else if (share.status == "Off"_L1)
        end();
}

void ScreenShareWindow::begin(const ScreenShareFso::Info& share)
{
    const bool isPlayable = share.subState == "j"_L1;
    if (isPlayable || share.subState == "jl"_L1) {
        showNotice(false);
        open();
        if (isPlayable)
            m_receiver.view(share);
        expectPicture();
    } else if (share.subState == "l"_L1 && !m_isOpen) {
        m_controls.log(1737);
        showNotice(true);
    }
}

// The share came through a connection that was lost, or wasn't up yet.
void ScreenShareWindow::viewAgain()
{
    if (!m_isOpen)
        return;
    if (m_records.isSSRunning() && m_services.info.ssServerIndex == "2"_L1)
        m_receiver.view(*m_records.objInfo());
    expectPicture();
}

// Whoever shares may be back with a program that knows nothing of it, or gone without a word, and a screen
// that never comes would lie over the class for ever. The next record opens it again.
void ScreenShareWindow::expectPicture()
{
    m_givesUp = m_services.platform.scheduler.after(patience, [this, before = m_receiver.received()] {
        const GlobalInfo& info = m_services.info;
        const bool isLineMissing =
            info.ssServerIndex == "2"_L1 && !(info.SFMSConnection && info.SFMSConnection->isConnected());
        if (!isLineMissing && m_receiver.received() == before)
            end();
    });
}

void ScreenShareWindow::open()
{
    if (std::exchange(m_isOpen, true))
        return;
    m_controls.log(1736);
    m_frame.restoreCoordinates = {QPointF(), waitingSize};
    m_frame.showWindowBox();
    m_controls.log(1710, {QString::number(m_services.platform.scheduler.now().count())});
    emit changed();
    raise<AdobeScreenSharing>();
}

void ScreenShareWindow::end()
{
    showNotice(false);
    if (!std::exchange(m_isOpen, false))
        return;
    m_givesUp.cancel();
    m_receiver.closeSharing();
    m_frame.hideWindowBox();
    if (m_frame.isMaximized())
        m_frame.restoreWindow();
    emit changed();
    raise<AdobeScreenSharing>();
}

void ScreenShareWindow::showNotice(bool shown)
{
    if (std::exchange(m_isUnsupported, shown) == shown)
        return;
    m_frame.setShown(shown || m_isOpen);
    emit changed();
    raise<AdobeScreenSharing>();
}

// A sharer who leaves can't end his share himself.
void ScreenShareWindow::left(const Value& userId)
{
    const auto* const share = m_records.objInfo();
    if (!share || share->status != "On"_L1 || !sameId(share->uID, userId))
        return;
    const bool wasOpen = m_isOpen;
    end();
    if (wasOpen)
        m_records.updateFso(u"Off"_s);
}
