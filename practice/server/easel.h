#pragma once

#include <QByteArray>
#include <QColor>
#include <QPainter>

namespace practice {

// What slides, pages and pictures are painted with.
class Easel
{
public:
    Easel(QSize size, QColor paper);

    QPainter painter;

    enum Weight { Plain = QFont::Normal, Strong = QFont::Medium };
    // Words that break at the width of their box; `flags` as QPainter has them.
    void write(const QRectF& box, int size, const QString& text, QColor ink = 0x263238,
               int flags = Qt::AlignLeft, Weight weight = Plain);
    void line(QPointF from, QPointF to, QColor colour, double width);
    void arrow(QPointF from, QPointF to, QColor colour, double width);
    void polygon(const QPolygonF& corners, QColor fill, QColor edge = Qt::transparent, double width = 0);
    void disc(QPointF centre, double radius, QColor colour);

    QByteArray finish(const char* format);

private:
    QImage m_image;
};

} // namespace practice
