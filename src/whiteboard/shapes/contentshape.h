#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// A placed picture, stretched over its box. An outline stands there until the file has come. Movies in the
// old player's own format can hold programs: they are never loaded, and the outline stays.
class ContentShape final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;

private:
    Rules rules() const override { return {.isMovie = contentPath().contains(u".swf")}; }
    void DrawShape() override;
    void drawPicture(const QImage& image);
    void drawMovieName();
    QString contentPath() const; // the address of the file

    Lifetime m_loading;
};
