#include "practice/server/streamrelay.h"

#include "rtmp/media.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

using rtmp::MediaMessage;
using rtmp::MediaView;

constexpr qsizetype mostChannels = 1000;
constexpr qint64 fullQueue = 1 << 20; // of a client that can't keep up: then it misses everything
constexpr qsizetype longestRecording = 64 << 20;

bool isKeyFrame(QByteArrayView video) { return !video.isEmpty() && quint8(video[0]) >> 4 == 1; }
bool isVideoSetup(QByteArrayView video)
{
    return video.size() > 1 && (video[0] & 0x0f) == 7 && video[1] == 0;
}
bool isAudioSetup(QByteArrayView audio)
{
    return audio.size() > 1 && quint8(audio[0]) >> 4 == 10 && audio[1] == 0;
}

} // namespace

bool StreamRelay::publish(Peer& peer, quint32 stream, const QString& name, rtmp::Stream::Publish mode)
{
    const End publisher{&peer, stream};
    const auto known = m_channels.find(name);
    if (known == m_channels.end() ? m_channels.size() >= mostChannels
                                  : known->publisher.peer && known->publisher != publisher) {
        peer.sendStatus(stream, u"error"_s, u"NetStream.Publish.BadName"_s, name + " is in use."_L1);
        return false;
    }
    close(peer, stream);
    auto& channel = m_channels[name];
    channel.publisher = publisher;
    peer.sendStreamBegin(stream, true);
    peer.sendStatus(stream, u"status"_s, u"NetStream.Publish.Start"_s, name + " is now published."_L1);
    if (mode != rtmp::Stream::Publish::Live)
        channel.recording.emplace();
    if (channel.recording)
        peer.sendStatus(stream, u"status"_s, u"NetStream.Record.Start"_s, name + " is being recorded."_L1);
    for (const Player& player : channel.players)
        player.end.peer->sendStatus(player.end.stream, u"status"_s, u"NetStream.Play.PublishNotify"_s, name);
    return true;
}

void StreamRelay::play(Peer& peer, quint32 stream, const QString& name, double start)
{
    const auto buffer = m_bufferLengths.extract(End{&peer, stream});
    close(peer, stream);
    if (!buffer.empty())
        m_bufferLengths.insert_or_assign(buffer.key(), buffer.mapped());
    if (start >= 0) {
        playRecorded(peer, stream, name);
        return;
    }
    if (!m_channels.contains(name) && m_channels.size() >= mostChannels) {
        peer.sendStatus(stream, u"error"_s, u"NetStream.Play.StreamNotFound"_s, name);
        return;
    }
    peer.sendStreamBegin(stream, true);
    peer.sendStatus(stream, u"status"_s, u"NetStream.Play.Reset"_s, name);
    peer.sendStatus(stream, u"status"_s, u"NetStream.Play.Start"_s, name);
    auto& channel = m_channels[name];
    channel.players.push_back({{&peer, stream}});
    for (const auto* first : {&channel.description, &channel.videoSetup, &channel.audioSetup}) {
        if (!first->payload.isEmpty())
            peer.sendMedia(stream, *first);
    }
}

void StreamRelay::playRecorded(Peer& peer, quint32 stream, const QString& name)
{
    const End end{&peer, stream};
    const auto play = std::make_shared<RecordedPlay>(m_scheduler, peer, stream, name, m_bufferLengths[end]);
    m_plays[end] = play;
    const bool isThere = m_recorded.fetch(name, [awaiting = std::weak_ptr(play)](const auto& recording) {
        if (const auto wanted = awaiting.lock())
            wanted->start(recording);
    });
    if (isThere)
        return;
    m_plays.erase(end);
    peer.sendStatus(stream, u"error"_s, u"NetStream.Play.StreamNotFound"_s, name);
}

void StreamRelay::take(Peer& peer, quint32 stream, const MediaView& message)
{
    const End publisher{&peer, stream};
    const auto channel = std::find_if(m_channels.begin(), m_channels.end(),
                                      [&](const Channel& each) { return each.publisher == publisher; });
    if (channel == m_channels.end())
        return;
    MediaView passed = message;
    if (passed.kind == MediaMessage::Data) {
        // Publishers ask the server to keep the description; players want it without the request.
        static const QByteArray request("\x02\x00\x0d@setDataFrame", 16);
        if (passed.payload.startsWith(request)) {
            passed.payload = passed.payload.sliced(request.size());
            channel->description = passed.copy();
        }
    } else if (passed.kind == MediaMessage::Video && isVideoSetup(passed.payload)) {
        channel->videoSetup = passed.copy();
    } else if (passed.kind == MediaMessage::Audio && isAudioSetup(passed.payload)) {
        channel->audioSetup = passed.copy();
    }
    if (channel->recording && channel->recordedBytes < longestRecording) {
        if (passed.kind == MediaMessage::Video && isKeyFrame(passed.payload) && !isVideoSetup(passed.payload))
            channel->lastKeyFrame = channel->recording->messages.size();
        channel->recordedBytes += passed.payload.size();
        channel->recording->messages.push_back(passed.copy());
    } else {
        channel->lastKeyFrame.reset();
    }
    for (Player& player : channel->players) {
        if (passed.kind == MediaMessage::Video && player.hasJustTurned)
            showAtOnce(player, *channel);
        deliver(player, passed);
    }
}

// All that belongs to the present picture, up to the one before the newest.
void StreamRelay::showAtOnce(Player& player, const Channel& channel) const
{
    if (!player.wantsVideo || player.paused || player.end.peer->unsent() > 0)
        return;
    player.hasJustTurned = false;
    if (!channel.lastKeyFrame || player.seesPicture || m_habits[Habit::picturesFromTheNextKeyFrame])
        return;
    const auto& messages = channel.recording->messages;
    for (size_t i = *channel.lastKeyFrame; i + 1 < messages.size(); ++i) {
        if (messages[i].kind == MediaMessage::Video)
            player.end.peer->sendLive(player.end.stream, messages[i]);
        player.seesPicture = true;
    }
}

// What was published lies ready under its name, with time stamps from 0.
void StreamRelay::keep(const QString& name, Channel& channel)
{
    auto recording = std::exchange(channel.recording, std::nullopt);
    if (!recording || recording->messages.empty())
        return;
    auto& messages = recording->messages;
    const quint32 first = messages.front().timestamp;
    for (MediaMessage& message : messages)
        message.timestamp -= first;
    recording->length = std::chrono::milliseconds(messages.back().timestamp);
    const bool hasVideo = std::any_of(messages.begin(), messages.end(),
                                      [](auto& each) { return each.kind == MediaMessage::Video; });
    const Record description{{u"duration"_s, double(messages.back().timestamp) / 1000},
                             {u"hasVideo"_s, hasVideo}};
    messages.insert(messages.begin(),
                    {MediaMessage::Data, 0, rtmp::writeData({u"onMetaData"_s, {description}})});
    m_recorded.keep(name, std::move(*recording));
}

void StreamRelay::deliver(Player& player, const MediaView& message) const
{
    const qint64 waiting = player.end.peer->unsent();
    const bool isFull = player.line.isFull(m_scheduler.now(), waiting);
    if (player.paused || waiting > fullQueue)
        return;
    if (message.kind == MediaMessage::Audio && !player.wantsAudio)
        return;
    if (message.kind == MediaMessage::Video && !isVideoSetup(message.payload)) {
        if (!player.wantsVideo || isFull)
            player.seesPicture = false;
        else if (isKeyFrame(message.payload))
            player.seesPicture = true;
        if (!player.seesPicture)
            return;
    }
    player.end.peer->sendLive(player.end.stream, message);
}

void StreamRelay::command(Peer& peer, quint32 stream, const QString& command, const ValueList& arguments)
{
    const End end{&peer, stream};
    if (command == "setBufferLength"_L1 && !arguments.empty())
        m_bufferLengths[end] = std::chrono::milliseconds(arguments.front().toInt());
    if (const auto play = m_plays.find(end); play != m_plays.end()) {
        play->second->command(command, arguments);
        return;
    }
    const bool on = !arguments.empty() && arguments.front().toFlag();
    for (Channel& channel : m_channels) {
        for (Player& player : channel.players) {
            if (player.end != end)
                continue;
            if (command == "receiveAudio"_L1)
                player.wantsAudio = on;
            else if (command == "receiveVideo"_L1) {
                // Many say so as soon as they play a stream: then they have just turned to it, too.
                player.hasJustTurned |= on && !player.wantsVideo;
                player.wantsVideo = on;
            } else if (command == "pause"_L1) {
                player.paused = on;
                player.seesPicture = false;
                peer.sendStatus(stream, u"status"_s,
                                on ? u"NetStream.Pause.Notify"_s : u"NetStream.Unpause.Notify"_s, {});
            }
        }
    }
}

void StreamRelay::close(Peer& peer, quint32 stream)
{
    endWhere([&](const End& end) { return end == End{&peer, stream}; });
}

void StreamRelay::forget(Peer& peer)
{
    endWhere([&](const End& end) { return end.peer == &peer; });
}

template <class Predicate>
void StreamRelay::endWhere(Predicate isOver)
{
    std::erase_if(m_plays, [&](const auto& play) { return isOver(play.first); });
    std::erase_if(m_bufferLengths, [&](const auto& length) { return isOver(length.first); });
    for (auto channel = m_channels.begin(); channel != m_channels.end();) {
        std::erase_if(channel->players, [&](const Player& player) { return isOver(player.end); });
        if (isOver(channel->publisher)) {
            for (Player& player : channel->players) {
                player.end.peer->sendStatus(player.end.stream, u"status"_s,
                                            u"NetStream.Play.UnpublishNotify"_s, channel.key());
                player.end.peer->sendStreamBegin(player.end.stream, false);
                player.seesPicture = false;
            }
            keep(channel.key(), *channel);
            *channel = Channel{{}, std::move(channel->players)};
        }
        const bool isEmpty = !channel->publisher.peer && channel->players.empty();
        channel = isEmpty ? m_channels.erase(channel) : std::next(channel);
    }
}

} // namespace practice
