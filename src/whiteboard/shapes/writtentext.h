#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// Shows the text of a text box, plain and for reading only. It can be moved and deleted like any shape.
// TODO: the rich and the plain text box, in which one can write, take its place.
class WrittenText final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    void DrawShape() override;
    void drawText(const QString& text, QFont font, double margin);
};
