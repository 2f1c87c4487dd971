#include "tests/session/testclass.h"

#include <QGuiApplication>
#include <benchmark/benchmark.h>

// What a class of many costs the client: to join it, to come back to it, and each change of one participant.

namespace {

std::vector<Record> people(int count)
{
    std::vector<Record> people;
    for (int i = 0; i < count; ++i)
        people.push_back(TestClass::person(100 + i, u"Participant %1"_s.arg(i)));
    return people;
}

// Log lines go out as calls: in the log object of this server they would pile up.
struct BigClass : TestClass
{
    BigClass()
    {
        info.setTxtLogs(true);
        connect();
    }
    void rest()
    {
        time.advance(20s);
        mainServer().calls.clear();
    }
};

void join(benchmark::State& state)
{
    BigClass test;
    const auto others = people(int(state.range(0)));
    for (auto _ : state) {
        test.join(others);
        state.PauseTiming();
        test.rest();
        state.ResumeTiming();
    }
}

void oneLeavesAndComes(benchmark::State& state)
{
    BigClass test;
    const int count = int(state.range(0));
    test.join(people(count));
    test.rest();
    const Record info{{u"user"_s, TestClass::person(100 + count / 2, u"Someone"_s)}};
    for (auto _ : state) {
        test.mainServer().callClient(u"OFFLineMessage"_s, {info, ValueList()});
        test.mainServer().callClient(u"OnlineMessage"_s, {info});
        state.PauseTiming();
        test.rest();
        state.ResumeTiming();
    }
}

void oneIsRenamed(benchmark::State& state)
{
    BigClass test;
    const int count = int(state.range(0));
    test.join(people(count));
    const ValueList arguments{100 + count / 2, "New name", ""};
    for (auto _ : state)
        test.mainServer().callClient(u"UpdateUserNameUFS"_s, arguments);
}

BENCHMARK(join)->Arg(10)->Arg(500)->Unit(benchmark::kMicrosecond);
BENCHMARK(oneLeavesAndComes)->Arg(10)->Arg(500)->Iterations(2000);
BENCHMARK(oneIsRenamed)->Arg(10)->Arg(500);

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication app(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
