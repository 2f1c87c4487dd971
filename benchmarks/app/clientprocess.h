/*
 * Starts a copy of the running program as a client, gathers what it tells, and lends both
 * benchmarks their waiting, printing and drawing. Client writes points to the child's input and
 * turns its output lines into Stamps, which next and shown search. The child's output arrives
 * while waitFor turns the event loop, so a condition that reads stamps belongs inside it.
 * Scribbler stands apart: it writes strokes straight to a board.
 */
#pragma once

#include "drawing/ratios.h"
#include "practice/board/boardstorage.h"
#include "stamps.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QPolygonF>
#include <QProcess>
#include <algorithm>
#include <cmath>
#include <cstdio>

using namespace Qt::StringLiterals;

// A client of ink_benchmark or slowtablet_benchmark in a process of its own, and what it tells.

struct Stamp
{
    QByteArray step;
    qint64 time; // in nanoseconds
};
using Stamps = std::vector<Stamp>;

// The first one of this kind from then on, or 0.
inline qint64 next(const Stamps& stamps, const QByteArray& step, qint64 from)
{
    // Searches in the order of arrival, not of time. The 0 for nothing found lets callers chain
    // searches and stop at the first that fails.
    for (const Stamp& stamp : stamps) {
        if (stamp.step == step && stamp.time >= from)
            return stamp.time;
    }
    return 0;
}

// When a frame was shown that was begun after this moment.
inline qint64 shown(const Stamps& stamps, qint64 from)
{
    // The "frame" stamp holds the frame's beginning: for a touch at 100, a frame begun at 90 and
    // shown at 110 does not count.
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
        m_process.waitForStarted();
    }
    pid_t id() const { return pid_t(m_process.processId()); }
    ~Client()
    {
        // The end of its input makes the child quit; otherwise the wait below would run into its
        // time limit.
        m_process.closeWriteChannel();
        m_process.waitForFinished();
    }
    void put(int x, int y) { m_process.write(QByteArray::number(x) + ' ' + QByteArray::number(y) + '\n'); }
    const Stamps& stamps()
    {
        // Takes whole lines only; the beginning of a line stays with the process until its rest
        // has come.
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

inline bool waitFor(const std::function<bool()>& condition, int seconds)
{
    QElapsedTimer time;
    time.start();
    // The condition is asked once more after the loop, so it runs at least twice even if it holds
    // at once.
    while (!condition() && time.elapsed() < seconds * 1000)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 5);
    return condition();
}

inline void print(const char* what, std::vector<qint64> times)
{
    std::sort(times.begin(), times.end());
    const auto milliseconds = [&](size_t percent) {
        // Needs at least one time and a percent below 100: of 400 sorted times, 95 picks index
        // 380.
        return double(times[times.size() * percent / 100]) * 1e-6;
    };
    std::printf("%-44s %7.2f %7.2f\n", what, milliseconds(50), milliseconds(95));
}

// Somebody in a class where everybody writes over each other, as fast as fingers do.
class Scribbler
{
public:
    explicit Scribbler(int number, int tab = 0, double top = 0) : m_number(number), m_tab(tab), m_top(top) {}

    practice::BoardUpdates step(practice::BoardStorage& board)
    {
        constexpr size_t longest = 240;
        const double turn = ++m_step * 0.02 + m_number;
        const QPointF point(500 + 300 * std::sin(turn), m_top + 350 + 200 * std::cos(turn * 1.7));
        ShapeRecord record{.userId = QString::number(1000 + m_number),
                           .parentId = u"content_%1"_s.arg(m_tab),
                           .type = u"freehand"_s,
                           .uniqueName = u"%1_%2"_s.arg(1000 + m_number).arg(m_strokes)};
        record.lineSize = 4;
        // The product is formed before the mask cuts it to 24 bits: number 15 gives 0x10F0D00, and
        // so 0x0F0D00.
        record.lineColor = 0x10F0D0 * (m_number + 1) & 0xFFFFFF;
        m_points.push_back(point);
        // Point 1 goes out as "draw", points 2 to 239 as "move" with the newest point alone, and
        // the 240th as "done" with the whole stroke.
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
        // Gives the next stroke a uniqueName of its own.
        ++m_strokes;
        return board.write(record, u"done"_s);
    }

private:
    int m_number;
    int m_tab;
    double m_top; // of the place on the board
    int m_step = 0;
    int m_strokes = 0;
    std::vector<QPointF> m_points;
};
