/*
 * Paints on an image in memory and encodes it at the end. The constructor fills the paper and
 * starts the painter, the methods draw on it in the order of their calls, and `finish` must come
 * last, because it ends the painter. Between calls no pen is set: a method that needs one sets it
 * and takes it away again.
 */
#include "practice/server/easel.h"

#include <QBuffer>
#include <QImage>
#include <QLineF>

using namespace Qt::StringLiterals;

namespace practice {

Easel::Easel(QSize size, QColor paper) : m_image(size, QImage::Format_RGB32)
{
    m_image.fill(paper);
    painter.begin(&m_image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
}

void Easel::write(const QRectF& box, int size, const QString& text, QColor ink, int flags, Weight weight)
{
    QFont font(u"Roboto"_s);
    font.setPixelSize(size);
    font.setWeight(QFont::Weight(weight));
    painter.setFont(font);
    painter.setPen(ink);
    painter.drawText(box, flags | Qt::TextWordWrap, text);
    painter.setPen(Qt::NoPen);
}

void Easel::line(QPointF from, QPointF to, QColor colour, double width)
{
    painter.setPen(QPen(colour, width, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(from, to);
    painter.setPen(Qt::NoPen);
}

// The point of the head lies on `to`. `side` runs back from there and is turned by 32 degrees to
// either side for the other two corners. With a width of 10 the head's edges are 30 long.
void Easel::arrow(QPointF from, QPointF to, QColor colour, double width)
{
    QLineF shaft(from, to);
    QLineF side(to, from);
    side.setLength(width * 3);
    QPolygonF head{to};
    for (const double turn : {-32.0, 32.0}) {
        QLineF edge = side;
        edge.setAngle(side.angle() + turn);
        head.append(edge.p2());
    }
    // The shaft ends inside the head, two widths before the point; otherwise its round cap would
    // stick out beyond it.
    shaft.setLength(shaft.length() - width * 2);
    line(from, shaft.p2(), colour, width);
    polygon(head, colour, colour, width / 2);
}

void Easel::polygon(const QPolygonF& corners, QColor fill, QColor edge, double width)
{
    painter.setBrush(fill);
    // Without this check a width of 0 would still draw an outline, since QPen takes it for a line
    // of one pixel.
    if (width > 0)
        painter.setPen(QPen(edge, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.drawPolygon(corners);
    painter.setPen(Qt::NoPen);
}

void Easel::disc(QPointF centre, double radius, QColor colour)
{
    painter.setBrush(colour);
    painter.drawEllipse(centre, radius, radius);
}

QByteArray Easel::finish(const char* format)
{
    // The painter has to let go of the image before it is saved.
    painter.end();
    QByteArray bytes;
    QBuffer buffer(&bytes);
    m_image.save(&buffer, format, 88);
    return bytes;
}

} // namespace practice
