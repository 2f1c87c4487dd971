#include "mediaplayer/display/streamedfile.h"

#include "media/engine.h"
#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/mediascreen.h"
#include "mediaplayer/display/playbackcontrols.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {

constexpr auto afterAGap = 1s;    // there must be more, or a line that is too slow would tear each word
constexpr auto inReserve = 3s;    // for the unsteadiness of the network, once it plays
constexpr auto shortWait = 500ms; // needs no sign
constexpr auto patience = 15s;    // more with a server that sends nothing
constexpr auto untilRetry = 5s;   // while nobody presses anything
constexpr auto endDelay = 200ms;  // in which the last sounds are heard
// In seconds of the film.
constexpr double longest = 1e6;   // whatever a file claims
constexpr double leftOver = 0.5;  // of what has come, when it goes on to where the others are
constexpr double longestHold = 3; // for the others
constexpr double sentBesides = 1; // by servers, beyond what they are asked for
constexpr double fullLine = 2;    // on its way: a new connection is quicker

bool isSound(const QString& type)
{
    return QStringList{u"mp3"_s, u"wav"_s, u"wma"_s}.contains(type, Qt::CaseInsensitive);
}

// What follows the last "/" names the stream, with or without a kind in front: "mp4:Talk.mp4". Titles have
// colons too: "Lesson 3: Tides".
QString streamName(const QString& address)
{
    const QString name = address.section(u'/', -1);
    const QStringList kinds{u"mp4"_s, u"flv"_s, u"f4v"_s, u"mp3"_s};
    return kinds.contains(name.section(u':', 0, 0)) ? name.section(u':', 1) : name;
}

double seconds(Scheduler::Duration time) { return double(time.count()) / 1000; }

Scheduler::Duration milliseconds(double seconds) { return Scheduler::Duration(qint64(seconds * 1000)); }

} // namespace

StreamedFile::StreamedFile(const Stage& stage, const Name& name, const Source& source, const Start& start)
    : Medium(stage, name), m_source(source), m_address(name.link.section(u'/', 0, -2)),
      m_streamName(streamName(name.link)), m_isPaused(!start.isPlaying), m_awaited(start.second)
{
    open();
}

StreamedFile::~StreamedFile() { m_stage.screen.setPicture(nullptr); }

void StreamedFile::open()
{
    m_stage.screen.hideError();
    m_stage.screen.setBusy(true);
    connect();
}

void StreamedFile::connect()
{
    m_awaited = place();
    if (m_lostAt)
        m_lostAt = m_stage.scheduler.now();
    m_retry.cancel();
    m_hasAllCome = false;
    m_stage.screen.setPicture(nullptr);
    m_player.reset();
    m_connection = m_source.connections();
    m_connection->onStatus = [this](const rtmp::Status& status) { hearServer(status); };
    m_asker = std::make_unique<QObject>();
    const rtmp::Address server = rtmp::Address::read(m_address);
    if (const HomeNetwork* const home = HomeNetwork::current())
        home->findWay({server.host, server.port}, m_asker.get(),
                      [this](HomeNetwork::Way way, auto&&) { connectBy(way); });
    else
        connectBy(HomeNetwork::Open);
}

void StreamedFile::connectBy(HomeNetwork::Way way)
{
    if (way == HomeNetwork::Open)
        m_connection->connect(m_address, {});
    else
        m_begin = m_stage.scheduler.after(0ms, [this, isFinal = way == HomeNetwork::Barred] {
            if (isFinal)
                fail(u"mediaUnreachable"_s);
            else
                lose(u"mediaUnreachable"_s);
        });
}

void StreamedFile::hearServer(const rtmp::Status& status)
{
    if (status.kind == rtmp::Status::Connected)
        m_begin = m_stage.scheduler.after(0ms, [this] { begin(); });
    else if (status.kind != rtmp::Status::Closed)
        lose(u"mediaUnreachable"_s);
    else if (!m_player || (!m_isPaused && (!m_hasAllCome || m_awaited)))
        lose(u"mediaLost"_s);
    else
        stopExpecting(); // it is opened again when it is needed
}

void StreamedFile::begin()
{
    m_awaited = place();
    m_hasStarted = false;
    serverBeginsAt(*m_awaited);
    m_lostAt.reset();
    m_stage.screen.hideError();
    m_player = m_source.engine.player(m_connection->stream());
    m_player->onReport = [this](media::Report report) { hearPlayer(report); };
    m_player->onData = [this](const QString& handler, const ValueList& arguments) {
        if (handler == "onMetaData"_L1 && !arguments.empty())
            readDescription(arguments.front().toRecord());
    };
    expectMore();
    applyVolume();
    m_player->play(m_streamName);
    if (m_isPaused)
        m_player->pause(true);
    if (*m_awaited > 0)
        m_player->seek(milliseconds(*m_awaited));
    else
        m_awaited.reset();
    m_stage.screen.setPicture(&m_player->picture());
}

void StreamedFile::expectMore(Scheduler::Duration enough)
{
    Scheduler& scheduler = m_stage.scheduler;
    m_reserve = enough;
    if (isOpen())
        m_player->setBufferTime(enough);
    m_patience = scheduler.after(shortWait, [this, &scheduler] {
        m_stage.screen.setBusy(true);
        m_patience = scheduler.after(patience, [this] {
            if (m_isPaused)
                stopExpecting(); // it is asked for again when it is to play on
            else
                lose(u"mediaLost"_s, shortWait + patience);
        });
    });
}

void StreamedFile::hearPlayer(media::Report report)
{
    using media::Report;
    switch (report) {
    case Report::Started:
        started();
        break;
    case Report::NotFound:
        fail(u"mediaNotFound"_s);
        break;
    case Report::Failed:
    case Report::Unseen:
        fail(u"mediaBroken"_s);
        break;
    case Report::Sought:
        if (m_awaited && m_player->time() != milliseconds(*m_awaited))
            break; // the answer to an earlier one
        m_awaited.reset();
        m_hasAllCome = false;
        if (m_isPaused)
            stopExpecting(); // some servers send no more than the picture
        break;
    case Report::InvalidTime:
        // A server that refuses its own last place too would be asked for ever.
        if (const auto last = m_player->lastPlace(); m_awaited && last < milliseconds(*m_awaited))
            seek(int(last.count() / 1000));
        else {
            m_awaited.reset();
            stopExpecting();
        }
        break;
    case Report::Flushed:
        m_hasAllCome = true;
        break;
    case Report::Full:
        if (m_awaited)
            break; // it was said of the place before, as is what follows
        stopExpecting();
        break;
    case Report::Empty:
        if (m_awaited)
            break;
        if (m_hasAllCome)
            endIn(0);
        else
            expectMore(afterAGap);
        break;
    default:
        break;
    }
}

void StreamedFile::stopExpecting()
{
    m_patience.cancel();
    m_stage.screen.setBusy(false);
}

void StreamedFile::started()
{
    if (!std::exchange(m_hasStarted, true))
        serverBeginsAt(place());
    m_stage.screen.setBusy(false);
    m_stage.screen.setSound(isSound(m_name.subType));
    if (m_isPaused && !m_awaited)
        m_patience.cancel();
    if (!m_isPaused)
        m_clock = m_stage.scheduler.every(Scheduler::frame, [this] { follow(); });
    if (m_patience.active())
        expectMore(); // on a slow line its first picture may still be far
}

void StreamedFile::readDescription(const Record& film)
{
    const double length = film.number(u"duration");
    m_length = length > 0 ? std::min(length, longest) : -1;
    m_stage.controls.setTotalTime(PlaybackControls::timeText(m_length));
    showPlace(place());
}

void StreamedFile::fail(const QString& reason, Scheduler::Duration ago)
{
    m_awaited = place();
    m_lostAt = m_stage.scheduler.now() - ago;
    m_asker.reset();
    m_begin.cancel();
    m_clock.cancel();
    m_patience.cancel();
    m_end.cancel();
    m_stage.screen.setPicture(nullptr);
    m_player.reset();
    m_connection.reset();
    m_stage.screen.showError(m_stage.texts.text(reason), true);
}

// The others may see the film all the while, and nobody here has to ask for it.
void StreamedFile::lose(const QString& reason, Scheduler::Duration ago)
{
    fail(reason, ago);
    m_retry = m_stage.scheduler.after(untilRetry, [this] { connect(); });
}

// The others watched on while this client was away.
double StreamedFile::place() const
{
    const auto missed = m_lostAt && !m_isPaused ? m_stage.scheduler.now() - *m_lostAt : 0ms;
    if (m_awaited)
        return *m_awaited + double(missed.count()) / 1000;
    return m_player ? double(m_player->time().count()) / 1000 : 0;
}

bool StreamedFile::setPaused(bool paused)
{
    if (m_lostAt) {
        m_awaited = place();
        m_lostAt = m_stage.scheduler.now();
    }
    return std::exchange(m_isPaused, paused) != paused;
}

void StreamedFile::play()
{
    const bool isNew = setPaused(false);
    if (isLost()) {
        open();
    } else if (isNew && isOpen()) {
        m_zero += m_stage.scheduler.now() - m_pausedAt;
        m_player->pause(false);
        m_clock = m_stage.scheduler.every(Scheduler::frame, [this] { follow(); });
        expectMore();
    }
}

void StreamedFile::pause()
{
    if (!setPaused(true) || !isOpen())
        return;
    m_clock.cancel();
    letGo();
    if (!m_awaited) // or the picture of that place is still to come
        stopExpecting();
    m_pausedAt = m_stage.scheduler.now();
    m_player->pause(true);
}

void StreamedFile::serverBeginsAt(double second)
{
    m_pausedAt = m_stage.scheduler.now();
    m_zero = m_pausedAt - milliseconds(second);
}

double StreamedFile::serverPlace() const
{
    return seconds((m_isPaused ? m_pausedAt : m_stage.scheduler.now()) - m_zero);
}

// With what was sent and hasn't come yet: the answer to a question would come behind it.
bool StreamedFile::isLineFull() const
{
    if (!isOpen() || m_hasAllCome)
        return false;
    const double sent = serverPlace();
    if (m_awaited)
        return sent - *m_awaited > fullLine;
    const double ahead = sent + seconds(m_reserve) + sentBesides;
    const double come = seconds(m_player->time() + m_player->bufferLength());
    return (m_length > 0 ? std::min(ahead, m_length) : ahead) - come > fullLine;
}

void StreamedFile::seek(double second)
{
    const bool isNewLineQuicker = isLineFull();
    m_end.cancel();
    m_lostAt.reset();
    m_awaited = second;
    serverBeginsAt(second);
    Medium::begin(int(second));
    showPlace(second);
    letGo();
    if (isLost() || isNewLineQuicker)
        open();
    expectMore(); // first: whatever the server sends ahead is in the way of the next place
    if (isOpen())
        m_player->seek(milliseconds(second));
}

// Whatever is on its way has to come before the answer to the next jump. So no more is asked for than the
// line has shown to carry: as far ahead of the server's time as the film has come already.
void StreamedFile::fillReserve()
{
    const auto come = m_player->time() + m_player->bufferLength();
    const auto ahead = come - (m_stage.scheduler.now() - m_zero);
    const auto reserve = std::min<Scheduler::Duration>(ahead - ahead % 500ms + 500ms, inReserve);
    if (!m_awaited && !m_patience.active() && reserve > m_reserve)
        m_player->setBufferTime(m_reserve = reserve);
}

bool StreamedFile::shift(double length)
{
    if (!isOpen() || m_awaited || m_patience.active())
        return false;
    letGo();
    if (length < 0) {
        if (m_isPaused || -length > longestHold)
            return false;
        m_player->hold(true);
        m_held = m_stage.scheduler.after(milliseconds(-length), [this] { letGo(); });
        return true;
    }
    if (m_player->bufferLength() < milliseconds(length + leftOver))
        return false;
    m_player->skip(milliseconds(length));
    showPlace(place()); // a paused film has no clock that would
    return true;
}

// A server sends what is due, and no more ahead than it is asked for.
bool StreamedFile::isComing(double second) const
{
    return !isOpen() || m_awaited || second + leftOver <= serverPlace() + seconds(inReserve);
}

void StreamedFile::letGo()
{
    m_held.cancel();
    if (m_player)
        m_player->hold(false);
}

void StreamedFile::tryAgain()
{
    if (!isOpen())
        open();
}

void StreamedFile::setFollowed(bool followed)
{
    m_isFollowed = followed;
    showPlace(place());
}

void StreamedFile::setMuted(bool muted)
{
    m_isMuted = muted;
    applyVolume();
}

void StreamedFile::setVolume(double volume)
{
    m_volume = volume;
    applyVolume();
}

void StreamedFile::applyVolume() const
{
    if (m_player)
        m_player->setVolume(m_isMuted ? 0 : m_volume / 10);
}

void StreamedFile::showPlace(double second)
{
    if (!m_isFollowed)
        return;
    m_stage.controls.setPlace(second, m_length);
    m_stage.controls.setCurrentTime(PlaybackControls::timeText(second));
}

void StreamedFile::follow()
{
    const double second = place();
    showPlace(second);
    if (isOpen())
        fillReserve();
    // All clients of a class count in whole seconds, but the rest of the last one is played too.
    if (!m_awaited && m_length > 0 && int(second) >= int(m_length))
        endIn(m_length - second);
    moveTo(int(second));
}

void StreamedFile::endIn(double seconds)
{
    if (!m_end.active())
        m_end = m_stage.scheduler.after(std::max(endDelay, milliseconds(seconds)), [this] { end(); });
}

void StreamedFile::end()
{
    pause();
    seek(0);
    Medium::begin(0);
    m_stage.controls.setPaused(true);
    m_stage.reports.videoEndHandler(m_name.link, m_name.label, m_name.kind);
}

} // namespace mediaplayer
