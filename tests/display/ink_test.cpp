#include "display/operations.h"

#include <QPainter>
#include <gtest/gtest.h>

using namespace display;

namespace {

QImage painted(const std::vector<QPointF>& points, double width)
{
    QImage paper(120, 40, QImage::Format_ARGB32_Premultiplied);
    paper.fill(Qt::white);
    QPainter painter(&paper);
    paint(painter, Ink{points, {width, Qt::black}}, paper.rect());
    painter.end();
    return paper.convertToFormat(QImage::Format_Grayscale8);
}

int greyAt(const QImage& image, int x, int y) { return image.constScanLine(y)[x]; }

} // namespace

// Handwriting has a point every few pixels; none of them may show.
TEST(Ink, looksTheSameHoweverManyPointsLieOnTheLine)
{
    for (const double width : {1.0, 2.0, 5.0, 12.5}) {
        const QPointF from(10, 14.3), to(110, 21.8);
        std::vector<QPointF> many;
        for (int i = 0; i <= 60; ++i)
            many.push_back(from + (to - from) * i / 60);
        const QImage straight = painted({from, to}, width);
        const QImage dense = painted(many, width);
        int most = 0;
        for (int y = 0; y < 40; ++y) {
            for (int x = 0; x < 120; ++x)
                most = std::max(most, std::abs(greyAt(straight, x, y) - greyAt(dense, x, y)));
        }
        EXPECT_LE(most, 2) << "width " << width;
    }
}

TEST(Ink, isAsWideAsItsLineAndRoundAtItsEnds)
{
    const QImage line = painted({{20, 20}, {60, 20}}, 8);
    const struct
    {
        int x, y, grey;
    } rows[] = {{40, 16, 0}, {40, 15, 255}, {40, 23, 0},  {40, 24, 255},
                {17, 20, 0}, {15, 20, 255}, {16, 16, 255}};
    for (const auto& row : rows)
        EXPECT_NEAR(greyAt(line, row.x, row.y), row.grey, 10) << row.x << "," << row.y;
    EXPECT_EQ(greyAt(painted({{30, 20}}, 8), 30, 20), 0) << "a tap leaves a dot";
    EXPECT_EQ(greyAt(painted({{30, 20}, {1e300, -1e300}}, 8), 5, 5), 255) << "a hostile peer's line";
}

// The board is painted in tiles, and again where something has changed. A highlighter shines through, so any
// piece that is painted twice shows.
TEST(Ink, looksTheSamePaintedPartByPart)
{
    const QRect paper(0, 0, 120, 80);
    for (const auto ends : {Qt::FlatCap, Qt::RoundCap}) {
        const Ink loop{{{10, 10}, {90, 70}, {110, 20}, {20, 60}}, {14, colour(0x0000FF, 0.2), ends}};
        const auto paintedIn = [&](int partSize) {
            QImage image(paper.size(), QImage::Format_ARGB32_Premultiplied);
            image.fill(Qt::white);
            QPainter painter(&image);
            painter.setRenderHint(QPainter::Antialiasing);
            for (int x = 0; x < paper.width(); x += partSize) {
                for (int y = 0; y < paper.height(); y += partSize) {
                    const QRect part(x, y, partSize, partSize);
                    painter.setClipRect(part);
                    paint(painter, loop, part);
                }
            }
            return image;
        };
        const QImage whole = paintedIn(120), parts = paintedIn(20);
        int most = 0;
        for (int i = 0; i < paper.width() * paper.height(); ++i) {
            const QPoint at(i % paper.width(), i / paper.width());
            most = std::max(most, std::abs(qRed(whole.pixel(at)) - qRed(parts.pixel(at))));
        }
        EXPECT_LE(most, 2) << "ends " << ends;
    }
}
