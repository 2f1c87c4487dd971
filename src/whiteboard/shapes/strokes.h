#pragma once

#include "drawing/strokes.h"
#include "whiteboard/shapes/shapesouttercontainer.h"

// A finished stroke: a line through the points of its ratio string, which are fractions of its box.
class StrokeShape : public ShapesOutterContainer
{
protected:
    using ShapesOutterContainer::ShapesOutterContainer;

    void drawThrough(std::vector<QPointF> points)
    {
        const ShapeObjectInfo& info = *shapeInfo;
        draw(display::Ink{std::move(points),
                          drawing::strokeLine(info.shapeType, info.shapeLineSize, info.shapeLineColor)});
    }

private:
    Rules rules() const override { return {.opaque = true, .needsSize = true}; }
    void prepared(double alpha) override { oldInfo->shapeAlpha = alpha; }
};

class FreehandShape final : public StrokeShape
{
public:
    using StrokeShape::StrokeShape;

private:
    void DrawShape() override
    {
        if (auto points = drawing::storedPoints(shapeInfo->shapeRatios, box().size(), true);
            points.size() > 1)
            drawThrough(std::move(points));
    }
};

// A highlighter's or an eraser's mark belongs to the place that it marks: it stays there, and selecting it
// shows nothing.
class MarkShape final : public StrokeShape
{
public:
    using StrokeShape::StrokeShape;
    void showAnchors() override {}

private:
    Rules rules() const override
    {
        return {.opaque = true, .needsSize = true, .hasFrame = false, .canMove = false};
    }
    void DrawShape() override
    {
        drawThrough(drawing::storedPoints(shapeInfo->shapeRatios, box().size(), false));
    }
};
using HighLighterShape = MarkShape;
using EraserShape = MarkShape;
