#include "app/gallery/samplepastboard.h"

#include "base/schedulerworker.h"
#include "practice/machine/practiceplatform.h" // for what a board doesn't ask for
#include "recording/board/recordedboard.h"

using namespace Qt::StringLiterals;
using namespace practice;

struct SamplePastBoard::Class
{
    explicit Class(const PastLesson& lesson)
    {
        outside.room.addPastClass(lesson);
        const PastClass past = lesson.make(Addresses().web);
        for (const auto& [path, document] : writeDocuments(past, {}).asKeyValueRange())
            playback.documents.insert(path.section(u'.', 0, 0),
                                      XmlNode::read(document, XmlNode::Kept).value_or(XmlNode()));
        playback.session = recording::Session::read(playback.documents[u"session"_s]);
        playback.configuration.jpgPictures = playback.configuration.pngPictures =
            Addresses().web + "/library/"_L1;
    }

    PracticePlatform outside;
    TurnWorker worker{outside.time};
    recording::ReadinessGate gate;
    recording::Playback playback{outside.platform, worker, gate};
    std::unique_ptr<recording::RecordedBoard> board;
};

SamplePastBoard::SamplePastBoard() = default;
SamplePastBoard::~SamplePastBoard() = default;

QObject* SamplePastBoard::board() const { return m_class ? m_class->board.get() : nullptr; }

void SamplePastBoard::openLesson(int second)
{
    open(std::make_unique<Class>(pastlessons::triangles()), second);
}
void SamplePastBoard::openEverything(int second)
{
    open(std::make_unique<Class>(pastlessons::everything()), second);
}
void SamplePastBoard::openOlderSlides(int second)
{
    open(std::make_unique<Class>(pastlessons::olderSlides()), second);
}

void SamplePastBoard::open(std::unique_ptr<Class> past, int second)
{
    m_class = std::move(past);
    if (!m_lost.isEmpty())
        m_class->outside.room.breakNext(m_lost, 404);
    const recording::Time now = std::chrono::seconds(second);
    const recording::Session& session = m_class->playback.session;
    const recording::Tab& tab = session.tabs[size_t(session.tabAt(now))];
    m_class->board = std::make_unique<recording::RecordedBoard>(m_class->playback);
    emit opened(); // its view says how much is seen
    m_class->board->open(tab);
    for (const recording::EventRecord& record : tab.records) {
        if (record.time() <= now)
            m_class->board->apply(record);
    }
    m_class->board->show(now);
    m_class->outside.time.advance(5s);
}
