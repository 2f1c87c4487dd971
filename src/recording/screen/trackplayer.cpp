#include "recording/screen/trackplayer.h"

namespace recording {

void TrackPlayer::goTo(Time now)
{
    const int tab = m_session.tabAt(now);
    if (tab != m_tab || now < m_now)
        open(tab);
    m_now = now;
    if (tab >= 0) {
        const std::vector<EventRecord>& records = m_session.tabs[tab].records;
        for (; m_next < records.size() && records[m_next].time() <= now; ++m_next) {
            for (Track* track : m_tracks)
                track->apply(records[m_next]);
        }
    }
    for (Track* track : m_tracks)
        track->show(now);
}

void TrackPlayer::beginAnew()
{
    for (Track* track : m_tracks)
        track->beginAnew();
}

void TrackPlayer::open(int tab)
{
    m_tab = tab;
    m_next = 0;
    if (tab < 0)
        return;
    for (Track* track : m_tracks)
        track->open(m_session.tabs[tab]);
}

} // namespace recording
