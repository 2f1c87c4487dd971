#include "live/screenshare/ssreceiver.h"

#include "session/controlslayer.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto bufferTime = 300ms;

// Beyond these the far end of a large screen is shown.
constexpr QPointF nearEnd{960, 560};

constexpr QSizeF arrow{15, 20};
constexpr auto ownLook = 10s;

// In one direction: where the pointer stands on the screen, and how far the view is scrolled for it.
double placeOf(double pointer, double window, double screen, double offset)
{
    return pointer + (screen < window ? (window - screen) / 2 : offset);
}
double scrolledFor(double at, double window, double screen, double nearEnd, double arrow,
                   double scrolledBefore)
{
    const double farEnd = std::max(0., screen - window);
    double scrolled = at > nearEnd ? farEnd : 0;
    if (at < scrolled || at + arrow > scrolled + window) // a window that shows neither end of that place
        scrolled = std::clamp(scrolledBefore, std::min(at + arrow - window, at), at);
    return std::clamp(scrolled, 0., farEnd);
}

} // namespace

SSReceiver::~SSReceiver() = default;

void SSReceiver::view(const ScreenShareFso::Info& share)
{
    const GlobalInfo& info = m_uses.services.info;
    m_player.reset();
    if (std::exchange(m_name, share.videoName) != share.videoName) { // another one begins at its own corner
        m_received = m_pointer = m_scrolled = {};
        m_scrolledByHand.reset();
        emit pointerMoved();
    }
    m_screen = {share.publisherWdth.toDouble(), share.publisherHt.toDouble()};
    m_hasPointer = share.videoName.contains("javaSS"_L1);
    const bool isShown = m_hasPointer || m_uses.services.platform.device.osCode() != "ios"_L1;
    m_notice = isShown ? QString() : m_uses.services.texts.text(u"DVSwitchScrn"_s);
    m_isBusy = isShown;
    if (const QString address = ownServer(share.videoName); !address.isEmpty())
        connectToServer(address);
    else if (info.SFMSConnection && info.SFMSConnection->isConnected())
        play(*info.SFMSConnection, share.videoName);
    emit changed();
}

// The server's key stands in the name of the stream.
QString SSReceiver::ownServer(const QString& streamName) const
{
    const GlobalInfo& info = m_uses.services.info;
    const bool isElsewhere = info.ssServerIndex != "2"_L1;
    return isElsewhere ? info.dicServerInfo.record(streamName.section(u'_', 1, 1)).text(u"wip") : QString();
}

void SSReceiver::connectToServer(const QString& address)
{
    if (m_server && m_server->isConnected()) {
        play(*m_server, m_name);
        return;
    }
    m_server = m_uses.services.platform.connections();
    m_server->onStatus = [this](const rtmp::Status& status) { hearServer(status); };
    const QString port = m_uses.services.user.objUserExtraInfo.text(u"userPortNum", u"1935"_s);
    const QString protocol = port == "1935"_L1 ? u"rtmp"_s : u"rtmpt"_s;
    // Where the class came through a tunnel at port 1935 this address is wrong: then another way is found.
    m_server->connect({u"%1://%2:%3/live"_s.arg(protocol, address, port), u"rtmp://%1/live"_s.arg(address)},
                      {});
}

void SSReceiver::hearServer(const rtmp::Status& status)
{
    if (status.kind == rtmp::Status::Connected) {
        play(*m_server, m_name);
        emit changed();
    } else if (status.kind == rtmp::Status::Rejected) {
        m_uses.controls.log(1731);
    } else if (status.kind == rtmp::Status::Failed) {
        m_uses.controls.log(1732);
        m_uses.services.alert.show(m_uses.services.texts.text(u"NetconnectionFailed"_s));
    }
}

void SSReceiver::play(rtmp::Connection& connection, const QString& streamName)
{
    if (streamName.isEmpty())
        return;
    m_player = m_uses.engine.player(connection.stream());
    m_player->onData = [this](const QString& handler, const ValueList& arguments) {
        if (handler == "onMouseData"_L1 && !arguments.empty())
            movePointer(arguments.front().toRecord());
    };
    m_player->onReport = [this](media::Report report) {
        if (report == media::Report::Unpublished)
            onUnpublished();
        else if (report == media::Report::Unseen)
            onUnseen();
    };
    connect(&m_player->picture(), &media::Picture::changed, this, [this] {
        if (m_player->picture().image().isNull())
            return;
        seen();
        onPicture();
    });
    m_player->setBufferTime(bufferTime);
    m_player->receiveAudio(false);
    m_player->play(streamName, true);
    m_uses.controls.log(1738);
    raise<SsViewerInit>();
}

void SSReceiver::seen()
{
    if (std::exchange(m_isBusy, false))
        emit changed();
}

void SSReceiver::movePointer(const Record& place)
{
    seen();
    const QPointF received(place.number(u"mouseX"), place.number(u"mouseY"));
    if (received == m_received)
        return;
    m_received = received;
    placePointer();
    if (!isLeftAlone())
        m_scrolledByHand.reset();
    follow();
}

void SSReceiver::resize(qreal width, qreal height, qreal pixelRatio)
{
    m_window = {width, height};
    m_pixelRatio = std::max(pixelRatio, 1.0);
    emit changed();
    placePointer();
    follow();
}

// As large as it fits into the window, but no pixel of his is smaller than one of the display, nor larger
// than one of the window.
double SSReceiver::scale() const
{
    if (m_screen.isEmpty())
        return 1;
    const double whole = std::min(m_window.width() / m_screen.width(), m_window.height() / m_screen.height());
    return std::clamp(whole, 1 / m_pixelRatio, 1.0);
}

void SSReceiver::placePointer()
{
    const QPointF place = m_received * scale();
    m_pointer = {placeOf(place.x(), m_window.width(), screen().width(), 3),
                 placeOf(place.y(), m_window.height(), screen().height(), 0)};
}

void SSReceiver::follow()
{
    if (m_scrolledByHand) { // as far as the screen goes
        const QSizeF farEnd = (screen() - m_window).expandedTo({0, 0});
        m_scrolled = {std::min(m_scrolled.x(), farEnd.width()), std::min(m_scrolled.y(), farEnd.height())};
    } else {
        const QPointF near = nearEnd * scale();
        m_scrolled = {scrolledFor(m_pointer.x(), m_window.width(), screen().width(), near.x(), arrow.width(),
                                  m_scrolled.x()),
                      scrolledFor(m_pointer.y(), m_window.height(), screen().height(), near.y(),
                                  arrow.height(), m_scrolled.y())};
    }
    emit pointerMoved();
}

void SSReceiver::scrollByHand(qreal x, qreal y)
{
    m_scrolled = {x, y};
    m_scrolledByHand = m_uses.services.platform.scheduler.now();
}

bool SSReceiver::isLeftAlone() const
{
    return m_scrolledByHand && (m_uses.services.platform.scheduler.now() - *m_scrolledByHand < ownLook ||
                                QRectF(m_scrolled, m_window).contains(QRectF(m_pointer, arrow)));
}

void SSReceiver::closeSharing()
{
    m_player.reset();
    m_server.reset();
    m_isBusy = false;
    m_notice.clear();
    m_uses.controls.log(1739);
    emit changed();
    raise<SharingStopped>();
}
