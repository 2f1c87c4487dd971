#include "recording/films/newmediaplayer.h"

#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr int tolerance = 1;                        // s; the player counts in whole ones
constexpr Scheduler::Duration correctionPause = 3s; // a jump takes its time to be loaded

int wholeSeconds(Time time) { return int(time.count() / 1000); }

} // namespace

NewMediaPlayer::NewMediaPlayer(const Playback& playback)
    : m_playback(playback), m_addresses(playback.platform.settings),
      m_player({playback.platform, Texts::bundle(), m_reports})
{
    m_player.setOSType(playback.platform.device.osCode());
    m_player.setHasWindowButtons(false);
    m_player.setShowVolSlider(false);
    m_player.setHasWritingControl(false);
    playback.gate.on<ReadinessGate::Changed>(m_life, [this] { follow(); });
}

void NewMediaPlayer::show(Time now)
{
    m_now = now;
    if (m_address != m_scene.address)
        load();
    else if (m_since != m_scene.since && !m_address.isEmpty())
        m_player.seekPlayer(wholeSeconds(m_scene.placeAt(now)));
    m_since = m_scene.since;
    follow();
    keepInStep();
    const std::pair shown(m_scene.isShown, m_scene.window);
    if (std::exchange(m_shown, shown) != shown)
        emit changed();
}

void NewMediaPlayer::load()
{
    m_address = m_scene.address;
    m_player.closeMedia();
    m_isSilent = false;
    if (m_address.isEmpty())
        return;
    m_runs = runs();
    m_corrected = m_playback.platform.scheduler.now();
    const int place = wholeSeconds(m_scene.placeAt(m_now));
    if (m_scene.type == u"yt") {
        m_player.loadYouTube(m_address, place, false, m_runs);
        return;
    }
    m_player.seekValue = place;
    m_player.isPlaying = m_runs;
    m_player.playMedia(m_address.contains(u"rtmp://"_s) ? m_address : m_addresses.of(m_address), u"wp"_s,
                       m_scene.label, m_scene.subType);
}

void NewMediaPlayer::follow()
{
    if (m_address.isEmpty())
        return;
    if (const bool now = runs(); std::exchange(m_runs, now) != now)
        now ? m_player.startPlayer() : m_player.pausePlayer();
    const bool isSilent = m_isMuted || m_scene.isMuted;
    if (std::exchange(m_isSilent, isSilent) != isSilent)
        m_player.changeVolume(isSilent ? u"m"_s : u"um"_s);
}

// It has a clock of its own, which starts late when there was something to load.
void NewMediaPlayer::keepInStep()
{
    const auto now = m_playback.platform.scheduler.now();
    const int wanted = wholeSeconds(m_scene.placeAt(m_now));
    const int total = m_player.getTotalTime();
    if (!m_runs || m_player.screen()->isBusy() || total == 0 || wanted >= total ||
        now - m_corrected < correctionPause)
        return;
    if (std::abs(wanted - m_player.getElapsedTime()) > tolerance) {
        m_corrected = now;
        m_player.seekPlayer(wanted);
    }
}

void NewMediaPlayer::end()
{
    m_scene = {};
    show(m_now);
}

void NewMediaPlayer::setMuted(bool muted)
{
    m_isMuted = muted;
    follow();
}

QString NewMediaPlayer::describe() const
{
    if (m_scene.address.isEmpty())
        return u"no media"_s;
    return u"media %1 %2 at %3 ms%4"_s.arg(m_scene.address, m_scene.isPlaying ? u"plays"_s : u"stands"_s)
        .arg(m_scene.placeAt(m_now).count())
        .arg(m_scene.isMuted ? u", muted"_s : QString());
}

} // namespace recording
