#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// A figure that fills its box, outlined and filled as its record says.
class FigureShape final : public ShapesOutterContainer
{
public:
    FigureShape(const std::shared_ptr<ShapeContext>& context, drawing::Figure figure)
        : ShapesOutterContainer(context), m_figure(figure)
    {}

private:
    void DrawShape() override { drawAll(m_figure(box(), look(), {ratioX, ratioY})); }

    const drawing::Figure m_figure;
};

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
