#pragma once

#include <QPointF>
#include <QSizeF>
#include <QString>
#include <vector>

// A shape's ratio string: its corners as fractions of the canvas, or of its group's box, then the fields that
// only some kinds of shape have, all joined by "~&~".
namespace ratios {

inline const QString mark = QStringLiteral("~&~");
inline const QString none = QStringLiteral("Empty"); // the earlier string of a new shape

struct Frame // what the corners are fractions of
{
    QSizeF size;
    bool ofGroup = false; // then the corners count from the centre of the group
};

// Kinds with data of their own take it from the earlier string; a new shape gets the kind's first values.
QString generate(const QString& type, QPointF start, QPointF end, const Frame& frame,
                 const QString& earlier = none);

QString chop(double value, int digits = 3);

// Field 4 or 5 of a figure that has proportions: those of a new one when the string holds none to draw with.
double proportion(const QString& type, QStringView ratios, int index);

QStringView field(QStringView ratios, int index); // null when there are fewer fields
// The corners on a canvas of this size; not a number where the string holds none.
QPointF start(const QString& ratios, QSizeF size);
QPointF end(const QString& ratios, QSizeF size);

} // namespace ratios

QString pointText(QPointF point);            // x:y
QPointF convertToPoint(const QString& text); // nothing is 0:0; what is no number becomes NaN
bool isFinite(QPointF point);
inline constexpr double farAway = 1'000'000; // no document reaches there, whatever a record tells
bool isOnPaper(QPointF point);               // nearer than that

// The points of a finished stroke as fractions of its box, counted from the box's centre. Everybody who
// stores or draws the stroke uses this text, so that all see the same line.
QString strokePoints(const std::vector<QPointF>& points, QPointF centre, QSizeF size);
