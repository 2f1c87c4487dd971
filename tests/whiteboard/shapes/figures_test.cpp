/*
 * Compares what shapes draw from a record with corners, boxes, colours and pixel columns worked
 * out by hand. A sample goes through Board::add(), and the drawing of the shape that comes back is
 * read as a list of operations, with coordinates counted from the middle of the shape's box. The
 * graph paper is painted into an image instead and read back pixel by pixel. The last tests look
 * at the record itself, first with fractions to cut and then with numbers no real box would have.
 */
#include "samples.h"

#include <QPainter>
#include <gmock/gmock.h>

using namespace Qt::StringLiterals;

TEST(Figures, haveTheirCornersWhereTheRecordPutsThem)
{
    Board board;
    const struct
    {
        const char* why;
        Sample sample;
        // Points count from the middle of the box, and M starts a separate stroke. Proportions are
        // shares of the box: the trapezium is 200 wide, so 0.3 moves its upper corners in by 60,
        // to -40 and 40. With 0.7 they move by 140 and cross over, which is kept. The right
        // arrow's head begins at -50 + 0.6 * 100 = 10 and its shaft at -25 + 0.2 * 50 = -15.
        const char* corners;
    } rows[] = {
        {"rectangle", {"rectangle", {0, 0}, {100, 50}}, "-50,-25 50,-25 50,25 -50,25 -50,-25"},
        {"rhombus", {"rhombus", {0, 0}, {100, 50}}, "0,-25 50,0 0,25 -50,0 0,-25"},
        {"pentagon", {"pentagon", {0, 0}, {100, 100}}, "0,-50 50,-10 25,50 -25,50 -50,-10 0,-50"},
        {"a box that runs upwards turns it over",
         {"pentagon", {0, 100}, {100, 0}},
         "0,50 50,10 25,-50 -25,-50 -50,10 0,50"},
        {"triangle", {"triangle", {100, 100}, {300, 200}, "0.5"}, "0,-50 -100,50 100,50 0,-50"},
        {"trapezium", {"trapezium", {100, 100}, {300, 200}, "0.3"}, "-40,-50 40,-50 100,50 -100,50 -40,-50"},
        {"proportions are used as they stand",
         {"trapezium", {100, 100}, {300, 200}, "0.7"},
         "40,-50 -40,-50 100,50 -100,50 40,-50"},
        {"parallelogram",
         {"parallelogram", {100, 100}, {300, 200}, "0.4"},
         "-20,-50 100,-50 20,50 -100,50 -20,-50"},
        {"the hexagon reads the second proportion",
         {"hexagon", {100, 100}, {300, 200}, "7~&~0.2"},
         "0,-50 -100,-30 -100,30 0,50 100,30 100,-30 0,-50"},
        {"right arrow",
         {"rightarrow", {0, 0}, {100, 50}, "0.600~&~0.200"},
         "-50,-15 10,-15 10,-25 50,0 10,25 10,15 -50,15 -50,-15"},
        {"left arrow",
         {"leftarrow", {0, 0}, {100, 50}, "0.4~&~0.2"},
         "-50,0 -10,-25 -10,-15 50,-15 50,15 -10,15 -10,25 -50,0"},
        {"down arrow",
         {"downarrow", {0, 0}, {50, 100}, "0.2~&~0.6"},
         "-15,-50 15,-50 15,10 25,10 0,50 -25,10 -15,10 -15,-50"},
        {"up arrow",
         {"uparrow", {0, 0}, {50, 100}, "0.2~&~0.4"},
         "0,-50 25,-10 15,-10 15,50 -15,50 -15,-10 -25,-10 0,-50"},
        {"a record without proportions looks like a new shape",
         {"downarrow", {0, 0}, {50, 100}, "x~&~"},
         "-15,-50 15,-50 15,10 25,10 0,50 -25,10 -15,10 -15,-50"},
        {"a hostile proportion too", {"triangle", {0, 0}, {100, 100}, "1e308"}, "0,-50 -50,50 50,50 0,-50"},
        {"cube: top, front and right face",
         {"cube", {0, 0}, {100, 100}, "0.3~&~0.3"},
         "-20,-50 50,-50 20,-20 -50,-20 M -50,-20 -50,50 20,50 20,-20 M 20,-20 50,-50 50,20 "
         "20,50"},
        {"line", {"line", {100, 20}, {0, 80}}, "50,-30 -50,30"},
    };
    // Just the first operation is compared, so whatever a shape draws after it goes unnoticed
    // here.
    for (const auto& row : rows)
        EXPECT_EQ(points(board.add(row.sample)->drawing().front()).toStdString(), row.corners) << row.why;
}

TEST(Figures, roundEndsOfSolidsLieInTheBox)
{
    Board board;
    const auto box = [](const display::Operation& operation) {
        return std::get<display::Figure>(operation).path.boundingRect();
    };
    const ShapePtr cylinder = board.add({"cylinder", {0, 0}, {100, 80}, "0.5~&~0.25"});
    // A quarter of the height of 80 makes each round end 20 high: the lower one reaches from 20 to
    // 40, the upper one from -40 to -20. The sides run between their middles, from -30 to 30.
    EXPECT_EQ(box(cylinder->drawing()[0]), QRectF(-50, 20, 100, 20));
    EXPECT_EQ(points(cylinder->drawing()[2]), "-50,-30 -50,30 M 50,-30 50,30");
    EXPECT_EQ(box(cylinder->drawing()[3]), QRectF(-50, -40, 100, 20));

    const ShapePtr cone = board.add({"cone", {0, 0}, {100, 100}, "0.5~&~0.2", 0, 2, 0, 0xFF0000});
    // Here the end is 0.2 * 100 = 20 high, so the sides of the cone meet it at 40, half way up.
    EXPECT_EQ(box(cone->drawing()[0]), QRectF(-50, 30, 100, 20));
    EXPECT_EQ(points(cone->drawing()[1]), "-50,40 0,-50 50,40");
    EXPECT_EQ(std::get<display::Figure>(cone->drawing()[1]).fill->alpha(), 0) << "only its base is filled";
}

TEST(Figures, graphPaperHasALineEveryFivePixelsAndStrongTenthOnes)
{
    Board board;
    const struct
    {
        const char* why;
        QPointF start, end;
        // Columns count from the middle of the paper. A box 60 wide starts at -30, its tenth line
        // is at -30 + 9 * 5 = 15, and a line at 30 would be the free edge. For a width of 7 the
        // half is 3.5, cut to 3, which leaves -3 and 2.
        const char* lines; // "!" marks strong ones
    } rows[] = {
        {"the last edge stays free", {0, 0}, {60, 60}, "-30 -25 -20 -15 -10 -5 0 5 10 15! 20 25"},
        {"drawn the other way round", {60, 60}, {0, 0}, "-30 -25 -20 -15 -10 -5 0 5 10 15! 20 25"},
        {"half pixels are cut", {0, 0}, {61, 61}, "-30 -25 -20 -15 -10 -5 0 5 10 15! 20 25"},
        {"a small one", {0, 0}, {7, 7}, "-3 2"},
        {"as large as a document", {0, 0}, {60, 500'060}, "-30 -25 -20 -15 -10 -5 0 5 10 15! 20 25"},
    };
    constexpr int middle = 40;
    for (const auto& row : rows) {
        const ShapePtr graph = board.add({"graph", row.start, row.end});
        QImage paper(2 * middle, 2 * middle, QImage::Format_ARGB32_Premultiplied);
        paper.fill(Qt::white);
        QPainter painter(&paper);
        painter.setRenderHint(QPainter::Antialiasing);
        // Half a pixel more puts whole coordinates on the centres of pixels. Without it
        // antialiasing would spread a thin upright line over two columns, and both might count as
        // lines or neither.
        painter.translate(middle + 0.5, middle + 0.5);
        for (const display::Operation& operation : graph->drawing())
            display::paint(painter, operation, {-middle, -middle, 2 * middle, 2 * middle});
        painter.end();
        QStringList lines;
        for (int x = -middle; x < middle; ++x) {
            // The row just above the middle lies between two level lines in these samples; on such
            // a line every column would look dark. Below 230 a column counts as a line, below 150
            // as a strong one.
            if (const int grey = qGray(paper.pixel(middle + x, middle - 1)); grey < 230)
                lines << QString::number(x) + (grey < 150 ? "!" : "");
        }
        EXPECT_EQ(lines.join(' '), row.lines) << row.why;
    }
}

TEST(Figures, fillAndOutlineFollowTheRecord)
{
    Board board;
    // Gives the alpha in the record, then the fill and line colours with their own alpha in front.
    // A colour of -1 comes out as fully transparent white, while 0 is opaque black.
    const auto drawn = [&](double line, double fill) {
        const ShapePtr shape = board.add({"rectangle", {0, 0}, {10, 10}, {}, 0, 3, line, fill});
        const auto& figure = std::get<display::Figure>(shape->drawing()[0]);
        return std::tuple(shape->shapeInfo->shapeAlpha, figure.fill->name(QColor::HexArgb).toStdString(),
                          figure.line->colour.name(QColor::HexArgb).toStdString());
    };
    EXPECT_EQ(drawn(0x00FF00, -1), std::tuple(0, "#00ffffff", "#ff00ff00"));
    EXPECT_EQ(drawn(-1, 0), std::tuple(1, "#ff000000", "#00ffffff")) << "the alpha handed in changes nothing";
}

TEST(Record, isFilledWhenTheShapeIsPrepared)
{
    const ShapeObjectInfo fresh;
    EXPECT_TRUE(fresh.startPoint == nullptr && fresh.shapeType.isNull() && !fresh.groupName.isNull());

    Board board;
    // Start and end are swapped on purpose: the width keeps its sign, 100 - 300 = -200, while the
    // position is the middle, (200, 150). Fractions are cut towards zero, so -30.9 becomes -30 and
    // not -31. The ratio text given is put behind four default proportions.
    const ShapePtr shape = board.add({"rectangle", {300, 200}, {100, 100}, "own;x", -30.9, 2.7, 1, 0});
    const ShapeObjectInfo& info = *shape->shapeInfo;
    EXPECT_EQ(info.rotationAngle, -30);
    EXPECT_EQ(info.shapeLineSize, 2);
    EXPECT_EQ(info.shapeRatios, "0.1~&~0.1~&~0.2~&~0.2~&~own;x");
    EXPECT_EQ(shape->position(), QPointF(200, 150));
    EXPECT_EQ(shape->shapeWidth, -200);
    EXPECT_EQ(shape->oldInfo->shapeRatios, info.shapeRatios);
    // This compares the pointers, not the points. Were both records to share one point, moving the
    // shape would change the old record too.
    EXPECT_NE(shape->oldInfo->startPoint, info.startPoint);
    EXPECT_EQ(*shape->oldInfo->startPoint, QPointF(300, 200));
}

// What peers send may hold anything; every kind must come out painted or empty, never broken.
TEST(Record, withHostileNumbersStillMakesAShape)
{
    Board board;
    const double odd[] = {0, -1, 1e300, -1e300, INFINITY, NAN, 1e9};
    for (const char* type :
         {"rectangle", "ellipse", "graph", "line", "triangle", "rightarrow", "cube", "cylinder", "cone",
          "freehand", "hl", "eraser", "group", "content", "winkSmiley", "text", "textLanguage"}) {
        for (const double number : odd) {
            // The same number serves as a coordinate of both corners, as angle, line size and both
            // colours, and the ratio text mixes huge, unreadable and missing parts.
            const ShapePtr shape = board.add(
                {type, {number, 3}, {10, number}, "0:0;1e308:1;x:y;;1:1;", number, number, number, number});
            const QRectF area = shape->extent();
            // A comparison with NAN is false, so an extent that is not a number fails here as well
            // as one that is too large.
            EXPECT_LT(area.width(), 1e7) << type << number;
            EXPECT_LT(area.height(), 1e7) << type << number;
        }
    }
    EXPECT_EQ(createShape("wedge", board.context), nullptr);
}
