#pragma once

#include "skins/skintable.h"

#include <QGradient>

// One layer of a face: a rounded box, filled or outlined with a gradient from its top to its bottom.
struct FaceLayer
{
    QString name;
    QGradientStops paint;
    double inset = 0;   // from the edge of the face
    double outline = 0; // how wide; a filled one has none
};

// A face is painted instead of being a picture: what lies beneath the label of a button, or the box of a
// check box.
struct SkinFace
{
    static constexpr QRgb plainChrome = 0xFFCCCCCC; // leaves all colours as they are

    QList<FaceLayer> layers;                        // the lowest first; none when the skin has no face
    Qt::Edges round = Qt::LeftEdge | Qt::RightEdge; // the sides whose corners are rounded

    // `chrome` is the colour that the control wants to be.
    static SkinFace of(const QString& skin, SkinTable::State state, const QColor& chrome = plainChrome);
};
