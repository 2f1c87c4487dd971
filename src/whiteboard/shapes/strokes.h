#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// A finished stroke: a line through the points of its ratio string, which are fractions of its box.
class StrokeShape : public ShapesOutterContainer
{
protected:
    using ShapesOutterContainer::ShapesOutterContainer;

    // Entries "x:y;" in drawing order; what stands after the last semicolon is no entry.
    std::vector<QPointF> convertRatioToPoints(bool replaceMissing) const;
    display::Line ink(double opacity = 1) const;

private:
    Rules rules() const override { return {.opaque = true, .needsSize = true}; }
    void prepared(double alpha) override { oldInfo->shapeAlpha = alpha; }
};

class FreehandShape final : public StrokeShape
{
public:
    using StrokeShape::StrokeShape;

private:
    QString type() const override { return QStringLiteral("freehand"); }
    void DrawShape() override;
};

// A mark belongs to the place that it marks: it stays there, and selecting it shows nothing.
class MarkShape : public StrokeShape
{
public:
    void showAnchors() override {}

protected:
    using StrokeShape::StrokeShape;

private:
    Rules rules() const override
    {
        return {.opaque = true, .needsSize = true, .hasFrame = false, .canMove = false};
    }
};

// Lets what lies beneath it shine through.
class HighLighterShape final : public MarkShape
{
public:
    using MarkShape::MarkShape;

private:
    QString type() const override { return QStringLiteral("hl"); }
    void DrawShape() override;
};

// Removes nothing: it covers what lies beneath it with its own colour.
class EraserShape final : public MarkShape
{
public:
    using MarkShape::MarkShape;

private:
    QString type() const override { return QStringLiteral("eraser"); }
    void DrawShape() override;
};
