#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// Shows the text of a text box, plain and for reading only. Presses go to what lies beneath it.
// TODO: the rich and the plain text box, in which one can write, take its place.
class WrittenText final : public ShapesOutterContainer
{
public:
    explicit WrittenText(std::shared_ptr<ShapeContext> context);

private:
    void DrawShape() override;
    void drawText(const QString& text, QFont font, double margin);
};
