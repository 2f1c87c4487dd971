#pragma once

#include <QColor>
#include <QFont>
#include <QImage>
#include <QPainterPath>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

class QPainter;
class QTextLayout;

// What a node draws, kept as data: painted later and often, hit by pointers, compared in tests.
namespace display {

// 0xRRGGBB as peers write it. Only the low 24 bits count, so that -1, "none", shows white where nobody tests
// for it.
QColor colour(double rgb, double opacity = 1);

struct Line
{
    double width = 1; // below 1 a line is as thin as it can be and still shows
    QColor colour;
    Qt::PenCapStyle ends = Qt::RoundCap;
    Qt::PenJoinStyle joints = Qt::RoundJoin;
    bool operator==(const Line&) const = default;
};

// An outline with an optional line and fill. What is invisible (opacity 0) is still there to be pressed.
struct Figure
{
    QPainterPath path;
    std::optional<Line> line;
    std::optional<QColor> fill;
    bool operator==(const Figure&) const = default;
};

// A line through many points. It may grow, and painting a small part of it costs little however long it is.
struct Ink
{
    std::vector<QPointF> points;
    Line line;

    // Boxes around every so many pieces, made when somebody first looks for ink in a place.
    struct Boxes
    {
        static constexpr size_t pieces = 32;
        mutable std::vector<QRectF> known;
        bool operator==(const Boxes&) const { return true; }
    } boxes = {};
    bool operator==(const Ink&) const = default;
};

// A picture stretched over a box.
struct Picture
{
    QImage image;
    QRectF box;
    bool mirrored = false;   // left to right
    bool upsideDown = false; // top to bottom
    bool operator==(const Picture&) const = default;
};

// Plain text that breaks its lines at the width of the box.
struct Label
{
    QString text;
    QRectF box;
    QFont font;
    QColor colour;

    // The lines of the text, broken when somebody first asks for them.
    struct Lines
    {
        mutable std::shared_ptr<const QTextLayout> layout;
        bool operator==(const Lines&) const { return true; }
    } lines = {};
    bool operator==(const Label&) const = default;
};

// Something that knows itself how it is painted, such as formatted text. Whoever changes it draws it anew.
class Painted
{
public:
    virtual ~Painted() = default;
    virtual QRectF bounds() const = 0;
    virtual void paint(QPainter& painter, const QRectF& part) const = 0;
    virtual QString describe() const = 0;
};

using Operation = std::variant<Figure, Ink, Picture, Label, std::shared_ptr<const Painted>>;

QRectF bounds(const Operation& operation); // all that it may touch, line width included
std::vector<size_t> piecesNear(const Ink& ink, const QRectF& part); // the points at which they end
// Within `slack` of a line counts as on it; what is filled or a picture has an edge without slack.
bool contains(const Operation& operation, QPointF point, double slack = 0);
bool hides(const Operation& operation, const QRectF& area); // whatever lies beneath, as far as easily told
void paint(QPainter& painter, const Operation& operation, const QRectF& part); // at least what lies in `part`
QString describe(const Operation& operation);
QString describe(QPointF point); // with two decimals at most

} // namespace display
