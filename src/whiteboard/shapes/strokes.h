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

// Shows what lies beneath it. Selecting it shows no frame.
class HighLighterShape final : public StrokeShape
{
public:
    using StrokeShape::StrokeShape;
    void showAnchors() override {}

private:
    void DefineAnchorPoints() override {}
    QString type() const override { return QStringLiteral("hl"); }
    void DrawShape() override;
};

// Removes nothing: it covers what lies beneath it with its own colour.
class EraserShape final : public StrokeShape
{
public:
    using StrokeShape::StrokeShape;
    void showAnchors() override {}

private:
    void DefineAnchorPoints() override {}
    QString type() const override { return QStringLiteral("eraser"); }
    void DrawShape() override;
};
