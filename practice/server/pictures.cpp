#include "practice/server/pictures.h"

#include <QBuffer>
#include <QImage>
#include <QPainter>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

// Everything that belongs to one name has one colour.
QColor colorOf(const QString& name, int saturation, int value)
{
    return QColor::fromHsv(int(qHash(name, 0) % 360), saturation, value);
}

template <class Paint>
QByteArray painted(const char* format, QSize size, QColor background, Paint paint)
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(background);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    paint(painter);
    painter.end();
    QByteArray bytes;
    QBuffer buffer(&bytes);
    image.save(&buffer, format);
    return bytes;
}

void write(QPainter& painter, const QRectF& box, int size, const QString& text, int flags = Qt::AlignLeft)
{
    QFont font;
    font.setPixelSize(size);
    painter.setFont(font);
    painter.setPen(QColor(0x263238));
    painter.drawText(box, flags | Qt::TextWordWrap, text);
    painter.setPen(Qt::NoPen);
}

} // namespace

QByteArray portrait(const QString& name)
{
    return painted("PNG", {160, 160}, colorOf(name, 60, 235), [&](QPainter& painter) {
        painter.setBrush(colorOf(name, 140, 150));
        painter.drawEllipse(QPointF(80, 62), 30, 34);
        painter.drawEllipse(QPointF(80, 168), 62, 62);
    });
}

QByteArray slide(const QString& title, int number, int count)
{
    return painted("JPEG", {960, 720}, Qt::white, [&](QPainter& painter) {
        painter.setBrush(colorOf(title, 150, 170));
        painter.drawRect(0, 0, 960, 24);
        write(painter, {60, 70, 840, 80}, 56, u"%1: part %2"_s.arg(title).arg(number));
        const QPointF corners[] = {{180.0 + number * 30, 560}, {760, 560}, {470, 220}};
        painter.setPen(QPen(colorOf(title, 180, 130), 6));
        painter.setBrush(colorOf(title, 40, 245));
        painter.drawPolygon(corners, 3);
        write(painter, {60, 650, 840, 40}, 24, u"%1 / %2"_s.arg(number).arg(count), Qt::AlignRight);
    });
}

QByteArray page(const QString& title, int number, int count)
{
    return painted("JPEG", {595, 842}, Qt::white, [&](QPainter& painter) {
        write(painter, {60, 60, 475, 50}, 30, title);
        for (int line = 0; line < 22; ++line)
            write(painter, {60, 130.0 + line * 28, 475, 28}, 15,
                  u"%1.%2  What is the sum of %3 and %4?"_s.arg(number)
                      .arg(line + 1)
                      .arg(line * 7 + number)
                      .arg(line + 12));
        write(painter, {60, 780, 475, 24}, 14, u"%1 / %2"_s.arg(number).arg(count), Qt::AlignHCenter);
    });
}

QByteArray photo(const QString& name)
{
    return painted("PNG", {320, 240}, colorOf(name, 70, 250), [&](QPainter& painter) {
        painter.setBrush(QColor(0xFFF176));
        painter.drawEllipse(QPointF(240, 60), 26, 26);
        const QPointF hills[] = {{0, 240},   {0, 170},   {90, 110}, {170, 180},
                                 {240, 130}, {320, 190}, {320, 240}};
        painter.setBrush(colorOf(name, 130, 150));
        painter.drawPolygon(hills, 7);
    });
}

} // namespace practice
