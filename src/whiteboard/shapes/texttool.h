#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// Fills the record of a rich text box, and gives a box without a size one in which text can stand.
class TextTool : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;
    QPointF home() const override { return *shapeInfo->startPoint + QPointF(shapeWidth, shapeHeight) / 2; }

protected:
    void DefineAnchorPoints() override;
    void DrawShape() override {}
    void placeBox(QSizeF size); // its start corner stays

    QString textToolXmlData; // the text's markup: empty for a new box, null when the record holds none
};
