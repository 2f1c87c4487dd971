#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// Movies in the old player's own format can hold programs. They are never loaded; the board shows where they
// lie.
bool isMovie(QStringView ratios);

// A placed picture, stretched over its box. An outline stands there until the file has come.
class ContentShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

    QString contentPath; // the address of the file

private:
    QString type() const override { return QStringLiteral("content"); }
    void readRatios() override;
    void DrawShape() override;
    void drawPlaceholder();

    Lifetime m_loading;
};
