#pragma once

#include "mediaplayer/window/mediaentry.h"

#include <limits>
#include <map>
#include <optional>
#include <vector>

namespace mediaplayer {

// All that has been done with films in a class, for somebody who comes later. An entry holds all that its
// writer knew, but only what he changed is certain: others may have changed the rest at the same moment.
class MediaHistory
{
public:
    void add(const MediaEntry& entry); // in the order of the server

    std::vector<MediaEntry> films() const; // on the list: the newest entry of each
    // The film that is on, as it stands. `named` is its address as the class has it, empty once that film was
    // taken off the list.
    std::optional<MediaEntry> latest(const std::optional<QString>& named) const;
    std::optional<double> openedAt() const; // or brought to the front of the other windows

private:
    static constexpr double never = std::numeric_limits<double>::lowest();
    struct Film
    {
        std::optional<MediaEntry> newest;
        std::optional<MediaEntry> turned; // started, stopped or closed
        std::optional<MediaEntry> placed; // the same, or moved
        double started = never, removed = never;
        int startedAt = 0, turnedAt = 0; // in the order of the server
    };
    using Films = std::map<QString, Film>;
    bool isListed(const Film& film) const;
    Films::const_iterator find(const QString& named) const;

    Films m_films; // by address
    int m_count = 0;
    int m_closedAt = 0; // in the order of the server
    double m_cleared = never;
    double m_opened = never;                                         // the player, with whatever film
    std::optional<MediaEntry> m_volume, m_window, m_moved, m_closed; // the newest changes of these
};

// Of changes that come together, those that make a difference for a class that is watching, in their order.
std::vector<MediaEntry> whatHolds(const std::vector<MediaEntry>& changes);

} // namespace mediaplayer
