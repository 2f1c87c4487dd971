#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// A figure with straight edges: its type, and its corners in order as fractions of the box. They depend on
// the proportions p and q, which are fields 4 and 5 of the ratio string.
struct PolygonKind
{
    const char16_t* type;
    std::vector<QPointF> (*corners)(double p, double q);
};

namespace polygons {
extern const PolygonKind rectangle, rhombus, pentagon, triangle, trapezium, parallelogram, hexagon,
    rightArrow, leftArrow, downArrow, upArrow;
}

class PolygonShape : public ShapesOutterContainer
{
protected:
    PolygonShape(std::shared_ptr<ShapeContext> context, const PolygonKind& kind)
        : ShapesOutterContainer(std::move(context)), m_kind(kind)
    {}

private:
    QString type() const override { return QString::fromUtf16(m_kind.type); }
    void DrawShape() override;

    const PolygonKind& m_kind;
};

template <const PolygonKind& kind>
class PolygonOf final : public PolygonShape
{
public:
    explicit PolygonOf(std::shared_ptr<ShapeContext> context) : PolygonShape(std::move(context), kind) {}
};

using RectangleShape = PolygonOf<polygons::rectangle>;
using RhombusShape = PolygonOf<polygons::rhombus>;
using PentagonShape = PolygonOf<polygons::pentagon>;
using TriangleShape = PolygonOf<polygons::triangle>;
using TrapeziumShape = PolygonOf<polygons::trapezium>;
using ParallelogramShape = PolygonOf<polygons::parallelogram>;
using HexagonShape = PolygonOf<polygons::hexagon>;
using RightArrowShape = PolygonOf<polygons::rightArrow>;
using LeftArrowShape = PolygonOf<polygons::leftArrow>;
using DownArrowShape = PolygonOf<polygons::downArrow>;
using UpArrowShape = PolygonOf<polygons::upArrow>;

class EllipseShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    QString type() const override { return QStringLiteral("ellipse"); }
    void DrawShape() override;
};

// Graph paper without a border; only its line colour counts.
class GraphShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    QString type() const override { return QStringLiteral("graph"); }
    void DrawShape() override;
};

class LineShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    Rules rules() const override { return {.opaque = true, .hasFrame = false}; }
    QString type() const override { return QStringLiteral("line"); }
    void DrawShape() override;
};
