#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// A shape as a test asks for it. The ratio string gets four corner fields in front of what the kind adds.
struct Sample
{
    QString type;
    QPointF start;
    QPointF end;
    QString own = {}; // ratio fields from 4 on
    double rotation = 0;
    double lineSize = 2;
    double lineColor = 0;
    double fillColor = -1;
};

inline ShapePtr build(const std::shared_ptr<ShapeContext>& context, const Sample& sample,
                      display::Node* parent = nullptr)
{
    static int count = 0;
    const ShapePtr shape = createShape(sample.type, context);
    if (parent)
        parent->add(shape);
    QString ratios = QStringLiteral("0.1~&~0.1~&~0.2~&~0.2");
    if (!sample.own.isNull())
        ratios += QStringLiteral("~&~") + sample.own;
    shape->PrepareShape(QStringLiteral("content_1"), parent ? parent->childCount() - 1 : 0,
                        QStringLiteral("900_%1").arg(++count),
                        sharedPoint(sample.start.x(), sample.start.y()),
                        sharedPoint(sample.end.x(), sample.end.y()), ratios, sample.rotation, sample.lineSize,
                        sample.lineColor, sample.fillColor);
    return shape;
}
