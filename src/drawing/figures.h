#pragma once

#include "display/operations.h"

// The figures of a whiteboard, as plain functions from a box and a look to what is painted. Whoever shows a
// board draws with these, so that a class looks the same live and in its recording.
//
// A box runs from its start corner to its end corner. With a negative width or height it mirrors the figure.
namespace drawing {

using Operations = std::vector<display::Operation>;

QPointF inBox(const QRectF& box, double across, double down); // from (0, 0), the start, to (1, 1), the end

// Without a colour a line or a fill is there all the same, to be pressed.
struct Look
{
    display::Line line;
    QColor fill;
};

// How a figure is cut: fields 4 and 5 of its ratio string.
struct Proportions
{
    double p = 0, q = 0;
};

using Figure = Operations (*)(const QRectF& box, const Look& look, const Proportions& cut);

// By the name that a record gives it, live and in a recording. Nothing for a kind that is no figure.
Figure figure(QStringView kind);

Operations rectangle(const QRectF& box, const Look& look, const Proportions& = {});
Operations ellipse(const QRectF& box, const Look& look, const Proportions& = {});
Operations rhombus(const QRectF& box, const Look& look, const Proportions& = {});
Operations pentagon(const QRectF& box, const Look& look, const Proportions& = {});
Operations triangle(const QRectF& box, const Look& look,
                    const Proportions& cut); // p: the apex on the top edge
Operations trapezium(const QRectF& box, const Look& look, const Proportions& cut); // p: set in on both sides
Operations parallelogram(const QRectF& box, const Look& look, const Proportions& cut); // p: the slant
Operations hexagon(const QRectF& box, const Look& look,
                   const Proportions& cut); // q: shoulders from both ends

// One proportion tells where the base of the head stands, the other how far the shaft lies in from the sides;
// upright arrows have them exchanged.
Operations rightArrow(const QRectF& box, const Look& look, const Proportions& cut);
Operations leftArrow(const QRectF& box, const Look& look, const Proportions& cut);
Operations downArrow(const QRectF& box, const Look& look, const Proportions& cut);
Operations upArrow(const QRectF& box, const Look& look, const Proportions& cut);

// Solids, seen from above and in front.
Operations cube(const QRectF& box, const Look& look, const Proportions& cut);     // how deep it looks
Operations cylinder(const QRectF& box, const Look& look, const Proportions& cut); // q: height of the ends
Operations cone(const QRectF& box, const Look& look, const Proportions& cut);     // q: height of the base

// Without a border; only the colour of the line counts.
Operations graphPaper(const QRectF& box, const Look& look, const Proportions& = {});

// Graph paper over a whole board, fainter than a piece that somebody drew.
Operations boardGrid(QSizeF size);

} // namespace drawing
