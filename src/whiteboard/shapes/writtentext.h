#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// Shows the text of a text box, plain and for reading only. Presses go to what lies beneath it.
// TODO: the rich and the plain text box, in which one can write, take its place.
class WrittenText final : public ShapesOutterContainer
{
public:
    WrittenText(std::shared_ptr<ShapeContext> context, const QString& type);

private:
    QString type() const override { return m_type; }
    void DrawShape() override;
    void drawText(const QString& text, QFont font, double margin);

    QString m_type; // "text" for a rich box, "textLanguage" for a plain one
};
