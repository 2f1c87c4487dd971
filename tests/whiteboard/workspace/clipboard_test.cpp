#include "tests/whiteboard/support/boardstory.h"

#include "practice/board/sampler.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::ElementsAre;

namespace {

struct Pasting : TwoBoards
{
    // Where the boxes of all shapes begin, as the other one sees them, from the bottom up.
    std::vector<std::pair<int, int>> corners()
    {
        settle();
        std::vector<std::pair<int, int>> found;
        for (const ShapePtr& shape : ben.canvas->shapes().onCanvas()) {
            const QPointF start = *shape->shapeInfo->startPoint;
            found.emplace_back(int(start.x()), int(start.y()));
        }
        return found;
    }
    QStringList names()
    {
        settle();
        QStringList found;
        for (const ShapePtr& shape : ben.canvas->shapes().onCanvas())
            found.append(shape->name());
        return found;
    }
    void expectAlike(int tab = 3)
    {
        settle();
        ann.take(u"select"_s);
        EXPECT_EQ(ann.shapes().toStdString(), ben.shapes().toStdString());
        Board late(all, u"3"_s);
        late.open(tab);
        settle();
        EXPECT_EQ(late.shapes().toStdString(), ben.shapes().toStdString());
    }
    void drawAndSelect(const std::vector<QPointF>& corners)
    {
        for (const QPointF corner : corners)
            ann.draw({corner, corner + QPointF(50, 50)});
        if (corners.size() == 1)
            select({corners.front() + QPointF(1, 1)});
        else
            select({{0, 0}, {1500, 1500}});
    }
    // By a tap or a frame, until it is: whoever comes back has nothing selected.
    void select(const std::vector<QPointF>& points)
    {
        insist([&] { return !ann.canvas->selection().names().isEmpty(); },
               [&] {
                   ann.take(u"select"_s);
                   ann.drag(points);
                   settle();
               });
    }
};

} // namespace

STORY(Pasting, putsEachCopyALittleFurther)
{
    drawAndSelect({{100, 100}});
    ann.command(Qt::Key_C);
    for (int i = 0; i < 3; ++i)
        ann.command(Qt::Key_V);
    EXPECT_THAT(corners(), ElementsAre(std::pair(100, 100), std::pair(110, 110), std::pair(120, 120),
                                       std::pair(130, 130)));
    expectAlike();
    ann.command(Qt::Key_Z);
    ann.command(Qt::Key_Z);
    EXPECT_EQ(corners().size(), 2u);
    ann.command(Qt::Key_Y);
    EXPECT_THAT(corners(), ElementsAre(std::pair(100, 100), std::pair(110, 110), std::pair(120, 120)));
    expectAlike();
}

STORY(Pasting, bringsBackUnderItsNameWhatWasCut)
{
    drawAndSelect({{100, 100}});
    const QStringList before = names();
    select({{101, 101}});
    ann.command(Qt::Key_X);
    EXPECT_THAT(corners(), ElementsAre());
    ann.command(Qt::Key_V);
    EXPECT_EQ(names(), before);
    ann.command(Qt::Key_V);
    EXPECT_EQ(names().size(), 2);
    EXPECT_EQ(names().count(before.front()), 1);
    expectAlike();
}

// Who cuts where nothing is selected keeps what he copied; who takes a cut back has his shape again.
TEST_F(Pasting, neverMovesAShapeThatIsThere)
{
    drawAndSelect({{100, 100}});
    ann.command(Qt::Key_C);
    ann.tap({700, 700});
    ann.command(Qt::Key_X);
    ann.command(Qt::Key_V);
    EXPECT_THAT(corners(), ElementsAre(std::pair(100, 100), std::pair(110, 110)));
    ann.command(Qt::Key_X);
    ann.command(Qt::Key_Z);
    ann.command(Qt::Key_V);
    EXPECT_EQ(corners().size(), 3u);
    ann.command(Qt::Key_Z);
    EXPECT_THAT(corners(), ElementsAre(std::pair(100, 100), std::pair(110, 110)));

    ann.take(u"del"_s); // with which nothing is selected
    ann.command(Qt::Key_X);
    EXPECT_EQ(corners().size(), 2u);
    expectAlike();
}

// The name belongs to the tab where the shape was. There an undo can bring it back.
STORY(Pasting, givesANewNameOnAnotherTab)
{
    drawAndSelect({{100, 100}});
    const QStringList before = names();
    select({{101, 101}});
    ann.command(Qt::Key_X);
    ann.open(4);
    ben.open(4);
    settle();
    ann.command(Qt::Key_V);
    EXPECT_EQ(names().size(), 1);
    EXPECT_NE(names(), before);
    expectAlike(4);
}

TEST_F(Pasting, showsTheCopyToWhoLooksElsewhere)
{
    drawAndSelect({{100, 100}});
    ann.command(Qt::Key_C);
    const auto see = [&](QPointF corner) {
        ann.view.scrollPosition = corner;
        ann.command(Qt::Key_V);
        const ShapePtr copy = ann.canvas->shapes().onCanvas().back();
        return ann.canvas->shapeContext().visiblePart().contains(copy->position());
    };
    EXPECT_TRUE(see({120, 120}));
    EXPECT_EQ(ann.view.scrollPosition, QPointF(120, 120)) << "some of it was in sight";
    EXPECT_TRUE(see({800, 1000}));
    ann.open(4);
    settle();
    EXPECT_TRUE(see({0, 1000}));
}

TEST_F(Pasting, leavesEachCopyWithinReach)
{
    drawAndSelect({{1540, 1540}});
    ann.command(Qt::Key_C);
    for (int i = 0; i < 10; ++i)
        ann.command(Qt::Key_V);
    for (const auto& [x, y] : corners())
        EXPECT_LE(std::max(x, y), 1590);
    EXPECT_EQ(corners().size(), 11u);
}

STORY(Pasting, copiesSeveralTogether)
{
    drawAndSelect({{100, 100}, {200, 100}});
    ann.command(Qt::Key_C);
    ann.drag({{101, 101}, {121, 101}, {141, 141}}); // they are pasted as they lie by then
    settle();
    ann.command(Qt::Key_V);
    EXPECT_EQ(ann.canvas->selection().names().size(), 2);
    EXPECT_THAT(corners(), ElementsAre(std::pair(140, 140), std::pair(240, 140), std::pair(150, 150),
                                       std::pair(250, 150)));
    ann.command(Qt::Key_Z);
    EXPECT_EQ(corners().size(), 2u);
    expectAlike();
}

TEST_F(Pasting, takesAGroupWithAllThatItHolds)
{
    all.write(practice::sampler(all.storage, 3, {}));
    settle();
    const auto groups = [&] {
        settle();
        std::vector<size_t> sizes;
        for (const ShapePtr& shape : ben.canvas->shapes().onCanvas()) {
            if (shape->shapeInfo->shapeType == "group"_L1)
                sizes.push_back(BoardShapes::membersOf(*shape).size());
        }
        return sizes;
    };
    select({{825, 585}}); // one of its members
    ann.command(Qt::Key_C);
    ann.command(Qt::Key_V);
    EXPECT_THAT(groups(), ElementsAre(2, 2));
    expectAlike();
    ann.command(Qt::Key_Z);
    EXPECT_THAT(groups(), ElementsAre(2));
    ann.command(Qt::Key_Y);
    EXPECT_THAT(groups(), ElementsAre(2, 2));
    expectAlike();

    ann.canvas->selection().clear();
    select({{825, 585}});
    ann.command(Qt::Key_X);
    EXPECT_THAT(groups(), ElementsAre(2));
    ann.command(Qt::Key_Z);
    EXPECT_THAT(groups(), ElementsAre(2, 2));
    ann.command(Qt::Key_Y);
    ann.command(Qt::Key_V);
    EXPECT_THAT(groups(), ElementsAre(2, 2));
    expectAlike();
}

STORY(Pasting, leavesAloneWhatIsNoMoreSelected)
{
    drawAndSelect({{100, 100}});
    ann.tap({700, 700});
    settle();
    all.calls.clear();
    ann.command(Qt::Key_X);
    ann.command(Qt::Key_V);
    settle();
    EXPECT_TRUE(all.calls.empty());
}
