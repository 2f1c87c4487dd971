#include "live/screenshare/screensharewindow.h"

#include "frame/litewindowbox.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/participants.h"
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
        if (!m_isAside)
            fill();
    });
    m_receiver.onUnpublished = [this] { expectPicture(); };
    m_receiver.onPicture = [this] {
        m_stepsAside.cancel();
        if (!m_isAside)
            return;
        stepAside(false);
        showNotice(false);
        fill();
    };
    m_receiver.onUnseen = [this] {
        stepAside(true);
        showNotice(true);
    };
    // Who leaves can't end his share himself, and everybody else sees it.
    m_controls.on<session::RemoveOfflineUserInfo>(this, [this](const session::RemoveOfflineUserInfo& event) {
        if (!isSharer(event.user.value(u"userID")))
            return;
        const bool wasOpen = m_isOpen;
        end();
        if (wasOpen)
            m_records.updateFso(u"Off"_s);
    });
    // A pupil may have shared his screen only because he held the pen. Whoever comes later learns from the
    // presenter that this is over.
    m_controls.on<session::WritingTaken>(this, [this](const session::WritingTaken& event) {
        if (!isSharer(event.userID))
            return;
        end();
        if (m_services.info.isPresenter())
            m_records.updateFso(u"Off"_s);
    });
    context.streaming.on<session::StreamingConcSuccess>(this, [this] {
        // By then all others know it.
        m_again = m_services.platform.scheduler.after(0ms, [this] { viewAgain(); });
    });
}

QUrl ScreenShareWindow::view() const { return QUrl(u"qrc:/Classroom/ScreenShare/ScreenShareView.qml"_s); }

QUrl ScreenShareWindow::titleView() const
{
    return QUrl(u"qrc:/Classroom/ScreenShare/ScreenShareTitle.qml"_s);
}

std::optional<double> ScreenShareWindow::openedAt() const { return m_records.begunAt(); }

void ScreenShareWindow::classBegan()
{
    if (m_records.objInfo())
        return;
    connect(m_controls.participantColl.get(), &RecordList::rowsInserted, this,
            &ScreenShareWindow::somebodyCame, Qt::UniqueConnection);
    m_records.createFso();
}

void ScreenShareWindow::connectionLost()
{
    m_records.reset();
    end();
}

void ScreenShareWindow::recordChanged()
{
    const ScreenShareFso::Info share = *m_records.objInfo();
    if (mayBeSeen(share))
        begin(share);
    else if (share.status == "Off"_L1)
        end();
}

// Nobody ends it for a sharer who left while nobody was there.
bool ScreenShareWindow::mayBeSeen(const ScreenShareFso::Info& share) const
{
    const auto sharer = m_controls.participant(share.uID);
    return share.status == "On"_L1 && !sameId(share.uID, m_services.info.UserID) && sharer &&
           !isBlocked(*sharer);
}

// After a loss of the server the sharer may be back later than this user, and go on, or know nothing of it
// any more: the first picture tells.
void ScreenShareWindow::somebodyCame()
{
    const auto* const share = m_records.objInfo();
    if (m_isOpen || !m_records.isSSRunning() || !mayBeSeen(*share))
        return;
    m_isOpen = m_isAside = true;
    m_receiver.view(*share);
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
    if (m_records.isSSRunning() && !m_receiver.hasOwnServer(*m_records.objInfo()))
        m_receiver.view(*m_records.objInfo());
    expectPicture();
}

// Whoever shares may be back with a program that knows nothing of it, or his line may have stalled. A screen
// that doesn't come would lie over the class: it steps aside, and is back with its first picture.
void ScreenShareWindow::expectPicture()
{
    m_stepsAside = m_services.platform.scheduler.after(patience, [this] { stepAside(true); });
}

void ScreenShareWindow::stepAside(bool aside)
{
    if (!m_isOpen || std::exchange(m_isAside, aside) == aside)
        return;
    m_frame.setShown(!aside);
    if (aside && m_frame.isMaximized())
        m_frame.restoreWindow();
    emit changed();
    raise<AdobeScreenSharing>();
}

void ScreenShareWindow::fill()
{
    if (!m_frame.isMaximized())
        m_frame.maximizeWindow();
}

void ScreenShareWindow::open()
{
    if (std::exchange(m_isOpen, true)) {
        stepAside(false);
        return;
    }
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
    m_isAside = false;
    m_stepsAside.cancel();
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

bool ScreenShareWindow::isSharer(const Value& userId) const
{
    const auto* const share = m_records.objInfo();
    return share && share->status == "On"_L1 && sameId(share->uID, userId);
}

bool ScreenShareWindow::canPutAway() const { return m_services.info.isPresenter(); }

void ScreenShareWindow::putAway()
{
    end();
    m_records.updateFso(u"Off"_s);
}
