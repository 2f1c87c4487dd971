#pragma once

#include "display/node.h"
#include "recording/board/paper.h"
#include "text/textturns.h"

class PictureCache;

namespace recording {

// Where the pictures of a recording lie. The path that a record names follows the base directly.
struct PictureSources
{
    PictureCache& cache;
    QString basePathJpg;
    QString basePathPngGif;

    QString addressOf(const QString& path) const; // empty for what is no picture
};

// Shows one record of a recorded whiteboard: a figure, a stroke, a text, a stamp or a picture. It lies around
// its place and turns about it.
class AllShapes final : public display::Node
{
public:
    AllShapes(const Paper& paper, const PictureSources& pictures, std::shared_ptr<text::TextTurns> texts)
        : m_paper(paper), m_pictures(pictures), m_texts(std::move(texts))
    {}

    void createShapePoints(const EventRecord& record); // in place of what it showed before
    // While somebody draws it, a stroke is only a line through points on the paper.
    void beginStroke(const EventRecord& record, std::vector<QPointF> points);
    static bool isStroke(const QString& kind);

private:
    void drawFigure(const EventRecord& record);
    void drawOutline(const EventRecord& record);
    void drawStroke(const EventRecord& record);
    void drawText(const EventRecord& record);
    void drawSmiley(const EventRecord& record);
    void drawContent(const EventRecord& record);
    QSizeF unit() const; // of the coordinates in an outline

    using Drawing = void (AllShapes::*)(const EventRecord&);
    static Drawing drawingOf(const QString& kind);

    const Paper m_paper;
    const PictureSources& m_pictures;
    const std::shared_ptr<text::TextTurns> m_texts;
    QRectF m_box; // around the place
    Lifetime m_life;
};

} // namespace recording
