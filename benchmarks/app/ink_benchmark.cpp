// How long a point of a stroke takes from the finger to the other client's screen, and where. Two clients in
// processes of their own, without a display, and the practice classroom between them over loopback.

#include "base/eventloopscheduler.h"
#include "clientprocess.h"
#include "inkclient.h"
#include "practice/program/sockets.h"
#include "rtmp/tcptransport.h"

#include <QRandomGenerator>
#include <QTcpSocket>

namespace {

// With x at 100 + i, the points run from 100 to 499.
constexpr int points = 400;

void writeTogether(Scheduler& scheduler, practice::Classroom& room, Client& reader)
{
    std::vector<Scribbler> pens;
    // 7 and 39 share no divisor, so each number from 0 to 38 comes once, in mixed order: 0, 7, 14,
    // 21, 28, 35, 3.
    for (int i = 0; i < 39; ++i)
        pens.emplace_back(i * 7 % 39);
    reader.forget();
    const Timer writing = scheduler.every(Scheduler::frame, [&] {
        for (Scribbler& pen : pens)
            room.objects().apply(pen.step(room.board()));
    });
    QElapsedTimer time;
    time.start();
    // The limit of 20 s lies above the 15 s, so that the elapsed time ends the wait and not the
    // limit.
    waitFor([&] { return time.elapsed() > 15000; }, 20);
    std::vector<qint64> gaps;
    qint64 last = 0;
    for (const Stamp& stamp : reader.stamps()) {
        if (stamp.step != "shown")
            continue;
        // The first picture has none before it, so n pictures give n - 1 gaps.
        if (last > 0)
            gaps.push_back(stamp.time - last);
        last = stamp.time;
    }
    // With fewer than two pictures there is no gap, and print needs at least one.
    if (gaps.empty())
        return;
    print("39 pens: from picture to picture", gaps);
    std::printf("%-44s %7.2f (wanted: 50 at most)\n", "  the longest",
                double(*std::max_element(gaps.begin(), gaps.end())) * 1e-6);
}

int measure()
{
    EventLoopScheduler scheduler;
    practice::PracticeRoom room(scheduler);
    practice::Sockets web(scheduler, room);
    QTcpServer media;
    // Without a port given, media takes a free one, which serverPort() hands to the clients below.
    if (!web.listen(0, 0) || !media.listen(QHostAddress::LocalHost))
        return 1;
    const QString address = u"http://127.0.0.1:%1"_s.arg(web.httpPort());
    room.setAddresses({.web = address});
    Stamps server;
    int connections = 0;
    QObject::connect(&media, &QTcpServer::newConnection, &media, [&] {
        while (QTcpSocket* const socket = media.nextPendingConnection()) {
            // The first two are the writer's.
            const bool isWriter = connections++ < 2;
            // Makes a report for one step. It keeps only the pointer to the name, so names must be
            // literals.
            const auto stamp = [&server](const char* step) {
                return [&server, step] { server.push_back({step, now().time_since_epoch().count()}); };
            };
            // Of the writer's connections what comes in matters, of the reader's what goes out.
            // The other directions are stamped "other", which nobody searches for.
            room.accept(std::make_unique<StampedTransport>(
                rtmp::tcpTransport(scheduler, std::unique_ptr<QTcpSocket>(socket)),
                stamp(isWriter ? "come" : "other"), stamp(isWriter ? "other" : "gone")));
        }
    });

    // The reader starts only after both of the writer's connections are there, because the count
    // alone tells whose a connection is.
    Client writer(room.presenterLink(), {}, address, media.serverPort());
    if (!waitFor([&] { return connections == 2; }, 30))
        return 1;
    Client reader(room.attendeeLink(), u"Ann"_s, address, media.serverPort());
    const auto isReady = [](Client& client) { return next(client.stamps(), "ready", 0) != 0; };
    if (!waitFor([&] { return isReady(writer) && isReady(reader); }, 60))
        return 1;

    std::vector<qint64> own, sent, arrived, passed, received, painted, all;
    for (int i = 0; i < points; ++i) {
        // The touch is searched from 0 below, so the earlier point's stamps must go first.
        writer.forget();
        reader.forget();
        server.clear();
        writer.put(100 + i, 300 + (i * 7) % 200);
        const bool isThere = waitFor(
            [&] {
                // Each search starts at an earlier step's time, and a 0 anywhere ends this try;
                // the next one sees what has arrived since.
                const qint64 touch = next(writer.stamps(), "touch", 0);
                const qint64 written = touch ? next(writer.stamps(), "written", touch) : 0;
                // Searched from the touch and not from "written", as that is stamped only after
                // the write returns and the server may have the bytes by then. The difference can
                // thus fall below zero.
                const qint64 come = written ? next(server, "come", touch) : 0;
                const qint64 gone = come ? next(server, "gone", come) : 0;
                // From "come" for the same reason: "gone" is stamped after the server's write.
                const qint64 read = gone ? next(reader.stamps(), "read", come) : 0;
                const qint64 there = read ? shown(reader.stamps(), read) : 0;
                // Asked last, so a point counts only when both screens have shown it.
                const qint64 here = there ? shown(writer.stamps(), touch) : 0;
                if (!here)
                    return false;
                own.push_back(here - touch);
                sent.push_back(written - touch);
                arrived.push_back(come - written);
                passed.push_back(gone - come);
                received.push_back(read - gone);
                painted.push_back(there - read);
                // The five parts between touch and there add up to this one: 2 + 1 + 3 + 1 + 9 ms
                // make 16. The writer's own screen is not among them.
                all.push_back(there - touch);
                return true;
            },
            2);
        if (!isThere)
            std::fprintf(stderr, "Point %d was not seen.\n", i);
        // At no fixed distance from the frames.
        QElapsedTimer pause;
        pause.start();
        // From 5 to 20 ms.
        const int length = 5 + int(QRandomGenerator::global()->bounded(16));
        waitFor([&] { return pause.elapsed() >= length; }, 1);
    }
    // All seven lists are filled together, so this one answers for the others, none of which print
    // could take empty.
    if (all.empty())
        return 1;
    std::printf("%-44s %7s %7s\n", "milliseconds, of most points and of 95 in 100", "50 %", "95 %");
    print("finger to the writer's own screen", own);
    print("finger to the writer's socket", sent);
    print("  on the way to the server", arrived);
    print("  in the server", passed);
    print("  on the way to the other client", received);
    print("  from its socket to its screen", painted);
    print("finger to the other client's screen", all);
    // Goes on with the same room and reader, which are still connected.
    writeTogether(scheduler, room.classroom(), reader);
    return 0;
}

} // namespace

int main(int argc, char** argv) { return runAsBoth(argc, argv, measure); }
