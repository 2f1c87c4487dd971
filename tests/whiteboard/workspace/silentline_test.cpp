// A line that dies without a word: what is written on it looks well, and reaches nobody until the connection
// is lost and found.

#include "tests/whiteboard/support/boardstory.h"

using namespace Qt::StringLiterals;

namespace {

struct SilentLine : TwoBoards
{
    void comeBack()
    {
        all.time.advance(30s);
        ann.loseConnection();
    }
    std::vector<ShapePtr> shapes(const Board& board) { return board.canvas->shapes().onCanvas(); }
    static QPointF corner(const ShapePtr& shape) { return *shape->shapeInfo->startPoint; }
    void move(Board& board, QPointF from, QPointF to)
    {
        board.take(u"select"_s);
        board.drag({from, to});
    }
    void expectAlike()
    {
        all.time.advance(1s);
        Board late(all, u"3"_s);
        all.time.advance(1s);
        EXPECT_EQ(ann.picture(), late.picture());
        EXPECT_EQ(ben.picture(), late.picture());
    }
};

} // namespace

// In the middle of a stroke, and with the finger still down when the loss shows.
TEST_F(SilentLine, keepsAStrokeWhole)
{
    for (const bool isBackFirst : {false, true}) {
        ann.take(u"freehand"_s);
        ann.finger.press({100, 100}, true);
        ann.finger.move({150, 100}, true);
        ann.finger.move({150, 200}, true);
        all.time.advance(1s);
        ann.host.fallSilent();
        ann.finger.move({300, 200}, true);
        if (isBackFirst)
            comeBack();
        ann.finger.release({300, 200}, true);
        if (!isBackFirst)
            comeBack();
        ASSERT_EQ(shapes(ben).size(), 1u);
        EXPECT_EQ(*shapes(ben).front()->shapeInfo->endPoint, QPointF(300, 200));
        expectAlike();
        ann.canvas->history().undoOperation();
        all.time.advance(1s);
        EXPECT_TRUE(shapes(ben).empty()) << "it is still his to take back";
    }
}

// On several tabs, of which he sees one when he is back.
TEST_F(SilentLine, keepsWhatWasWrittenOnOtherTabs)
{
    ann.host.fallSilent();
    ann.draw({{100, 100}, {200, 200}});
    ann.open(5);
    ann.draw({{100, 300}, {200, 400}});
    ann.open(3);
    comeBack();
    EXPECT_EQ(shapes(ben).size(), 1u);
    ben.open(5);
    all.time.advance(1s);
    EXPECT_EQ(shapes(ben).size(), 1u);
    EXPECT_EQ(all.calls.size(), 2u) << "each once";
}

// Each client counts on from the last one, so that the next names are easily guessed.
TEST_F(SilentLine, keepsStrokesWhoseNamesSomebodyElseHasUsed)
{
    ann.host.fallSilent();
    ann.draw({{100, 100}, {200, 200}});
    ann.draw({{100, 300}, {200, 400}});
    const auto drawn = shapes(ann);
    ShapeRecord rectangle = recordOf(*drawn[0]->shapeInfo, u"2"_s);
    rectangle.type = u"rectangle"_s;
    all.write(all.storage.write(rectangle, u"addTimeStamp"_s));
    ShapeRecord stroke = recordOf(*drawn[1]->shapeInfo, u"2"_s);
    stroke.shapeRatios += u"0.1:0.1;"_s;
    all.write(all.storage.write(stroke, u"done"_s));
    comeBack();
    ASSERT_EQ(shapes(ben).size(), 2u);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(shapes(ben)[i]->shapeInfo->shapeType, "freehand");
        EXPECT_EQ(shapes(ben)[i]->shapeInfo->shapeRatios, drawn[i]->shapeInfo->shapeRatios);
    }
    expectAlike();
}

// What others have done to the same shape was told in a class that knew nothing of her change.
TEST_F(SilentLine, leavesToOthersWhatTheyHaveChanged)
{
    ben.draw({{100, 100}, {200, 200}});
    ben.draw({{100, 300}, {200, 400}});
    ben.draw({{100, 500}, {200, 600}});
    all.time.advance(1s);
    ann.host.fallSilent();
    move(ann, {150, 150}, {450, 150});
    move(ann, {150, 350}, {450, 350});
    move(ann, {150, 550}, {450, 550});
    move(ben, {150, 350}, {250, 350});
    ben.take(u"del"_s);
    ben.tap({150, 550});
    comeBack();
    ASSERT_EQ(shapes(ben).size(), 2u);
    EXPECT_EQ(corner(shapes(ben)[0]), QPointF(400, 100)) << "nobody else wanted it";
    EXPECT_EQ(corner(shapes(ben)[1]), QPointF(200, 300));
    expectAlike();
}

// The line can die on the way back, too.
TEST_F(SilentLine, bringsNothingBackThatHasArrived)
{
    ann.draw({{100, 100}, {200, 200}});
    ann.draw({{100, 300}, {200, 400}});
    ann.host.fallSilent(); // behind her strokes
    all.time.advance(1s);
    ASSERT_EQ(shapes(ben).size(), 2u);
    ben.take(u"del"_s);
    ben.tap({150, 350});
    all.time.advance(1s);
    all.calls.clear();
    comeBack();
    EXPECT_EQ(shapes(ann).size(), 1u);
    EXPECT_TRUE(all.calls.empty());
    expectAlike();
}

// A deletion that was taken back has changed its place among the others, and that here alone.
TEST_F(SilentLine, leavesAShapeBeneathTheOthersWhoseDeletionWasTakenBack)
{
    for (const double y : {100, 300, 500})
        ann.draw({{100, y}, {200, y + 100}});
    ann.take(u"del"_s);
    ann.tap({150, 150});
    ann.tap({150, 350});
    all.time.advance(1s);
    ben.draw({{100, 500}, {200, 550}});
    all.time.advance(1s);
    ann.host.fallSilent();
    ann.take(u"del"_s);
    ann.tap({150, 550});
    ann.canvas->history().undoOperation();
    ann.open(5);
    comeBack();
    ann.open(3);
    all.time.advance(1s);
    EXPECT_EQ(ann.shapes().toStdString(), ben.shapes().toStdString());
}

TEST_F(SilentLine, bringsNothingOfWhoMayNotWriteAnyMore)
{
    ann.host.fallSilent();
    ann.draw({{100, 100}, {200, 200}});
    ann.host.mayWrite = false;
    comeBack();
    EXPECT_TRUE(shapes(ann).empty());
    EXPECT_TRUE(all.calls.empty());
}
