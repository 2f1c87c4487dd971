/*
 * Stores recordings by name and plays them to clients over a streaming connection. RecordedStreams
 * makes a recording when it is first wanted and shares it by pointer, so a play keeps its
 * recording even if the store drops it. RecordedPlay takes commands at once but sends nothing
 * until start() brings the recording; from then on a timer sends messages ahead of the clock until
 * the last one is out. Messages are expected in the order of their timestamps.
 */
#include "practice/server/recordedstreams.h"

#include "media/payload.h"
#include "rtmp/media.h"

#include <algorithm>
#include <numeric>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

using rtmp::MediaMessage;
using std::chrono::milliseconds;

constexpr auto tick = 100ms;
constexpr auto reordered = 300ms; // pictures that a decoder wants before it shows an earlier one
constexpr auto reserve = 1s;      // beyond the buffer, for the way
// In bytes: 262144 waiting to go out make a play skip its turn.
constexpr qint64 fullLine = 256 << 10;
constexpr qsizetype mostKept = 256 << 20; // of what people in class have said and shown

milliseconds timeOf(const MediaMessage& message) { return milliseconds(message.timestamp); }

// Whoever begins with it has a whole picture at once.
bool isKeyFrame(const MediaMessage& message)
{
    if (message.kind != MediaMessage::Video)
        return false;
    const auto payload = media::VideoPayload::read(message.payload);
    // A setup packet can be marked as key as well, but it shows nothing, so the part is checked
    // too.
    return payload && payload->isKey && payload->part == media::VideoPayload::Picture;
}

// What a decoder needs before anything else.
bool isSetup(const MediaMessage& message)
{
    if (message.kind == MediaMessage::Data)
        return false;
    if (message.kind == MediaMessage::Audio) {
        const auto payload = media::SoundPayload::read(message.payload);
        return payload && payload->isSetup;
    }
    const auto payload = media::VideoPayload::read(message.payload);
    return payload && payload->part == media::VideoPayload::Setup;
}

} // namespace

// The maker isn't run here. find() or fetch() runs it on the first request and keeps the result
// for later ones.
void RecordedStreams::add(const QString& name, Maker maker)
{
    m_entries.insert(plain(name), {std::move(maker), nullptr, {}});
}

void RecordedStreams::add(const QString& name, Recording recording)
{
    m_entries.insert(plain(name), {{}, std::make_shared<const Recording>(std::move(recording)), {}});
}

void RecordedStreams::keep(const QString& name, Recording recording)
{
    const auto sizeOf = [](const Recording& each) {
        return std::accumulate(each.messages.begin(), each.messages.end(), qsizetype(0),
                               [](qsizetype sum, auto& message) { return sum + message.payload.size(); });
    };
    m_kept.append(plain(name));
    m_keptBytes += sizeOf(recording);
    add(name, std::move(recording));
    // Drops the oldest kept recordings until at most 256 MiB remain: with 200 MiB there and 100
    // more coming, the 200 go. A recording that is larger than the limit by itself doesn't stay
    // either. Streams from add() are not in m_kept and don't count.
    while (m_keptBytes > mostKept) {
        const auto oldest = m_entries.take(m_kept.takeFirst());
        if (oldest.recording)
            m_keptBytes -= sizeOf(*oldest.recording);
    }
}

// Gives all spellings of a stream one key: "mp4:film.mp4" and "film.flv" both become "film". Every
// access to m_entries and m_lost has to go through it.
QString RecordedStreams::plain(const QString& name)
{
    QString result = name;
    for (const QString& prefix : {u"flv:"_s, u"mp4:"_s}) {
        if (name.startsWith(prefix))
            result.remove(0, prefix.size());
    }
    for (const QString& ending : {u".flv"_s, u".mp4"_s, u".f4v"_s}) {
        if (result.endsWith(ending))
            result.chop(ending.size());
    }
    return result;
}

// Makes a missing recording on the spot, so the caller waits for it; fetch() leaves that to the
// worker.
std::shared_ptr<const Recording> RecordedStreams::find(const QString& name)
{
    const auto entry = m_entries.find(plain(name));
    if (entry == m_entries.end() || m_lost.contains(entry.key()))
        return nullptr;
    if (!entry->recording)
        entry->recording = std::make_shared<const Recording>(entry->maker());
    return entry->recording;
}

// When the recording is there already, the callback runs before this returns. Otherwise it joins a
// queue, and only the first in the queue starts the work, so that a recording asked for by many is
// made once.
bool RecordedStreams::fetch(const QString& name, Found found)
{
    const QString key = plain(name);
    const auto entry = m_entries.find(key);
    if (entry == m_entries.end() || m_lost.contains(key))
        return false;
    if (entry->recording) {
        found(entry->recording);
        return true;
    }
    entry->awaiting.push_back(std::move(found));
    if (entry->awaiting.size() > 1)
        return true;
    const auto made = std::make_shared<Recording>();
    // The work may run beside the event loop, so it gets its own copy of the maker and writes to
    // its own result, never to the table.
    m_worker->run([made, maker = entry->maker] { *made = maker(); },
                  [this, made, key] {
                      // Looked up again by key, because the table may have changed since and an
                      // iterator from before could be stale.
                      Entry& filled = m_entries[key];
                      filled.recording = made;
                      // The queue is taken out of the entry first, so callbacks that use the store
                      // can't disturb this loop.
                      for (const Found& tell : std::exchange(filled.awaiting, {}))
                          tell(made);
                  });
    return true;
}

// Only marks the name. The entry stays, so a recording that was made already is there again when
// the mark is removed.
void RecordedStreams::lose(const QString& name, bool isLost)
{
    if (isLost)
        m_lost.insert(plain(name));
    else
        m_lost.remove(plain(name));
}

RecordedPlay::RecordedPlay(Scheduler& scheduler, rtmp::Peer& peer, quint32 stream, QString name,
                           milliseconds bufferLength)
    : m_scheduler(scheduler), m_peer(peer), m_stream(stream), m_name(std::move(name)),
      m_bufferLength(bufferLength)
{}

// The recording is set first, as command() holds everything back without it. Commands that came
// too early are carried out last, in their order, once there is a position to pause or seek from.
void RecordedPlay::start(std::shared_ptr<const Recording> recording)
{
    m_recording = std::move(recording);
    m_peer.sendStreamBegin(m_stream, true);
    status("NetStream.Play.Reset");
    status("NetStream.Play.Start");
    begin(0ms);
    for (const auto& [command, arguments] : std::exchange(m_early, {}))
        this->command(command, arguments);
}

void RecordedPlay::status(const char* code, const Value& details) const
{
    m_peer.sendStatus(m_stream, u"status"_s, QString::fromLatin1(code), m_name, details);
}

void RecordedPlay::command(const QString& command, const ValueList& arguments)
{
    if (!m_recording) {
        m_early.emplace_back(command, arguments);
        return;
    }
    const Value argument = arguments.empty() ? Value() : arguments.front();
    if (command == "pause"_L1)
        pause(argument.toFlag());
    else if (command == "seek"_L1)
        seek(argument.toNumber());
    else if (command == "receiveAudio"_L1)
        m_wantsAudio = argument.toFlag();
    else if (command == "receiveVideo"_L1)
        m_wantsVideo = argument.toFlag();
    else if (command == "setBufferLength"_L1)
        m_bufferLength = milliseconds(qint64(std::clamp(argument.toNumber(), 0., 600'000.)));
}

// Moves the zero point by the length of the pause: started at 0 s, paused at 10 s and resumed at
// 25 s, it moves to 15 s and place() gives 10 s again. Repeating the same state leaves the clock
// alone but is still confirmed to the client.
void RecordedPlay::pause(bool paused)
{
    if (paused != std::exchange(m_isPaused, paused)) {
        if (paused)
            m_pausedAt = m_scheduler.now();
        else
            m_zero += m_scheduler.now() - m_pausedAt;
    }
    status(paused ? "NetStream.Pause.Notify" : "NetStream.Unpause.Notify");
    if (paused)
        m_tick.cancel();
    else
        sendDue();
}

void RecordedPlay::seek(double place)
{
    const double last = double(m_recording->length.count());
    // Written as a negation so that a place that is not a number is turned down too. The client
    // learns the last valid place in seconds, and the play goes on where it was.
    if (!(place >= 0 && place <= last)) {
        status("NetStream.Seek.InvalidTime", last / 1000);
        return;
    }
    // Ends the stream and begins it anew for the client before anything from the new place is
    // sent.
    m_peer.sendStreamBegin(m_stream, false);
    m_peer.sendStreamBegin(m_stream, true);
    status("NetStream.Seek.Notify");
    status("NetStream.Play.Start");
    begin(milliseconds(qint64(place)));
}

// Starts at the last key frame not later than the place, since pictures after it build on it: with
// key frames at 0, 2000 and 4000 ms, a seek to 3500 starts at 2000. Without one, as in a recording
// of sound alone, it starts at the first message from the place on.
void RecordedPlay::begin(milliseconds place)
{
    const auto& messages = m_recording->messages;
    const auto behind =
        std::find_if(messages.begin(), messages.end(), [=](auto& each) { return timeOf(each) > place; });
    const auto key = std::find_if(std::reverse_iterator(behind), messages.rend(), isKeyFrame);
    // base() points one past the frame that the backward search found.
    const auto first = key != messages.rend()
                           ? std::prev(key.base())
                           : std::find_if(messages.begin(), messages.end(),
                                          [=](auto& each) { return timeOf(each) >= place; });
    m_next = size_t(first - messages.begin());
    // Decoder setups and the description from the start are sent again, because the messages that
    // follow can't be decoded without the setups they rely on.
    for (size_t i = 0; i < m_next; ++i) {
        const bool isDescription = messages[i].kind == MediaMessage::Data && messages[i].timestamp == 0;
        if (isSetup(messages[i]) || isDescription)
            m_peer.sendMedia(m_stream, messages[i]);
    }
    // Chosen so that place() gives the wanted place now. A pause that is on counts from here as
    // well, or resuming would shift the clock by time spent before the seek.
    m_zero = m_scheduler.now() - place;
    m_pausedAt = m_scheduler.now();
    if (m_isPaused)
        sendUntil(place + reordered); // so that the picture of this place can be seen
    else
        sendDue();
}

void RecordedPlay::sendUntil(milliseconds place)
{
    const auto& messages = m_recording->messages;
    for (; m_next < messages.size() && timeOf(messages[m_next]) <= place; ++m_next) {
        const auto& message = messages[m_next];
        // Unwanted messages are passed over for good: switching sound back on resumes with what
        // comes next. Data is sent regardless.
        if ((message.kind == MediaMessage::Audio && !m_wantsAudio) ||
            (message.kind == MediaMessage::Video && !m_wantsVideo))
            continue;
        m_peer.sendMedia(m_stream, message);
    }
}

void RecordedPlay::sendDue()
{
    // At 5 s with a buffer of 3 s, everything up to 9 s goes out. If the line is full, nothing is
    // added and the next tick tries again.
    if (m_peer.unsent() < fullLine)
        sendUntil(place() + m_bufferLength + reserve);
    if (m_next == m_recording->messages.size())
        end();
    else
        m_tick = m_scheduler.after(tick, [this] { sendDue(); });
}

// Reached when the last message has been handed over, which can be ahead of what the client is
// showing.
void RecordedPlay::end()
{
    m_tick.cancel();
    if (m_recording->breaksOff) {
        // Put off until the current call is over, as that may have come from the peer itself. The
        // callback is copied before closing, so it can still run whatever happens to the peer's
        // own.
        m_tick = m_scheduler.after(0ms, [&peer = m_peer] {
            const auto closed = peer.onClosed; // only told when the client goes
            peer.close();
            closed();
        });
        return;
    }
    const Record complete{{u"level"_s, u"status"_s}, {u"code"_s, u"NetStream.Play.Complete"_s}};
    // Stamped with the full length, so 60 s gives 60000, and sent before the stop and the end of
    // the stream.
    m_peer.sendMedia(m_stream, MediaMessage{MediaMessage::Data, quint32(m_recording->length.count()),
                                            rtmp::writeData({u"onPlayStatus"_s, {complete}})});
    status("NetStream.Play.Stop");
    m_peer.sendStreamBegin(m_stream, false);
}

} // namespace practice
