#include "whiteboard/window/whiteboardwindow.h"

#include "practice/board/memoryclass.h"
#include "skins/typefaces.h"

#include <QQmlEngine>
#include <QQuickView>
#include <QTest>
#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;
using namespace practice;

namespace {

// One user's whiteboard with its title bar.
struct Whiteboard
{
    Whiteboard(MemoryClass& all, const QString& userId)
        : user(new MemoryUser(all, userId)),
          window(std::unique_ptr<BoardHost>(user),
                 {.scheduler = all.time,
                  .textOf = [](const QString& key) { return key; },
                  .tell = [this](const QString& text) { told = text; },
                  .askToDelete = [this](const QString& text) { told = text; },
                  .takeKeyboard = [] {}})
    {
        window.joined();
        all.time.advance(1s);
    }
    WorkSpace& canvas() { return window.board()->workspace(); }
    void press(QPointF point)
    {
        window.tools()->toolChange(u"freehand"_s);
        finger.press(point, true);
        finger.move(point, true);
    }
    void draw(QPointF from, QPointF to)
    {
        press(from);
        finger.move(to, true);
        finger.release(to, true);
    }
    void beCutOff()
    {
        user->connected = false;
        window.connectionLost();
        MemoryClass& all = user->theClass();
        all.time.post([&all, id = user->userId()] { // after what he sent before
            all.write(all.storage.leave(id));
        });
    }
    void loseConnection()
    {
        beCutOff();
        user->theClass().time.advance(3s);
        findConnection();
        user->theClass().time.advance(3s);
    }
    void findConnection()
    {
        user->connected = true;
        user->newLine();
        window.joined();
    }
    void command(int key)
    {
        display::Keyboard(canvas().shared_from_this()).press(key, {}, Qt::ControlModifier);
    }
    int shapes() { return int(canvas().shapes().onCanvas().size()); }
    void showIn(QQuickView& view)
    {
        Typefaces::load();
        view.engine()->addImportPath(u"qrc:/"_s);
        view.setResizeMode(QQuickView::SizeRootObjectToView);
        view.resize(600, 400);
        view.setInitialProperties({{u"window"_s, QVariant::fromValue(&window)}});
        view.setSource(window.view());
        view.show();
    }

    MemoryUser* user;
    QString told;
    WhiteboardWindow window;
    WhiteboardTitle& title = *window.title();
    display::PointerDispatcher finger{canvas().shared_from_this()};
};

class TwoWhiteboards : public testing::Test
{
protected:
    void settle() { all.time.advance(2s); }
    MemoryClass all;
    Whiteboard ann{all, u"1"_s};
    Whiteboard ben{all, u"2"_s};
};

} // namespace

TEST(Whiteboards, withoutATabHaveNoneToDelete)
{
    MemoryClass all;
    all.objects.set(u"tabCreation_Fso"_s, {{u"tab100000"_s, {}}, {u"tabselected"_s, {}}});
    const Whiteboard ann{all, u"1"_s};
    all.time.advance(1s);
    EXPECT_FALSE(ann.title.isDeleteEnabled);
}

TEST_F(TwoWhiteboards, goFromTabToTabTogether)
{
    EXPECT_EQ(ann.title.titleText, u"WhiteBoard 1"_s);
    EXPECT_FALSE(ann.title.isDeleteEnabled);
    ann.draw({100, 100}, {200, 200});
    EXPECT_TRUE(ann.title.isUndoButtonSelected);

    ann.title.clickAdd();
    settle();
    EXPECT_EQ(ben.title.titleText, u"TabWb 2"_s);
    EXPECT_EQ(ben.title.txtTablistNum, u"2"_s);
    EXPECT_TRUE(ben.title.isDeleteEnabled);
    EXPECT_EQ(ann.shapes() + ben.shapes(), 0);
    EXPECT_FALSE(ann.title.isUndoButtonSelected) << "nothing was done on this tab";

    ben.title.clickTabList(250);
    EXPECT_TRUE(ben.window.isCallOutOpen());
    ben.window.pickTab(0);
    EXPECT_FALSE(ben.window.isCallOutOpen());
    settle();
    EXPECT_EQ(ann.shapes(), 1);
    EXPECT_EQ(ben.shapes(), 1);
    ann.title.clickUndo();
    settle();
    EXPECT_EQ(ben.shapes(), 0);
}

TEST_F(TwoWhiteboards, leaveTheTabsAloneWhileSomebodyDraws)
{
    ann.press({100, 100});
    all.time.settle();
    ben.title.clickAdd();
    EXPECT_EQ(ben.told, u"TabPlzWaitAnotherOpr"_s);
    EXPECT_EQ(ben.title.txtTablistNum, u"1"_s);
    settle(); // nothing more comes of the stroke
    ben.title.clickAdd();
    EXPECT_EQ(ben.title.txtTablistNum, u"2"_s);
    ben.title.clickDelete();
    EXPECT_EQ(ben.told, u"TabAreYouSure TabWb 2 ?"_s);
    ben.window.removeTabFromFso();
    settle();
    EXPECT_EQ(ann.title.txtTablistNum, u"1"_s);
}

TEST_F(TwoWhiteboards, deleteTheTabThatTheUserWasAskedAbout)
{
    ann.title.clickAdd();
    settle();
    ann.title.clickDelete();
    EXPECT_EQ(ann.told, u"TabAreYouSure TabWb 2 ?"_s);
    ben.title.clickAdd(); // before the answer
    ben.draw({100, 100}, {200, 200});
    settle();
    EXPECT_EQ(ann.title.titleText, u"TabWb 3"_s);
    ann.window.removeTabFromFso();
    settle();
    for (Whiteboard* board : {&ann, &ben}) {
        EXPECT_EQ(board->title.titleText, u"TabWb 3"_s);
        EXPECT_EQ(board->title.txtTablistNum, u"2"_s);
        EXPECT_EQ(board->shapes(), 1);
    }
    ann.title.clickDelete();
    ann.user->mayWrite = false;
    ann.window.removeTabFromFso();
    EXPECT_EQ(ann.title.txtTablistNum, u"2"_s);
}

TEST_F(TwoWhiteboards, keepTitleAndColourWhileAHiddenTabChanges)
{
    ann.title.clickAdd();
    settle();
    TabItem homework{.uniqueId = 0, .label = u"Homework"_s, .backgroundColor = 0x00FF00, .userId = u"2"_s};
    for (const QString& change : {u"r"_s, u"c"_s}) {
        all.call(u"2"_s, u"TabCreation.vantel7_0.PlotTabFso"_s, tabCall(homework, {0, 1, change}, {}));
        settle();
    }
    const auto paper = [&] {
        return std::get<display::Figure>(ann.canvas().child(u"bkRect"_s)->drawing()[0]).fill->name();
    };
    EXPECT_EQ(paper(), u"#ffffff"_s);
    ann.title.clickDelete();
    EXPECT_EQ(ann.told, u"TabAreYouSure TabWb 2 ?"_s);
    ann.window.pickTab(0);
    EXPECT_EQ(ann.title.titleText, u"Homework"_s);
    EXPECT_EQ(paper(), u"#00ff00"_s);
}

TEST_F(TwoWhiteboards, drawAsBroadAsTheToolsShow)
{
    ToolContainer& tools = *ann.window.tools();
    tools.toolChange(u"freehand"_s);
    tools.pressWidth(100);
    tools.dragWidth(90);
    ann.window.writingControlChanged(false); // with the finger still on it
    tools.releaseWidth();
    ann.window.writingControlChanged(true);
    ann.draw({100, 100}, {200, 200});
    EXPECT_EQ(tools.ToolLineSize(), 3);
    EXPECT_EQ(ann.canvas().shapes().onCanvas()[0]->shapeInfo->shapeLineSize, 3);
}

TEST_F(TwoWhiteboards, showTheWidthOfThePenToATapUntilTheNextOne)
{
    ToolContainer& tools = *ann.window.tools();
    tools.toolChange(u"freehand"_s);
    const auto slide = [&](int way) {
        tools.pressWidth(100);
        tools.dragWidth(100 + way);
        tools.releaseWidth();
        return tools.isWidthShown();
    };
    EXPECT_TRUE(slide(2)) << "a finger that taps wavers";
    EXPECT_EQ(tools.ToolLineSize(), 2);
    tools.setWidth(12);
    ann.draw({100, 100}, {200, 200});
    EXPECT_EQ(ann.canvas().shapes().onCanvas()[0]->shapeInfo->shapeLineSize, 12);
    EXPECT_FALSE(slide(10));
    EXPECT_EQ(tools.ToolLineSize(), 11);
    EXPECT_TRUE(slide(0));
    EXPECT_FALSE(slide(0));
}

TEST_F(TwoWhiteboards, tellTheStatisticsWhatIsUsed)
{
    ann.window.pickTool(u"pointer"_s, u"Point"_s);
    ann.window.pickTool(u"pointer"_s, u"Point"_s); // in the hand already
    ann.title.clickUndo();
    ann.title.clickRedo();
    ann.title.clickAdd();
    ann.title.clickTabList(250);
    ann.window.pickTab(0);
    ann.title.clickDelete();
    ann.window.removeTabFromFso();
    EXPECT_EQ(ann.user->logs, (QStringList{u"Point pointer"_s, u"4000 "_s, u"4001 "_s, u"3505 "_s,
                                           u"3506 0|WhiteBoard 1|wb"_s, u"3504 "_s}));
    EXPECT_EQ(ann.window.tools()->tool(), u"pointer"_s);
}

TEST_F(TwoWhiteboards, finishAStrokeWhenControlIsTakenAway)
{
    ann.press({100, 100});
    ann.finger.move({200, 200}, true);
    ann.user->mayWrite = false;
    ann.window.writingControlChanged(false);
    ann.finger.move({300, 100}, true);
    settle();
    EXPECT_EQ(ben.shapes(), 1);
    EXPECT_FALSE(ann.window.tools()->isEnabled());
    EXPECT_EQ(ann.window.tools()->tool(), u"select"_s);
    EXPECT_FALSE(ann.title.isUndoButtonSelected);
}

TEST_F(TwoWhiteboards, findEverythingAgainAfterALostConnection)
{
    ann.draw({100, 100}, {200, 200});
    settle();
    ann.window.connectionLost();
    EXPECT_TRUE(ann.window.board()->isCanvasShown());
    ben.draw({300, 300}, {400, 400});
    settle();
    EXPECT_EQ(ann.shapes(), 1);
    ann.window.joined();
    settle();
    EXPECT_EQ(ann.shapes(), 2);
    EXPECT_EQ(ann.title.titleText, u"WhiteBoard 1"_s);
    EXPECT_TRUE(ann.title.isUndoButtonSelected);
}

TEST_F(TwoWhiteboards, undoAStrokeThatTheLostConnectionCutShort)
{
    ann.press({100, 100});
    ann.finger.move({200, 200}, true);
    ann.window.connectionLost();
    ann.finger.release({200, 200}, true);
    ann.window.joined();
    settle();
    ASSERT_EQ(ben.shapes(), 1);
    EXPECT_TRUE(ann.title.isUndoButtonSelected);
    ann.title.clickUndo();
    settle();
    EXPECT_EQ(ann.shapes(), 0);
    EXPECT_EQ(ben.shapes(), 0);
}

// Somebody else takes the place of his document meanwhile, and what he wrote on it must not land there.
TEST_F(TwoWhiteboards, keepTabsThatWereAddedOnADeadLine)
{
    ann.user->fallSilent();
    ann.title.clickAdd();
    ann.draw({100, 100}, {200, 200});
    ann.window.addContent({.label = u"Lesson"_s, .type = u"pdf"_s, .path = u"http://host/a.xml"_s});
    ann.draw({100, 100}, {200, 200});
    ann.draw({100, 300}, {200, 400});
    ben.title.clickAdd();
    ben.title.clickAdd();
    ben.draw({300, 100}, {400, 200});
    settle();
    ann.loseConnection();
    Whiteboard late(all, u"3"_s);
    const std::pair<QString, int> tabs[] = {
        {u"WhiteBoard 1"_s, 0}, {u"TabWb 2"_s, 1}, {u"TabWb 3"_s, 1}, {u"Lesson"_s, 2}};
    for (Whiteboard* board : {&ann, &ben, &late}) {
        ASSERT_EQ(board->title.txtTablistNum, u"4"_s);
        EXPECT_EQ(board->title.titleText, u"Lesson"_s) << "where she was";
    }
    for (int tab = 0; tab < 4; ++tab) {
        ben.window.pickTab(tab);
        settle();
        EXPECT_EQ(late.title.titleText, tabs[tab].first);
        EXPECT_EQ(late.shapes(), tabs[tab].second) << tab;
    }
}

// Strokes, edits, tabs, lost connections and lost control, all at the same time. Some lines die without a
// word before they are lost.
TEST(Whiteboards, endAlikeWhateverTheirUsersDoAtOnce)
{
    for (unsigned seed = 1; seed <= 10; ++seed) {
        SCOPED_TRACE(seed);
        MemoryClass all;
        Whiteboard ann(all, u"1"_s), ben(all, u"2"_s), cleo(all, u"3"_s);
        Whiteboard* const users[] = {&ann, &ben, &cleo};
        std::mt19937 chance(seed);
        const auto upTo = [&](int limit) { return int(chance() % unsigned(limit)); };
        const auto somewhere = [&] { return QPointF(upTo(600), upTo(400)); };
        for (int step = 0; step < 300; ++step) {
            Whiteboard& board = *users[upTo(3)];
            // Without a connection the classroom takes no input, and its buttons none without control.
            switch (!board.user->connected ? 11 : upTo(board.user->mayWrite ? 17 : 7)) {
            case 0:
            case 1:
                board.press(somewhere()); // and goes on later, or not
                break;
            case 2:
            case 3:
                board.finger.move(somewhere(), true);
                break;
            case 4:
                board.finger.release(somewhere(), true);
                break;
            case 5:
                board.draw(somewhere(), somewhere());
                break;
            case 6: {
                board.window.tools()->toolChange(upTo(3) ? u"select"_s : u"del"_s);
                const QPointF from = somewhere();
                board.finger.press(from, true);
                board.finger.move(from + QPointF(40, 30), true);
                if (upTo(3)) // or he goes on later
                    board.finger.release(from + QPointF(40, 30), true);
                break;
            }
            case 7:
                board.title.clickUndo();
                break;
            case 13:
                board.canvas().history().redoOperation();
                break;
            case 14:
                board.command(Qt::Key_C);
                break;
            case 15:
                board.command(Qt::Key_X);
                break;
            case 16:
                board.command(Qt::Key_V);
                break;
            case 8:
                board.title.clickAdd();
                break;
            case 9:
                if (board.title.isDeleteEnabled)
                    board.window.removeTabFromFso();
                break;
            case 10:
                board.window.pickTab(upTo(4));
                break;
            case 12:
                board.user->mayWrite = false;
                board.window.writingControlChanged(false);
                break;
            case 11:
                if (board.user->connected && upTo(2)) {
                    board.user->fallSilent();
                } else if (board.user->connected) {
                    board.beCutOff();
                } else {
                    board.findConnection();
                }
                break;
            }
            if (!board.user->mayWrite && upTo(5) == 0) {
                board.user->mayWrite = true;
                board.window.writingControlChanged(true);
            }
            if (upTo(2) == 0)
                all.time.advance(std::chrono::milliseconds(upTo(150)));
        }
        for (Whiteboard* board : users) {
            board->finger.release({0, 0}, true);
            board->loseConnection();
            board->window.tools()->toolChange(u"select"_s);
        }
        all.time.advance(3s);
        Whiteboard late(all, u"4"_s);
        all.time.advance(1s);
        for (int tab = 0; tab < ann.title.txtTablistNum.toInt(); ++tab) {
            late.window.pickTab(tab);
            all.time.advance(2s);
            for (Whiteboard* board : users) {
                ASSERT_EQ(board->title.titleText.toStdString(), late.title.titleText.toStdString());
                ASSERT_EQ(board->title.txtTablistNum, late.title.txtTablistNum);
                ASSERT_EQ(board->canvas().describeShapes().toStdString(),
                          late.canvas().describeShapes().toStdString())
                    << "tab " << tab << ", user " << board->user->userId().toStdString();
                for (const auto& child : board->canvas().children())
                    ASSERT_FALSE(child->name().startsWith("dummy"_L1)) << "a stroke that nobody draws";
            }
        }
    }
}

TEST_F(TwoWhiteboards, bringInkToTheOthersScreen)
{
    QQuickView here, there;
    ann.showIn(here);
    ben.showIn(there);
    QCoreApplication::processEvents(); // the windows quarrel about the focus, and who loses it loses his
                                       // touch
    const QPoint from(100, 100), to(300, 100);
    const auto isInked = [](QQuickView& view, QPoint point) {
        return view.grabWindow().pixelColor(point) == Qt::black;
    };
    EXPECT_FALSE(isInked(here, {200, 100}));

    ann.window.tools()->toolChange(u"freehand"_s);
    QTest::mousePress(&here, Qt::LeftButton, {}, from);
    QTest::mouseMove(&here, from + QPoint(1, 0));
    QTest::mouseMove(&here, to);
    EXPECT_TRUE(isInked(here, {200, 100})) << "the ink is there before anybody else knows";
    EXPECT_FALSE(isInked(there, {200, 100}));
    all.time.settle();
    EXPECT_TRUE(isInked(there, {200, 100}));
    QTest::mouseRelease(&here, Qt::LeftButton, {}, to);
    EXPECT_TRUE(isInked(here, {200, 100}));

    // A tap beside the list of tabs only closes it.
    const int drawn = ann.shapes();
    ann.title.clickTabList(250);
    ASSERT_TRUE(ann.window.isCallOutOpen());
    QTest::mouseClick(&here, Qt::LeftButton, {}, {50, 350});
    EXPECT_FALSE(ann.window.isCallOutOpen());
    settle();
    EXPECT_EQ(ann.shapes(), drawn);

    // The hand moves the view instead.
    ann.window.tools()->toolChange(u"handstop"_s);
    QTest::mousePress(&here, Qt::LeftButton, {}, {300, 300});
    for (int y = 290; y >= 100; y -= 10)
        QTest::mouseMove(&here, {300, y});
    QEvent frame(QEvent::UpdateRequest); // parts of the canvas come into view in a running scene
    QCoreApplication::sendEvent(&here, &frame);
    EXPECT_FALSE(isInked(here, {200, 101}));
    EXPECT_GT(ann.window.board()->scrollPosition().y(), 50);
    QTest::mouseRelease(&here, Qt::LeftButton, {}, {300, 100});
}

TEST_F(TwoWhiteboards, findTheClassWhereItIsWhenTheyComeLate)
{
    const QPointF place(300, 700);
    ann.window.board()->viewChanged(0, 0, 600, 400);
    ann.window.board()->viewChanged(place.x(), place.y(), 600, 400);
    ann.window.board()->scrolledByHand();
    settle();
    Whiteboard late(all, u"3"_s); // knows the place before anybody sees it
    QQuickView view;
    late.showIn(view);
    settle();
    EXPECT_EQ(late.window.board()->scrollPosition(), place);
    late.window.tools()->toolChange(u"freehand"_s);
    QTest::mouseClick(&view, Qt::LeftButton, {}, {50, 350});
    settle();
    ASSERT_EQ(ann.shapes(), 1);
    const QPointF dot = ann.canvas().shapes().onCanvas()[0]->position();
    EXPECT_LT((dot - place - QPointF(50, 350)).manhattanLength(), 5);
    EXPECT_EQ(ann.window.board()->scrollPosition(), place) << "he pulled the class away";
}

// The view still glides when he does something that leads it elsewhere.
TEST_F(TwoWhiteboards, goWithTheClassAfterAScrollThatWasCutShort)
{
    QQuickView view;
    ann.showIn(view);
    QCoreApplication::processEvents();
    WhiteBoardContainer& board = *ann.window.board();
    ann.window.tools()->toolChange(u"handstop"_s);
    QTest::mousePress(&view, Qt::LeftButton, {}, {300, 300});
    for (int y = 290; y >= 100; y -= 10)
        QTest::mouseMove(&view, {300, y});
    ASSERT_GT(board.scrollPosition().y(), 50);
    const double before = board.scrollPosition().y();
    ann.canvas().autoScroll().giveSpaceToWrite({0, before + 390}, {10, before + 395});
    EXPECT_EQ(board.scrollPosition().y(), before + 70);
    QTest::mouseMove(&view, {300, 90});
    EXPECT_EQ(board.scrollPosition().y(), before + 70) << "the finger has lost it";
    QTest::mouseRelease(&view, Qt::LeftButton, {}, {300, 90});
    settle();

    ben.window.board()->viewChanged(0, 0, 600, 400);
    ben.window.board()->viewChanged(0, 900, 600, 400);
    ben.window.board()->scrolledByHand();
    settle();
    EXPECT_EQ(board.scrollPosition().y(), 900);
}

TEST(WhiteboardTitle, showsAPictureForTheContentOfTheTab)
{
    WhiteboardTitle title;
    const struct
    {
        const char* type;
        const char* picture;
    } rows[] = {
        {".xlsx", "grid_on"},     {".PPTX", "slideshow"},  {".pdf", "picture_as_pdf"},
        {".docx", "description"}, {".PDF", "description"}, // unknown: the picture stays
        {"", "dashboard"},        {".rtf", "description"}, {"somepath", "dashboard"},
    };
    for (const auto& row : rows) {
        title.setContentType(QString::fromLatin1(row.type));
        EXPECT_EQ(title.contentIcon(), row.picture) << row.type;
    }
}
