#include "display/painting.h"
#include "practice/board/sampler.h"
#include "practice/classmate/pen.h"
#include "tests/classroom/practicevisit.h"
#include "whiteboard/window/whiteboardwindow.h"

using namespace practice;

// The whiteboard in its class, against the server and a classmate of the practice classroom.
struct WhiteboardAtThePracticeClassroom : AtThePracticeClassroom
{
    WhiteboardAtThePracticeClassroom()
    {
        enter(room.presenterLink(), {.whiteboard = makeWhiteboard});
        ben.join(room.attendeeLink(), u"Ben"_s);
        outside.time.advance(1s);
        room.grant(u"Ben"_s, u"writing"_s);
        outside.time.advance(1s);
    }
    WhiteboardWindow& window()
    {
        return *qobject_cast<WhiteboardWindow*>(view().container()->panels.wbContainer->object());
    }
    WorkSpace& canvas() { return window().board()->workspace(); }
    ShapePtr onlyShape()
    {
        const auto shapes = canvas().shapes().onCanvas();
        return shapes.size() == 1 ? shapes[0] : nullptr;
    }
};

TEST_F(WhiteboardAtThePracticeClassroom, showsWhatAClassmateDraws)
{
    Pen pen(ben);
    pen.begin(u"freehand"_s, {100, 100});
    pen.extend({200, 150});
    outside.time.advance(100ms);
    EXPECT_EQ(canvas().children().back()->name().section(u'_', 0, 0), u"dummyFreehand"_s);
    pen.finish();
    outside.time.advance(100ms);
    ASSERT_TRUE(onlyShape());
    EXPECT_EQ(onlyShape()->position(), QPointF(150, 125));
    pen.moveLast({50, 0});
    outside.time.advance(100ms);
    EXPECT_EQ(onlyShape()->position(), QPointF(200, 125));
}

TEST_F(WhiteboardAtThePracticeClassroom, takesTheArrowOfWhoeverLeavesAway)
{
    Pen pen(ben);
    const QString arrow = u"sprPointer"_s + QString::number(ben.id());
    const auto isSeen = [&] { return canvas().child(arrow) && canvas().child(arrow)->isVisible(); };
    for (const bool isLostMeanwhile : {false, true}) {
        pen.pointTo({100, 100});
        pen.pointTo({200, 100});
        outside.time.advance(100ms);
        ASSERT_TRUE(isSeen());
        if (isLostMeanwhile)
            room.dropConnections(room.lesson().plan().presenter);
        ben.leave();
        outside.time.advance(20s);
        EXPECT_FALSE(isSeen());
        ben.join(room.attendeeLink(), u"Ben"_s);
        outside.time.advance(1s);
    }
}

TEST_F(WhiteboardAtThePracticeClassroom, showsShapesOfEveryKindAlikeWhetherSentOrStored)
{
    Pen(ben).drawSamples({});
    outside.time.advance(1s);
    const QImage sent = display::toImage(canvas());
    const int tab = room.addTab(u"Shapes"_s, u"wb"_s, u"somePath"_s);
    room.classroom().objects().apply(sampler(room.classroom().board(), tab, {}));
    outside.time.advance(1s);
    window().pickTab(1);
    outside.time.advance(3s);
    EXPECT_GT(canvas().shapes().onCanvas().size(), 40u);
    EXPECT_EQ(display::toImage(canvas()), sent);
}

TEST_F(WhiteboardAtThePracticeClassroom, keepsWhatTheUserDrawsThroughALostConnection)
{
    window().tools()->toolChange(u"freehand"_s);
    display::PointerDispatcher finger(canvas().shared_from_this());
    finger.press({100, 100}, true);
    finger.move({101, 101}, true);
    finger.move({200, 200}, true);
    finger.release({200, 200}, true);
    outside.time.advance(1s);
    const QString drawn = canvas().describeShapes();
    EXPECT_NE(drawn, QString());
    room.dropConnections(room.lesson().plan().presenter);
    outside.time.advance(15s);
    EXPECT_EQ(canvas().describeShapes(), drawn);
}

TEST_F(WhiteboardAtThePracticeClassroom, asksAgainForATabThatTheServerOwesIt)
{
    room.addTab(u"Shapes"_s, u"wb"_s, u"somePath"_s);
    outside.time.advance(1s);
    room.setSilent(true);
    window().pickTab(0);
    outside.time.advance(5s);
    room.setSilent(false);
    EXPECT_TRUE(window().board()->isLoading());
    outside.time.advance(15s);
    EXPECT_FALSE(window().board()->isLoading());
}

TEST_F(WhiteboardAtThePracticeClassroom, showsWhatThePresenterAddsFromHisLibrary)
{
    ClassLibrary& shelf = *view().library();
    shelf.showContentLib_clickHandler();
    outside.time.advance(1s);
    const int tabs = window().tabs()->rowCount();
    const auto add = [&](int file) {
        shelf.library()->list()->tapFile(file);
        shelf.library()->add();
        outside.time.advance(2s);
    };
    add(1);
    EXPECT_EQ(window().tabs()->rowCount(), tabs + 1);
    ASSERT_TRUE(window().board()->slides());
    EXPECT_EQ(window().board()->slides()->slideTabTextBox(), u"1 / 6"_s);
    add(2);
    EXPECT_EQ(window().board()->pageBar()->getTotalPages(), 3);

    shelf.library()->refresh();
    outside.time.advance(1s);
    add(1); // again
    EXPECT_TRUE(program.alert.isOpen());
    EXPECT_EQ(window().tabs()->rowCount(), tabs + 2);
    program.alert.pressFirst();
    outside.time.advance(2s);
    EXPECT_EQ(window().tabs()->rowCount(), tabs + 3);

    room.dropConnections(room.lesson().plan().presenter);
    outside.time.advance(1s);
    EXPECT_FALSE(shelf.isOpen());
}

// Who is early doesn't watch how the class is prepared.
TEST_F(AtThePracticeClassroom, showsAPupilTheSlidesOnceTheClassHasBegun)
{
    addLesson(10min);
    ben.join(room.presenterLink(), u"Ben"_s);
    outside.time.advance(1s);
    const int tab = room.openFile(u"The water cycle"_s);
    enter(room.attendeeLink(), {.whiteboard = makeWhiteboard});
    const auto* board =
        qobject_cast<WhiteboardWindow*>(view().container()->panels.wbContainer->object())->board();
    ShapeRecord slide;
    slide.userId = QString::number(ben.id());
    slide.parentId = u"content_"_s + QString::number(tab);
    slide.type = slide.uniqueName = u"slideChange"_s;
    slide.start = slide.end = u"0:0"_s;
    slide.shapeRatios = u"3:0:0:0:0:"_s;
    room.classroom().objects().apply(room.classroom().board().write(slide, u"slideChangeToFso"_s));
    outside.time.advance(1s);
    EXPECT_FALSE(board->slides());
    outside.time.advance(10min);
    ASSERT_TRUE(board->slides());
    EXPECT_EQ(board->slides()->selectedSlide(), 3);
}
