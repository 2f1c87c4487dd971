#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

// A shape as a test asks for it.
struct Sample
{
    QString type;
    QPointF start;
    QPointF end;
    QString own = {}; // what the kind adds to the four corner fields of the ratio string
    double rotation = 0;
    double lineSize = 2;
    double lineColor = 0;
    double fillColor = -1;
    QString group = QStringLiteral("noGroup");
};

// A canvas with a user who may write on it.
struct Board
{
    Board()
    {
        context->HasWrittingControl = [this] { return mayWrite; };
    }

    ShapePtr add(const Sample& sample, display::Node* parent = nullptr)
    {
        parent = parent ? parent : canvas.get();
        const ShapePtr shape = createShape(sample.type, context);
        parent->add(shape);
        const QString ratios = QStringLiteral("0.1~&~0.1~&~0.2~&~0.2") +
                               (sample.own.isNull() ? QString() : QStringLiteral("~&~") + sample.own);
        shape->PrepareShape(
            QStringLiteral("content_1"), parent->indexOf(*shape), QStringLiteral("900_%1").arg(++count),
            sharedPoint(sample.start.x(), sample.start.y()), sharedPoint(sample.end.x(), sample.end.y()),
            ratios, sample.rotation, sample.lineSize, sample.lineColor, sample.fillColor, 0.7, sample.group);
        return shape;
    }

    ManualScheduler time;
    std::shared_ptr<ShapeContext> context = std::make_shared<ShapeContext>(time);
    display::NodePtr canvas = std::make_shared<display::Node>(QStringLiteral("canvas"));
    display::PointerDispatcher pointer{canvas};
    bool mayWrite = true;
    int count = 0;
};

// The points that a shape draws, as text: "M" begins a new line.
inline QString points(const display::Operation& operation)
{
    QStringList text;
    if (const auto* ink = std::get_if<display::Ink>(&operation)) {
        for (const QPointF& point : ink->points)
            text << display::describe(point);
    } else if (const auto* figure = std::get_if<display::Figure>(&operation)) {
        for (int i = 0; i < figure->path.elementCount(); ++i) {
            const auto at = figure->path.elementAt(i);
            text << (at.isMoveTo() && i > 0 ? QStringLiteral("M ") : QString()) +
                        display::describe(QPointF(at));
        }
    }
    return text.join(u' ');
}
