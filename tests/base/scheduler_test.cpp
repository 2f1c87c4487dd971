#include "base/schedulerworker.h"
#include "base/singleinstance.h"

#include <QEventLoop>
#include <QSemaphore>
#include <gtest/gtest.h>

// The same rules hold for the scheduler of the program and for the one that tests drive by hand.
template <class T>
struct Drive;
template <>
struct Drive<ManualScheduler>
{
    static void run(ManualScheduler& time, Scheduler::Duration duration) { time.advance(duration); }
};
template <>
struct Drive<EventLoopScheduler>
{
    static void run(EventLoopScheduler& time, Scheduler::Duration duration)
    {
        QEventLoop loop;
        const Timer end = time.after(duration, [&] { loop.quit(); });
        loop.exec();
    }
};

template <class T>
class AnyScheduler : public testing::Test
{
protected:
    T time;
    void run(Scheduler::Duration duration) { Drive<T>::run(time, duration); }
};
using Schedulers = testing::Types<ManualScheduler, EventLoopScheduler>;
TYPED_TEST_SUITE(AnyScheduler, Schedulers);

TYPED_TEST(AnyScheduler, runsTasksByDueTimeThenByOrderOfAsking)
{
    std::string order;
    // Far enough behind the others that a busy machine doesn't change the order while it is asked for.
    const Timer c = this->time.after(100ms, [&] { order += 'c'; });
    this->time.post([&] { order += '0'; });
    const Timer a = this->time.after(2ms, [&] { order += 'a'; });
    const Timer b = this->time.after(2ms, [&] { order += 'b'; });
    EXPECT_EQ(order, "");
    this->run(110ms);
    EXPECT_EQ(order, "0abc");
}

TYPED_TEST(AnyScheduler, forgetsADelayWithItsOwnerAndWhenItIsReplaced)
{
    int fired = 0;
    Timer replaced = this->time.after(1ms, [&] { fired += 100; });
    {
        const Timer gone = this->time.after(1ms, [&] { fired += 10; });
    }
    replaced = this->time.after(2ms, [&] { ++fired; });
    EXPECT_TRUE(replaced.active());
    this->run(5ms);
    EXPECT_EQ(fired, 1);
    EXPECT_FALSE(replaced.active());
}

TYPED_TEST(AnyScheduler, letsARepeatingTaskEndItselfAndFreeItsOwner)
{
    struct Owner
    {
        int left = 3;
        Timer timer;
    };
    auto owner = std::make_unique<Owner>();
    int runs = 0;
    owner->timer = this->time.every(1ms, [&] {
        ++runs;
        if (--owner->left == 0)
            owner.reset();
    });
    for (int i = 0; i < 1000 && owner; ++i) // a busy machine lets ticks go by
        this->run(3ms);
    this->run(3ms);
    EXPECT_EQ(runs, 3);
    EXPECT_FALSE(owner);
}

TYPED_TEST(AnyScheduler, freesAtItsEndWhatMayStillAskForADelay)
{
    bool isFree = false;
    Timer last;
    {
        TypeParam ending;
        const std::shared_ptr<void> leaving(nullptr, [&](auto) {
            last = ending.after(1ms, [] {});
            isFree = true;
        });
        ending.post([leaving] {});
    }
    EXPECT_TRUE(isFree);
    EXPECT_FALSE(last.active());
}

TYPED_TEST(AnyScheduler, hasAWorkerThatReportsAfterItsWork)
{
    int done = 0, heard = 0;
    workerFor(this->time)->run([] {}, [&] { heard = -1; }); // it goes before its work is heard of
    const auto worker = workerFor(this->time);
    worker->run([&] { done = 10; }, [&] { heard = done; });
    EXPECT_EQ(heard, 0);
    for (int i = 0; i < 1000 && heard == 0; ++i)
        this->run(5ms);
    EXPECT_EQ(heard, 10);
}

TEST(ManualScheduler, showsEachTaskItsOwnMoment)
{
    ManualScheduler time;
    std::vector<Scheduler::Duration> moments;
    const Timer tick = time.every(100ms, [&] { moments.push_back(time.now()); });
    const auto start = time.wallClock();
    time.advance(350ms);
    EXPECT_EQ(moments, (std::vector<Scheduler::Duration>{100ms, 200ms, 300ms}));
    EXPECT_EQ(start.msecsTo(time.wallClock()), 350);
}

TEST(SingleInstance, isForgottenAtOnceAndFreedAfterTheEvent)
{
    struct Layer
    {
        explicit Layer(int& alive) : count(alive) { ++count; }
        ~Layer() { --count; }
        int& count;
    };
    ManualScheduler time;
    int alive = 0;
    SingleInstance<Layer>::use(time, [&] { return std::make_unique<Layer>(alive); });
    Layer* first = &SingleInstance<Layer>::get();
    SingleInstance<Layer>::destroy();
    EXPECT_EQ(alive, 1);
    EXPECT_NE(&SingleInstance<Layer>::get(), first);
    time.settle();
    EXPECT_EQ(alive, 1);
    SingleInstance<Layer>::destroy();
    SingleInstance<Layer>::reset(); // the program ends before the event returns
    EXPECT_EQ(alive, 0);
}

TEST(ThreadWorker, keepsNobodyWaitingWhoLeavesIt)
{
    QSemaphore mayEnd, ended;
    {
        ThreadWorker worker;
        worker.run(
            [&] {
                mayEnd.acquire();
                ended.release();
            },
            [] { FAIL() << "nobody is there any more"; });
    }
    mayEnd.release();
    ended.acquire();
    QThreadPool::globalInstance()->waitForDone();
    QCoreApplication::processEvents();
}
