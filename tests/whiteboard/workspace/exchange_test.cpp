// What a board says to the server and how it takes what comes from there.

#include "tests/whiteboard/support/board.h"

#include "drawing/ratios.h"
#include "practice/board/sampler.h"
#include "whiteboard/workspace/stacking.h"

#include <ctime>
#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;

namespace {

class TwoUsers : public testing::Test
{
protected:
    void SetUp() override { all.time.advance(1s); }
    void settle() { all.time.advance(2s); }

    // A record as another client of this protocol would write it.
    void tell(const QString& type, const QString& name, const QString& start, const QString& end,
              const QString& deleted = u"false"_s)
    {
        all.objects.set(u"tab_3"_s, u"s_"_s + name,
                        u"²9²content_3²5²%1²%2²%3²%4²²0²2²0²255²noGroup²Empty²%5²addTimeStamp²%6²"_s.arg(
                            type, name, start, end, deleted, QString::number(++m_stamp)));
        settle();
    }

    practice::MemoryClass all;
    Board ann{all, u"1"_s};
    Board ben{all, u"2"_s};

    int m_stamp = 1000;
};

} // namespace

TEST_F(TwoUsers, sendAStrokePointByPoint)
{
    WorkSpace::uniqueNameIncrementer = 5;
    ann.canvas->ShapeLineSize = 4;
    ann.take(u"freehand"_s);
    ann.finger.press({100, 100}, true);
    ann.finger.move({101, 100}, true);
    ann.finger.move({300, 200}, true);
    ann.finger.release({300, 200}, true);
    settle();
    const struct
    {
        QString action, type, point, parent, ratios;
    } rows[] = {
        {u"draw"_s, u"freehand"_s, u"100:100"_s, u"content_3"_s, {}},
        {u"m"_s, u"f"_s, u"100:100"_s, {}, {}}, // the press point once more
        {u"m"_s, u"f"_s, u"300:200"_s, {}, {}},
        {u"done"_s,
         u"freehand"_s,
         {},
         u"content_3"_s,
         u"0.063~&~0.063~&~0.188~&~0.125~&~:200:150:200:100:"_s},
    };
    ASSERT_EQ(all.calls.size(), std::size(rows));
    for (size_t i = 0; i < std::size(rows); ++i) {
        const auto& [method, arguments] = all.calls[i];
        EXPECT_EQ(method, u"TabCreation.vantel7_0.PlotFreehandFso"_s);
        ASSERT_EQ(arguments.size(), 10u);
        const auto text = [&arguments = arguments](size_t index) { return arguments[index].toText(); };
        EXPECT_EQ(text(1), u"1_5"_s);
        EXPECT_EQ(text(2), rows[i].action);
        EXPECT_EQ(text(3), rows[i].type);
        EXPECT_EQ(text(4), rows[i].point);
        EXPECT_EQ(text(5), u"1"_s);
        EXPECT_EQ(text(6), rows[i].parent);
        EXPECT_EQ(readRecord(text(0))->shapeRatios, rows[i].ratios);
        EXPECT_EQ(readRecord(text(0))->type, u"freehand"_s);
    }
}

TEST_F(TwoUsers, pointAtThingsForTheOthers)
{
    ann.take(u"pointer"_s);
    ann.finger.press({100, 100}, false);
    settle();
    const auto arrow = ben.canvas->child(u"sprPointer1"_s);
    ASSERT_TRUE(arrow && arrow->isVisible());
    ann.finger.press({200, 300}, false);
    settle();
    EXPECT_TRUE(arrow->isVisible());
    EXPECT_EQ(arrow->position(), QPointF(200, 300));
    EXPECT_TRUE(arrow->describe().contains("User 1"_L1));
    ann.finger.release({200, 300}, false);
    ann.finger.leave();
    settle();
    EXPECT_FALSE(arrow->isVisible());
}

TEST_F(TwoUsers, leaveTheirPointerWhereTheyTapped)
{
    ann.take(u"pointer"_s);
    ann.tap({100, 100});
    ann.tap({200, 300});
    settle();
    const auto arrow = ben.canvas->child(u"sprPointer1"_s);
    ASSERT_TRUE(arrow);
    EXPECT_TRUE(arrow->isVisible());
    EXPECT_EQ(arrow->position(), QPointF(200, 300));
    ann.host.mayWrite = false;
    ann.take(u"select"_s);
    settle();
    EXPECT_FALSE(arrow->isVisible());
}

// The teacher follows a line of text with her finger.
TEST_F(TwoUsers, seeThePointerWhereverItGoes)
{
    ann.take(u"pointer"_s);
    ann.finger.press({100, 100}, true);
    for (int x = 101; x <= 130; ++x) {
        ann.finger.move({double(x), 100}, true);
        all.time.advance(10ms);
        const auto arrow = ben.canvas->child(u"sprPointer1"_s);
        if (x > 120) {
            EXPECT_GT(arrow->position().x(), x - 9) << x;
        }
    }
    ann.finger.release({130, 100}, true);
    settle();
    const auto arrow = ben.canvas->child(u"sprPointer1"_s);
    EXPECT_EQ(arrow->position(), QPointF(130, 100));

    const QSizeF size = ben.canvas->transform().mapRect(arrow->extent()).size();
    ben.canvas->zoomTo(0.4); // on an upright tablet
    EXPECT_NEAR(ben.canvas->transform().mapRect(arrow->extent()).height(), size.height(), 0.1);
}

// A slide has room around it, which looks different on each tablet.
TEST_F(TwoUsers, seeNoPointerBesideThePaper)
{
    for (const QString& content : {u"wb"_s, u".pptx"_s}) {
        for (Board* board : {&ann, &ben})
            board->canvas->ContentType = content;
        ann.take(u"pointer"_s);
        ann.finger.press({100, 800}, true);
        for (int x = 90; x >= -90; x -= 10)
            ann.finger.move({double(x), 800}, true);
        settle();
        const auto arrow = ben.canvas->child(u"sprPointer1"_s);
        ASSERT_TRUE(arrow);
        EXPECT_TRUE(arrow->isVisible());
        EXPECT_NEAR(arrow->position().x(), 0, 10) << content.toStdString();
        EXPECT_NEAR(arrow->position().y(), 800, 1) << content.toStdString();
        ann.finger.release({-90, 800}, true);
        ann.take(u"freehand"_s);
        settle();
        EXPECT_FALSE(arrow->isVisible()) << "she writes now";
    }
}

// The first picture of a presentation comes late, and has another size than its place.
TEST_F(TwoUsers, keepAStrokeWhereItWasDrawnWhenTheSlideComes)
{
    for (Board* board : {&ann, &ben}) {
        board->canvas->ContentType = u".pptx"_s;
        board->canvas->resize({960, 720});
    }
    ann.take(u"freehand"_s);
    ann.finger.press({480, 360}, true);
    for (int i = 0; i <= 100; i += 20)
        ann.finger.move({480.0 + i, 360.0 + i}, true);
    ann.canvas->resize({1920, 1440});
    ann.finger.move({1170, 930}, true); // the finger rests
    ann.finger.release({1170, 930}, true);
    settle();
    const auto strokes = ben.canvas->shapes().onCanvas();
    ASSERT_EQ(strokes.size(), 1u);
    EXPECT_NEAR(strokes.front()->shapeInfo->startPoint->x(), 480, 1);
    EXPECT_NEAR(strokes.front()->shapeInfo->endPoint->x(), 580, 6);
    ben.canvas->resize({1920, 1440});
    EXPECT_NEAR(ben.canvas->shapes().onCanvas().front()->position().x(),
                ann.canvas->shapes().onCanvas().front()->position().x(), 2);
}

TEST_F(TwoUsers, bringIntoViewWhatOthersDraw)
{
    ben.view.size = {800, 600};
    tell(u"rectangle"_s, u"9_1"_s, u"1000:900"_s, u"1100:1000"_s);
    EXPECT_EQ(ben.view.scrollPosition, QPointF(600, 600));
    tell(u"rectangle"_s, u"9_2"_s, u"30:900"_s, u"130:1000"_s);
    EXPECT_EQ(ben.view.scrollPosition, QPointF(0, 600));
    tell(u"pointer"_s, u"pointer"_s, u"1000:900"_s, u"1010:910"_s);
    EXPECT_EQ(ben.view.scrollPosition, QPointF(600, 600));
    tell(u"pointer"_s, u"pointer"_s, u"-1:-1"_s, u"10:10"_s);
    EXPECT_EQ(ben.view.scrollPosition, QPointF(600, 600)) << "it has left";
    tell(u"rectangle"_s, u"9_2"_s, u"30:900"_s, u"130:1000"_s);
    ben.draw({{100, 1100}, {200, 1190}});
    all.time.advance(799ms);
    EXPECT_EQ(ben.view.scrollPosition.y(), 600);
    all.time.advance(1ms);
    EXPECT_EQ(ben.view.scrollPosition.y(), 670) << "room for the next line";
}

// Other clients place a movie from the library before they know how large it is.
TEST_F(TwoUsers, showAMovieWithoutASizeAtItsStart)
{
    tell(u"content"_s, u"9_1"_s, u"100:200"_s, u"NaN:NaN"_s);
    ASSERT_EQ(ben.canvas->shapes().onCanvas().size(), 1u);
    EXPECT_EQ(*ben.canvas->shapes().onCanvas()[0]->shapeInfo->startPoint, QPointF(100, 200));
    tell(u"rectangle"_s, u"9_2"_s, u"100:200"_s, u"NaN:NaN"_s);
    EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 1u) << "what else has no box is no shape";
}

// A name tells the slide, but an older client cuts a shape there and pastes it elsewhere under the same name,
// and gives the members of a group none.
TEST_F(TwoUsers, seeAShapeOnTheSlideWhereItWasPut)
{
    for (Board* board : {&ann, &ben})
        board->canvas->ContentType = u".pptx"_s;
    const auto turnTo = [&](int slide) {
        ann.canvas->slides().slideChangeToFso({.slide = slide});
        settle();
    };
    const auto put = [&](const QString& name, QPointF corner, bool isThere = true) {
        ShapeRecord record{.userId = u"9"_s, .parentId = u"content_3"_s, .type = u"rectangle"_s};
        record.uniqueName = name;
        record.start = pointText(corner);
        record.end = pointText(corner + QPointF(100, 100));
        record.shapeRatios =
            ratios::generate(record.type, corner, corner + QPointF(100, 100), {{1600, 1600}});
        record.deleted = isThere ? u"false"_s : u"true"_s;
        all.write(all.storage.write(record, isThere ? u"addTimeStamp"_s : u"delete"_s));
        settle();
    };
    const auto seen = [&] {
        std::string names;
        for (const ShapePtr& shape : ben.canvas->shapes().onCanvas())
            names += shape->isVisible() ? shape->name().toStdString() + ' ' : "";
        return names;
    };
    for (const bool elsewhere : {false, true}) {
        all.habits.take(practice::Habit::removalEmptiesTheSlot, elsewhere);
        turnTo(1);
        const QString cut = elsewhere ? u"9_11_1"_s : u"9_1_1"_s,
                      undone = elsewhere ? u"9_12_1"_s : u"9_2_1"_s, free = elsewhere ? u"9_13"_s : u"9_3"_s;
        for (const QString& name : {cut, undone}) {
            put(name, {100, 100});
            put(name, {100, 100}, false);
        }
        turnTo(2);
        put(cut, {110, 110});
        put(undone, {100, 100}); // by somebody who has not heard of the other slide yet
        put(free, {300, 100});
        EXPECT_EQ(seen(), (cut + u' ' + free + u' ').toStdString());
        turnTo(1);
        EXPECT_EQ(seen(), (undone + u' ').toStdString());
        turnTo(2);
        EXPECT_EQ(seen(), (cut + u' ' + free + u' ').toStdString());
        for (const QString& name : {cut, undone, free})
            put(name, {100, 100}, false);
    }
}

TEST_F(TwoUsers, showAndHideAGrid)
{
    tell(u"grid"_s, u"grid"_s, u"0:0"_s, u"0:0"_s);
    ASSERT_TRUE(ben.canvas->child(u"gridSprite"_s));
    Board late(all, u"3"_s);
    settle();
    EXPECT_TRUE(late.canvas->child(u"gridSprite"_s));
    tell(u"grid"_s, u"grid"_s, u"0:0"_s, u"0:0"_s, u"true"_s);
    EXPECT_FALSE(ben.canvas->child(u"gridSprite"_s));
    EXPECT_FALSE(late.canvas->child(u"gridSprite"_s));
    tell(u"grid"_s, u"grid"_s, u"0:0"_s, u"0:0"_s);
    ASSERT_TRUE(ben.canvas->child(u"gridSprite"_s));
    all.objects.set(u"tab_3"_s, u"s_grid"_s, {}); // some servers keep no record of what is gone
    settle();
    EXPECT_FALSE(ben.canvas->child(u"gridSprite"_s));
}

// Whoever writes a record names its shape, perhaps like something else that lies on the canvas.
TEST_F(TwoUsers, keepAShapeApartFromWhatTheBoardHasOfItsOwn)
{
    const int empty = ben.canvas->childCount();
    for (const QString& name : {u"bkRect"_s, u"gridSprite"_s, u"PresentationPlayer"_s, u"sprPointer1"_s}) {
        SCOPED_TRACE(name.toStdString());
        for (const QString& corner : {u"200:200"_s, u"300:300"_s})
            tell(u"rectangle"_s, name, u"100:100"_s, corner);
        EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 1u);
        tell(u"grid"_s, u"9_1"_s, u"0:0"_s, u"0:0"_s);
        EXPECT_EQ(ben.canvas->childCount(), empty + 2);
        tell(u"grid"_s, u"9_1"_s, u"0:0"_s, u"0:0"_s, u"true"_s);
        EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 1u);
        tell(u"rectangle"_s, name, u"100:100"_s, u"200:200"_s, u"true"_s);
        EXPECT_EQ(ben.canvas->childCount(), empty);
    }
}

// Whoever holds the pen may group thousands of shapes, and tell of the group again and again.
TEST_F(TwoUsers, fillAGroupOnceHoweverOftenItIsTold)
{
    constexpr int members = 50, times = 20;
    const auto write = [&](const QString& type, int number, const QString& group) {
        all.objects.set(u"tab_3"_s, u"s_9_%1"_s.arg(number),
                        u"²9²content_3²%1²%2²9_%1²0:0²%3:90²²0²2²0²255²%4²Empty²false²addTimeStamp²%3²"_s.arg(
                            QString::number(number), type, QString::number(++m_stamp), group));
    };
    BoardShapes& shapes = ben.canvas->shapes();
    int built = 0;
    shapes.onBuilt = [&built, hear = shapes.onBuilt](ShapesOutterContainer& shape) {
        ++built;
        hear(shape);
    };
    write(u"group"_s, 0, u"noGroup"_s);
    for (int number = members; number > 0; --number)
        write(u"rectangle"_s, number, u"9_0"_s);
    settle();
    built = 0;
    for (int time = 0; time < times; ++time)
        write(u"group"_s, 0, u"noGroup"_s);
    settle();
    EXPECT_LE(built, times + 2 * members);
    const std::vector<ShapePtr> there = BoardShapes::membersOf(*shapes.find(u"9_0"_s));
    ASSERT_EQ(there.size(), size_t(members));
    EXPECT_EQ(there.front()->name(), u"9_1"_s);
    EXPECT_EQ(there.back()->name(), u"9_50"_s);
}

// Peers of other make insert at the place that a record tells. Here the order of drawing decides, as it does
// for whoever joins later.
TEST_F(TwoUsers, stackInTheOrderOfTheServer)
{
    ann.draw({{100, 100}, {200, 200}});
    ben.draw({{100, 200}, {200, 100}}); // at the same moment
    settle();
    Board late(all, u"3"_s);
    settle();
    const auto names = [](const Board& board) {
        QStringList list;
        for (const ShapePtr& shape : board.canvas->shapes().onCanvas())
            list.append(shape->name());
        return list.join(u' ');
    };
    EXPECT_TRUE(names(ann).startsWith("1_"_L1));
    EXPECT_EQ(names(ben), names(ann));
    EXPECT_EQ(names(late), names(ann));
}

TEST_F(TwoUsers, stackWhatComesInTheMomentInWhichTheyLeaveTheTab)
{
    for (const double y : {100, 200, 300})
        ann.draw({{100, y}, {200, y}});
    settle();
    const auto shapes = ann.canvas->shapes().onCanvas();
    bringToFront(all, *shapes[1]);
    bringToFront(all, *shapes[0]);
    ben.open(4);
    settle();
    ben.open(3);
    settle();
    EXPECT_EQ(ben.shapes().toStdString(), ann.shapes().toStdString());
}

// An older client takes a deletion back as if the figure were new, but with the index that it had. After
// deletions, what it draws has a lower one than what is left.
TEST(Boards, stackWhatAnOlderClientDoes)
{
    for (const bool keepsStamps : {false, true}) {
        practice::MemoryClass all;
        all.habits.take(practice::Habit::moveKeepsTheStamp, keepsStamps);
        Board ben(all, u"2"_s);
        all.time.advance(1s);
        std::vector<ShapeRecord> drawn;
        const auto draw = [&] {
            ShapeRecord record{.userId = u"9"_s, .parentId = u"content_3"_s, .type = u"rectangle"_s};
            record.index = quint32(ben.canvas->childCount());
            record.uniqueName = u"9_"_s + QString::number(drawn.size() + 1);
            record.start = u"100:100"_s;
            record.end = u"200:200"_s;
            all.write(all.storage.write(record, u"addTimeStamp"_s));
            all.time.advance(1s);
            drawn.push_back(record);
        };
        const auto remove = [&](ShapeRecord record) {
            record.deleted = u"true"_s;
            all.write(all.storage.write(record, u"delete"_s));
        };
        const auto expectOrder = [&](const std::string& order) {
            all.time.advance(1s);
            Board late(all, u"3"_s);
            all.time.advance(1s);
            for (const Board* board : {&ben, &late}) {
                std::string found;
                for (const ShapePtr& shape : board->canvas->shapes().onCanvas())
                    found += shape->name().back().toLatin1();
                EXPECT_EQ(found, order) << keepsStamps;
            }
        };
        for (int i = 0; i < 5; ++i)
            draw();
        remove(drawn[0]);
        expectOrder("2345");
        all.write(all.storage.write(drawn[0], u"addTimeStamp"_s));
        expectOrder("12345");
        if (!keepsStamps) { // else it looks as if the others had been drawn later
            bringToFront(all, *ben.canvas->shapes().find(u"9_4"_s));
            expectOrder("12354");
        }
        for (size_t i = 0; i < 3; ++i)
            remove(drawn[i]);
        all.time.advance(1s);
        draw();
        expectOrder(keepsStamps ? "456" : "546");
    }
}

// An older client brings a deleted group back, or moves it, without a word about its members.
TEST_F(TwoUsers, keepTheMembersOfAGroupThatIsToldAlone)
{
    all.write(practice::sampler(all.storage, 3, {}));
    settle();
    const QString before = ben.shapes();
    const auto shapes = ben.canvas->shapes().onCanvas();
    const auto found = std::ranges::find_if(
        shapes, [](const ShapePtr& shape) { return shape->shapeInfo->shapeType == "group"_L1; });
    ShapeRecord group = *all.storage.shape(3, (*found)->name());
    for (const QString& deleted : {u"true"_s, u"false"_s}) {
        group.deleted = deleted;
        all.write(all.storage.write(group, u"addTimeStamp"_s));
        settle();
        Board late(all, u"3"_s);
        settle();
        EXPECT_EQ(ben.shapes(), late.shapes());
    }
    EXPECT_EQ(ben.shapes(), before);
}

TEST_F(TwoUsers, drawOverTheShapesOfADissolvedGroup)
{
    all.write(practice::sampler(all.storage, 3, {}));
    settle();
    const auto shapes = ben.canvas->shapes().onCanvas();
    const QStringList names =
        dissolve(all, **std::find_if(shapes.begin(), shapes.end(), [](const ShapePtr& shape) {
                     return shape->shapeInfo->shapeType == "group"_L1;
                 }));
    settle();
    ann.draw({{760, 585}, {1020, 585}});
    settle();
    const auto now = ben.canvas->shapes().onCanvas();
    EXPECT_EQ(now.back()->shapeInfo->shapeType, u"freehand"_s);
    EXPECT_TRUE(ben.canvas->shapes().find(names[0]) && ben.canvas->shapes().find(names[1]));
    Board late(all, u"3"_s);
    settle();
    EXPECT_EQ(ben.shapes(), late.shapes());
}

// However shapes come, change and go, they lie as somebody finds them who reads all their records at once.
TEST(Stacking, isTheSameStepByStep)
{
    std::mt19937 chance(7);
    const auto upTo = [&](int limit) { return int(chance() % unsigned(limit)); };
    const auto canvas = std::make_shared<display::Node>();
    canvas->add(std::make_shared<display::Node>(u"background"_s));
    Stacking stacking;
    double time = 0;
    for (int step = 0; step < 3000; ++step) {
        const int count = canvas->childCount() - 1;
        const auto shape = count > 0 ? canvas->childAt(1 + upTo(count)) : nullptr;
        const Place place{quint32(upTo(3) ? count + upTo(3) : upTo(count + 1)), upTo(3) == 0, ++time,
                          size_t(upTo(4)), quint64(step + upTo(9))};
        const int act = upTo(8);
        if (!shape || act > 4) {
            canvas->add(std::make_shared<display::Node>());
            stacking.add(*canvas->children().back(), place, count);
        } else if (act == 0) {
            stacking.remove(*shape);
            canvas->remove(*shape);
        } else {
            stacking.replace(*shape, place);
        }
        if (upTo(3) == 0)
            continue; // several changes come together
        std::vector<Place> places;
        for (const auto& laid : stacking.pile())
            places.push_back(laid.place);
        std::vector<Place> expected;
        for (const size_t each : stacked(places, 1))
            expected.push_back(places[each]);
        stacking.arrange(1);
        ASSERT_TRUE(std::ranges::equal(stacking.pile(), expected, {}, &Stacking::Laid::place)) << step;
    }
}

// Each lies beneath all that came before. Whoever holds the pen can have a client draw as many.
TEST(Stacking, takesLittleTimeHoweverManyLieThere)
{
    constexpr int count = 100'000;
    std::vector<Place> places;
    for (int i = 0; i < count; ++i)
        places.push_back({.index = quint32(count - i), .isMoved = true, .timeStamp = double(i)});
    const std::clock_t begin = std::clock();
    const std::vector<size_t> pile = stacked(places, 1);
    EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 0.5);
    EXPECT_EQ(pile.front(), count - 1);
    EXPECT_EQ(pile.back(), 0);
}
