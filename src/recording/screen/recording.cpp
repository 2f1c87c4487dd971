/*
 * Loads a past class, builds its parts and moves them all along one clock. Once everything is
 * loaded, begin() makes the tracks and jumps to the start. From then on the gate decides:
 * followGate() starts or cancels the ticks, and each tick asks the tracks for the time of their
 * streams, sets the clock by it and brings the tracks there through goTo(). Jumps take the same
 * way, after beginAnew(). At the full length end() holds the gate until a replay.
 */
#include "recording/screen/recording.h"

#include "base/schedulerworker.h"
#include "skins/sliderskin.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace recording {

Recording::Recording(Platform& platform, PartsMaker makeParts, QObject* parent)
    : QObject(parent), m_platform(platform),
      m_worker(workerFor(platform.scheduler)), m_playback{platform, *m_worker, m_gate},
      m_makeParts(std::move(makeParts)), m_clock(platform.scheduler)
{
    // Asked by a track that may be in the middle of its work.
    m_playback.jump = [this](Time time) {
        // Whether it plays on is read when the jump happens, not when it is asked for. Unless the
        // state is Ready by then, the jump is dropped.
        m_jump = m_platform.scheduler.after(0ms, [this, time] {
            if (m_state == Ready)
                jump(time, isPlaying());
        });
    };
    m_playback.tell = [this](const QString& text) { emit told(text); };
    m_tracks.add(m_tabName);
    m_gate.on<ReadinessGate::Changed>(m_life, [this] { followGate(); });
    m_loader.on<Loaded>(m_life, [this] { begin(); });
    m_loader.on<MainFileMissing>(m_life, [this] { fail(); });
    m_loader.on<OtherFileMissing>(m_life, [this] { fail(); });
}

Recording::~Recording() { closeRecording(); }

void Recording::LoadResourses(const QString& location, const QString& id) { m_loader.load(location, id); }

void Recording::closeRecording()
{
    m_loader.stop();
    // Comes before setWanted(false), which would otherwise call followGate() while all is being
    // closed. The destructor runs this function again after an earlier close.
    m_gate.off(m_life);
    m_ticks.cancel();
    m_jump.cancel();
    m_gate.setWanted(false);
    SliderSkin::recording().setSliderValue(0); // every time line shows it, the next one's too
    for (const Parts::Named& part : m_parts.tracks)
        part.track->close();
}

void Recording::begin()
{
    m_parts = m_makeParts(m_playback);
    for (const Parts::Named& part : m_parts.tracks)
        m_tracks.add(*part.track);
    m_logo.load(m_playback.session.logo);
    m_state = Ready;
    emit loaded();
    jump(0ms);
}

void Recording::fail()
{
    m_state = Failed;
    emit changed();
}

// The tracks hold the gate while they aren't ready, so that all of them start together.
void Recording::jump(Time time, bool plays)
{
    m_tracks.beginAnew();
    goTo(std::clamp(time, 0ms, m_playback.session.length));
    // Comes after the tracks have gone to the new place: a hold that one of them took there
    // already counts when the wish to play is set.
    m_gate.setWanted(plays);
}

void Recording::goTo(Time time)
{
    m_clock.set(time);
    m_tracks.goTo(time);
    constexpr Time visible = 200ms;
    // Told at 1000 ms, a tick at 1150 ms stays silent and one at 1200 ms is told. The very end is
    // told however near it is.
    if (std::chrono::abs(time - m_toldTime) >= visible || time == m_playback.session.length) {
        m_toldTime = time;
        // In percent: 30 s of 120 s gives 25. The lower bound of 1 keeps a class without length
        // from dividing by zero.
        SliderSkin::recording().setSliderValue(100 * currentTime() / std::max(recordingDuration(), 1.));
        emit timeChanged();
    }
}

void Recording::followGate()
{
    if (!m_gate.runs()) {
        m_ticks.cancel();
    } else if (!m_ticks.active()) {
        m_isSeeking = false;
        m_clock.start();
        m_ticks = m_platform.scheduler.every(RecordingClock::tick, [this] { runningTimerMaster(); });
    }
    emit changed();
}

void Recording::runningTimerMaster()
{
    std::optional<Time> streams;
    // The first track in the order of the parts that has a time sets the clock; those after it
    // aren't asked.
    for (const Parts::Named& part : m_parts.tracks) {
        if (!streams)
            streams = part.track->time();
    }
    m_clock.run(streams);
    if (!streams)
        skipGap();
    const Time length = m_playback.session.length;
    goTo(std::min(m_clock.time(), length));
    if (m_clock.time() >= length)
        end();
}

// Between two tabs there is nothing to see. Where nobody speaks either the class goes on at the next one.
void Recording::skipGap()
{
    const Time now = m_clock.time();
    Time next = m_playback.session.nextShown(now);
    // At 60 s, with the next tab at 90 s and a voice at 75 s, the clock goes to 75 s. A track that
    // has a stream now answers now, so nothing is skipped; one that has none left doesn't count.
    for (const Parts::Named& part : m_parts.tracks)
        next = std::min(next, part.track->nextStream(now).value_or(next));
    if (next > now)
        m_clock.set(next);
}

void Recording::end()
{
    m_state = Over;
    m_isSeeking = false;
    m_gate.setWanted(false);
    // With this hold the play button can't start the clock again; btnReplay_clickHandler()
    // releases it.
    m_over = m_gate.hold(ReadinessGate::End);
    for (const Parts::Named& part : m_parts.tracks)
        part.track->end();
    emit changed();
}

void Recording::playPauseClickHandler() { m_gate.setWanted(!m_gate.isWanted()); }

void Recording::btnReplay_clickHandler()
{
    m_state = Ready;
    setMuted(false);
    m_over.release();
    m_tracks.forget();
    jump(0ms);
}

void Recording::btnMuteUnmute_clickHandler() { setMuted(!m_isMuted); }

void Recording::setMuted(bool muted)
{
    m_isMuted = muted;
    for (const Parts::Named& part : m_parts.tracks)
        part.track->setMuted(muted);
    emit changed();
}

void Recording::thumbPressHandler()
{
    m_isSeeking = true;
    m_timeAtPress = currentTime();
    m_thumb = m_gate.hold(ReadinessGate::Thumb);
}

void Recording::thumbReleaseHandler(double time)
{
    // The hold goes last: nothing plays a moment at the old place. A thumb that was only touched plays on.
    if (time != m_timeAtPress)
        changeSliderValueHandler(time);
    m_thumb.release();
    // When the clock starts, followGate() clears the flag; a recording that is paused needs it
    // done here.
    if (!isPlaying())
        m_isSeeking = false;
    emit changed();
}

void Recording::changeSliderValueHandler(double time)
{
    if (m_state == Ready)
        jump(Time(qint64(time)));
}

bool Recording::isBusy() const
{
    using Gate = ReadinessGate;
    // Holds for the thumb, a seek, the connection or the end don't count as busy.
    return m_state == Loading || m_gate.isHeldBy(Gate::Content) || m_gate.isHeldBy(Gate::Speakers) ||
           m_gate.isHeldBy(Gate::Share) || m_gate.isHeldBy(Gate::Film);
}

bool Recording::isUsable() const { return m_state == Ready && !m_gate.isHeldBy(ReadinessGate::Connection); }

QString Recording::strWatch() const
{
    return getTimeString(currentTime() / 1000) + " / "_L1 + getTimeString(recordingDuration() / 1000);
}

QString Recording::getTimeString(double seconds)
{
    // Negative times become zero and whole days drop out: 90061 s leaves 3661 s, shown as
    // 01:01:01.
    const int whole = int(std::fmod(std::max(seconds, 0.), 24 * 60 * 60));
    return u"%1:%2:%3"_s.arg(whole / 3600, 2, 10, QChar(u'0'))
        .arg(whole / 60 % 60, 2, 10, QChar(u'0'))
        .arg(whole % 60, 2, 10, QChar(u'0'));
}

QString Recording::describe() const
{
    QStringList all;
    for (const Parts::Named& part : m_parts.tracks)
        all += part.name + ": "_L1 + part.track->describe();
    return all.join(u'\n');
}

} // namespace recording
