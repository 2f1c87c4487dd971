#include "recording/voices/flvcontroller.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr Time skippedAfterLoss = 5s;

}

FlvController::FlvController(Playback& playback, Connections& connections)
    : m_playback(playback), m_list(XMLParsed::ParseVideoInfoXML(playback.documents.value(u"mediaSync"_s))),
      m_container(playback, connections)
{
    playback.session.length = std::max(playback.session.length, m_list.recDuration);
    connections.on<Connections::Opened>(m_life, [this] { loadAnew(); });
    connections.on<Connections::Renewed>(m_life, [this] { loadAnew(); });
    connections.on<Connections::Lost>(m_life, [this] { m_container.RecAVContainerRemoveAllVideos(); });
    connections.on<Connections::Returned>(m_life, [this] { goOn(); });
}

void FlvController::beginAnew()
{
    if (m_container.forgetWhoEnded())
        m_nextMediaInfoTime = 0ms;
}

void FlvController::loadAnew()
{
    m_container.RecAVContainerRemoveAllVideos();
    getNewMediaInfo(m_now);
}

void FlvController::show(Time now)
{
    const bool isBack = now < std::exchange(m_now, now);
    if (isBack || (m_nextMediaInfoTime && now >= *m_nextMediaInfoTime))
        getNewMediaInfo(now);
    else
        m_container.follow(now);
}

void FlvController::getNewMediaInfo(Time now)
{
    m_nextMediaInfoTime = m_list.nextChange(now);
    auto streams = m_list.runningAt(now);
    const auto coming = m_list.comingAt(now);
    streams.insert(streams.end(), coming.begin(), coming.end());
    m_container.showVideos(streams, now);
}

// A class that its user had stopped stands where it stood.
void FlvController::goOn()
{
    m_nextMediaInfoTime = 0ms;
    const Time skipped = m_playback.gate.isWanted() ? skippedAfterLoss : Time(0);
    m_playback.jump(std::min(m_now + skipped, m_playback.session.length));
}

// Never back, also when somebody else leads from now on.
std::optional<Time> FlvController::time() const
{
    const auto time = m_container.timeValue();
    return time ? std::optional(std::max(*time, m_now)) : std::nullopt;
}

QString FlvController::describe() const { return m_container.names().join(u' '); }

} // namespace recording
