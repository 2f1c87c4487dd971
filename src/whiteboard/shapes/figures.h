#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// A figure that fills its box, outlined and filled as its record says.
template <drawing::Figure drawn>
class FigureShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    void DrawShape() override { drawAll(drawn(box(), look(), {ratioX, ratioY})); }
};

using RectangleShape = FigureShape<drawing::rectangle>;
using EllipseShape = FigureShape<drawing::ellipse>;
using RhombusShape = FigureShape<drawing::rhombus>;
using PentagonShape = FigureShape<drawing::pentagon>;
using TriangleShape = FigureShape<drawing::triangle>;
using TrapeziumShape = FigureShape<drawing::trapezium>;
using ParallelogramShape = FigureShape<drawing::parallelogram>;
using HexagonShape = FigureShape<drawing::hexagon>;
using RightArrowShape = FigureShape<drawing::rightArrow>;
using LeftArrowShape = FigureShape<drawing::leftArrow>;
using DownArrowShape = FigureShape<drawing::downArrow>;
using UpArrowShape = FigureShape<drawing::upArrow>;
using CubeShape = FigureShape<drawing::cube>;
using CylinderShape = FigureShape<drawing::cylinder>;
using ConeShape = FigureShape<drawing::cone>;
using GraphShape = FigureShape<drawing::graphPaper>;

class LineShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    Rules rules() const override { return {.opaque = true, .hasFrame = false}; }
    void DrawShape() override
    {
        display::Line line = look().line;
        line.colour = display::colour(shapeInfo->shapeLineColor);
        draw(display::Ink{{inBox(0, 0), inBox(1, 1)}, line});
    }
};
