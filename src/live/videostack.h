#pragma once

#include "live/videoreceivingcontainer.h"

// The videos of the window, one above the other: only the topmost is seen.
class VideoStack
{
public:
    using Holder = VideoReceivingContainer;

    VideoStack(); // with this user's own video, and above it the one that says that there is none

    Holder& own() { return *m_own; }
    Holder& nobody() { return *m_nobody; }
    Holder& top() const { return *m_holders.back(); }
    const std::vector<std::unique_ptr<Holder>>& all() const { return m_holders; } // from the bottom
    int users() const { return int(m_holders.size()) - 2; }
    bool hasUsers() const { return users() > 0; }

    Holder* topmost(const QString& id) const;
    template <class Predicate>
    Holder* lowestWhere(Predicate matches) const
    {
        const auto found =
            std::find_if(m_holders.begin(), m_holders.end(), [&](auto& holder) { return matches(*holder); });
        return found == m_holders.end() ? nullptr : found->get();
    }
    Holder* lowest(const QString& id) const
    {
        return lowestWhere([&](const Holder& holder) { return holder.id == id; });
    }

    Holder& add(const QString& id); // on top
    std::unique_ptr<Holder> take(const Holder& holder);
    void toTop(const Holder& holder);
    void toBottom(const Holder& holder);

private:
    auto place(const Holder& holder);

    std::vector<std::unique_ptr<Holder>> m_holders;
    Holder* m_own;
    Holder* m_nobody;
};
