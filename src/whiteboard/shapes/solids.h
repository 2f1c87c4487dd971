#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// Simple solids, seen from above and in front. How deep they look stands in fields 4 and 5 of the ratio
// string.
class CubeShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    QString type() const override { return QStringLiteral("cube"); }
    void DrawShape() override;
};

class CylinderShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    QString type() const override { return QStringLiteral("cylinder"); }
    void DrawShape() override;
};

class ConeShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    QString type() const override { return QStringLiteral("cone"); }
    void DrawShape() override;
};
