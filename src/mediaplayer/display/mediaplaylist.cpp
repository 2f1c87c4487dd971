/*
 * Keeps films sorted by addTime with each link there once at most; add() upholds both rules, and
 * lookups walk through the list.
 */
#include "mediaplayer/display/mediaplaylist.h"

#include <algorithm>

namespace mediaplayer {

bool MediaPlaylist::add(PlaylistEntry entry)
{
    if (find(entry.link))
        return false;
    // An equal time goes behind those already there: in 10, 20, 30 a new 20 lands just before 30.
    const auto place =
        std::upper_bound(m_entries.begin(), m_entries.end(), entry.addTime,
                         [](double time, const PlaylistEntry& other) { return time < other.addTime; });
    m_entries.insert(place, std::move(entry));
    return true;
}

bool MediaPlaylist::remove(const QString& link)
{
    return std::erase_if(m_entries, [&](const PlaylistEntry& entry) { return entry.link == link; }) > 0;
}

const PlaylistEntry* MediaPlaylist::find(const QString& link) const
{
    const auto found = std::find_if(m_entries.begin(), m_entries.end(),
                                    [&](const PlaylistEntry& entry) { return entry.link == link; });
    // The pointer leads into the list itself, so it holds only until the next change.
    return found == m_entries.end() ? nullptr : &*found;
}

std::optional<PlaylistEntry> MediaPlaylist::beside(const QString& link) const
{
    const PlaylistEntry* const found = find(link);
    if (!found || m_entries.size() < 2)
        return std::nullopt;
    // With two entries or more, the last has one before it and any other has one after it, so
    // neither step leaves the list.
    return found == &m_entries.back() ? *(found - 1) : *(found + 1);
}

} // namespace mediaplayer
