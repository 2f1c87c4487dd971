// How long a past class takes to open, and a jump in it. What has to come over the network takes no time
// here.

#include "display/painting.h"
#include "practice/archive/pastlessons.h"
#include "recording/board/recordedboard.h"
#include "recording/screen/recording.h"
#include "tests/support/fakeplatform.h"

#include <QGuiApplication>
#include <benchmark/benchmark.h>
#include <ctime>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

struct Storage : FakePlatform
{
    explicit Storage(int records)
        : documents(practice::writeDocuments(practice::pastlessons::longDay(records).make({}), u"r7"_s))
    {
        documents.insert(u"VCRecConfig1.0.xml"_s, practice::writeConfiguration({u"http://store/"_s}));
        http.answer = [this](const HttpRequest& request) {
            return FakeHttp::page(documents.value(request.url.fileName()));
        };
    }
    std::unique_ptr<Recording> open()
    {
        auto recording = std::make_unique<Recording>(platform, makeParts);
        recording->LoadResourses(u"http://store"_s, u"r7"_s);
        while (recording->state() == Recording::Loading)
            time.advance(20ms);
        return recording;
    }
    QMap<QString, QByteArray> documents;
};

} // namespace

static void openPastClass(benchmark::State& state)
{
    Storage storage(int(state.range(0)));
    for (auto _ : state)
        benchmark::DoNotOptimize(storage.open());
}
BENCHMARK(openPastClass)->Arg(5'000)->Arg(50'000)->Unit(benchmark::kMillisecond);

// From the end of one lesson of the day to the end of another, with the whole board painted.
static void jump(benchmark::State& state)
{
    Storage storage(50'000);
    const auto recording = storage.open();
    const auto* board = qobject_cast<RecordedBoard*>(recording->parts()[u"board"_s].value<QObject*>());
    double slowest = 0;
    int lesson = 0;
    for (auto _ : state) {
        const std::clock_t begin = std::clock(); // of the processor: others may keep it busy
        lesson = lesson % 6 + 1;
        recording->changeSliderValueHandler(recording->recordingDuration() * lesson / 6 - 1);
        benchmark::DoNotOptimize(display::toImage(*board->canvas().root));
        slowest = std::max(slowest, 1000.0 * double(std::clock() - begin) / CLOCKS_PER_SEC);
    }
    state.counters["slowest_ms"] = slowest;
}
BENCHMARK(jump)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication app(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
