#pragma once

#include "drawing/shaperecord.h"
#include "practice/classmate/classmate.h"

#include <QPointF>

namespace practice {

// Draws on the whiteboard as a tablet does: a stroke goes out point by point, everything else at once. Points
// are pixels of a plain board.
class Pen
{
public:
    explicit Pen(Classmate& mate) : m_mate(mate) {}

    int tab = 0;
    quint32 width = 3;
    double color = 0x1976D2;
    double fill = -1; // none

    void begin(const QString& type, QPointF point); // of a stroke: "freehand", "hl" or "eraser"
    void extend(QPointF point);
    void finish();

    void draw(const QString& type, QPointF start, QPointF end);
    void write(const QString& words, QPointF start, QPointF end);
    void drawSamples(const QStringList& pictureAddresses); // one shape of every kind
    void moveLast(QPointF by);
    void removeLast();

    void pointTo(QPointF point);
    void stopPointing() { pointTo({-1, -1}); }

private:
    ShapeRecord next(const QString& type);
    quint32 placeOfLast();
    void send(const ShapeRecord& record, const QString& action, const QString& point = {});

    Classmate& m_mate;
    quint32 m_count = 0;
    ShapeRecord m_last;
    std::unique_ptr<rtmp::SharedObject> m_board; // as it lies there
    std::vector<QPointF> m_points;               // of the stroke that is under way
};

} // namespace practice
