/*
 * Turns a text into pen strokes, lists of points placed where the caller wants them. A table holds
 * the strokes of a letter as a short string of coordinates; read() parses it, smooth() lays a
 * curve through the points with the help of between(), and handwriting() slants, scales and shifts
 * the outcome before it moves on to the next letter. Up to that last step everything is in letter
 * units, with y growing downwards.
 */
#include "practice/archive/handwriting.h"

#include <QHash>
#include <QLineF>
#include <QStringList>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

using Stroke = std::vector<QPointF>;

// The slant moves a point by 0.14 for each unit it lies above the foot line at 10: the top of a
// capital goes 1.4 to the right, the end of a tail at 14 goes 0.56 to the left.
constexpr double line = 10, gap = 2.2, blank = 4.5, slant = 0.14;

// Strokes are parted by "|" and pass smoothly through their points; a point that stands twice is a corner.
// Capitals reach from 0 down to 10, small letters begin at 4.
const QHash<QChar, const char*>& letters()
{
    static const QHash<QChar, const char*> all{
        {u'A', "0,10 3.4,0 3.4,0 6.8,10|1.2,6.6 5.6,6.5"},
        {u'H', "0.4,0 0.3,10|5.8,0 5.9,10|0.3,5 5.9,4.8"},
        {u'M', "0,10 0.8,0 0.8,0 3.8,7 3.8,7 6.8,0 6.8,0 7.6,10"},
        {u'T', "0,0.2 6.4,0|3.2,0 3.1,10"},
        {u'W', "0,0 1.8,10 1.8,10 4,2.5 4,2.5 6.2,10 6.2,10 8.2,0"},
        {u'a', "4.9,4.8 2.4,4 0.3,7 2.2,10 4.7,7.6 5,4.3 5,4.3 5,9 6,10"},
        {u'b', "0.5,0 0.5,10 0.5,10 0.6,6 3.2,4 5.3,7 3,10 0.6,9"},
        {u'c', "4.9,5 2.7,4 0.3,7 2.7,10 5,9"},
        {u'd', "4.9,5 2.6,4 0.3,7 2.5,10 4.9,7.6|5,0 5,9 6,10"},
        {u'e', "0.4,7.1 4.9,6.5 2.8,4 0.3,7 2.7,10 5,9"},
        {u'f', "4.4,0.8 2.6,0.6 1.9,3 1.8,10|0,4.5 3.9,4.4"},
        {u'g', "4.9,4.8 2.5,4 0.3,7 2.5,9.6 4.9,7.4|5,4.2 5,11 2.8,13.6 0.5,12.6"},
        {u'h', "0.5,0 0.5,10 0.5,10 0.8,5.8 3,4 4.8,6 4.9,10"},
        {u'i', "0.8,4.2 0.8,9 1.6,10|0.8,1.7 0.9,2.1"},
        {u'k', "0.5,0 0.5,10|4.4,4.2 0.7,7.2 0.7,7.2 4.8,10"},
        {u'l', "0.8,0 0.8,9 1.8,10"},
        {u'm', "0.5,4.2 0.5,10 0.5,10 0.8,5.6 2.5,4 3.8,6 3.8,10 3.8,10 4.1,5.6 5.8,4 7.1,6 7.2,10"},
        {u'n', "0.5,4.2 0.5,10 0.5,10 0.8,5.8 3,4 4.8,6 4.9,10"},
        {u'o', "2.8,4 0.3,7 2.8,10 5.3,7 2.8,4"},
        {u'p', "0.5,4.2 0.5,14|0.5,6 3,4 5.3,7 3,10 0.6,8.6"},
        {u'r', "0.5,4.2 0.5,10 0.5,10 0.9,5.8 3.6,4.3"},
        {u's', "4.2,4.8 2.3,4 0.7,5.4 4,8.2 2.3,10 0.2,9.2"},
        {u't', "1.8,1.2 1.8,8.6 3.6,10|0,4.3 3.7,4.2"},
        {u'u', "0.5,4.2 0.6,8.4 2.6,10 4.7,7.6 4.8,4.2 4.8,4.2 4.9,9 5.8,10"},
        {u'w', "0.3,4.2 1.7,10 1.7,10 3.3,5.4 3.3,5.4 4.9,10 4.9,10 6.4,4.2"},
        {u'y', "0.5,4.2 0.7,8 2.7,9.4 4.7,7.4 4.8,4.2 4.8,4.2 4.7,11 2.7,13.6 0.5,12.8"},
        {u'0', "3,0 0.4,3 0.4,7 3,10 5.6,7 5.6,3 3,0"},
        {u'1', "0.4,2.6 2.8,0 2.8,0 2.8,10"},
        {u'2', "0.4,2.5 2.8,0 5.2,2.4 3.8,6 0.2,10 0.2,10 5.6,9.9"},
        {u'3', "0.4,1.2 3,0 5.1,2.3 2.5,4.6 2.5,4.6 5.6,7.2 3,10 0.2,8.8"},
        {u'4', "3.9,0 0.2,6.8 0.2,6.8 6,6.7|4.3,4 4.3,10"},
        {u'5', "5.1,0 1,0.1 1,0.1 0.6,4.4 0.6,4.4 3.3,3.8 5.5,6.8 3,10 0.3,9"},
        {u'6', "4.7,0.3 1.6,3 0.4,7 3,10 5.5,7.4 3.2,4.8 0.7,7"},
        {u'7', "0.2,0.1 5.4,0 5.4,0 2,10"},
        {u'8', "3,4.6 0.8,2.3 3,0 5.2,2.3 3,4.6 0.4,7.4 3,10 5.6,7.4 3,4.6"},
        {u'9', "5.2,2.8 2.8,5.2 0.5,2.8 3,0 5.3,2.6 4.9,7 3.2,10"},
        {u'=', "0,5.2 5,5|0,7.8 5,7.6"},
        {u':', "0.6,5.2 0.8,5.4|0.6,9.4 0.8,9.7"},
        {u'+', "2.6,3.8 2.6,9|0,6.4 5.2,6.3"},
        {u'·', "0.6,6.3 0.9,6.6"},
        {u'.', "0.5,9.6 0.8,9.9"},
        {u'!', "0.8,0 0.8,6.8|0.8,9.6 0.9,9.9"},
        {u'?', "0.3,2.2 2.5,0 4.7,2.2 2.6,4.8 2.5,7|2.5,9.6 2.6,9.9"},
        {u'½', "0.4,1.4 1.5,0 1.5,0 1.5,4.2|0,6.1 4,4.9|1.9,7.4 3.1,6.2 4.2,7.4 1.8,10.6 1.8,10.6 4.5,10.5"},
        {u'²', "0.2,0.8 1.3,-0.4 2.4,0.8 0.1,3.6 0.1,3.6 2.8,3.5"},
    };
    return all;
}

// A Catmull-Rom curve: t = 0 gives `from` and t = 1 gives `to`, while the outer two points only
// bend it. Neighbouring pieces share their direction where they meet, so no kink shows.
QPointF between(QPointF before, QPointF from, QPointF to, QPointF after, double t)
{
    return (from * 2 + (to - before) * t + (before * 2 - from * 5 + to * 4 - after) * t * t +
            (from * 3 - before - to * 3 + after) * t * t * t) /
           2;
}

// Needs at least one knot, since the size less one would wrap round for none.
Stroke smooth(const Stroke& knots)
{
    const size_t last = knots.size() - 1;
    const bool isRound = knots.front() == knots.back(); // and has no corner where it ends
    Stroke points{knots.front()};
    for (size_t i = 1; i <= last; ++i) {
        const QPointF from = knots[i - 1], to = knots[i];
        // A doubled point has no length to draw. It also stands in as the outer neighbour of the
        // pieces on both sides, so neither bends towards the other: both legs of the "A" come out
        // straight.
        if (from == to)
            continue;
        // At an open end the end point is its own neighbour. A round stroke such as the "o" looks
        // past the seam instead, skipping the knot that stands at both ends.
        const QPointF before = i > 1 ? knots[i - 2] : isRound ? knots[last - 1] : from;
        const QPointF after = i < last ? knots[i + 1] : isRound ? knots[1] : to;
        // Counted in letter units, so the height asked for does not change it: a piece 10 long
        // gets 15 steps, a very short one still 2.
        const int steps = std::max(2, int(1.5 * QLineF(from, to).length()));
        for (int step = 1; step <= steps; ++step)
            points.push_back(between(before, from, to, after, double(step) / steps));
    }
    return points;
}

std::vector<Stroke> read(const char* letter)
{
    std::vector<Stroke> strokes;
    for (const QString& stroke : QString::fromLatin1(letter).split(u'|')) {
        Stroke knots;
        for (const QString& point : stroke.split(u' '))
            knots.emplace_back(point.section(u',', 0, 0).toDouble(), point.section(u',', 1).toDouble());
        strokes.push_back(smooth(knots));
    }
    return strokes;
}

} // namespace

std::vector<std::vector<QPointF>> handwriting(const QString& text, QPointF corner, double height)
{
    const double scale = height / line;
    std::vector<Stroke> written;
    double left = 0;
    for (const QChar character : text) {
        const char* const letter = letters().value(character);
        // Spaces and unknown characters alike come out of the table as null and just move the pen
        // on.
        if (!letter) {
            left += blank;
            continue;
        }
        double right = left;
        for (Stroke stroke : read(letter)) {
            for (QPointF& point : stroke) {
                // The width must be taken before the next line overwrites the point, and it leaves
                // out the slant. An "l" reaches 1.8, so the next letter begins 4 units after it.
                right = std::max(right, left + point.x());
                // With the corner at (100, 200) and a height of 50 the scale is 5, and the top of
                // a leading "l" at (0.8, 0) lands on (111, 200).
                point = corner + QPointF(left + point.x() + slant * (line - point.y()), point.y()) * scale;
            }
            written.push_back(std::move(stroke));
        }
        left = right + gap;
    }
    return written;
}

} // namespace practice
