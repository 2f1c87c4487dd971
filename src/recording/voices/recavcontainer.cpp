#include "recording/voices/recavcontainer.h"

#include "recording/voices/tilelayout.h"

#include <algorithm>
#include <numeric>

namespace recording {

namespace {

constexpr auto lastMoment = 1s;

}

RecAVContainer::RecAVContainer(const Playback& playback, Connections& connections)
    : m_playback(playback), m_connections(connections)
{
    m_playback.gate.on<ReadinessGate::Changed>(m_life, [this] { follow(m_now); });
}

void RecAVContainer::showVideos(const std::vector<const RecordedStream*>& streams, Time now)
{
    QStringList gone; // also whoever isn't on yet, but was: his old picture says nothing
    for (const auto& tile : m_tiles) {
        const bool isListed = std::find(streams.begin(), streams.end(), &tile->stream) != streams.end();
        if (!isListed || (isOn(*tile) && tile->stream.stTime > now))
            gone.append(tile->name());
    }
    m_now = now; // whoever begins to load stops the clock, and all follow at once
    for (const QString& name : std::as_const(gone))
        RecAVContainerRemoveVideo(name);
    for (const RecordedStream* each : streams) {
        if (!find(each->vidName) && !m_ended.contains(each->vidName))
            add(*each);
    }
    follow(now);
    lay();
    buffering(); // of those who are on from now
}

void RecAVContainer::add(const RecordedStream& stream)
{
    auto player = m_connections.player();
    if (!player)
        return;
    const auto behind = std::find_if(m_tiles.begin(), m_tiles.end(),
                                     [&](auto& tile) { return tile->stream.place > stream.place; });
    StreamTile& tile = **m_tiles.insert(
        behind, std::make_unique<StreamTile>(stream, m_playback.platform.scheduler, std::move(player)));
    listen(tile);
    tile.player.setVolume(m_isMuted ? 0 : 1);
    tile.player.line = line();
    tile.player.play(std::max(m_now - stream.stTime, Time(0)));
}

AudioVideoPlayer::Line RecAVContainer::line()
{
    const auto received = [this] {
        return std::accumulate(m_tiles.begin(), m_tiles.end(), quint64(0),
                               [](quint64 sum, auto& each) { return sum + each->player.received(); });
    };
    const auto isBusy = [this] {
        return std::any_of(m_tiles.begin(), m_tiles.end(),
                           [](auto& each) { return each->player.isFilling(); });
    };
    return {received, isBusy, [this] { return m_connections.doubt(); }};
}

void RecAVContainer::listen(StreamTile& tile)
{
    AudioVideoPlayer& player = tile.player;
    player.on<AudioVideoPlayer::BufferingStart>(m_life, [this] { buffering(); });
    player.on<AudioVideoPlayer::BufferingEnd>(m_life, [this] { buffering(); });
    player.on<AudioVideoPlayer::BufferEmpty>(m_life, [this, &tile] { starve(tile); });
    player.on<AudioVideoPlayer::VideoComplete>(m_life, [this, &tile] { complete(tile); });
}

// While others still have something to play and this one gets nothing it isn't the network: he was silent
// then.
void RecAVContainer::starve(StreamTile& tile)
{
    if (tile.player.isFed() ||
        std::none_of(m_tiles.begin(), m_tiles.end(), [](auto& each) { return each->player.hasReserve(); }))
        tile.player.beginBuffering();
}

// A stream may end a moment before its time in the list. Until then its last picture stays, as after a jump.
// One that ends much earlier would only hold the class up again whenever somebody else comes or goes.
void RecAVContainer::complete(const StreamTile& tile)
{
    if (tile.stream.etTime <= m_now + lastMoment) {
        buffering();
        return;
    }
    m_ended.insert(tile.name());
    RecAVContainerRemoveVideo(QString(tile.name()));
}

bool RecAVContainer::forgetWhoEnded() { return !std::exchange(m_ended, {}).isEmpty(); }

void RecAVContainer::buffering()
{
    if (!isBuffering())
        m_hold.release();
    else if (!m_hold)
        m_hold = m_playback.gate.hold(ReadinessGate::Speakers);
}

void RecAVContainer::follow(Time now)
{
    m_now = now;
    for (const auto& tile : m_tiles) {
        if (isOn(*tile))
            tile->player.follow(now - tile->stream.stTime, m_playback.gate.runs());
    }
}

void RecAVContainer::RecAVContainerRemoveVideo(const QString& name)
{
    const auto found =
        std::find_if(m_tiles.begin(), m_tiles.end(), [&](auto& tile) { return tile->name() == name; });
    if (found == m_tiles.end())
        return;
    const auto tile = std::move(*found); // until no view shows it
    m_tiles.erase(found);
    m_maxView.removeVideo(name);
    lay();
    buffering();
}

void RecAVContainer::RecAVContainerRemoveAllVideos()
{
    const auto tiles = std::exchange(m_tiles, {});
    m_ended.clear();
    m_maxView.RemoveAllMaxVideos();
    lay();
    buffering();
}

void RecAVContainer::muteUnmuteVideos(bool muted)
{
    m_isMuted = muted;
    for (const auto& tile : m_tiles)
        tile->player.setVolume(muted ? 0 : 1);
}

bool RecAVContainer::isBuffering() const
{
    return std::any_of(m_tiles.begin(), m_tiles.end(),
                       [this](auto& tile) { return isOn(*tile) && tile->player.isBuffering(); });
}

std::optional<Time> RecAVContainer::timeValue() const
{
    const StreamTile* longest = nullptr;
    for (const auto& tile : m_tiles) {
        if (tile->player.isRunning() && (!longest || tile->stream.duration > longest->stream.duration))
            longest = tile.get();
    }
    return longest ? std::optional(longest->time()) : std::nullopt;
}

QStringList RecAVContainer::names() const
{
    QStringList names;
    for (const auto& tile : m_tiles) {
        if (isOn(*tile))
            names.append(tile->name());
    }
    return names;
}

StreamTile* RecAVContainer::find(const QString& name) const
{
    const auto found =
        std::find_if(m_tiles.begin(), m_tiles.end(), [&](auto& tile) { return tile->name() == name; });
    return found == m_tiles.end() ? nullptr : found->get();
}

QList<QObject*> RecAVContainer::cameras() const
{
    QList<QObject*> cameras;
    for (const auto& tile : m_tiles) {
        if (isOn(*tile) && !tile->stream.isAudioOnly())
            cameras.append(tile.get());
    }
    return cameras;
}

QStringList RecAVContainer::voices() const
{
    QStringList voices;
    for (const auto& tile : m_tiles) {
        if (isOn(*tile) && tile->stream.isAudioOnly())
            voices.append(tile->userName());
    }
    return voices;
}

void RecAVContainer::userResizeContainer(qreal width, qreal height)
{
    m_size = {width, height};
    lay();
}

void RecAVContainer::clickOperation(const QString& name)
{
    m_isMaxState = true;
    lay(); // now all have their places, which two of them change
    m_maxView.setBigVideo(name);
    lay();
}

void RecAVContainer::createRestoredView()
{
    m_isMaxState = false;
    m_maxView.RemoveAllMaxVideos();
    lay();
}

void RecAVContainer::lay()
{
    const auto cameras = this->cameras();
    const auto places = tileLayout(int(cameras.size()), m_size, m_playback.session.isWide);
    for (const QObject* camera : cameras) {
        const QString& name = static_cast<const StreamTile*>(camera)->name();
        if (m_isMaxState && !m_maxView.holds(name))
            m_maxView.addVideo(name);
    }
    for (int i = 0; i < cameras.size(); ++i) {
        auto& tile = static_cast<StreamTile&>(*cameras[i]);
        if (!m_isMaxState)
            tile.setPlace(places[size_t(i)]);
        else if (tile.name() == m_maxView.bigVideoId())
            tile.setPlace(bigTile(m_size, !m_maxView.strip().isEmpty()));
        else
            tile.setPlace(stripTile(int(m_maxView.strip().indexOf(tile.name())), m_size));
    }
    emit changed();
}

} // namespace recording
