#pragma once

#include <QDateTime>
#include <chrono>
#include <functional>
#include <map>
#include <memory>

using namespace std::chrono_literals;

// A delay that somebody waits for. It ends with its owner: destroyed or assigned anew, it never fires.
class Timer
{
public:
    Timer() = default;
    Timer(Timer&&) noexcept = default;
    Timer& operator=(Timer&& other) noexcept;
    ~Timer() { cancel(); }

    void cancel();
    bool active() const; // false inside the last run of its own task

private:
    friend class Scheduler;
    struct Job;
    explicit Timer(std::shared_ptr<Job> job) : m_job(std::move(job)) {}
    std::shared_ptr<Job> m_job;
};

// The program's only source of time. Tasks run one at a time, ordered by due time, then by when they were
// asked for; a task never runs inside the call that asks for it.
class Scheduler
{
public:
    using Duration = std::chrono::milliseconds;
    using Task = std::function<void()>;
    static constexpr Duration frame = 16ms;

    virtual ~Scheduler() = default;

    [[nodiscard]] Timer after(Duration delay, Task task);
    [[nodiscard]] Timer every(Duration interval, Task task);
    [[nodiscard]] Timer nextFrame(Task task) { return after(frame, std::move(task)); }

    // Runs when the running event has returned, whatever became of the caller. For hand-overs and for freeing
    // things that may still be in use; a task that touches an object belongs in a Timer of that object.
    void post(Task task);

    // For the end of the program, and of each scheduler: no task runs any more. What they held goes, and may
    // still ask for the time and for a delay.
    void forgetAll();

    virtual Duration now() const = 0;        // since an arbitrary start, never runs backwards
    virtual QDateTime wallClock() const = 0; // UTC

protected:
    // Called when the earliest due time may have changed.
    virtual void rearm() = 0;
    bool hasWork();
    Duration nextDue();           // only while hasWork()
    bool runNext(Duration until); // runs the first task due by then; false when there is none

private:
    std::shared_ptr<Timer::Job> enqueue(Duration delay, Duration interval, Task task);
    void dropCancelled();
    std::multimap<Duration, std::shared_ptr<Timer::Job>> m_queue; // equal keys keep the order of insertion
};

// Driven by hand: in tests nothing waits, and 180 seconds take no time.
class ManualScheduler final : public Scheduler
{
public:
    ~ManualScheduler() override { forgetAll(); }
    void advance(Duration time); // runs everything that falls due, each task at its own moment
    void settle() { advance(0ms); }
    void setWallClock(const QDateTime& utc) { m_epoch = utc.addMSecs(-m_now.count()); }

    Duration now() const override { return m_now; }
    QDateTime wallClock() const override { return m_epoch.addMSecs(m_now.count()); }

private:
    void rearm() override {}
    Duration m_now = 0ms;
    QDateTime m_epoch = QDateTime::fromString(u"2026-01-05T09:00Z", Qt::ISODate);
};
