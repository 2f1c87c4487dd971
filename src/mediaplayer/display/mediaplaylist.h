#pragma once

#include <QString>
#include <optional>
#include <vector>

namespace mediaplayer {

struct PlaylistEntry
{
    QString link; // no two have the same
    QString label;
    int prog = 0;       // where it stood, in seconds
    QString playerType; // "wp": a file of the media server, "yt": a video of the video service
    QString subType;
    double addTime = 0; // ms
};

// The films and sounds that were added in a class, in the order of their adding.
class MediaPlaylist
{
public:
    bool add(PlaylistEntry entry); // false when it is there already
    bool remove(const QString& link);
    void clear() { m_entries.clear(); }

    const PlaylistEntry* find(const QString& link) const;
    std::optional<PlaylistEntry> beside(const QString& link) const; // the next one, or that before the last
    bool isEmpty() const { return m_entries.empty(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    std::vector<PlaylistEntry> m_entries;
};

} // namespace mediaplayer
