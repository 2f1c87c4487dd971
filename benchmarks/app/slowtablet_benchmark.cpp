// What an old tablet still does in a full class: the gaps in what is heard, how late ink follows the finger,
// and the pictures a second. The client has a share of one core: slowtablet_benchmark [PERCENT, at first 25].

#include "base/eventloopscheduler.h"
#include "clientprocess.h"
#include "inkclient.h"
#include "net/networkhttpclient.h"
#include "practice/classmate/classmate.h"
#include "practice/program/sockets.h"
#include "rtmp/tcptransport.h"

#include <QFile>
#include <atomic>
#include <csignal>
#include <sched.h>
#include <thread>
#include <unistd.h>

namespace {

// With the tablet's own user 38 people make the 39 of the headings below, which also spell out the
// six cameras and the twelve pens; change them together.
constexpr int people = 38, cameras = 6, pens = 12;
constexpr auto phase = 30; // seconds

// Lets a process run for a part of each 8 ms only, and on one core.
class Brake
{
public:
    Brake(pid_t process, int percent) : m_process(process), m_thread([=, this] { run(percent); })
    {
        cpu_set_t first;
        CPU_ZERO(&first);
        CPU_SET(0, &first);
        sched_setaffinity(process, sizeof first, &first); // its threads come later
    }
    ~Brake()
    {
        // The thread must end before the members it uses. Its last SIGCONT leaves the process
        // running and able to quit.
        m_isOver = true;
        m_thread.join();
    }

private:
    void run(int percent)
    {
        constexpr auto turn = 8ms;
        // Counted in microseconds so that odd shares survive: 25 percent are 2000 µs of running
        // and 6000 of rest, 30 percent 2400 and 5600.
        const auto share = std::chrono::duration_cast<std::chrono::microseconds>(turn) * percent / 100;
        while (!m_isOver) {
            kill(m_process, SIGCONT);
            std::this_thread::sleep_for(share);
            // At 100 percent the process is never stopped.
            if (percent < 100)
                kill(m_process, SIGSTOP);
            std::this_thread::sleep_for(turn - share);
        }
        kill(m_process, SIGCONT);
    }

    pid_t m_process;
    std::atomic<bool> m_isOver = false;
    // Declared last, because it starts at once and reads m_isOver, which must be set by then.
    std::thread m_thread;
};

// In seconds, of all its threads.
double timeUsed(pid_t process)
{
    QFile file(u"/proc/%1/stat"_s.arg(process));
    if (!file.open(QFile::ReadOnly))
        return 0;
    // The 14th and 15th fields are the ticks spent in the program and in the kernel for it. The
    // second is the program's name, so a space in that would shift them.
    const QList<QByteArray> fields = file.readAll().split(' ');
    return (fields.value(13).toDouble() + fields.value(14).toDouble()) / double(sysconf(_SC_CLK_TCK));
}

// Writes with the finger for a while, and tells how it went.
void watch(const char* what, Client& client)
{
    std::vector<qint64> delays;
    // The process has worked before this, so only the difference over the phase counts.
    const double before = timeUsed(client.id());
    client.forget();
    QElapsedTimer time;
    time.start();
    for (int point = 0; time.elapsed() < phase * 1000; ++point) {
        // Taken before the point is sent, so the delay includes its way through the pipe and the
        // client's wait for its share of the core.
        const qint64 touched = now().time_since_epoch().count();
        // x runs from 200 to 599 and y from 300 to 499.
        client.put(200 + point % 400, 300 + point * 7 % 200);
        if (waitFor(
                [&] {
                    return shown(client.stamps(),
                                 std::max(touched, next(client.stamps(), "touch", touched))) != 0;
                },
                2))
            delays.push_back(shown(client.stamps(), next(client.stamps(), "touch", touched)) - touched);
        // Ten points a second: after point 5 it waits until 500 ms have passed. If a slow point
        // has used up that time already, the next follows at once.
        waitFor([&] { return time.elapsed() > point * 100; }, 1);
    }
    const auto count = [&](const char* step) {
        return std::count_if(client.stamps().begin(), client.stamps().end(),
                             [&](const Stamp& stamp) { return stamp.step == step; });
    };
    // All counts are since forget() above. Of 30 s, 7.5 s of processor time make 25 % of a core.
    std::printf("%s: %d gaps in %d s of sound, %.1f pictures a second, %.0f %% of a core\n", what,
                int(count("gap")), int(count("second")), double(count("shown")) / phase,
                100 * (timeUsed(client.id()) - before) / phase);
    if (!delays.empty())
        print("  finger to screen", delays);
    std::fflush(stdout);
}

int measure(int percent)
{
    EventLoopScheduler scheduler;
    practice::PracticeRoom room(scheduler);
    practice::Sockets web(scheduler, room);
    if (!web.listen(0, 0))
        return 1;
    const QString address = u"http://127.0.0.1:%1"_s.arg(web.httpPort());
    // The clients use the room's own media port here; nothing is stamped on the server's side.
    room.setAddresses({.web = address, .mediaPort = web.rtmpPort()});
    NetworkHttpClient http(scheduler);
    room.use(
        room.school().addLesson({.title = u"A full class"_s, .start = scheduler.wallClock(), .seats = people},
                                room.school().accounts().front().get()));

    Client tablet(room.presenterLink(), {}, address, web.rtmpPort());
    // Set before the tablet enters, so that is slowed too. Declared after the tablet, so it ends
    // first: Client's destructor waits for the process to finish, which a stopped one cannot.
    const Brake brake(tablet.id(), percent);
    std::vector<std::unique_ptr<practice::Classmate>> mates;
    for (int i = 0; i < people; ++i) {
        // The classmates live in this process, outside the brake, and move on while waitFor turns
        // the event loop.
        auto& mate = *mates.emplace_back(std::make_unique<practice::Classmate>(
            scheduler, practice::Classmate::Network{http, rtmp::tcpConnector(scheduler), web.rtmpPort()}));
        mate.offers = practice::Classmate::Offers::Accept;
        const QString name = u"Pupil %1"_s.arg(i + 1);
        mate.join(room.attendeeLink(), name);
        // One after the other, and each is in before the grant below calls him by name.
        if (!waitFor([&] { return mate.isIn(); }, 20)) {
            std::fputs("Not everybody got into the class.\n", stderr);
            return 1;
        }
        if (i < cameras)
            room.grant(name, u"video"_s);
    }
    if (!waitFor([&] { return next(tablet.stamps(), "ready", 0) != 0; }, 60))
        return 1;
    std::printf("milliseconds, of most points and of 95 in 100\n");
    watch("A class of 39 with six cameras", tablet);

    const int tab = room.openFile(u"A sum for every day"_s);
    constexpr double apart = 5000; // some pages
    std::vector<Scribbler> writers;
    // The tops are 0, 5000 and so on up to 55000, far more apart than the 400 a scribble is high.
    for (int i = 0; i < pens; ++i)
        writers.emplace_back(i, tab, apart * i);
    // Held until measure returns, so the pens go on writing while the film plays: each watch adds
    // to the load of the one before.
    const Timer writing = scheduler.every(Scheduler::frame, [&] {
        for (Scribbler& writer : writers)
            room.classroom().objects().apply(writer.step(room.classroom().board()));
    });
    watch("Twelve of them write on twelve pages", tablet);

    mates.front()->showFilm(u"A film"_s, u"rtmp://127.0.0.1:%1/cfx/st/mp4:film"_s.arg(web.rtmpPort()));
    watch("And a film plays", tablet);
    return 0;
}

} // namespace

int main(int argc, char** argv)
{
    // Without an argument the share is 25 percent.
    return runAsBoth(argc, argv,
                     [] { return measure(QCoreApplication::arguments().value(1, u"25"_s).toInt()); });
}
