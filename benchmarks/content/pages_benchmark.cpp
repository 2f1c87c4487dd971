/*
 * Measures how long the event loop is busy when a long document is scrolled. Document answers all
 * requests from memory and runs on a scheduler whose time moves only by advance, so no network or
 * waiting enters the result. Each step moves the view, times the picture's update, and then lets
 * 16 ms pass with the benchmark's clock paused, so that work due later stays out. The slowest
 * update is reported beside the average.
 */
#include "base/schedulerworker.h"
#include "content/documents/sparkcontentplayer.h"
#include "display/tiledpicture.h"
#include "tests/support/fakeplatform.h"

#include <QBuffer>
#include <QGuiApplication>
#include <benchmark/benchmark.h>
#include <ctime>

using namespace Qt::StringLiterals;

namespace {

// A document of 200 pages whose pictures are here already: what is left is the event loop's own work.
struct Document
{
    Document()
    {
        QByteArray list = "<r><slides>";
        for (int page = 1; page <= 200; ++page)
            list += "<slide><fileurl>http://files.test/page.png</fileurl></slide>";
        QImage page(595, 842, QImage::Format_RGB32);
        page.fill(Qt::lightGray);
        QBuffer picture;
        page.save(&picture, "PNG");
        // Holds copies, since it is asked for pages long after the constructor's locals are gone.
        // The list gets its closing tags only here.
        http.answer = [=, picture = picture.data()](const HttpRequest& request) -> std::optional<HttpReply> {
            const bool isList = request.url.path().endsWith(u".xml"_s);
            return FakeHttp::page(isList ? list + "</slides></r>" : picture);
        };
        player.loadXml(u"http://files.test/list.xml"_s);
        time.advance(1s);
    }

    // First of the members, as the others are built with it.
    ManualScheduler time;
    FakeHttp http{time};
    TurnWorker worker{time};
    SparkContentPlayer player{{time, http, worker, {{}, u"http://"_s}, [](int, const QStringList&) {}}};
};

} // namespace

// A finger flicks through the document on a large tablet, 60 pixels from frame to frame.
static void scrollThroughPages(benchmark::State& state)
{
    Document document;
    display::TiledPicture picture(document.player.column(), [] {});
    const double zoom = double(state.range(0)) / 100;
    picture.setScale(zoom);
    // The first view is drawn before the loop, so that only scrolling is timed.
    picture.update({0, 0, 1366, 1024});
    double y = 0, slowest = 0;
    for (auto _ : state) {
        y += 60;
        // y is in pixels of the screen and stride() in those of the document: 3000 at zoom 1.5 is
        // 2000 down the column. Pages count from 1.
        const int page = int(y / zoom / document.player.stride()) + 1;
        if (page != document.player.getCurrentPlayingSlide())
            document.player.loadPageNo(page);
        const std::clock_t begin = std::clock(); // of the processor: others may keep it busy
        picture.update({0, int(y), 1366, 1024});
        slowest = std::max(slowest, 1000.0 * double(std::clock() - begin) / CLOCKS_PER_SEC);
        state.PauseTiming();
        document.time.advance(16ms); // the pictures come meanwhile
        state.ResumeTiming();
    }
    state.counters["slowest_ms"] = slowest;
}
// The arguments are the zoom in percent. The fixed 1000 steps scroll 60000 pixels in each run,
// which keeps the slowest of them comparable.
BENCHMARK(scrollThroughPages)->Arg(100)->Arg(150)->Unit(benchmark::kMillisecond)->Iterations(1000);

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication app(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
