#include "mediaplayer/window/mediahistory.h"

#include <QSet>
#include <algorithm>
#include <ranges>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {

// The clocks of older clients move in whole seconds: a film seems to start when it is added.
bool keepNewer(std::optional<MediaEntry>& kept, const MediaEntry& entry)
{
    const bool isNewer = !kept || entry.writeTime > kept->writeTime ||
                         (entry.writeTime == kept->writeTime && kept->info.action == "add"_L1);
    if (isNewer)
        kept = entry;
    return isNewer;
}

} // namespace

void MediaHistory::add(const MediaEntry& entry)
{
    const MediaInfo& info = entry.info;
    ++m_count;
    if (info.del == "CL"_L1) {
        m_cleared = std::max(m_cleared, entry.writeTime);
        return;
    }
    if (entry.changeIn == "vol"_L1)
        keepNewer(m_volume, entry);
    else if (entry.changeIn == "state"_L1)
        keepNewer(m_window, entry);
    else if (entry.changeIn == "pos"_L1)
        keepNewer(m_moved, entry);
    else if (entry.changeIn == "action"_L1 && info.action == "close"_L1)
        m_closedAt = keepNewer(m_closed, entry) ? m_count : m_closedAt;
    else if (entry.changeIn == "action"_L1 && info.action != "end"_L1)
        m_opened = std::max(m_opened, entry.writeTime);
    if (info.url.isEmpty())
        return;
    Film& film = m_films[info.url];
    if (info.del == "Y"_L1) {
        film.removed = std::max(film.removed, entry.writeTime);
        return;
    }
    keepNewer(film.newest, entry);
    const bool isAction = entry.changeIn == "action"_L1;
    if (isAction || entry.changeIn == "medAct"_L1)
        film.turnedAt = keepNewer(film.turned, entry) ? m_count : film.turnedAt;
    if (isAction || entry.changeIn == "medAct"_L1 || entry.changeIn == "seek"_L1)
        keepNewer(film.placed, entry);
    const QStringList starts{u"launch"_s, u"afterDel"_s, u"open"_s};
    if (isAction && starts.contains(info.action) && entry.writeTime > film.started) {
        film.started = entry.writeTime;
        film.startedAt = m_count;
    }
}

// A film is listed while its newest entry is newer than whatever took it off.
bool MediaHistory::isListed(const Film& film) const
{
    return film.newest && film.newest->writeTime > std::max(film.removed, m_cleared);
}

std::vector<MediaEntry> MediaHistory::films() const
{
    std::vector<MediaEntry> films;
    for (const auto& [url, film] : m_films) {
        if (isListed(film))
            films.push_back(*film.newest);
    }
    return films;
}

// Whoever started the last film may have lost the connection before he could name it. Its time alone doesn't
// say so: the named one may come from an older client, whose clock nobody had set yet.
MediaHistory::Films::const_iterator MediaHistory::find(const QString& named) const
{
    static const Film none;
    auto found = m_films.find(named);
    const bool isNamed = found != m_films.end();
    for (auto film = m_films.begin(); film != m_films.end(); ++film) {
        const Film& one = film->second;
        const Film& other = found == m_films.end() ? none : found->second;
        if (one.started > other.started && (!isNamed || one.startedAt > other.startedAt))
            found = film;
    }
    return found != m_films.end() && isListed(found->second) ? found : m_films.end();
}

std::optional<MediaEntry> MediaHistory::latest(const std::optional<QString>& named) const
{
    const auto found = named && named->isEmpty() ? m_films.end() : find(named.value_or(QString()));
    if (found == m_films.end())
        return std::nullopt;
    const Film& film = found->second;
    const MediaEntry& turned = film.turned.value_or(*film.newest);
    const bool isClosed = m_closed && m_closed->writeTime >= turned.writeTime &&
                          (m_closed->info.url == turned.info.url || m_closedAt > film.turnedAt);
    const bool isPlaying = !isClosed && turned.info.isPlaying();
    // What was told of its progress when it was stopped didn't know of that.
    MediaEntry latest = isPlaying ? *film.newest : film.placed.value_or(turned);
    latest.info.action = isClosed ? u"close"_s : turned.info.action;
    latest.info.medAct = isPlaying ? u"play"_s : u"pause"_s;
    if (m_volume)
        latest.info.vol = m_volume->info.vol;
    latest.info.pos = m_moved ? m_moved->info.pos : QString(); // others are what a window begins with
    if (m_window) {
        latest.info.state = m_window->info.state;
        const double reopened = m_closed && !isClosed ? m_closed->writeTime : never; // or later
        if (std::max(m_opened, reopened) > m_window->writeTime)
            latest.info.takeBack();
    }
    return latest;
}

std::optional<double> MediaHistory::openedAt() const
{
    const bool isBrought =
        m_window && m_window->info.windowState() != "min"_L1 &&
        m_window->info.state != "none~max"_L1; // a large one that is small again stays there
    const double time = std::max(m_opened, isBrought ? m_window->writeTime : never);
    return time == never ? std::nullopt : std::optional(time);
}

// A film that starts takes the place of the one before, with all that was done to that. The playlist needs
// every change of its own; of the others the last one of a kind counts.
std::vector<MediaEntry> whatHolds(const std::vector<MediaEntry>& changes)
{
    std::vector<MediaEntry> held;
    QSet<QString> later;
    bool isReplaced = false;
    for (const MediaEntry& entry : changes | std::views::reverse) {
        const QString &what = entry.changeIn, &action = entry.info.action;
        const bool isAction = what == "action"_L1, standsAlone = entry.standsAlone();
        const bool isOfTheList = what == "del"_L1 || (isAction && action == "add"_L1);
        if (isReplaced && !isOfTheList && !standsAlone)
            continue;
        const QString kind = standsAlone ? what : (isAction ? action : what) + u' ' + entry.info.url;
        if (!isOfTheList && later.contains(kind))
            continue;
        later.insert(kind);
        held.push_back(entry);
        isReplaced = isReplaced || (isAction && !isOfTheList && !entry.info.isOver());
    }
    std::ranges::reverse(held);
    return held;
}

} // namespace mediaplayer
