#include "display/tiledpicture.h"
#include "practice/archive/pastlessons.h"
#include "tests/recording/board/pastboard.h"

#include <QGuiApplication>
#include <benchmark/benchmark.h>

// A jump to the end of a tab in which people have worked for hours, until its board is painted. Half a second
// is what somebody who drags the time line waits for.

using namespace Qt::StringLiterals;

namespace {

// All boards of a long day as one.
recording::Session dayOf(int records)
{
    const auto documents = practice::writeDocuments(practice::pastlessons::longDay(records).make({}), {});
    recording::Session session =
        recording::Session::read(*XmlNode::read(documents.value(u"session.xml"_s), XmlNode::Kept));
    recording::Tab& board = session.tabs.front();
    for (size_t i = 1; i < session.tabs.size(); ++i) {
        const recording::Tab& other = session.tabs[i];
        if (other.content == recording::Tab::Board)
            board.records.insert(board.records.end(), other.records.begin(), other.records.end());
    }
    session.tabs.resize(1);
    return session;
}

void jump(benchmark::State& state)
{
    PastBoard past("<t/>");
    past.playback.session = dayOf(int(state.range(0)) * 6 / 5); // one lesson of six is about slides
    display::TiledPicture picture(past.canvas(), [] {});
    size_t shapes = 0;
    for (auto _ : state) {
        past.goBackTo(3 * 60 * 60 * 1000);
        picture.update({0, 0, 744, 588});
        shapes = past.shapes().size();
    }
    state.counters["records"] = double(past.tab().records.size());
    state.counters["shapes"] = double(shapes);
}
BENCHMARK(jump)->Arg(5'000)->Arg(50'000)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication app(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
