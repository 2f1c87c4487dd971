#include "display/operations.h"

#include <QPainter>
#include <gtest/gtest.h>

using namespace display;

// A record can ask for a figure of any size, and painting it as it stands would take seconds.
TEST(Clipping, showsOfAHugeFigureWhatPaintingItWholeWouldShow)
{
    const QRectF paper(0, 0, 200, 150);
    QPainterPath rhombus, ellipse, lines;
    rhombus.addPolygon(QPolygonF{{100, 40}, {9000, 5000}, {100, 9000}, {-9000, 5000}});
    rhombus.closeSubpath();
    ellipse.addEllipse(QRectF(-6000, 60, 12000, 9000));
    for (int x = 0; x < 200; x += 20) {
        lines.moveTo(x, -9000);
        lines.lineTo(x + 30, 9000);
    }
    const Line line{6, QColor(200, 0, 0, 128), Qt::RoundCap, Qt::MiterJoin};
    for (const QPainterPath& path : {rhombus, ellipse, lines}) {
        QImage clipped(200, 150, QImage::Format_ARGB32_Premultiplied);
        clipped.fill(Qt::white);
        QImage whole = clipped;
        const auto onto = [](QImage& image, auto paintIt) {
            QPainter painter(&image);
            painter.setRenderHint(QPainter::Antialiasing);
            paintIt(painter);
        };
        onto(clipped, [&](QPainter& painter) { paint(painter, Figure{path, line, Qt::blue}, paper); });
        onto(whole, [&](QPainter& painter) {
            painter.fillPath(path, Qt::blue);
            QPen pen(line.colour, line.width, Qt::SolidLine, line.ends, Qt::SvgMiterJoin);
            pen.setMiterLimit(3);
            painter.strokePath(path, pen);
        });
        int most = 0; // a painter puts the edges of the whole one up to a quarter of a pixel aside
        for (int y = 0; y < 150; ++y) {
            for (int x = 0; x < 200; ++x) {
                const QColor a = clipped.pixelColor(x, y), b = whole.pixelColor(x, y);
                most = std::max({most, std::abs(a.red() - b.red()), std::abs(a.blue() - b.blue())});
            }
        }
        EXPECT_LE(most, 80) << "path of " << path.elementCount();
        EXPECT_NE(clipped.pixelColor(95, 140), QColor(Qt::white));
    }
}
