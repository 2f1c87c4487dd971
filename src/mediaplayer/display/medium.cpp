#include "mediaplayer/display/medium.h"

#include "mediaplayer/display/commoneventdispatcher.h"

namespace mediaplayer {

namespace {
constexpr int silentSeconds = 5; // of progress that others needn't hear of
}

void Medium::begin(int position)
{
    m_position = position;
    m_reported = -1;
}

void Medium::moveTo(int position)
{
    m_position = position;
    if (m_reported < 0) {
        m_reported = position;
    } else if (position - m_reported > silentSeconds) {
        m_reported = position;
        m_stage.reports.progressChangeHandler(position, total(), m_name.link, m_name.label, m_name.kind,
                                              m_name.subType);
    }
}

bool Medium::seekByUser(int second)
{
    m_reported = second;
    seek(second);
    return true;
}

} // namespace mediaplayer
