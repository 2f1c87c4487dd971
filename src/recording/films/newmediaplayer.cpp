/*
 * Keeps the shared media player in step with the class. Records change only m_scene; show() then
 * loads the film if it is another one, corrects its place and starts or stops it. Once the user
 * has worked the controls, m_isUsersOwn keeps place and running state out of the class's hands,
 * until a record of the shared player comes or the class stops or goes on.
 */
#include "recording/films/newmediaplayer.h"

#include "rtmp/transport.h"
#include "shell/addresses.h"
#include "shell/pathutilty.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr double tolerance = 0.3;    // s, after a jump
constexpr double longestDrift = 1.5; // s; each correction has to be loaded, too
constexpr double lastMoment = 1;     // s; a film that is a little ahead has ended by then
constexpr Scheduler::Duration correctionPause = 3s;

} // namespace

NewMediaPlayer::NewMediaPlayer(const Playback& playback)
    : m_playback(playback), m_addresses(playback.platform.settings),
      m_player({playback.platform, Texts::bundle(), m_reports})
{
    m_player.setOSType(playback.platform.device.osCode());
    m_player.setHasWindowButtons(false);
    m_player.setShowVolSlider(false);
    m_player.setHasWritingControl(false);
    const Settings& settings = playback.platform.settings;
    // Stands in for both bases where the settings name none; findServers() may replace either
    // later.
    const QString usual = addresses::media(settings, u"defaultMedia"_s, u"/cfx/st/"_s);
    m_addresses.setOrganisation(settings.text(u"organisationMedia"_s, usual));
    m_addresses.setOperator(settings.text(u"operatorMedia"_s, usual));
    m_player.on<mediaplayer::events::MediaActionChange>(m_life, [this] { m_isUsersOwn = true; });
    m_player.on<mediaplayer::events::Seek>(m_life, [this] { m_isUsersOwn = true; });
    playback.gate.on<ReadinessGate::Changed>(m_life, [this] {
        const bool isWanted = m_playback.gate.isWanted();
        if (std::exchange(m_wasWanted, isWanted) != isWanted)
            m_isUsersOwn = false; // all stop and go on together
        follow();
    });
}

void NewMediaPlayer::apply(const EventRecord& record)
{
    const Time before = m_scene.since;
    m_scene.apply(record);
    // Gathers over several records, since more than one may come before the next show(). Any "mp"
    // record ends the user's own way, even one that moves nothing.
    m_isMoved |= before != m_scene.since;
    m_isUsersOwn &= record.kind() != u"mp";
}

void NewMediaPlayer::beginAnew()
{
    // Makes the next show() check the place with the narrow tolerance and without waiting for
    // correctionPause.
    m_isMoved = true;
    m_isUsersOwn = false;
}

void NewMediaPlayer::show(Time now)
{
    m_now = now;
    // While the servers are being looked up m_address stays empty, so each show() comes back here
    // until the film can be loaded.
    if (m_address != m_scene.address)
        load();
    keepInStep();
    follow();
    const std::pair shown(m_scene.isShown, m_scene.window);
    if (std::exchange(m_shown, shown) != shown)
        emit changed();
}

bool NewMediaPlayer::isStream() const { return !rtmp::Address::read(m_scene.address).host.isEmpty(); }

// The same document tells a class that is on. What it doesn't name is as the settings say.
void NewMediaPlayer::findServers()
{
    // show() may ask again before the reply is there; one request is enough.
    if (m_call.active())
        return;
    HttpRequest request;
    request.url = QUrl(PathUtilty(m_playback.platform.settings).strVCConfigXmlUrl());
    m_call = m_playback.platform.http.send(request, [this](const HttpReply& reply) {
        const auto document = reply.ok() ? XmlNode::read(reply.body) : std::nullopt;
        const XmlNode told = document.value_or(XmlNode()).child("api");
        if (const QString base = told.child("orgBucket").text().trimmed(); !base.isEmpty())
            m_addresses.setOrganisation(base);
        if (const QString base = told.child("tavloBucket").text().trimmed(); !base.isEmpty())
            m_addresses.setOperator(base);
        // Also after a failed reply: the film is then loaded with the bases from the settings
        // instead of asking again and again.
        m_hasServers = true;
        show(m_now);
    });
}

void NewMediaPlayer::load()
{
    // Emptied before anything else, so that the return to findServers() leaves a difference for
    // show() to find.
    if (!std::exchange(m_address, {}).isEmpty())
        m_player.closeMedia();
    // Only a plain file needs a base before its address. Streams name their host themselves, and
    // videos of type "yt" are loaded in a way of their own.
    const bool isFile = !m_scene.address.isEmpty() && m_scene.type != u"yt" && !isStream();
    if (isFile && !m_hasServers)
        return findServers();
    m_address = m_scene.address;
    // Makes followMute() send the mute again for the new film.
    m_isSilent = false;
    if (m_address.isEmpty())
        return;
    if (m_scene.type == u"yt") {
        m_player.loadYouTube(m_address, int(placeNow()), false, runs());
        return;
    }
    m_player.isPlaying = runs();
    m_player.playMedia(isFile ? m_addresses.of(m_address) : m_address, u"wp"_s, m_scene.label,
                       m_scene.subType);
    m_player.controlsHGp().setEnabled(true);
    // playMedia() is told no place, so keepInStep() has to bring the film to where the class is.
    m_isMoved = true;
}

// The player is asked how it stands, since it stops by itself at the end of a film.
void NewMediaPlayer::follow()
{
    if (m_address.isEmpty())
        return;
    // Comes before the check for the user's own way, so muting works then, too.
    followMute();
    const int total = m_player.getTotalTime();
    // Keeps a finished film from being started again: with 120 s in total and the class at 119.2 s
    // it counts as over. A total of 0 means that the length isn't known yet.
    const bool isOver = total > 0 && placeNow() + lastMoment >= total;
    const bool isRunning = !m_player.controls()->isPaused();
    if (m_isUsersOwn || runs() == isRunning || (isOver && !isRunning))
        return;
    isRunning ? m_player.pausePlayer() : m_player.startPlayer();
}

void NewMediaPlayer::followMute()
{
    const bool isSilent = m_isMuted || m_scene.isMuted;
    if (std::exchange(m_isSilent, isSilent) != isSilent)
        m_player.changeVolume(isSilent ? u"m"_s : u"um"_s);
}

// A film has a clock of its own, which starts late when there was something to load.
void NewMediaPlayer::keepInStep()
{
    if (m_address.isEmpty() || m_isUsersOwn)
        return;
    const auto now = m_playback.platform.scheduler.now();
    const int total = m_player.getTotalTime();
    const bool isOver = total > 0 && placeNow() >= total; // it goes back to its beginning then
    // Used up here, after the return above: a jump that comes before the film is there still
    // counts once it is.
    const bool isMoved = std::exchange(m_isMoved, false);
    // Small differences are left alone while the film stands, is over, is loading or was corrected
    // a moment ago. A jump overrules all of these.
    const bool mayDrift =
        !runs() || isOver || total == 0 || m_player.screen()->isBusy() || now - m_corrected < correctionPause;
    if (mayDrift && !isMoved)
        return;
    if (isOver)
        m_player.pausePlayer();
    const double place = isOver ? 0 : placeNow();
    // With the class at 42 s and the film at 41 s, it is moved after a jump (1 > 0.3) but
    // otherwise left to run (1 < 1.5).
    if (std::abs(place - m_player.elapsed()) > (isMoved ? tolerance : longestDrift)) {
        m_corrected = now;
        m_player.seekPlayer(place);
    }
}

void NewMediaPlayer::end()
{
    // The address is empty now, so show() closes the film through load().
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
    // The place is the class's, by the records, not the one the player has reached.
    return u"media %1 %2 at %3 ms%4"_s.arg(m_scene.address, m_scene.isPlaying ? u"plays"_s : u"stands"_s)
        .arg(m_scene.placeAt(m_now).count())
        .arg(m_scene.isMuted ? u", muted"_s : QString());
}

} // namespace recording
