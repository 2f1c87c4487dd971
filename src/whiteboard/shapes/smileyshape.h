#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// One of sixteen stamps, stretched over its box. Field 4 of the ratio string tells which.
class SmileyShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    QString type() const override;
    void DrawShape() override;
};
