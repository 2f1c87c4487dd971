// How long a point of a stroke takes from the finger to the other client's screen, and where. Two clients in
// processes of their own, without a display, and the practice classroom between them over loopback.

#include "base/eventloopscheduler.h"
#include "drawing/ratios.h"
#include "inkclient.h"
#include "practice/program/sockets.h"
#include "rtmp/tcptransport.h"
#include "shell/guardedapplication.h"
#include "stamps.h"

#include <QElapsedTimer>
#include <QPolygonF>
#include <QProcess>
#include <QRandomGenerator>
#include <QTcpSocket>
#include <algorithm>
#include <cmath>
#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

constexpr int points = 400;

struct Stamp
{
    QByteArray step;
    qint64 time; // in nanoseconds
};
using Stamps = std::vector<Stamp>;

// The first one of this kind from then on, or 0.
qint64 next(const Stamps& stamps, const QByteArray& step, qint64 from)
{
    for (const Stamp& stamp : stamps) {
        if (stamp.step == step && stamp.time >= from)
            return stamp.time;
    }
    return 0;
}

// When a frame was shown that was begun after this moment.
qint64 shown(const Stamps& stamps, qint64 from)
{
    const qint64 frame = next(stamps, "frame", from);
    return frame ? next(stamps, "shown", frame) : 0;
}

class Client
{
public:
    Client(const QString& link, const QString& name, const QString& web, quint16 mediaPort)
    {
        m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        m_process.start(QCoreApplication::applicationFilePath(),
                        {link, name, web, QString::number(mediaPort)});
    }
    ~Client()
    {
        m_process.closeWriteChannel();
        m_process.waitForFinished();
    }
    void put(int x, int y) { m_process.write(QByteArray::number(x) + ' ' + QByteArray::number(y) + '\n'); }
    const Stamps& stamps()
    {
        while (m_process.canReadLine()) {
            const auto words = m_process.readLine().trimmed().split(' ');
            if (words.size() == 2)
                m_stamps.push_back({words[0], words[1].toLongLong()});
        }
        return m_stamps;
    }
    void forget() { m_stamps.clear(); }

private:
    QProcess m_process;
    Stamps m_stamps;
};

bool waitFor(const std::function<bool()>& condition, int seconds)
{
    QElapsedTimer time;
    time.start();
    while (!condition() && time.elapsed() < seconds * 1000)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 5);
    return condition();
}

void print(const char* what, std::vector<qint64> times)
{
    std::sort(times.begin(), times.end());
    const auto milliseconds = [&](size_t percent) {
        return double(times[times.size() * percent / 100]) * 1e-6;
    };
    std::printf("%-44s %7.2f %7.2f\n", what, milliseconds(50), milliseconds(95));
}

// Somebody in a class where everybody writes over each other, as fast as fingers do.
class Scribbler
{
public:
    explicit Scribbler(int number) : m_number(number) {}

    practice::BoardUpdates step(practice::BoardStorage& board)
    {
        constexpr size_t longest = 240;
        const double turn = ++m_step * 0.02 + m_number;
        const QPointF point(500 + 300 * std::sin(turn), 350 + 200 * std::cos(turn * 1.7));
        ShapeRecord record{.userId = QString::number(1000 + m_number),
                           .parentId = u"content_0"_s,
                           .type = u"freehand"_s,
                           .uniqueName = u"%1_%2"_s.arg(1000 + m_number).arg(m_strokes)};
        record.lineSize = 4;
        record.lineColor = 0x10F0D0 * (m_number + 1) & 0xFFFFFF;
        m_points.push_back(point);
        if (m_points.size() < longest) {
            record.start = pointText(point);
            return board.write(record, m_points.size() == 1 ? u"draw"_s : u"move"_s);
        }
        const QRectF box = QPolygonF(QList<QPointF>(m_points.begin(), m_points.end())).boundingRect();
        record.start = pointText(box.topLeft());
        record.end = pointText(box.bottomRight());
        record.shapeRatios = ratios::generate(record.type, box.topLeft(), box.bottomRight(), {{1600, 1600}}) +
                             ratios::mark + strokePoints(m_points, box.center(), box.size());
        m_points.clear();
        ++m_strokes;
        return board.write(record, u"done"_s);
    }

private:
    int m_number;
    int m_step = 0;
    int m_strokes = 0;
    std::vector<QPointF> m_points;
};

void writeTogether(Scheduler& scheduler, practice::Classroom& room, Client& reader)
{
    std::vector<Scribbler> pens;
    for (int i = 0; i < 39; ++i)
        pens.emplace_back(i * 7 % 39);
    reader.forget();
    const Timer writing = scheduler.every(Scheduler::frame, [&] {
        for (Scribbler& pen : pens)
            room.objects().apply(pen.step(room.board()));
    });
    QElapsedTimer time;
    time.start();
    waitFor([&] { return time.elapsed() > 15000; }, 20);
    std::vector<qint64> gaps;
    qint64 last = 0;
    for (const Stamp& stamp : reader.stamps()) {
        if (stamp.step != "shown")
            continue;
        if (last > 0)
            gaps.push_back(stamp.time - last);
        last = stamp.time;
    }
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
            const auto stamp = [&server](const char* step) {
                return [&server, step] { server.push_back({step, now().time_since_epoch().count()}); };
            };
            room.accept(std::make_unique<StampedTransport>(
                rtmp::tcpTransport(scheduler, std::unique_ptr<QTcpSocket>(socket)),
                stamp(isWriter ? "come" : "other"), stamp(isWriter ? "other" : "gone")));
        }
    });

    Client writer(room.presenterLink(), {}, address, media.serverPort());
    if (!waitFor([&] { return connections == 2; }, 30))
        return 1;
    Client reader(room.attendeeLink(), u"Ann"_s, address, media.serverPort());
    const auto isReady = [](Client& client) { return next(client.stamps(), "ready", 0) != 0; };
    if (!waitFor([&] { return isReady(writer) && isReady(reader); }, 60))
        return 1;

    std::vector<qint64> own, sent, arrived, passed, received, painted, all;
    for (int i = 0; i < points; ++i) {
        writer.forget();
        reader.forget();
        server.clear();
        writer.put(100 + i, 300 + (i * 7) % 200);
        const bool isThere = waitFor(
            [&] {
                const qint64 touch = next(writer.stamps(), "touch", 0);
                const qint64 written = touch ? next(writer.stamps(), "written", touch) : 0;
                const qint64 come = written ? next(server, "come", touch) : 0;
                const qint64 gone = come ? next(server, "gone", come) : 0;
                const qint64 read = gone ? next(reader.stamps(), "read", come) : 0;
                const qint64 there = read ? shown(reader.stamps(), read) : 0;
                const qint64 here = there ? shown(writer.stamps(), touch) : 0;
                if (!here)
                    return false;
                own.push_back(here - touch);
                sent.push_back(written - touch);
                arrived.push_back(come - written);
                passed.push_back(gone - come);
                received.push_back(read - gone);
                painted.push_back(there - read);
                all.push_back(there - touch);
                return true;
            },
            2);
        if (!isThere)
            std::fprintf(stderr, "Point %d was not seen.\n", i);
        // At no fixed distance from the frames.
        QElapsedTimer pause;
        pause.start();
        const int length = 5 + int(QRandomGenerator::global()->bounded(16));
        waitFor([&] { return pause.elapsed() >= length; }, 1);
    }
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
    writeTogether(scheduler, room.classroom(), reader);
    return 0;
}

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    const GuardedApplication app(argc, argv);
    const QStringList words = QCoreApplication::arguments();
    return words.size() == 5 ? runInkClient(words[1], words[2], words[3], words[4]) : measure();
}
