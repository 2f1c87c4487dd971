#pragma once

#include "recording/documents/session.h"

namespace recording {

// What is played goes on when the class turns to another tab. Who jumps into a tab finds the same there as
// who has watched all the tabs before.
//
// A State has begin(tab), when a tab comes on show, and apply(record).
template <class State>
class StartsOfTabs
{
public:
    const State& of(const Session& session, int tab)
    {
        if (m_starts.size() != session.tabs.size())
            read(session);
        return m_starts[size_t(tab)];
    }

private:
    void read(const Session& session)
    {
        m_starts.clear();
        State state;
        for (const Tab& tab : session.tabs) {
            state.begin(tab);
            m_starts.push_back(state);
            for (const EventRecord& record : tab.records)
                state.apply(record);
        }
    }

    std::vector<State> m_starts;
};

} // namespace recording
