#include "session/timercontainer.h"

#include "base/numbers.h"
#include "session/classtime.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr int secondsBetweenSyncs = 60;
constexpr int fromExtensionToAlert = 60; // whoever has just answered the question needn't hear it again

QString twoDigits(qint64 value) { return QString::number(value).rightJustified(2, u'0'); }

} // namespace

TimerContainer::TimerContainer(const SessionServices& services, ControlsLayer& controls, QObject* parent)
    : QObject(parent), m_services(services), m_controls(controls), m_days(u"00"_s), m_hours(u"00"_s),
      m_minutes(u"00"_s), m_seconds(u"00"_s)
{
    ClassTime& time = m_services.time;
    time.alertVal = services.texts.text(u"DVBef5Min"_s);
    time.alertIndex = 1;
    time.m_lead = 0;
    time.m_isCountKnown = false;
    m_controls.on<session::SessionTimeUpdate>(
        this, [this](const session::SessionTimeUpdate& more) { extendSessionTime(more.seconds); });
    m_controls.on<session::PeriodicTimerSync>(
        this, [this](const session::PeriodicTimerSync& sync) { resynchronise(sync); });
}

void TimerContainer::startTimeDisplay(double sessionTimeMs, double classSeconds)
{
    const qint64 toStart = -qint64(clampToInt(sessionTimeMs / 1000));
    m_classSeconds = clampToInt(classSeconds);
    m_classIsOn = m_ending = m_dimmed = m_isLost = false;
    m_target = toStart;
    setElapsed(std::max<qint64>(0, -toStart));
    m_lastSecond = -1;
    m_clocksApart = clocksApart();
    m_services.time.m_waitSeconds = double(toStart);
    m_services.time.m_classIsOn = false;
    setSinceStart(sessionTimeMs);
    m_alertAt = isPresenter() ? m_classSeconds - m_alertOffset : 0;
    m_tick = m_services.platform.scheduler.every(100ms, [this] { tick(); });

    if (toStart <= 0) {
        runForward();
        m_services.info.IsSessionOn = true;
        if (!isPresenter())
            m_controls.LoginIntoSession();
        else if (toStart == 0)
            m_services.info.raise(SessionStarts{});
    }
    show();
    m_controls.log(3400, {QString::number(m_classSeconds), QString::number(toStart)});
}

void TimerContainer::setElapsed(qint64 seconds)
{
    m_elapsed = seconds;
    m_services.time.m_elapsedSeconds = double(seconds);
}

void TimerContainer::runForward()
{
    m_classIsOn = true;
    m_services.time.m_classIsOn = true;
    m_target = m_classSeconds;
    m_counted = m_elapsed;
}

qint64 TimerContainer::clocksApart() const
{
    const Scheduler& scheduler = m_services.platform.scheduler;
    return scheduler.wallClock().toMSecsSinceEpoch() - scheduler.now().count();
}

void TimerContainer::tick()
{
    // While the tablet sleeps only the wall clock goes on: the server has to tell again how far the class is.
    const qint64 apart = clocksApart();
    if (std::abs(apart - std::exchange(m_clocksApart, apart)) > 1000)
        m_services.time.m_isCountKnown = false;
    const qint64 second = m_services.platform.scheduler.wallClock().toSecsSinceEpoch();
    const qint64 before = std::exchange(m_lastSecond, second);
    // The clock has missed those seconds, and all others in which the program stood still.
    if (before >= 0 && std::abs(second - before) > 1)
        m_sinceSync = secondsBetweenSyncs;
    const QPointer<TimerContainer> self(this);
    if (second != before)
        countSecond();
    if (self)
        show();
}

void TimerContainer::countSecond()
{
    if (m_isLost && m_classIsOn && m_elapsed >= m_target)
        return; // the class may have become longer meanwhile
    // Whoever hears one of these may leave the class, and the clock with it.
    const QPointer<TimerContainer> self(this);
    const bool minuteIsOver = shown() % 60 == (m_classIsOn ? 59 : 0);
    m_controls.raise(session::EachSecond{});
    if (self && minuteIsOver)
        m_controls.raise(session::EachMinute{});
    if (!self)
        return;

    setElapsed(m_elapsed + 1);
    const qint64 before = std::exchange(m_counted, m_elapsed);
    ClassTime& time = m_services.time;
    time.minutesLeft = int(remaining() / 60);

    if (m_classIsOn && !neverEnds()) {
        blink();
        // The server's time may have leapt over the very second.
        if (before < m_alertAt && m_alertAt <= m_elapsed && m_elapsed < m_target && isPresenter())
            offerMoreTime();
    }
    if (self && m_elapsed >= m_target) {
        if (m_classIsOn)
            return m_isLost ? void() : endClass();
        beginClass();
    }
    if (self)
        synchroniseOthers();
}

void TimerContainer::blink()
{
    m_ending = remaining() <= 20; // the server may have moved the end
    m_dimmed = m_ending && !m_dimmed;
}

void TimerContainer::offerMoreTime()
{
    m_controls.log(3401, {QString::number(m_classSeconds), QString::number(m_elapsed)});
    --m_services.time.minutesLeft; // so that the pop-up offers no second alert
    m_services.time.alertIndex = 0;
    raise(session::OpenExtendPopUp{});
}

void TimerContainer::beginClass()
{
    setElapsed(0);
    runForward();
    m_controls.LoginIntoSession();
    m_services.info.IsSessionOn = true;
    m_controls.log(3403, {QString::number(m_elapsed), QString::number(m_target)});
    m_services.info.raise(SessionStarts{});
}

void TimerContainer::endClass()
{
    m_controls.log(3402, {QString::number(m_elapsed), QString::number(m_target)});
    stopTimer();
    m_controls.SessionEnd();
}

void TimerContainer::synchroniseOthers()
{
    if (!isPresenter())
        return;
    if (++m_sinceSync < secondsBetweenSyncs && remaining() != 5)
        return;
    m_sinceSync = 0;
    m_controls.syncAllTimers();
}

void TimerContainer::setSinceStart(double milliseconds)
{
    m_services.time.m_start = double(m_services.platform.scheduler.now().count()) - milliseconds;
}

void TimerContainer::connectionLost()
{
    m_isLost = true;
    m_services.time.m_isCountKnown = false;
}

void TimerContainer::resynchronise(const session::PeriodicTimerSync& time)
{
    const qint64 toStart = clampToInt(std::round(-time.sinceStart / 1000));
    setSinceStart(time.sinceStart);
    if (time.permanent != 0) {
        m_services.time.m_lead = time.permanent - time.sinceStart;
        m_services.time.m_isCountKnown = true;
    }
    if (m_classIsOn) {
        if (time.duration > 0)
            m_target = time.duration;
        setElapsed(std::abs(toStart));
    } else {
        setElapsed(0);
        m_target = toStart;
        m_services.time.m_waitSeconds = double(toStart);
    }
    show();
}

void TimerContainer::extendSessionTime(int seconds)
{
    if (m_classIsOn)
        m_ending = m_dimmed = false;
    int& allowedMinutes = m_services.info.sessionExtensionLimit;
    if (seconds <= qint64(allowedMinutes) * 60) {
        m_target += seconds;
        allowedMinutes -= seconds / 60;
        const qint64 alertAt = m_target - m_alertOffset;
        if (isPresenter() && alertAt >= m_elapsed) // else it has passed
            m_alertAt = std::max(alertAt, m_elapsed + fromExtensionToAlert);
    }
    show();
}

void TimerContainer::changeAlertTime(int secondsBeforeEnd)
{
    m_alertOffset = secondsBeforeEnd;
    m_alertAt = m_target - secondsBeforeEnd;
}

QDateTime TimerContainer::end() const
{
    return m_services.platform.scheduler.wallClock().addSecs(m_target - m_elapsed);
}

QString TimerContainer::getTimeString()
{
    const qint64 value = shown();
    m_days = QString::number(value / 86400);
    m_hours = twoDigits(value / 3600 % 24);
    m_minutes = twoDigits(value / 60 % 60);
    m_seconds = twoDigits(value % 60);
    const bool hasDays = value >= 86400;
    const QString time = m_hours + u':' + m_minutes + u':' + m_seconds;
    if (m_classIsOn)
        return time;
    if (isPresenter())
        return !hasDays ? time
                        : m_services.texts.text(m_days == "1"_L1 ? u"timeWithOneDay"_s : u"timeWithDays"_s)
                              .arg(m_days, time);
    // An attendee sees the groups one by one.
    m_showSeconds = !hasDays;
    if (m_showSeconds)
        m_minutes += u':';
    return {};
}

// Ten times a second somebody asks, and whatever hears a change is painted anew.
void TimerContainer::show()
{
    m_text = getTimeString();
    const auto now =
        std::tuple(m_text, m_days, m_hours, m_minutes, m_seconds, m_classIsOn, m_ending, m_dimmed);
    if (m_told == now)
        return;
    m_told = now;
    emit changed();
}

bool TimerContainer::isPresenter() const { return m_services.info.isPresenter(); }
bool TimerContainer::neverEnds() const { return m_services.info.getParmaClass(); }
