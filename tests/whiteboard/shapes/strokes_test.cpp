#include "samples.h"

#include <gmock/gmock.h>

TEST(Strokes, drawThePointListOfTheirRecord)
{
    Board board;
    const struct
    {
        const char* why;
        Sample sample;
        const char* points;
    } rows[] = {
        {"fractions of the box",
         {"freehand", {100, 300}, {200, 350}, "-0.5000:-0.5000;0.0000:0.5000;0.5000:-0.5000;"},
         "-50,-25 0,25 50,-25"},
        {"a box that runs the other way mirrors it",
         {"freehand", {200, 300}, {100, 350}, "-0.5:-0.5;0.5:0.5;"},
         "50,-25 -50,25"},
        {"what stands after the last mark is no point",
         {"freehand", {0, 0}, {10, 10}, "0:0;0.5:0.5;0.1:0.1"},
         "0,0 5,5"},
        {"the pen puts 0 for what is no number",
         {"freehand", {0, 0}, {10, 10}, "0.3:abc;abc:0.3;0.2;:0.1;"},
         "3,0 0,3 2,0 0,1"},
        {"it drops infinite entries", {"freehand", {0, 0}, {10, 10}, "0:0;Infinity:0;0.5:0.5;"}, "0,0 5,5"},
        {"the others skip broken entries", {"eraser", {0, 0}, {10, 10}, "0:0;abc:0.3;0.5:0.5;"}, "0,0 5,5"},
        {"a straight stroke gets a width",
         {"freehand", {5, 0}, {5, 10}, "0.0000:-0.5000;0.0000:0.5000;"},
         "0,-5 0,5"},
        {"a tap with the eraser leaves a dot", {"eraser", {5, 5}, {5, 5}, "0.1000:0.1000;"}, "0.1,0.1"},
        {"a highlighter too", {"hl", {0, 0}, {10, 10}, "0:0;0.5:0.5;"}, "0,0 5,5"},
    };
    for (const auto& row : rows) {
        const ShapePtr stroke = board.add(row.sample);
        ASSERT_EQ(stroke->drawing().size(), 1U) << row.why;
        EXPECT_EQ(points(stroke->drawing()[0]).toStdString(), row.points) << row.why;
    }
}

TEST(Strokes, withoutAPointListShowNothing)
{
    Board board;
    board.context->addingFromFso = true; // no frame
    for (const char* type : {"freehand", "hl", "eraser"}) {
        for (const char* list : {"", "0.3:0.4", ":150:325:100:50:", static_cast<const char*>(nullptr)})
            EXPECT_TRUE(board.add({type, {0, 0}, {10, 10}, list})->bounds().isEmpty()) << type << " " << list;
    }
    EXPECT_TRUE(board.add({"freehand", {5, 5}, {5, 5}, "0.1:0.1;"})->bounds().isEmpty());
}

TEST(Strokes, fillTheirRecordByRulesOfTheirOwn)
{
    Board board;
    const ShapePtr stroke = board.add({"freehand", {5, 7}, {5, 7}, "0:0;", 0, 4, 255, -1});
    EXPECT_EQ(*stroke->shapeInfo->endPoint, QPointF(6, 8));
    EXPECT_EQ(*stroke->oldInfo->endPoint, QPointF(6, 8));
    EXPECT_EQ(stroke->shapeInfo->shapeAlpha, 1);
    EXPECT_EQ(stroke->oldInfo->shapeAlpha, 0.7);
}
