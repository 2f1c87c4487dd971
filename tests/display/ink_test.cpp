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

TEST(Ink, ofAHighlighterStopsFlatHoweverDenseItsPointsAre)
{
    const Line line{12, colour(0xFF0000, 0.2), Qt::FlatCap};
    Ink wave{{}, line};
    QPainterPath path;
    for (int i = 0; i < 50; ++i) {
        wave.points.emplace_back(12 + 2 * i, 20 + 7 * std::sin(i / 8.0));
        i ? path.lineTo(wave.points.back()) : path.moveTo(wave.points.back());
    }
    const auto onPaper = [](auto paintIt) {
        QImage paper(120, 40, QImage::Format_ARGB32_Premultiplied);
        paper.fill(Qt::white);
        QPainter painter(&paper);
        painter.setRenderHint(QPainter::Antialiasing);
        paintIt(painter);
        return paper;
    };
    const QImage ink = onPaper([&](QPainter& painter) { paint(painter, wave, {0, 0, 120, 40}); });
    const QImage known = onPaper([&](QPainter& painter) {
        painter.strokePath(path, QPen(line.colour, line.width, Qt::SolidLine, line.ends, line.joints));
    });
    int off = 0; // a pixel more or less at the edges
    for (int i = 0; i < 120 * 40; ++i)
        off += std::abs(qGreen(ink.pixel(i % 120, i / 120)) - qGreen(known.pixel(i % 120, i / 120))) > 25;
    EXPECT_LE(off, 4);
}

// A pupil can send one, and everybody's board would stand still for minutes.
TEST(Ink, ofAWildHighlighterCostsNoMoreThanThatOfAPen)
{
    const auto cost = [](Qt::PenCapStyle ends) {
        Ink wild{{}, {2, colour(0xFF0000, 0.2), ends}};
        for (int i = 0; i < 1000; ++i)
            wild.points.emplace_back(i * 7919 % 1300, i * 6101 % 1000);
        QImage tile(256, 256, QImage::Format_ARGB32_Premultiplied);
        QPainter painter(&tile);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setClipRect(tile.rect());
        const auto begin = std::clock();
        paint(painter, wild, tile.rect());
        return std::clock() - begin;
    };
    EXPECT_LT(cost(Qt::FlatCap), 10 * cost(Qt::RoundCap) + CLOCKS_PER_SEC / 20);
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
