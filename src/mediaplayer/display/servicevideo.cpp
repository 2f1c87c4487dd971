#include "mediaplayer/display/servicevideo.h"

#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/mediascreen.h"
#include "mediaplayer/display/playbackcontrols.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {
constexpr auto untilMute = 2s;         // a player that has just begun would unmute itself
constexpr double lastMoments = 1;      // in which the service pauses by itself
const QString isBeingSought = u"-2"_s; // no state of the player: the next one is told in any case
} // namespace

ServiceVideo::ServiceVideo(const Stage& stage, const YTPlayer::Uses& uses) : Medium(stage, {}), m_player(uses)
{
    m_player.on<YtPlayerReady>(m_life, [this] {
        m_isReady = true;
        m_player.changePlayerSize(m_stage.screen.area());
        start();
        setMuted(m_stage.controls.isMuted());
    });
    m_player.on<YtPlayerProgress>(m_life, [this] { follow(); });
    m_player.on<YtPlayerStateChange>(m_life, [this] { hearState(); });
    m_player.on<YtPlayerClick>(m_life, [this] { m_stage.screen.toggleBars(); });
    m_player.on<YtPlayerError>(m_life, [this] {
        m_stage.screen.setTitle({}); // it was the link
        m_stage.screen.showError(m_player.strErrMsg);
    });
    m_area = QObject::connect(&stage.screen, &MediaScreen::areaChanged,
                              [this] { m_player.changePlayerSize(m_stage.screen.area()); });
    m_player.init();
}

ServiceVideo::~ServiceVideo()
{
    QObject::disconnect(m_area);
    m_player.clearVideo();
}

void ServiceVideo::load(const QString& link, const Start& start)
{
    m_name = {link, link, u"yt"_s, u"yt"_s};
    m_start = start;
    m_total = start.total;
    begin(start.second);
    m_stage.controls.setPaused(!start.isPlaying);
    if (m_isReady)
        this->start();
}

void ServiceVideo::start()
{
    m_player.loadNewVideo(m_name.link, m_start.second);
    if (m_start.total > 0) {
        m_stage.controls.setTotalTime(PlaybackControls::timeText(m_start.total));
        m_stage.controls.setCurrentTime(PlaybackControls::timeText(m_start.second));
        m_stage.controls.setPlace(m_start.second, m_start.total);
    }
    if (m_stage.controls.isPaused())
        m_player.pauseVideo();
}

void ServiceVideo::setMuted(bool muted)
{
    m_mute.cancel();
    if (muted)
        m_mute = m_stage.scheduler.after(untilMute, [this] { m_player.mute(); });
    else
        m_player.unMute();
}

bool ServiceVideo::seekByUser(int second)
{
    if (m_player.getYTState == "0"_L1)
        return false;
    m_player.pauseVideo();
    m_player.getYTState = isBeingSought;
    return Medium::seekByUser(second);
}

void ServiceVideo::follow()
{
    if (!m_isFollowed)
        return;
    const double start = m_player.getVideoFileStartBytes;
    const double second = m_player.getCurrentTime;
    m_total = m_start.total > 0 ? m_start.total : int(m_player.getVidDuration);
    m_stage.controls.setTotalTime(PlaybackControls::timeText(m_total));
    m_stage.controls.setCurrentTime(PlaybackControls::timeText(second));
    m_stage.controls.setBuffered((m_player.getVideoFileBytesLoaded + start) /
                                 (start + m_player.getVideoFileTotalBytes) * 100);
    m_stage.controls.setPlace(second, m_player.getVidDuration);
    moveTo(int(second));
}

// A pause that nobody here has ordered is undone.
void ServiceVideo::hearState()
{
    if (m_player.getYTState == "0"_L1)
        end();
    else if (m_player.getYTState == "2"_L1 && !m_stage.controls.isPaused() &&
             m_player.getVidDuration - m_player.getCurrentTime > lastMoments)
        m_player.playVideo();
}

void ServiceVideo::end()
{
    m_stage.controls.setPlace(0, 1);
    m_stage.controls.setBuffered(0);
    m_stage.controls.setCurrentTime(PlaybackControls::timeText(0));
    m_stage.controls.setPaused(true);
    m_player.seekVideo(0);
    m_player.pauseVideo();
    begin(0);
    m_stage.reports.videoEndHandler(m_name.link, m_name.label, m_name.kind);
}

} // namespace mediaplayer
