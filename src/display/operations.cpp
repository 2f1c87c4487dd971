/*
 * Paints, measures, hit-tests and describes drawing operations according to the kind that the
 * variant holds. Painting and describing go through a visitor, while bounds(), contains() and
 * hides() ask for the kinds in turn. Two things are worked out on first use and kept in the
 * operation itself: the broken lines of a label and the boxes around groups of ink pieces. Both
 * are filled through a const reference without a lock, so an operation belongs to one thread at a
 * time. Whoever changes a label's text, font or width, or ink points that are already there, has
 * to drop them.
 */
#include "display/operations.h"

#include "base/numbers.h"
#include "display/clipping.h"
#include "display/inkpainter.h"

#include <QPainter>
#include <QTextLayout>
#include <algorithm>
#include <cmath>

namespace display {

namespace {

constexpr double mitreLimit = 3; // a sharper corner is cut off
double reach(const Line& line)
{
    const double half = std::max(line.width, 1.0) / 2;
    return line.joints == Qt::MiterJoin ? half * mitreLimit : half;
}

// Normalized first, because a box with a negative width would shrink instead of growing.
QRectF grown(const QRectF& box, double by) { return box.normalized().adjusted(-by, -by, by, by); }

QPen pen(const Line& line)
{
    // The SVG limit compares the whole length of a corner with the line's width, so the tip lies
    // at most mitreLimit half widths from the path. reach() counts on that.
    const auto joint = line.joints == Qt::MiterJoin ? Qt::SvgMiterJoin : line.joints;
    QPen pen(line.colour, std::max(line.width, 1.0), Qt::SolidLine, line.ends, joint);
    pen.setMiterLimit(mitreLimit);
    return pen;
}

// Finds the nearest place on the piece, where `at` is 0 at `from` and 1 at `to`, and compares
// squares to do without a root. From 0,0 to 10,0 the point 13,4 gives 1.3, clamped to 1; the gap
// is 3,4 and its square 25, so it is near within 5.
bool isNear(QPointF point, QPointF from, QPointF to, double distance)
{
    const QPointF along = to - from;
    const double length = QPointF::dotProduct(along, along);
    // A piece without length, such as a dot, would divide by zero and is measured from its one
    // point.
    const double at =
        length > 0 ? std::clamp(QPointF::dotProduct(point - from, along) / length, 0.0, 1.0) : 0;
    const QPointF gap = point - (from + at * along);
    return QPointF::dotProduct(gap, gap) <= distance * distance;
}

template <class Points>
bool isOnLine(QPointF point, const Points& points, const Line& line, double slack)
{
    const double distance = std::max(line.width, 1.0) / 2 + slack;
    for (size_t i = 0; i < size_t(points.size()); ++i) {
        // The first point is paired with itself, so that a line of a single point can be hit too.
        if (isNear(point, points[i == 0 ? 0 : i - 1], points[i], distance))
            return true;
    }
    return false;
}

QRectF box(const std::vector<QPointF>& points)
{
    if (points.empty())
        return {};
    QPointF least = points.front();
    QPointF most = least;
    for (const QPointF& point : points) {
        least = {std::min(least.x(), point.x()), std::min(least.y(), point.y())};
        most = {std::max(most.x(), point.x()), std::max(most.y(), point.y())};
    }
    return {least, most};
}

// Breaks the lines on the first call and hands out the same layout afterwards. It starts at 0,0
// and the callers add the corner of the box, so a label can move without being broken anew.
const QTextLayout& linesOf(const Label& label)
{
    auto& known = label.lines.layout;
    if (!known) {
        // QTextLayout breaks at a line separator and not at a newline. The text is copied because
        // replace() changes it in place.
        QString text = label.text;
        const auto layout =
            std::make_shared<QTextLayout>(text.replace(u'\n', QChar::LineSeparator), label.font);
        layout->setCacheEnabled(true); // painting many small parts would shape the letters each time
        QTextOption option;
        option.setTextDirection(Qt::LayoutDirectionAuto);
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        layout->setTextOption(option);
        layout->beginLayout();
        double down = 0;
        // Each line needs its width before its height is known, since the width decides what fits
        // into it. An invalid line means that the text is used up.
        for (QTextLine line = layout->createLine(); line.isValid(); line = layout->createLine()) {
            line.setLineWidth(std::max(label.box.width(), 1.0));
            line.setPosition({0, down});
            down += line.height();
        }
        layout->endLayout();
        known = layout;
    }
    return *known;
}

// Holds references only, so it must not outlive the call of paint(). The part is in the
// coordinates of the operation.
struct Painting
{
    QPainter& painter;
    const QRectF& part;

    void operator()(const Figure& figure) const
    {
        // Where a huge path is cut, the cut stays this far outside the part, so that the width of
        // the line doesn't bring it into view.
        const double margin = figure.line ? reach(*figure.line) + 2 : 2;
        constexpr double farOut = 4000;
        // For a part from 0 to 256, a path that stays between -4000 and 4256 is painted as it is.
        // The box of the control points encloses the curves without working them out; being too
        // large at times, it costs no more than a needless cut.
        const bool isHuge = !grown(part, farOut).contains(figure.path.controlPointRect());
        if (figure.fill && figure.fill->alpha() > 0)
            painter.fillPath(isHuge ? clippedFill(figure.path, grown(part, margin)) : figure.path,
                             *figure.fill);
        if (figure.line && figure.line->colour.alpha() > 0)
            painter.strokePath(isHuge ? clippedLine(figure.path, grown(part, margin)) : figure.path,
                               pen(*figure.line));
    }
    void operator()(const Ink& ink) const
    {
        if (ink.line.colour.alpha() > 0)
            paintInk(painter, ink, part);
    }
    void operator()(const Picture& picture) const
    {
        painter.save();
        // Flips around the centre of the box; the call made last works on the points first.
        // Without the two moves a mirrored box from 10 to 30 would land between -30 and -10.
        painter.translate(picture.box.center());
        painter.scale(picture.mirrored ? -1 : 1, picture.upsideDown ? -1 : 1);
        painter.translate(-picture.box.center());
        painter.drawImage(picture.box, picture.image);
        painter.restore();
    }
    void operator()(const Label& label) const
    {
        painter.setPen(label.colour);
        linesOf(label).draw(&painter, label.box.topLeft(), {}, part);
    }
    void operator()(const std::shared_ptr<const Painted>& painted) const { painted->paint(painter, part); }
};

QString text(const Line& line)
{
    return QStringLiteral(" line ") + numberText(line.width) + u' ' + line.colour.name(QColor::HexArgb);
}

struct Description
{
    QString operator()(const Figure& figure) const
    {
        QString path;
        // Only moves are marked. The control points of a curve are listed just like the ends of
        // straight pieces.
        for (int i = 0; i < figure.path.elementCount(); ++i) {
            const QPainterPath::Element at = figure.path.elementAt(i);
            path += (at.isMoveTo() ? QStringLiteral(" from ") : QStringLiteral(" ")) + describe(QPointF(at));
        }
        return QStringLiteral("figure") + (figure.line ? text(*figure.line) : QString()) +
               (figure.fill ? QStringLiteral(" fill ") + figure.fill->name(QColor::HexArgb) : QString()) +
               path;
    }
    QString operator()(const Ink& ink) const
    {
        QString points = QStringLiteral("ink") + text(ink.line);
        for (const QPointF& point : ink.points)
            points += u' ' + describe(point);
        return points;
    }
    QString operator()(const Picture& picture) const
    {
        // The pixels go into the text as a 16-bit checksum, so different pictures can, though
        // rarely, read the same.
        const QByteArrayView pixels(picture.image.constBits(), picture.image.sizeInBytes());
        return QStringLiteral("picture %1x%2 #%3 in %4 to %5%6%7")
            .arg(picture.image.width())
            .arg(picture.image.height())
            .arg(qChecksum(pixels))
            .arg(describe(picture.box.topLeft()), describe(picture.box.bottomRight()),
                 picture.mirrored ? QStringLiteral(" mirrored") : QString(),
                 picture.upsideDown ? QStringLiteral(" upside down") : QString());
    }
    QString operator()(const Label& label) const
    {
        return QStringLiteral("label ") + label.colour.name(QColor::HexArgb) + u' ' +
               describe(label.box.topLeft()) + u' ' + label.text;
    }
    QString operator()(const std::shared_ptr<const Painted>& painted) const { return painted->describe(); }
};

} // namespace

QColor colour(double rgb, double opacity)
{
    constexpr double count = 0x1000000; // some peers write their opacity above it
    // The remainder is taken before the number becomes an int, which a larger one would not fit:
    // 0x80FF0000 leaves 0xFF0000. It keeps the sign, so -1 stays -1 and the mask turns it into
    // 0xFFFFFF.
    QColor colour = QColor::fromRgb(QRgb(clampToInt(std::fmod(rgb, count))) & 0xFFFFFF);
    colour.setAlphaF(float(std::clamp(opacity, 0.0, 1.0)));
    return colour;
}

QRectF bounds(const Operation& operation)
{
    if (const auto* figure = std::get_if<Figure>(&operation))
        return grown(figure->path.controlPointRect(), figure->line ? reach(*figure->line) : 0);
    // Without this test, growing the empty box would give ink without points a place around 0,0.
    if (const auto* ink = std::get_if<Ink>(&operation))
        return ink->points.empty() ? QRectF() : grown(box(ink->points), reach(ink->line));
    if (const auto* picture = std::get_if<Picture>(&operation))
        return picture->box.normalized();
    if (const auto* painted = std::get_if<std::shared_ptr<const Painted>>(&operation))
        return (*painted)->bounds();
    const auto& label = std::get<Label>(operation);
    // Text can run out of its box and the box can be larger than the text, so both count.
    return linesOf(label).boundingRect().translated(label.box.topLeft()) | label.box;
}

// A piece is named by the index of its end: piece i goes from point i - 1 to point i. Groups of
// pieces whose box misses the part are passed over at once, and the others are tested piece by
// piece. Fewer than two points give no pieces.
std::vector<size_t> piecesNear(const Ink& ink, const QRectF& part)
{
    constexpr size_t many = Ink::Boxes::pieces;
    const QRectF near = grown(part, reach(ink.line) + 1);
    // Touching counts. QRectF::intersects() would say no for a box without width or height, such
    // as that of a level piece.
    const auto meets = [&](QPointF low, QPointF high) {
        return high.x() >= near.left() && low.x() <= near.right() && high.y() >= near.top() &&
               low.y() <= near.bottom();
    };
    // Only full groups get a box, so points added at the end leave the known boxes right.
    // Neighbouring groups share a point, hence many + 1. With 100 points there are three boxes for
    // pieces 1 to 96, and pieces 97 to 99 are tested singly.
    std::vector<QRectF>& boxes = ink.boxes.known;
    for (size_t from = boxes.size() * many; from + many < ink.points.size(); from += many)
        boxes.push_back(box({ink.points.begin() + from, ink.points.begin() + from + many + 1}));

    std::vector<size_t> ends;
    for (size_t i = 1; i < ink.points.size(); ++i) {
        const size_t group = (i - 1) / many;
        if ((i - 1) % many == 0 && group < boxes.size() &&
            !meets(boxes[group].topLeft(), boxes[group].bottomRight())) {
            // Together with the step of the loop this goes 32 on, from piece 1 to piece 33, where
            // the next group starts.
            i += many - 1;
            continue;
        }
        const QPointF &from = ink.points[i - 1], &to = ink.points[i];
        if (meets({std::min(from.x(), to.x()), std::min(from.y(), to.y())},
                  {std::max(from.x(), to.x()), std::max(from.y(), to.y())}))
            ends.push_back(i);
    }
    return ends;
}

bool contains(const Operation& operation, QPointF point, double slack)
{
    if (const auto* ink = std::get_if<Ink>(&operation))
        return isOnLine(point, ink->points, ink->line, slack);
    if (const auto* figure = std::get_if<Figure>(&operation)) {
        if (figure->fill && figure->path.contains(point))
            return true;
        // Curves become short straight pieces that isOnLine() can measure. Without a line the list
        // is empty, so the lambda below doesn't run and may rely on figure->line.
        const auto lines = figure->line ? figure->path.toSubpathPolygons() : QList<QPolygonF>();
        return std::any_of(lines.begin(), lines.end(), [&](const QPolygonF& line) {
            return isOnLine(point, line, *figure->line, slack);
        });
    }
    return bounds(operation).contains(point);
}

bool hides(const Operation& operation, const QRectF& area)
{
    constexpr int opaque = 255;
    if (const auto* figure = std::get_if<Figure>(&operation))
        return figure->fill && figure->fill->alpha() == opaque && figure->path.contains(area);
    if (const auto* picture = std::get_if<Picture>(&operation))
        return !picture->image.hasAlphaChannel() && picture->box.normalized().contains(area);
    // Labels and painted things end here with a no. So does ink narrower than the shorter side of
    // the area, which no single piece of it could cover.
    const auto* ink = std::get_if<Ink>(&operation);
    if (!ink || ink->line.colour.alpha() < opaque || ink->line.width < std::min(area.width(), area.height()))
        return false;
    const QPointF corners[] = {area.topLeft(), area.topRight(), area.bottomLeft(), area.bottomRight()};
    const std::vector<size_t> ends = piecesNear(*ink, area);
    // One piece has to reach all four corners. What lies within half a width of a piece is convex,
    // so the rest of the area is then covered as well. Pieces that cover it only together don't
    // count.
    return std::any_of(ends.begin(), ends.end(), [&](size_t end) {
        return std::all_of(std::begin(corners), std::end(corners), [&](QPointF corner) {
            return isNear(corner, ink->points[end - 1], ink->points[end], ink->line.width / 2);
        });
    });
}

void paint(QPainter& painter, const Operation& operation, const QRectF& part)
{
    std::visit(Painting{painter, part}, operation);
}

QString describe(QPointF point)
{
    // 2.346 becomes 234.6, is rounded to 235 and comes out as 2.35.
    const auto text = [](double value) { return numberText(std::round(value * 100) / 100); };
    return text(point.x()) + u',' + text(point.y());
}

QString describe(const Operation& operation) { return std::visit(Description{}, operation); }

} // namespace display
