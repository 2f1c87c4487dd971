// How long a client takes for the first event of a shared object, from the message's bytes to the handle's
// report. It must grow no faster than the number of slots.

#include "rtmp/link.h"
#include "rtmp/memorywire.h"
#include "rtmp/objectmessage.h"
#include "rtmp/remoteobjects.h"

#include <benchmark/benchmark.h>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

class NoUser final : public Link::User
{
    void linkOpened() override {}
    void linkReceived(const MessageView&) override {}
    void linkLost(const QString&) override {}
};

Message firstEvent(int count)
{
    ObjectMessage message{u"tab_1"_s, 0, true, {{ObjectEvent::UseSuccess}}};
    const QString shape =
        u"²7²content_1²3²line²line_12²10:20²30:40²0.1:0.2:0.3:0.4²0²2²255²0²²²false²draw²17²"_s;
    for (int i = 0; i < count; ++i)
        message.events.push_back({ObjectEvent::Change, u"s_line_"_s + QString::number(i), shape});
    return writeObjectMessage(message, Encoding::Amf0);
}

void takeFirstEvent(benchmark::State& state)
{
    ManualScheduler time;
    MemoryWire wire(time);
    NoUser user;
    const auto link = Link::open(time, wire.connector()({}), Handshake::Role::Client, user);
    const Message message = firstEvent(int(state.range()));
    for (auto _ : state) {
        state.PauseTiming();
        const auto objects = std::make_shared<RemoteObjects>(time, link);
        auto object = objects->open(u"tab_1"_s, Content::Kept);
        size_t changes = 0;
        object->onSync = [&](const Sync& sync) { changes = sync.changes.size(); };
        state.ResumeTiming();
        objects->take(message);
        state.PauseTiming();
        object.reset();
        if (changes != size_t(state.range()))
            state.SkipWithError("The first event is not complete.");
        state.ResumeTiming();
    }
    link->leave();
    state.SetComplexityN(state.range());
}
BENCHMARK(takeFirstEvent)->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond)->Complexity();

// The same texts made and nothing done with them. Many don't fit into the cache, so that this too grows a
// little faster than their number.
void makeTexts(benchmark::State& state)
{
    const Message message = firstEvent(int(state.range()));
    std::vector<QString> texts;
    for (auto _ : state) {
        ObjectMessageReader reader(message);
        for (ObjectEvent event; reader.next(event);) {
            texts.push_back(std::move(event.name));
            texts.push_back(event.value.toText());
        }
        state.PauseTiming();
        texts.clear();
        state.ResumeTiming();
    }
}
BENCHMARK(makeTexts)->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
