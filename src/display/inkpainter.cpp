/*
 * Paints a line of ink in device pixels. paintInk() maps the points, picks the pieces near the
 * wanted part and lets Coverage keep, for each pixel, the strongest coverage by any piece. Only
 * then is the colour laid on, once per pixel, so a translucent line doesn't darken where it
 * crosses itself. Flat ends are cut off by a FlatEnd that the pieces near it point to.
 */
#include "display/inkpainter.h"

#include <QPainter>
#include <algorithm>
#include <cmath>

namespace display {

namespace {

// The edge fades over one pixel: a depth of -0.5 gives 0, 0 gives 128 and 0.5 gives 255.
uchar coverage(double depth) { return uchar(std::clamp(depth + 0.5, 0.0, 1.0) * 255 + 0.5); }

// Where a line without caps stops. The round joints of the pieces that lie near must not reach behind it.
struct FlatEnd
{
    // The points run from the end inwards.
    template <class Point>
    FlatEnd(Point point, Point last, double radius, const QTransform& toPixels) : at(toPixels.map(*point))
    {
        // Counts the pieces until the way from the end reaches the radius: with a radius of 5 and
        // steps of 2, 2 and 4 it is three. A radius of 0 counts none and leaves inwards null.
        double way = 0;
        for (QPointF before = at; ++point != last && way < radius; ++pieces) {
            const QPointF step = toPixels.map(*point) - before;
            const double length = std::hypot(step.x(), step.y());
            // Points that repeat the end have no direction, so the first step with a length gives
            // it.
            if (way == 0 && length > 0)
                inwards = step / length;
            way += length;
            before += step;
        }
    }
    // Depth behind the straight cut through the end; pixels in front of it are negative and fade
    // out.
    uchar covers(QPointF pixel) const { return coverage(QPointF::dotProduct(pixel - at, inwards)); }

    QPointF at, inwards;
    size_t pieces = 0; // that lie near
};

struct Piece
{
    QPointF from, to;
    std::array<const FlatEnd*, 2> ends{}; // those that are near
    QRectF box(double radius) const
    {
        return QRectF(from, to).normalized().adjusted(-radius, -radius, radius, radius);
    }
};

// How much of each pixel of an area the line covers.
class Coverage
{
public:
    explicit Coverage(const QRect& area)
        : m_area(area), m_covered(size_t(area.width()) * size_t(area.height())), m_left(m_covered.size()),
          m_columns((area.width() + block - 1) / block), m_rows((area.height() + block - 1) / block),
          m_touched(size_t(m_columns * m_rows))
    {}
    bool isComplete() const { return m_left == 0; }

    void add(const Piece& piece, double radius)
    {
        // One pixel more than the radius, for the faded edge.
        const QRect box = (piece.box(radius + 1) & QRectF(m_area)).toAlignedRect();
        const QPointF way = piece.to - piece.from;
        const double length = std::hypot(way.x(), way.y());
        // A dot has no direction; any unit vector will do, as only the distance from its one point
        // counts then.
        const QPointF ahead = length > 0 ? way / length : QPointF(1, 0);
        for (int y = box.top(); y <= box.bottom(); ++y) {
            const double down = y + 0.5 - piece.from.y();
            const auto [first, last] = columns(box, piece.from.x(), down, ahead, radius + 1);
            if (first <= last) {
                // The whole span is marked, even if some of its pixels stay at 0. paint() leaves
                // out blocks without a mark, so marking too few would lose ink.
                char* touched = &m_touched[size_t((y - m_area.top()) / block * m_columns)];
                std::fill(touched + (first - m_area.left()) / block,
                          touched + (last - m_area.left()) / block + 1, 1);
            }
            uchar* row = &m_covered[size_t(y - m_area.top()) * size_t(m_area.width())];
            for (int x = first; x <= last; ++x) {
                uchar& pixel = row[x - m_area.left()];
                if (pixel == 255)
                    continue; // by an earlier piece: most pixels of a broad line
                const double across = x + 0.5 - piece.from.x();
                // Turns the pixel's centre into a position along the piece and one beside it.
                const double along = across * ahead.x() + down * ahead.y();
                const double beside = across * ahead.y() - down * ahead.x();
                // Zero next to the piece, otherwise how far the pixel lies past an end. For a
                // length of 10, along 13 and beside 4 it is 3, and the distance is 5; this makes
                // the ends round.
                const double beyond = along - std::clamp(along, 0.0, length);
                const double distance =
                    beyond == 0 ? std::abs(beside) : std::sqrt(beyond * beyond + beside * beside);
                uchar covered = coverage(radius - distance);
                for (const FlatEnd* end : piece.ends) {
                    if (end)
                        covered = std::min(covered, end->covers({x + 0.5, y + 0.5}));
                }
                pixel = std::max(pixel, covered);
                // Full pixels were skipped above, so each is counted down once at most and m_left
                // can't fall below zero.
                m_left -= pixel == 255;
            }
        }
    }

    // Only where there is some: most of a tile is free of a thin line.
    void paint(QPainter& painter, const QColor& colour) const
    {
        // One premultiplied colour for each degree of coverage, so the loop below only looks up.
        // The colour's own alpha is scaled: 128 at a coverage of 128 gives 64.
        QRgb tints[256];
        for (int i = 0; i < 256; ++i)
            tints[i] =
                qPremultiply(qRgba(colour.red(), colour.green(), colour.blue(), colour.alpha() * i / 255));
        QImage image(block, block, QImage::Format_ARGB32_Premultiplied);
        for (int i = 0; i < m_columns * m_rows; ++i) {
            if (!m_touched[size_t(i)])
                continue;
            // Blocks at the right and bottom edge are cut to the area: with a width of 70 the
            // third is 6 wide.
            const QRect part = QRect(i % m_columns * block, i / m_columns * block, block, block) &
                               QRect(QPoint(), m_area.size());
            for (int y = 0; y < part.height(); ++y) {
                const uchar* from = &m_covered[size_t(part.top() + y) * size_t(m_area.width())];
                std::transform(from + part.left(), from + part.right() + 1,
                               reinterpret_cast<QRgb*>(image.scanLine(y)),
                               [&](uchar covered) { return tints[covered]; });
            }
            // The image is reused and may hold remains of an earlier block outside part, so only
            // the size of part is drawn.
            painter.drawImage(m_area.topLeft() + part.topLeft(), image, {QPoint(), part.size()});
        }
    }

private:
    // The columns of a row that a slanting line comes near; its box is much wider.
    static std::pair<int, int> columns(const QRect& box, double fromX, double down, QPointF ahead,
                                       double radius)
    {
        // Nearly level lines would divide by almost zero below; they take the whole width of the
        // box.
        if (std::abs(ahead.y()) < 0.01)
            return {box.left(), box.right()};
        // Where the middle of the line crosses this row. A flatter line reaches further along it:
        // a radius of 4 with ahead.y() at 0.5 gives 8 to each side.
        const double middle = fromX + down * ahead.x() / ahead.y();
        const double reach = radius / std::abs(ahead.y());
        // Clamped before the conversion, as a double too large for int has no defined result. One
        // column beyond the box is allowed, so a row that the line misses gets first > last and is
        // skipped.
        const auto inBox = [&](double x) { return int(std::clamp(x, box.left() - 1.0, box.right() + 1.0)); };
        return {std::max(inBox(middle - reach), box.left()), std::min(inBox(middle + reach), box.right())};
    }

    // The order of the members matters: m_left is initialised from m_covered, and m_touched from
    // m_columns and m_rows.
    QRect m_area;
    std::vector<uchar> m_covered;
    size_t m_left; // pixels that are not covered wholly

    static constexpr int block = 32; // pixels wide and high
    int m_columns, m_rows;
    std::vector<char> m_touched; // blocks
};

} // namespace

void paintInk(QPainter& painter, const Ink& ink, const QRectF& part)
{
    const QTransform toPixels = painter.combinedTransform();
    // The root of the determinant is the mean enlargement: stretched by 4 and by 1, a line gets 2
    // times as broad. Widths below 1 count as 1.
    const double radius = std::max(ink.line.width, 1.0) / 2 * std::sqrt(std::abs(toPixels.determinant()));
    const QRect wanted = toPixels.mapRect(part).toAlignedRect() &
                         QRect(0, 0, painter.device()->width(), painter.device()->height());

    const std::vector<QPointF>& points = ink.points;
    if (points.empty())
        return;
    const bool isFlat = ink.line.ends == Qt::FlatCap;
    // For round ends the radius of 0 makes pieces 0, and then no piece below gets a FlatEnd.
    const FlatEnd first(points.begin(), points.end(), isFlat ? radius : 0, toPixels);
    const FlatEnd last(points.rbegin(), points.rend(), isFlat ? radius : 0, toPixels);
    if (isFlat && first.inwards.isNull())
        return; // of a dot only the caps would show
    std::vector<Piece> pieces;
    // Each number is the index of the piece's later point. Of 5 points the last piece has end 4,
    // and 5 - 4 = 1 makes it the first one counted from the far end.
    for (const size_t end : piecesNear(ink, part)) {
        pieces.push_back(
            {toPixels.map(points[end - 1]),
             toPixels.map(points[end]),
             {end <= first.pieces ? &first : nullptr, points.size() - end <= last.pieces ? &last : nullptr}});
    }
    // A single point forms no pair; a piece of no length paints it as a round dot.
    if (points.size() == 1)
        pieces.push_back({toPixels.map(points[0]), toPixels.map(points[0])});
    QRectF touched;
    for (const Piece& piece : pieces)
        touched |= piece.box(radius + 1);
    // Keeps the memory for the coverage to what is both wanted and near the line.
    const QRect area = (touched & QRectF(wanted)).toAlignedRect();
    if (area.isEmpty())
        return;
    Coverage coverage(area);
    for (const Piece& piece : pieces) {
        if (!coverage.isComplete())
            coverage.add(piece, radius);
    }
    painter.save();
    // The points are in device pixels already, and the transform would be applied twice.
    painter.resetTransform();
    coverage.paint(painter, ink.line.colour);
    painter.restore();
}

} // namespace display
