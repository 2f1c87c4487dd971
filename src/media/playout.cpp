#include "media/playout.h"

#include "base/numbers.h"
#include "rtmp/bytes.h"
#include "rtmp/media.h"

#include <algorithm>

extern "C" {
#include <libavutil/frame.h>
}

using namespace Qt::StringLiterals;

namespace media {

namespace {

constexpr double step = blockTime.count();
constexpr auto soundIsOver = 500ms;    // when none has come for so long, a live stream has only pictures
constexpr qint64 newPublisher = -1000; // so far back stamps only go when somebody else begins
constexpr qint64 shortGap = 500;       // is waited for, a longer one is left out
constexpr double shortestRest = 100;   // of a sound that is worth playing before a gap
constexpr qint64 longestTail = 1000;   // a file may last so much longer than its last message
constexpr int enoughToBegin = 4;       // pictures; some codecs hold back two
constexpr int clearlyUnknown = 15;     // messages
constexpr int clearlyUnreadable = 45;  // pictures; a film may be damaged at its beginning only …
constexpr int unreadableNow = 3;       // … and what somebody sends now should be seen now
constexpr size_t mostData = 10'000;
constexpr qsizetype mostDataBytes = 1 << 20;
constexpr qsizetype mostToRead = 1 << 14;
constexpr double longestPicture = 200; // is seen, where others are due and none is ready
constexpr double tooLate = 500;        // from which on it helps only to go on from a newer key frame
constexpr double pictureAhead = 33;    // half the time until the next one
constexpr double soundAhead = 60;      // ms that are decoded before they are heard
constexpr double soundBefore = 200;    // from which on a decoder has found its feet when it matters
constexpr double oldSound = 1000;      // of a live stream is left out unheard

// Nobody needs more sound than passes, but after a pause much comes at once.
constexpr double mostSound = 3000;  // ms
constexpr double soundGained = 200; // in each block
constexpr double shortestSound = 5; // of a message

constexpr qsizetype besides = 128; // bytes that a waiting message takes besides its own

double loudness(const Block& block) { return media::loudness({&block[0].left, 2 * block.size()}); }

// What describes a long film holds an index of it, which takes long to read. Nobody asks for more than the
// length.
QByteArray lengthOnly(QByteArrayView description)
{
    constexpr QByteArrayView field("\0\10duration\0", 11);
    const qsizetype at = isDescription(description) ? description.indexOf(field) : -1;
    if (at < 0)
        return {};
    const double length = rtmp::ByteReader(description.sliced(at + field.size())).real();
    return rtmp::writeData({u"onMetaData"_s, {Record{{u"duration"_s, length}}}});
}

} // namespace

Playout::Playout(FindWorker findWorker) : m_findWorker(std::move(findWorker)) { beginDecoding(); }

void Playout::clear()
{
    m_isComplete = false;
    m_hasToldEnd = false;
    m_stamp.reset();
    m_data.clear();
    m_dataBytes = 0;
    dropSound();
    dropPictures();
    for (Lane* lane : {&m_sounds, &m_pictures}) {
        lane->newest = -1;
        lane->stamp.reset();
    }
    m_waitingBytes = 0;
    m_soundRoom = mostSound;
    m_picture.reset();
    m_hasShown = false;
    m_state = State::Waiting;
}

void Playout::begin(Kind kind)
{
    clear();
    beginDecoding();
    m_sounds = m_pictures = {};
    m_hasDecoded = false;
    m_undecoded = 0;
    m_kind = kind;
    m_position = 0;
    m_newest = 0;
    m_duration = 0;
}

void Playout::seek(qint64 place)
{
    clear();
    m_position = double(place);
    m_newest = place;
}

void Playout::finish()
{
    m_isComplete = m_kind == Kind::Recorded; // a live stream can begin again under the same name
}

void Playout::pause(bool paused)
{
    if (std::exchange(m_isPaused, paused) == paused || paused)
        return;
    if (m_kind == Kind::Live) {
        dropSound();
        return;
    }
    if (m_state == State::Playing)
        m_state = State::Waiting;
}

void Playout::skip(qint64 length)
{
    if (m_kind == Kind::Live || m_state != State::Playing)
        return;
    m_position = std::clamp(m_position + double(length), m_position, double(m_newest));
    m_shownAt = m_position; // no picture on the way there is overdue
}

void Playout::expectRepeats() { m_sounds.mayRepeat = m_pictures.mayRepeat = true; }

qsizetype Playout::sizeOf(const Message& message) { return message.payload.size() + besides; }

void Playout::dropSound()
{
    dropSoundsBefore(std::numeric_limits<double>::max());
    m_soundDecoder.restart();
    m_track.clear();
    m_silence = soundIsOver;
}

void Playout::dropPictures()
{
    QByteArray setup; // the last one counts for what follows
    while (!m_pictures.messages.empty()) {
        const Message message = takeFirst(m_pictures);
        if (message.isSetup)
            setup = message.payload;
    }
    if (m_kind == Kind::Live)
        m_pictures.newest = m_newest; // none is late that nobody wanted
    m_decoded.clear();
    m_place = std::make_unique<Lifetime>();
    m_isDecoding = false;
    m_isDrained = true;
    const auto restart = [setup, decoder = m_videoDecoder] {
        std::deque<VideoDecoder::Picture> none;
        if (!setup.isEmpty())
            decoder->take(*VideoPayload::read(setup), 0, none);
        decoder->restart();
    };
    if (m_worker)
        m_worker->run(restart, [] {});
    else
        restart();
}

// Time stamps wrap, and a live stream's begin anywhere. On a slow line pictures may come long after the voice
// that belongs to them, but never before their own predecessors.
qint64 Playout::placeOf(quint32 stamp, Lane& lane)
{
    const auto isFarBehind = [&](const std::optional<quint32>& other) {
        return other && qint32(stamp - *other) < newPublisher;
    };
    if (!m_stamp)
        m_stampPlace = m_kind == Kind::Live ? m_newest : qint64(stamp);
    else if (m_kind == Kind::Live && isFarBehind(m_stamp) && isFarBehind(lane.stamp))
        m_stampPlace = m_newest;
    else
        m_stampPlace += qint32(stamp - *m_stamp);
    m_stamp = lane.stamp = stamp;
    return m_stampPlace;
}

// Some senders give data no time of its own.
qint64 Playout::dataPlaceOf(quint32 stamp) const
{
    if (!m_stamp)
        return m_kind == Kind::Live ? m_newest : qint64(stamp);
    const qint32 passed = qint32(stamp - *m_stamp);
    return m_kind == Kind::Live && passed < newPublisher ? m_newest : m_stampPlace + passed;
}

void Playout::add(const rtmp::MediaView& message)
{
    if (m_state == State::Idle || isTooFull())
        return;
    if (message.kind == rtmp::MediaMessage::Data) {
        addData(message);
    } else if (message.kind == rtmp::MediaMessage::Video) {
        const auto payload = VideoPayload::read(message.payload);
        if (payload)
            addMedia(m_pictures, message, payload->part == VideoPayload::Setup);
        else
            refuse(m_pictures);
    } else if (const auto payload = SoundPayload::read(message.payload))
        addMedia(m_sounds, message, payload->isSetup);
    else
        refuse(m_sounds);
}

// A film without its pictures is no film, but one without its sound can be watched.
void Playout::refuse(Lane& lane)
{
    if (m_kind == Kind::Live || lane.isKnown || (&lane == &m_sounds && m_pictures.isKnown))
        return;
    if (++lane.refused == clearlyUnknown)
        m_events.push_back(Report::Failed);
}

void Playout::addMedia(Lane& lane, const rtmp::MediaView& message, bool isSetup)
{
    lane.isKnown = true;
    // Servers repeat the setup with its old time stamp.
    const qint64 place = isSetup ? m_newest : placeOf(message.timestamp, lane);
    if (!isSetup) {
        if (lane.mayRepeat && place <= lane.newest)
            return;
        lane.mayRepeat = false;
        lane.newest = place;
        m_newest = std::max(m_newest, place);
    }
    lane.messages.push_back({place, isSetup, message.payload.toByteArray()});
    m_waitingBytes += sizeOf(lane.messages.back());
}

void Playout::addData(const rtmp::MediaView& message)
{
    const QByteArray payload =
        message.payload.size() > mostToRead ? lengthOnly(message.payload) : message.payload.toByteArray();
    if (m_data.size() >= mostData || m_dataBytes + payload.size() > mostDataBytes)
        return;
    const auto data = rtmp::readData(payload);
    if (!data)
        return;
    if (data->handler == "onMetaData"_L1) { // describes the whole stream, whenever it comes
        if (!data->arguments.empty())
            m_duration = clampToInt(data->arguments.front().toRecord().number(u"duration") * 1000);
        m_events.push_back(payload);
        return;
    }
    if (data->handler == "onPlayStatus"_L1 && !data->arguments.empty() &&
        data->arguments.front().toRecord().text(u"code") == "NetStream.Play.Complete"_L1)
        finish();
    const qint64 place = dataPlaceOf(message.timestamp);
    m_newest = std::max(m_newest, place);
    m_data.push_back({place, false, payload});
    m_dataBytes += payload.size();
}

qint64 Playout::pictureDelay() const
{
    const bool hasVoice = m_kind == Kind::Live && m_silence < soundIsOver;
    return hasVoice ? std::max<qint64>(m_sounds.newest - std::max<qint64>(m_pictures.newest, 0), 0) : 0;
}

Playout::Message Playout::takeFirst(Lane& lane)
{
    Message message = std::move(lane.messages.front());
    lane.messages.pop_front();
    m_waitingBytes -= sizeOf(message);
    return message;
}

bool Playout::play(Block& block, std::chrono::milliseconds latency)
{
    const double lead = double(latency.count());
    if (m_state == State::Waiting)
        wait();
    if (m_isComplete && m_state != State::Waiting && !std::exchange(m_hasToldEnd, true))
        m_events.push_back(Report::Flushed);
    m_soundRoom = std::min(m_soundRoom + soundGained, mostSound);
    bool hasSound = false;
    if (m_state == State::Playing && !m_isPaused && !m_isHeld)
        hasSound = m_kind == Kind::Live ? advanceLive(lead, block) : advanceRecorded(lead, block);
    m_activity = std::max(hasSound ? loudness(block) : 0, m_activity * 0.9);
    showDue();
    reportDue();
    return hasSound;
}

void Playout::wait()
{
    if (m_kind == Kind::Recorded)
        skipGap();
    const bool isThere = m_kind == Kind::Live ? m_stamp.has_value() : m_newest - time() >= m_bufferTime;
    if (!isThere && !m_isComplete)
        return;
    for (int i = 0; i < enoughToBegin && decodePicture(); ++i) {
    }
    if (lacksPicture())
        return;
    m_state = State::Playing;
    m_shownAt = m_position;
    m_events.push_back(Report::Full);
}

// Servers don't wait for what was never sent, and some seek to the next key frame only.
void Playout::skipGap()
{
    std::optional<qint64> first;
    const auto look = [&](qint64 place) { first = std::min(first.value_or(place), place); };
    for (const Lane* lane : {&m_sounds, &m_pictures}) {
        const auto end = lane->messages.end();
        auto next = std::find_if(lane->messages.begin(), end,
                                 [](const Message& message) { return !message.isSetup; });
        // Whoever was asked for the place where a silence begins sends the last sound before it once more.
        while (lane == &m_sounds && end - next > 1 && next->time <= time() + shortestRest &&
               next[1].time - next->time > shortGap)
            ++next;
        if (next != end)
            look(next->time);
    }
    if (!m_decoded.empty())
        look(m_decoded.front().time);
    if (first && *first - time() > shortGap && m_track.end() <= m_position + shortestRest)
        m_position = double(*first);
}

bool Playout::advanceLive(double lead, Block& block)
{
    const bool isNew = m_silence >= soundIsOver;
    m_silence += blockTime;
    dropSoundsBefore(double(m_sounds.newest) - oldSound);
    if (!m_sounds.messages.empty()) {
        const double first = double(m_sounds.messages.front().time);
        // Whoever goes on where he stopped was not silent: the line stood still, and he is late already.
        const double kept = m_track.end() > 0 ? m_track.end() + double(m_silence.count()) - first : 0;
        m_silence = 0ms;
        decodeSound(std::numeric_limits<double>::max());
        if (isNew)
            m_position = first - lead - m_pace->begin(first, kept);
        else
            m_pace->come(first);
    }
    if (m_silence >= soundIsOver) {
        m_position = double(m_newest);
        return false;
    }
    const auto pace = m_pace->next(step, m_track.end() - (m_position + lead + step));
    m_position += pace.skip;
    if (pace.speed == 0)
        return false;
    m_track.read(m_position + lead, pace.speed, block);
    m_position += step * pace.speed;
    return true;
}

bool Playout::advanceRecorded(double lead, Block& block)
{
    dropSoundsBefore(m_position + lead - soundBefore);
    decodeSound(m_position + lead + step + soundAhead);
    m_track.read(m_position + lead, 1, block);
    const double end =
        double(m_isComplete ? std::clamp(m_duration, m_newest, m_newest + longestTail) : m_newest);
    m_position = std::min(m_position + step, std::max(end, m_position));
    if (m_position >= end) {
        m_state = m_isComplete ? State::Ended : State::Waiting;
        m_events.push_back(Report::Empty);
    }
    return true;
}

// A setup counts for what follows.
void Playout::dropSoundsBefore(double time)
{
    while (!m_sounds.messages.empty() && double(m_sounds.messages.front().time) < time) {
        const Message message = takeFirst(m_sounds);
        if (message.isSetup)
            m_soundDecoder.take(*SoundPayload::read(message.payload));
    }
}

void Playout::decodeSound(double until)
{
    while (m_soundRoom > 0 && !m_sounds.messages.empty() && double(m_sounds.messages.front().time) <= until) {
        const Message message = takeFirst(m_sounds);
        const auto samples = m_soundDecoder.take(*SoundPayload::read(message.payload));
        m_soundRoom -= std::max(double(samples.size()) * 1000 / soundRate, shortestSound);
        if (!samples.empty())
            m_track.add(double(message.time), samples);
    }
}

// On its way through the network a picture is as old as the voice with it, and then stays for a while: seen a
// little earlier, it comes closer both to its voice and to the present.
double Playout::seen() const
{
    return m_position + (m_kind == Kind::Live && m_silence < soundIsOver ? pictureAhead : 0);
}

// What is due can be shown once it is clear that the next one isn't.
bool Playout::needsPicture() const { return m_decoded.empty() || double(m_decoded.back().time) <= seen(); }

// A machine that can't decode as many as there are falls behind, and never catches up by itself.
void Playout::leaveOutLate()
{
    const auto& waiting = m_pictures.messages;
    if (m_state != State::Playing || double(waiting.front().time) > seen() - tooLate)
        return;
    size_t newest = 0;
    for (size_t i = 0; i < waiting.size() && !waiting[i].isSetup && double(waiting[i].time) <= seen(); ++i) {
        if (VideoPayload::read(waiting[i].payload)->isKey)
            newest = i;
    }
    m_dropped += newest;
    for (; newest > 0; --newest)
        takeFirst(m_pictures);
}

bool Playout::decodePicture()
{
    if (m_isDecoding || !lacksPicture())
        return false;
    leaveOutLate();
    // One that comes late on a slow line has nothing waiting behind it, and the machine has time for it.
    const qint64 wanted = m_pictures.messages.size() == 1 ? 0 : qint64(seen() - longestPicture);
    m_isDrained = false;
    decode([wanted, message = takeFirst(m_pictures)](VideoDecoder& decoder, auto& pictures) {
        return decoder.take(*VideoPayload::read(message.payload), message.time, pictures, wanted);
    });
    return true;
}

void Playout::beginDecoding()
{
    m_worker = nullptr;
    m_videoDecoder = std::make_shared<VideoDecoder>();
    if (!m_findWorker)
        m_videoDecoder->giveTime();
}

void Playout::decode(const Decode& work)
{
    const auto decoded = std::make_shared<Decoded>();
    const auto task = [work, decoded, decoder = m_videoDecoder] {
        decoded->isTaken = work(*decoder, decoded->pictures);
        decoded->waitsForKey = decoder->waitsForKey();
    };
    if (!m_worker) {
        task();
        if (!m_videoDecoder->needsTime())
            return take(*decoded);
        m_videoDecoder->giveTime();
        m_worker = &m_findWorker();
    }
    m_isDecoding = true;
    m_worker->run(task, [this, decoded, place = m_place->watch()] {
        if (place.expired())
            return;
        m_isDecoding = false;
        take(*decoded);
    });
}

void Playout::take(Decoded& decoded)
{
    std::ranges::move(decoded.pictures, std::back_inserter(m_decoded));
    if (!decoded.pictures.empty()) {
        m_hasDecoded = true;
        m_undecoded = 0;
    }
    if (!decoded.isTaken)
        refusePicture(decoded.waitsForKey);
    showDue();
}

// They may be larger than this machine can show.
void Playout::refusePicture(bool waitsForKey)
{
    ++m_dropped;
    const bool isLive = m_kind == Kind::Live;
    if (waitsForKey || (m_hasDecoded && !isLive))
        return;
    if (++m_undecoded == (isLive ? unreadableNow : clearlyUnreadable))
        m_events.push_back(Report::Unseen);
}

// The first picture of many films comes a little after their start: it is shown at once, or nothing would be
// seen of a film that is paused there.
void Playout::showDue()
{
    if (m_isComplete && needsPicture() && !lacksPicture() && !std::exchange(m_isDrained, true))
        decode([](VideoDecoder& decoder, auto& pictures) {
            decoder.drain(pictures);
            return true;
        });
    while (m_decoded.size() > 1 && double(m_decoded[1].time) <= seen()) {
        m_decoded.pop_front();
        m_dropped += m_state == State::Playing; // and not on the way from a key frame
    }
    const double early = m_isPaused && !m_hasShown ? shortGap : 0;
    // Where there is always one more to decode, a late picture is better than none.
    const bool isOverdue = m_state == State::Playing && m_position - m_shownAt > longestPicture;
    if ((lacksPicture() && !isOverdue) || m_decoded.empty() ||
        double(m_decoded.front().time) > seen() + early)
        return;
    m_hasShown = true;
    m_shownAt = m_position;
    m_picture = m_decoded.front().frame;
    m_decoded.pop_front();
    ++m_shown;
}

void Playout::reportDue()
{
    while (!m_data.empty() && (double(m_data.front().time) <= m_position || m_state == State::Ended)) {
        m_dataBytes -= m_data.front().payload.size();
        m_events.push_back(std::move(m_data.front().payload));
        m_data.pop_front();
    }
}

} // namespace media
