#pragma once

#include "drawing/figures.h"

namespace drawing {

// A picture stretched over a box, and mirrored as the box runs.
display::Picture stretched(const QImage& image, const QRectF& box);

// One of the sixteen stamps, by the name of its picture: "winkSmiley" …; nothing when there is no such stamp.
Operations stamp(const QString& name, const QRectF& box);

// Stands where a picture belongs until its file has come.
display::Figure placeholder(const QRectF& box);

} // namespace drawing
