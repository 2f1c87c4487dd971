/*
 * Plays recorded cameras, voices and a shared screen through the real playback parts, on a
 * simulated clock. The constructor registers the recordings with the practice room; play() then
 * lists the wanted ones in a document, connects, and moves the playback forward in small steps.
 * The readiness gate decides when the playback position may go on.
 */
#include "app/gallery/samplespeakers.h"

#include "base/schedulerworker.h"

using namespace Qt::StringLiterals;

namespace {

// How far play() goes; it stays well inside the nine seconds listed for each stream.
constexpr auto moment = 4s;

// Names of streams and of people; each looks another way.
const std::vector<std::pair<QString, QString>> people{{u"petra"_s, u"Petra Stone"_s},
                                                      {u"ana"_s, u"Ana"_s},
                                                      {u"ben"_s, u"Benjamin Alexander Featherstonehaugh"_s},
                                                      {u"carl"_s, u"Carl"_s},
                                                      {u"dora"_s, u"Dora"_s},
                                                      {u"emil_a_1"_s, u"Emil"_s}};

} // namespace

SampleSpeakers::SampleSpeakers()
    : m_worker(workerFor(m_outside.time)), m_playback{m_outside.platform, *m_worker, m_gate}
{
    m_playback.configuration.streams = u"rtmp://past.test/recorded"_s;
    practice::RecordedStreams& recorded = m_outside.room.recorded();
    recorded.add(u"screen"_s, [] { return practice::record(practice::Scene::Screen, 10s); });
    int look = 0;
    for (const auto& [stream, name] : people) {
        const auto scene = stream.contains("_a_"_L1) ? practice::Scene::Voice : practice::Scene::Camera;
        // The recording is made only when the function is called. The number is fixed when the
        // function is created, so petra has look 0, ana 1 and emil 5.
        recorded.add(stream, [=, look = look++] { return practice::record(scene, 10s, {.look = look}); });
    }
}

void SampleSpeakers::play(const QStringList& streams, const QString& sharedScreen)
{
    QString list;
    // Goes through the known people, so their order is kept whatever order was asked for, and
    // unknown names are ignored.
    for (const auto& [stream, name] : people) {
        if (streams.contains(stream))
            list += u"<m m='%1' st='0' et='9000' d='9000' name='%2'/>"_s.arg(stream, name);
    }
    m_playback.documents.insert(u"mediaSync"_s, *XmlNode::read("<r et='9000'>" + list.toUtf8() + "</r>"));
    m_voices = std::make_unique<recording::FlvController>(m_playback, m_connections);
    m_connections.open();
    m_gate.setWanted(true);
    if (!sharedScreen.isEmpty()) {
        const QString record = u"<s s='screen' a='d' t='0' u='%1'/>"_s.arg(sharedScreen);
        m_share.apply(recording::EventRecord(*XmlNode::read(record.toUtf8())));
    }
    for (auto now = 0ms; now < moment; now += 20ms) {
        m_voices->show(now);
        m_share.show(now);
        // The clock moves at least once per step and goes on while the gate doesn't run, so time
        // spent on waiting doesn't use up the playback position. Without waiting, 4 s make 200
        // steps.
        do
            m_outside.time.advance(20ms);
        while (!m_gate.runs());
    }
    // The container belongs to the new controller, so whoever shows it must read the property
    // again.
    emit played();
}

void SampleSpeakers::loseConnection(int seconds)
{
    m_outside.room.closeRecorded();
    m_outside.time.advance(std::chrono::seconds(seconds));
}
