#include "mediaplayer/window/filmpace.h"

#include "mediaplayer/display/displaycomp.h"

#include <algorithm>
#include <cmath>

namespace mediaplayer {

namespace {

constexpr double tolerance = 0.35;      // seconds; nobody notices them, but everybody would notice a jump
constexpr double ofAStill = 0.1;        // which hardly changes by it
constexpr double betweenReports = 7000; // ms, of the presenter's client, while its film plays
constexpr double longest = 1e9;         // ms
constexpr double longestDelay = 10;
constexpr double worthASign = 2.5;  // seconds behind the others
constexpr double farBehind = 10;    // so much is better left out
constexpr auto untilCheck = 1500ms; // by then a film that was sought plays evenly
constexpr auto untilNextLook = 500ms;
constexpr double onTheWay = 1000;         // ms, in which reports may come that don't know of a change yet
constexpr double inexact = 1.5;           // seconds, of a report that tells whole ones
constexpr double longestSilence = 20'000; // ms; a connection is lost sooner

// Entries about these tell the place of the film exactly, all others cut the fraction off.
bool isExact(const QString& changeIn)
{
    return changeIn == u"progress" || changeIn == u"seek" || changeIn == u"action";
}

} // namespace

double FilmPace::place() const
{
    if (!m_isPlaying)
        return m_second;
    const double since = now() - m_since;
    // The time of the class may be told only a little later.
    const double before = m_written ? m_host.classTime() - since - *m_written : 0;
    const double second = m_second + (since + std::clamp(before, 0., m_mostBefore)) / 1000;
    const int total = m_player.getTotalTime();
    return total > 0 ? std::min(second, double(total)) : second;
}

// The time of the class may leap when the server tells it.
double FilmPace::now() const { return double(m_host.scheduler().now().count()); }

void FilmPace::move(double second, bool isPlaying)
{
    m_second = second;
    m_isPlaying = isPlaying;
    m_since = m_changed = now();
    m_written.reset();
    m_told.reset();
    m_measured = nullptr; // the film has gone elsewhere meanwhile
    m_again.cancel();
    m_player.screen()->setLate(false);
}

void FilmPace::turn(int second, bool isPlaying)
{
    const double known = m_check.active() ? second + 0.5 : place(); // just joined: half a second off at most
    move(std::clamp(known, double(second), second + 0.999), isPlaying);
}

void FilmPace::read(const MediaEntry& latest)
{
    m_second = latest.info.progress + (isExact(latest.changeIn) ? 0 : 0.5);
    m_isPlaying = latest.info.isPlaying();
    m_since = now();
    m_written = latest.writeTime;
    // The clock of an older client, by which it was written, may not have been set. What this user has
    // written himself he can trust, and nobody reports while the presenter is away.
    m_mostBefore = latest.uId == m_host.userId() || !m_host.hasOtherPresenter() ? longest : betweenReports;
}

void FilmPace::join()
{
    seek(m_delays.opening);
    if (m_isPlaying)
        m_check = m_host.scheduler().after(untilCheck, [this] { keep(); });
}

void FilmPace::follow(double second, bool isPlaying)
{
    move(second, isPlaying);
    keepSoon(untilCheck);
}

void FilmPace::keepSoon(Scheduler::Duration delay)
{
    if (m_isPlaying)
        m_again = m_host.scheduler().after(delay, [this] { keep(); });
}

void FilmPace::leave()
{
    m_check.cancel();
    m_again.cancel();
    m_player.screen()->setLate(false);
}

void FilmPace::aim(double delay)
{
    const double second = place() + (m_isPlaying ? delay : 0);
    if (second > 0)
        m_player.seekPlayer(second);
}

void FilmPace::seek(double& delay)
{
    aim(delay);
    m_measured = m_isPlaying ? &delay : nullptr;
}

// On a slow line what was sent already is in the way of whatever is asked for. So a film that comes late
// plays on behind the others, and goes to where they are as soon as so much of it lies here.
void FilmPace::keep()
{
    const bool hasEnded = m_isPlaying && m_player.controls()->isPaused();
    // Only files tell exactly where they are.
    if (hasEnded || !m_player.hasFilm() || m_player.currentType != u"wp") {
        m_player.screen()->setLate(false);
        return;
    }
    if (m_player.isWaiting()) { // how late it is shows once it plays
        keepSoon(untilNextLook);
        return;
    }
    const double behind = place() - m_player.elapsed();
    double* const delay = std::exchange(m_measured, nullptr);
    if (delay && m_isPlaying)
        *delay = std::clamp(*delay + behind, 0., longestDelay);
    const bool isBeside = std::abs(behind) <= (m_isPlaying ? tolerance : ofAStill) || m_player.shift(behind);
    m_player.screen()->setLate(!isBeside && m_isPlaying && behind > worthASign);
    if (isBeside)
        return;
    if (!m_isPlaying || behind < 0 || behind > farBehind || !m_player.isComing(place()))
        seek(m_delays.seeking);
    keepSoon(untilNextLook);
}

// The presenter's film seems to have fallen behind, but by his own clock it has played on: the report has
// waited on a silent line. His clock may have been set, and isn't believed for longer than lines are silent.
bool FilmPace::hasWaited(const Report& report) const
{
    if (!m_told || place() - report.second < inexact || now() - m_since > longestSilence)
        return false;
    const double passed = (report.written - m_told->written) / 1000;
    return std::abs(passed - (report.second - m_told->second)) < inexact;
}

void FilmPace::progress(const Report& report)
{
    if (!m_isPlaying || now() - m_changed < onTheWay || hasWaited(report))
        return;
    m_told = report;
    m_second = report.second;
    m_since = now();
    m_written.reset();
    const bool isFarFromItsEnd = report.second + farBehind < m_player.getTotalTime();
    if (isFarFromItsEnd && m_player.hasFilm() && m_player.controls()->isPaused())
        m_player.startPlayer(); // it had ended here by a wrong clock
    keep();
}

// Whose film comes late sees its last seconds, too. It ends by itself.
void FilmPace::end()
{
    const double rest = m_player.getTotalTime() - m_player.elapsed();
    const bool isLate = !m_player.controls()->isPaused() && m_player.currentType == u"wp" &&
                        m_player.screen()->error().isEmpty() && rest < farBehind;
    move(0, false);
    if (!isLate) {
        m_player.pausePlayer();
        m_player.seekPlayer(0);
    } else if (rest > worthASign) {
        m_player.screen()->setLate(true);
        m_again = m_host.scheduler().after(std::chrono::milliseconds(int(rest * 1000)),
                                           [this] { m_player.screen()->setLate(false); });
    }
}

} // namespace mediaplayer
