#pragma once

#include <QPointF>
#include <QString>
#include <limits>
#include <memory>

// A point that several may hold: moving a shape writes the new place into the points that it was given.
using SharedPoint = std::shared_ptr<QPointF>;
inline SharedPoint sharedPoint(double x, double y) { return std::make_shared<QPointF>(x, y); }
inline SharedPoint copyOf(const SharedPoint& point)
{
    return point ? std::make_shared<QPointF>(*point) : nullptr;
}

// The record of one shape. What was never set is NaN, a null pointer or a null text; an empty text is a text.
struct ShapeObjectInfo
{
    static constexpr double unset = std::numeric_limits<double>::quiet_NaN();

    SharedPoint startPoint; // a corner of the box; for a member of a group relative to the group's centre
    SharedPoint endPoint;   // the opposite corner
    QString shapeRatios;
    double currentIndex = unset;
    QString shapeUniqueName = QLatin1String("");
    QString parentId;
    QString shapeType;
    double shapeLineColor = unset; // 0xRRGGBB, -1 for none
    double shapeLineSize = unset;
    double shapeFillColor = unset; // 0xRRGGBB, -1 for none
    double shapeAlpha = unset;
    double rotationAngle = unset; // degrees, clockwise
    QString groupName = QLatin1String("");

    // The same values with points of its own.
    ShapeObjectInfo copy() const
    {
        ShapeObjectInfo info = *this;
        info.startPoint = copyOf(startPoint);
        info.endPoint = copyOf(endPoint);
        return info;
    }
};
