/*
 * Turns a recorded figure or pen stroke, told as two lists of numbers, into a painter path or into
 * plain lines of points. One loop reads both lists side by side and leads a pen, which is either a
 * QPainterPath or an Ink with methods of the same names. The lists share no index: a command takes
 * its points from where the one before left off, so a known command that can't be drawn must still
 * take its own.
 */
#include "recording/board/outline.h"

#include "base/numbers.h"
#include "drawing/ratios.h"

namespace recording {

namespace {

constexpr int mostCommands = 20000; // in one figure; nobody draws more

// The entries of a list "a,b,c", one after the other.
class Entries
{
public:
    explicit Entries(QStringView list) : m_rest(list) {}
    bool isAtEnd() const { return m_isAtEnd; }
    QStringView next()
    {
        const qsizetype comma = m_rest.indexOf(u',');
        const QStringView entry = comma < 0 ? m_rest : m_rest.first(comma);
        // The end is known once an entry with no comma after it was taken. So an empty list still
        // gives one empty entry, and "1,2," gives an empty third.
        m_isAtEnd = comma < 0;
        m_rest = comma < 0 ? QStringView() : m_rest.sliced(comma + 1);
        return entry;
    }

private:
    QStringView m_rest;
    bool m_isAtEnd = false;
};

class Points
{
public:
    Points(QStringView list, QSizeF unit) : m_entries(list), m_unit(unit) {}
    QPointF next() // not on paper when there is none
    {
        const double x = coordinate() * m_unit.width();
        return {x, coordinate() * m_unit.height()};
    }

private:
    double coordinate()
    {
        // NaN stands for a number that is missing or unreadable. Such an entry is still used up,
        // so those after it keep their places.
        return m_entries.isAtEnd() ? qQNaN() : readNumber(m_entries.next()).value_or(qQNaN());
    }
    Entries m_entries;
    QSizeF m_unit;
};

// Leads the pen. A command that lacks a coordinate is left out.
template <class Pen>
void trace(Entries commands, Points points, Pen& pen)
{
    for (int i = 0; i < mostCommands && !commands.isAtEnd(); ++i) {
        const int command = readInt(commands.next());
        if (command < 1 || command > 6)
            continue;
        if (command == 4 || command == 5)
            points.next(); // these have room for a point that they don't use
        // The points are read before any is checked. At a unit of 1, "1,3" with "0,0,5,9,10,0"
        // moves to (0, 0), then curves by way of (5, 9) to (10, 0).
        const QPointF first = points.next();
        const QPointF second = command == 3 || command == 6 ? points.next() : first;
        const QPointF third = command == 6 ? points.next() : second;
        if (!isOnPaper(first) || !isOnPaper(second) || !isOnPaper(third))
            continue;
        if (command == 1 || command == 4)
            pen.moveTo(first);
        else if (command == 3)
            pen.quadTo(first, second);
        else if (command == 6)
            pen.cubicTo(first, second, third);
        else
            pen.lineTo(first);
    }
}

struct Ink
{
    std::vector<std::vector<QPointF>> lines;

    void moveTo(QPointF point) { lines.push_back({point}); }
    void lineTo(QPointF point)
    {
        // A pen that was never put down starts at (0, 0), as a QPainterPath does.
        if (lines.empty())
            moveTo({});
        lines.back().push_back(point);
    }
    void quadTo(QPointF control, QPointF end)
    {
        QPainterPath curve(last());
        curve.quadTo(control, end);
        follow(curve);
    }
    void cubicTo(QPointF control, QPointF otherControl, QPointF end)
    {
        QPainterPath curve(last());
        curve.cubicTo(control, otherControl, end);
        follow(curve);
    }

private:
    QPointF last() const { return lines.empty() ? QPointF() : lines.back().back(); }
    void follow(const QPainterPath& curve)
    {
        constexpr int pieces = 8;
        // Counts from 1 because the start of the curve is already the last point of the line.
        for (int i = 1; i <= pieces; ++i)
            lineTo(curve.pointAtPercent(double(i) / pieces));
    }
};

} // namespace

QPainterPath pathOf(QStringView commands, QStringView coordinates, QSizeF unit)
{
    QPainterPath path;
    trace(Entries(commands), {coordinates, unit}, path);
    return path;
}

std::vector<std::vector<QPointF>> linesOf(QStringView commands, QStringView coordinates, QSizeF unit)
{
    Ink ink;
    trace(Entries(commands), {coordinates, unit}, ink);
    std::erase_if(ink.lines, [](const auto& line) { return line.size() < 2; }); // the pen only moved
    // A member of a local isn't moved by itself on return; without this the lines would be copied.
    return std::move(ink.lines);
}

} // namespace recording
