#include "recording/share/sharedscreen.h"

#include "media/engine.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr auto patience = 8s; // with a server that doesn't answer

} // namespace

SharedScreen::SharedScreen(const Playback& playback, Connections& connections)
    : m_playback(playback), m_connections(connections)
{
    const auto goOn = [this] {
        if (m_shown && !m_player) // also when nobody waited for the server any longer
            createSSRecView();
    };
    m_connections.on<Connections::Opened>(m_life, goOn);
    m_connections.on<Connections::Renewed>(m_life, [this] {
        m_loadsAgain = true;
        if (m_hold) { // nothing comes for it any more
            const auto hold = m_playback.gate.hold(ReadinessGate::Share);
            show(m_now);
        }
    });
    m_connections.on<Connections::Lost>(m_life, [this] { removeSSObject(); });
    m_connections.on<Connections::ShareServer>(m_life, [this, goOn](const auto& server) {
        if (server.isOpen)
            goOn();
        else if (m_player && !m_player->isBuffering())
            m_loadsAgain = true; // a class that stands still keeps the picture
        else if (isShown())
            finish();
    });
    m_playback.gate.on<ReadinessGate::Changed>(m_life, [this] {
        if (m_player)
            m_player->follow(m_now - m_shown->begin, m_playback.gate.runs());
    });
}

void SharedScreen::open(const Tab& tab) { m_wanted = m_starts.of(m_playback.session, tab.index); }
void SharedScreen::apply(const EventRecord& record) { m_wanted.apply(record); }

void SharedScreen::show(Time now)
{
    m_now = now;
    if (m_wanted.share != m_shown || m_loadsAgain) {
        removeSSObject();
        m_shown = m_wanted.share;
        if (m_shown)
            createSSRecView();
    } else if (m_player)
        m_player->follow(now - m_shown->begin, m_playback.gate.runs());
}

void SharedScreen::createSSRecView()
{
    m_isOver = false;
    const bool playsFiles = m_playback.platform.device.osCode() != "android"_L1;
    const auto source = ShareSource::find(m_shown->path, m_playback.configuration, playsFiles);
    if (!source) {
        finish();
        return;
    }
    m_hold = m_playback.gate.hold(ReadinessGate::Share);
    if (source->server.isEmpty())
        play(m_playback.platform.media.filePlayer(), source->name);
    else if (auto player = m_connections.sharePlayer(source->server))
        play(std::move(player), source->name);
    else
        m_patience = m_playback.platform.scheduler.after(patience, [this] { finish(); });
    emit changed();
}

void SharedScreen::play(std::unique_ptr<media::Player> player, const QString& name)
{
    m_patience.cancel();
    m_player = std::make_unique<AudioVideoPlayer>(m_playback.platform.scheduler, std::move(player), name);
    m_player->videoDuration = m_shown->length;
    m_player->setVolume(0); // its sound is among the voices
    m_player->on<AudioVideoPlayer::BufferingStart>(m_life, [this] { buffering(); });
    m_player->on<AudioVideoPlayer::BufferingEnd>(m_life, [this] { buffering(); });
    // Nobody waits when it runs empty: as long as nothing changes on a screen nothing is recorded of it. If
    // it was the network, the share is late afterwards and catches up.
    using End = AudioVideoPlayer::VideoComplete;
    m_player->on<End>(m_life, [this](const End& end) {
        if (end.reason == End::Missing)
            finish();
        else
            finish(end.reason == End::NoRoom ? u"recShareNoRoom"_s : QString());
    });
    m_player->on<AudioVideoPlayer::PicturesUnseen>(m_life, [this] { finish(u"DVScrnUnsupport"_s); });
    m_player->on<AudioVideoPlayer::MouseData>(m_life, [this](const auto& mouse) {
        m_pointer = mouse.place;
        emit pointerMoved();
    });
    m_player->play(std::max(m_now - m_shown->begin, 0ms));
}

void SharedScreen::buffering()
{
    if (!m_player->isBuffering())
        m_hold.release();
    else if (!m_hold)
        m_hold = m_playback.gate.hold(ReadinessGate::Share);
    emit changed();
}

void SharedScreen::finish(const QString& problem)
{
    const auto share = m_shown;
    removeSSObject();
    m_shown = share;
    m_isOver = true;
    if (!problem.isEmpty() && m_playback.tell)
        m_playback.tell(Texts::bundle().text(problem));
}

void SharedScreen::removeSSObject()
{
    m_patience.cancel();
    m_player.reset();
    m_shown.reset();
    m_pointer.reset();
    m_isOver = m_loadsAgain = false;
    m_hold.release();
    emit changed();
    emit pointerMoved();
}

QString SharedScreen::describe() const
{
    return m_shown && !m_isOver ? u"%1 since %2"_s.arg(m_shown->path).arg(m_shown->begin.count()) : QString();
}

} // namespace recording
