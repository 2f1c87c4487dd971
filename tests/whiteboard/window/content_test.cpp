#include "base/schedulerworker.h"
#include "display/keyboard.h"
#include "practice/board/memoryclass.h"
#include "practice/board/sampler.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/otherhabits.h"
#include "whiteboard/window/whiteboardcontainer.h"

#include <QBuffer>
#include <QImage>
#include <algorithm>
#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;
using namespace practice;

namespace {

const QString address = u"http://files.test/lesson.xml"_s;
const TabItem presentation{1, u"Lesson"_s, 0xFFFFFF, u".pptx"_s, address};
const TabItem document{2, u"Pages"_s, 0xFFFFFF, u".pdf"_s, address};
const TabItem plain{3, u"Board"_s, 0xFFFFFF, u"wb"_s, {}};

// A host whose every file has twenty slides or pages of one size, but for a slide that stands.
struct Files
{
    explicit Files(Scheduler& time) : http(time)
    {
        http.answer = [this](const HttpRequest& request) -> std::optional<HttpReply> {
            if (!request.url.path().endsWith(u".xml"_s)) {
                QBuffer buffer;
                QImage(request.url.path() == upright ? size.transposed() : size, QImage::Format_RGB32)
                    .save(&buffer, "PNG");
                return FakeHttp::page(buffer.data());
            }
            QByteArray slides;
            for (int i = 1; i <= 20; ++i)
                slides +=
                    "<slide><fileurl>http://files.test/" + QByteArray::number(i) + ".png</fileurl></slide>";
            return FakeHttp::page("<r><slides>" + slides + "</slides></r>");
        };
    }
    FakeHttp http;
    QSize size{960, 720};
    QString upright;
};

struct Board
{
    Board(MemoryClass& all, Files& files, const QString& userId, QSizeF view = {730, 718})
        : time(all.time), user(all, userId),
          board(
              user, time, [](const QString& key) { return key; },
              std::make_shared<const ContentSources>(ContentSources{files.http,
                                                                    workerFor(time),
                                                                    {{}, u"http://"_s},
                                                                    {{}, u"http://"_s},
                                                                    {{}, u"http://"_s},
                                                                    u".png"_s}))
    {
        QObject::connect(&board, &WhiteBoardContainer::scrolled, &board, [this] { show(size); });
        show(view);
    }
    void show(QSizeF view)
    {
        const QPointF at = board.scrollPosition();
        size = view;
        board.viewChanged(at.x(), at.y(), view.width(), view.height());
    }
    void scrollTo(QPointF point) // by hand
    {
        board.viewChanged(point.x(), point.y(), size.width(), size.height());
        board.scrolledByHand();
    }
    void pick(const TabItem& tab)
    {
        board.connectToTab(tab);
        time.advance(2s);
    }
    void lose() // nobody notices yet
    {
        user.connected = false;
    }
    void comeBack(const TabItem& tab)
    {
        board.disconnectFso();
        user.connected = true;
        pick(tab);
    }
    double turn() { return canvas().child(u"PresentationPlayer"_s)->childAt(0)->rotation(); } // of pages
    display::NodePtr page(int number)
    {
        return canvas().child(u"PresentationPlayer"_s)->child(u"cont_"_s + QString::number(number));
    }
    QRectF boxOf(int page) // as it is scrolled
    {
        const display::Node& column = *canvas().child(u"PresentationPlayer"_s);
        return canvas().transform().mapRect(column.transform().mapRect(this->page(page)->extent()));
    }
    void press(QPointF onSlide)
    {
        canvas().shapeContext().ShapeToDraw = u"freehand"_s;
        canvas().toolChange();
        finger.press(onSlide, true);
        finger.move(onSlide, true);
    }
    void draw(QPointF from, QPointF to)
    {
        press(from);
        finger.move(to, true);
        finger.release(to, true);
    }
    void take(const QString& tool)
    {
        canvas().shapeContext().ShapeToDraw = tool;
        canvas().toolChange();
    }
    void drag(QPointF from, QPointF to)
    {
        keyboard.beginPress();
        finger.press(from, true);
        keyboard.endPress();
        finger.move((from + to) / 2, true);
        finger.move(to, true);
        finger.release(to, true);
    }
    void command(int key) { keyboard.press(key, {}, Qt::ControlModifier); }
    WorkSpace& canvas() { return board.workspace(); }
    QStringList visible()
    {
        QStringList names;
        for (const ShapePtr& shape : canvas().shapes().onCanvas()) {
            if (shape->isVisible())
                names.append(shape->name());
        }
        return names;
    }

    ManualScheduler& time;
    MemoryUser user;
    WhiteBoardContainer board;
    QSizeF size;
    display::PointerDispatcher finger{canvas().shared_from_this()};
    display::Keyboard keyboard{canvas().shared_from_this()};
};

struct ContentOnTheBoard : testing::Test
{
    void settle() { all.time.advance(2s); }
    MemoryClass all;
    Files files{all.time};
    Board ann{all, files, u"1"_s}, ben{all, files, u"2"_s, {500, 300}};
};

} // namespace

TEST_F(ContentOnTheBoard, turnsTheSlideForEverybodyAndKeepsWhatIsWrittenOnIt)
{
    ann.pick(presentation);
    ben.pick(presentation);
    ann.draw({100, 100}, {300, 300});
    settle();
    const QStringList first = ann.visible();
    EXPECT_EQ(first.size(), 1);
    EXPECT_EQ(ben.visible(), first);

    ann.board.slides()->pickSlide(4);
    settle();
    EXPECT_EQ(ben.board.slides()->slideTabTextBox(), u"5 / 20"_s);
    EXPECT_EQ(ben.visible(), QStringList());
    EXPECT_FALSE(ann.canvas().UndoPossible()) << "it would act on a slide that nobody sees";
    ben.draw({50, 50}, {60, 60});
    settle();
    EXPECT_EQ(ann.visible().size(), 1);

    Board late{all, files, u"3"_s};
    late.pick(presentation);
    EXPECT_EQ(late.board.slides()->selectedSlide(), 4);
    EXPECT_EQ(late.visible(), ann.visible());

    ben.board.slides()->pickSlide(0);
    settle();
    for (Board* each : {&ann, &ben, &late})
        EXPECT_EQ(each->visible(), first);
    EXPECT_TRUE(ann.canvas().UndoPossible());
}

TEST_F(ContentOnTheBoard, leavesAStrokeOnTheSlideWhereItBegan)
{
    ann.pick(presentation);
    ben.pick(presentation);
    ann.press({100, 100});
    ann.finger.move({200, 200}, true);
    settle();
    ben.board.slides()->pickSlide(1);
    settle();
    ann.finger.move({300, 300}, true);
    ann.finger.release({300, 300}, true);
    settle();
    EXPECT_EQ(ann.visible() + ben.visible(), QStringList());
    ben.board.slides()->pickSlide(0);
    settle();
    EXPECT_EQ(ann.visible().size(), 1);
    EXPECT_EQ(ben.visible(), ann.visible());
}

TEST_F(ContentOnTheBoard, keepsShapesAtTheirPlaceOnSlidesOfAnyProportions)
{
    files.size = {1280, 720};
    ann.pick(presentation);
    ann.draw({640, 360}, {1280, 720}); // from the middle to the corner
    settle();
    ben.pick(presentation);
    for (Board* each : {&ann, &ben}) {
        const auto shapes = each->canvas().shapes().onCanvas();
        ASSERT_EQ(shapes.size(), 1u);
        EXPECT_NEAR(shapes[0]->position().x(), 960, 2);
        EXPECT_NEAR(shapes[0]->position().y(), 540, 2);
    }
    EXPECT_LE(ben.board.canvasSize().width(), 500);
    EXPECT_LE(ben.board.canvasSize().height(), 300);
}

TEST_F(ContentOnTheBoard, keepsShapesAtTheirPlaceWhereSlidesDiffer)
{
    files.size = {1280, 720};
    files.upright = u"/lesson-slide2.png"_s;
    ann.pick(presentation);
    ann.board.slides()->pickSlide(1);
    settle();
    ann.draw({360, 640}, {720, 1280});
    settle();
    ben.pick(presentation); // sees this slide first
    ann.pick(plain);
    ann.pick(presentation);
    for (Board* each : {&ann, &ben}) {
        const auto shapes = each->canvas().shapes().onCanvas();
        ASSERT_EQ(shapes.size(), 1u);
        EXPECT_EQ(each->canvas().size(), QSizeF(720, 1280));
        EXPECT_NEAR(shapes[0]->position().x(), 540, 2);
        EXPECT_NEAR(shapes[0]->position().y(), 960, 2);
    }
    ben.board.slides()->pickSlide(0);
    settle();
    EXPECT_EQ(ann.canvas().size(), QSizeF(1280, 720));

    files.http.latency = 500ms;
    ann.board.slides()->pickSlide(1);
    ann.press({100, 100});
    for (int x = 110; x <= 300; x += 10) {
        all.time.advance(50ms);
        ann.finger.move({double(x), 100}, true);
    }
    EXPECT_EQ(ann.canvas().size(), QSizeF(1280, 720)) << "he writes already";
    const auto isFilled = [&] {
        return ann.canvas().child(u"PresentationPlayer"_s)->extent() == QRectF({}, ann.canvas().size());
    };
    EXPECT_TRUE(isFilled()) << "so that his ink stays on what he marks";
    EXPECT_EQ(ben.canvas().size(), QSizeF(720, 1280));
    const QRectF growing = ben.canvas().children().back()->extent();
    EXPECT_NEAR(growing.center().x(), 200. / 1280 * 720, 5);
    EXPECT_NEAR(growing.center().y(), 100. / 720 * 1280, 5);
    EXPECT_LT(growing.height(), 10) << "in one piece";
    ann.finger.release({300, 100}, true);
    EXPECT_EQ(ann.canvas().size(), QSizeF(720, 1280));
    EXPECT_TRUE(isFilled());
    const auto shapes = ann.canvas().shapes().onCanvas();
    const ShapeObjectInfo& stroke = *shapes.back()->shapeInfo;
    EXPECT_NEAR((stroke.endPoint->x() - stroke.startPoint->x()) / 720, 200. / 1280, 0.01) << "as a whole";
}

TEST_F(ContentOnTheBoard, showsAStrokeThatGrowsInItsPlaceToWhoComesLate)
{
    files.size = {1280, 720};
    ann.pick(presentation);
    ann.press({100, 100});
    for (int x = 110; x <= 600; x += 10) {
        all.time.advance(50ms);
        ann.finger.move({double(x), 100}, true);
    }
    Board late{all, files, u"3"_s};
    late.pick(presentation);
    const QRectF growing = late.canvas().children().back()->extent();
    EXPECT_NEAR(growing.left(), 100, 5);
    EXPECT_NEAR(growing.right(), 600, 15);
}

TEST_F(ContentOnTheBoard, showsEverybodyThePageThatThePresenterHas)
{
    files.size = {595, 842};
    ann.pick(document);
    ben.pick(document);
    ann.board.pageBar()->lastBtn();
    ann.board.pageBar()->prvBtn();
    ann.board.pageBar()->zoomOutBtn();
    ann.board.pageBar()->rotAllBtn();
    settle();
    Board late{all, files, u"3"_s};
    late.pick(document);
    for (Board* each : {&ann, &ben, &late}) {
        EXPECT_EQ(each->board.pageBar()->getCurrentPage(), 19);
        EXPECT_EQ(each->board.pageBar()->getZoomValue(), 1.25);
        EXPECT_EQ(each->board.scrollPosition().y(), 18 * 847 * 1.25);
        EXPECT_EQ(each->canvas().child(u"PresentationPlayer"_s)->childAt(18)->rotation(), 90);
    }

    const double stride = 847 * 1.25;
    ann.scrollTo({100, 7 * stride + 20});
    EXPECT_EQ(ann.board.pageBar()->getCurrentPage(), 8);
    EXPECT_EQ(ben.board.pageBar()->getCurrentPage(), 19); // a moment later
    settle();
    EXPECT_EQ(ben.board.pageBar()->getCurrentPage(), 8);
    EXPECT_NEAR(ben.board.scrollPosition().y(), 7 * stride + 20, 1);
}

// The board learns where the class is before there is a screen to show it on.
TEST_F(ContentOnTheBoard, putsWhoComesLateWhereTheClassIs)
{
    const struct
    {
        const char* why;
        TabItem tab;
        QPointF place;
    } rows[] = {{"board", plain, {300, 700}}, {"document", document, {100, 4000}}};
    for (const auto& row : rows) {
        ann.pick(row.tab);
        ann.scrollTo(row.place);
        settle();
        Board late{all, files, u"3"_s, {}};
        late.pick(row.tab);
        late.show({730, 718});
        EXPECT_EQ(late.board.scrollPosition(), row.place) << row.why;
        EXPECT_EQ(late.board.pageBar()->getCurrentPage(), ann.board.pageBar()->getCurrentPage()) << row.why;
        late.draw(row.place + QPointF(50, 50), row.place + QPointF(90, 90));
        settle();
        EXPECT_EQ(ann.board.scrollPosition(), row.place) << row.why;
    }
}

TEST_F(ContentOnTheBoard, cutsNoPageForWhoHasRoomForIt)
{
    files.size = {595, 842};
    Board wide{all, files, u"3"_s, {1070, 900}};
    ann.pick(document);
    wide.pick(document);
    wide.board.scrolledByHand(); // all of the paper fits on his screen
    settle();
    const double page = ann.canvas().child(u"PresentationPlayer"_s)->position().x();
    EXPECT_LE(ann.board.scrollPosition().x(), page);
    EXPECT_GE(ann.board.scrollPosition().x() + 730, page + 595);
    Board upright{all, files, u"4"_s, {400, 900}};
    upright.pick(document);
    upright.board.pageBar()->nxtBtn();
    settle();
    EXPECT_EQ(wide.board.pageBar()->getCurrentPage(), 2);
    EXPECT_EQ(wide.board.scrollPosition().x(), 0) << "there is nothing to scroll to";

    wide.user.mayWrite = false;
    wide.scrollTo({0, 1500}); // for himself
    wide.show({700, 400});
    EXPECT_LE(wide.board.scrollPosition().x(), page);
    EXPECT_GE(wide.board.scrollPosition().x() + 700, page + 595);
    EXPECT_EQ(wide.board.scrollPosition().y(), 1500);

    wide.show({500, 400});
    const double atOnce = wide.board.scrollPosition().x();
    wide.show({1300, 400});
    wide.scrollTo({0, 1500});
    for (double width = 1300; width >= 500; width -= 16)
        wide.show({width, 400});
    EXPECT_EQ(wide.board.scrollPosition().x(), atOnce) << "a window that is restored shrinks softly";
    wide.scrollTo({page + 150, 1500});
    wide.show({450, 400});
    EXPECT_EQ(wide.board.scrollPosition().x(), page + 150) << "the column that he reads";
}

TEST_F(ContentOnTheBoard, keepsPagesInTheMiddleOfNarrowScreensWhenTheyAreTurned)
{
    files.size = {595, 842};
    Board wide{all, files, u"3"_s, {1070, 900}};
    wide.pick(document);
    const double page = wide.canvas().child(u"PresentationPlayer"_s)->position().x();
    const struct
    {
        double screen, place;
    } rows[] = {{400, page + 49}, // so much is white on most pages, and then the text begins
                {528, page + 33},
                {730, page - 68},
                {800, page - 103}};
    for (const auto& [screen, place] : rows) {
        SCOPED_TRACE(screen);
        wide.pick(plain);
        Board narrow{all, files, u"4"_s, {screen, 900}};
        narrow.pick(document);
        EXPECT_EQ(narrow.board.scrollPosition().x(), place);
        wide.pick(document);
        wide.board.pageBar()->nxtBtn();
        settle();
        EXPECT_EQ(narrow.board.scrollPosition().x(), place);
        for (Board* turner : {&wide, &narrow}) {
            turner->board.pageBar()->rotAllBtn();
            settle();
            const double lying = page + (595 - 842) / 2.0; // where the pages begin now
            EXPECT_GE(narrow.board.scrollPosition().x(), std::floor(lying));
            EXPECT_LE(narrow.board.scrollPosition().x(), lying + 842 / 24.0)
                << "lines begin closer to the edge there";
            EXPECT_EQ(wide.board.scrollPosition().x(), 0);
            for (int turn = 0; turn < 3; ++turn)
                turner->board.pageBar()->rotAllBtn();
            settle();
            EXPECT_EQ(narrow.board.scrollPosition().x(), place);
        }
    }
    for (Board* each : {&ann, &ben})
        each->pick(document);
    ben.board.pageBar()->zoomOutBtn();
    ben.board.pageBar()->zoomOutBtn();
    settle();
    for (Board* each : {&ann, &ben})
        EXPECT_NEAR(each->board.scrollPosition().x(), (page + 49) * 1.5, 1) << "where the text begins";
    const QPointF column(page * 1.5 + 20, 0);
    ann.scrollTo(column);
    ann.board.pageBar()->nxtBtn();
    settle();
    for (Board* each : {&ann, &ben})
        EXPECT_NEAR(each->board.scrollPosition().x(), column.x(), 1e-6) << "the column that is read";
}

// Turned, they are longer than their places in the column, and lie over each other there.
TEST_F(ContentOnTheBoard, showsScansThatWereTurnedFromTheirHeadlineToTheirLastLine)
{
    files.size = {842, 595};
    constexpr double edge = 4; // of the sheet
    Board high{all, files, u"3"_s, {820, 1100}};
    Board* const users[] = {&ann, &ben, &high};
    for (Board* user : users)
        user->pick(document);
    ann.draw({300, 20}, {400, 30});
    settle();
    const QString written = ben.canvas().describeShapes();
    high.board.pageBar()->rotAllBtn();
    settle();
    Board late{all, files, u"4"_s};
    late.pick(document);
    for (const double zoom : {1.0, 2.0}) {
        settle();
        while (ann.board.pageBar()->getZoomValue() < zoom)
            ann.board.pageBar()->zoomOutBtn();
        settle();
        for (Board* reader : {&ann, &ben, &high, &late}) {
            for (const int number : {1, 2, 20}) {
                SCOPED_TRACE(testing::Message() << reader->size.height() << ' ' << number << ' ' << zoom);
                const auto isOnTop = [&] {
                    return reader->page(number) == reader->page(1)->parent()->children().back();
                };
                const QRectF page = reader->boxOf(number);
                EXPECT_GE(page.top(), -edge);
                EXPECT_LE(page.bottom(), reader->board.canvasSize().height() + edge);
                EXPECT_LE(page.top(), reader->board.canvasSize().height() - reader->size.height() + edge);
                reader->scrollTo({0, page.top()}); // a hand gets there
                EXPECT_TRUE(isOnTop()) << "its headline";
                reader->scrollTo({0, std::max(page.top(), page.bottom() - reader->size.height())});
                EXPECT_TRUE(isOnTop()) << "its last line";
            }
        }
    }
    for (Board* user : {&ben, &late})
        EXPECT_EQ(user->canvas().describeShapes().toStdString(), written.toStdString());

    ann.board.pageBar()->firstBtn();
    settle();
    for (Board* user : {&ann, &ben, &high, &late})
        EXPECT_NEAR(user->boxOf(1).top(), user->board.scrollPosition().y(), edge);
    ann.draw({300, -80}, {400, -70}); // the pupil's name beside the headline
    settle();
    EXPECT_EQ(ben.visible().size(), 2);
}

TEST_F(ContentOnTheBoard, showsAllOfPagesThatAreWiderThanThePaper)
{
    files.size = {1240, 1754};
    constexpr double edge = 2; // of the sheet
    ann.pick(document);
    for (int turn = 0; turn < 2; ++turn) {
        ann.board.pageBar()->fitSizeBtn();
        settle();
        EXPECT_GE(ann.boxOf(1).left(), -edge);
        EXPECT_LE(ann.boxOf(1).right(), 730 + edge);
        EXPECT_GT(ann.boxOf(1).width(), 700);
        while (ann.board.pageBar()->getZoomValue() < 1)
            ann.board.pageBar()->zoomOutBtn();
        settle();
        EXPECT_GE(ann.boxOf(1).left(), -edge);
        EXPECT_LE(ann.boxOf(1).right(), ann.board.canvasSize().width() + edge);
        ann.board.pageBar()->rotAllBtn();
        settle();
    }
}

TEST_F(ContentOnTheBoard, comesBackWithTheNextPageFromWhatSomebodyWroteBesideThisOne)
{
    files.size = {595, 842};
    for (Board* each : {&ann, &ben})
        each->pick(document);
    ann.draw({200, 100}, {260, 110});
    all.time.advance(10s);
    const double before = ben.board.scrollPosition().x();
    ann.draw({800, 100}, {860, 110});
    settle();
    ASSERT_GT(ben.board.scrollPosition().x(), before + 50);
    ben.board.pageBar()->nxtBtn();
    settle();
    EXPECT_EQ(ben.board.scrollPosition().x(), before);
    EXPECT_EQ(ann.board.pageBar()->getCurrentPage(), 2);
}

// With the hand a finger leaves the board as soon as it is down, and only the view goes on.
TEST_F(ContentOnTheBoard, tellsNothingOfAViewThatStillMoves)
{
    ben.user.mayWrite = false;
    for (Board* each : {&ann, &ben})
        each->pick(plain);
    ben.scrollTo({0, 700}); // for himself
    all.time.advance(10s);
    ann.take(u"handstop"_s);
    ann.finger.press({100, 600}, true);
    ann.finger.release({100, 600}, true);
    ann.board.touchBegan();
    for (int y = 0; y <= 600; y += 20) {
        ann.board.viewChanged(0, y, 730, 718);
        all.time.advance(100ms);
        ASSERT_EQ(ben.board.scrollPosition(), QPointF(0, 700)) << y;
    }
    ann.board.scrolledByHand();
    settle();
    EXPECT_EQ(ben.board.scrollPosition(), QPointF(0, 600));
}

TEST_F(ContentOnTheBoard, showsAllOfTheLastPageWhereSomebodyElseSeesItsEnd)
{
    files.size = {595, 842};
    ann.pick(document);
    ben.pick(document);
    const double end = ben.board.canvasSize().height();
    ben.scrollTo({0, end - 300});
    settle();
    EXPECT_EQ(ann.board.scrollPosition().y(), end - 718);
    ann.show({730, 1100});
    EXPECT_EQ(ann.board.scrollPosition().y(), 19 * 847) << "the last page begins at the top";
    EXPECT_EQ(ann.board.canvasSize().height(), 19 * 847 + 1100) << "and no scroller takes it from there";
    ann.draw({100, 19 * 847 + 50}, {200, 19 * 847 + 90});
    settle();
    EXPECT_EQ(ben.board.scrollPosition().y(), end - 300) << "a stroke takes nobody along";
}

// A pupil writes, and each of his strokes tells where he looks, a second later.
TEST_F(ContentOnTheBoard, goesWithTheTeacherThoughAPupilWrites)
{
    files.size = {595, 842};
    const struct
    {
        const char* what;
        std::function<void(Board&)> act;
    } rows[] = {
        {"next page", [](Board& board) { board.board.pageBar()->nxtBtn(); }},
        {"last page", [](Board& board) { board.board.pageBar()->lastBtn(); }},
        {"larger", [](Board& board) { board.board.pageBar()->zoomOutBtn(); }},
        {"a scroll",
         [](Board& board) {
             board.scrollTo({100, 3000});
         }},
    };
    for (const auto& row : rows) {
        for (const bool isDrawing : {false, true}) {
            SCOPED_TRACE(row.what);
            for (Board* each : {&ann, &ben})
                each->pick(plain);
            for (Board* each : {&ann, &ben})
                each->pick(document);
            all.time.advance(10s);
            const QPointF before = ben.board.scrollPosition();
            const double zoom = ben.canvas().scale().x();
            ben.draw((before + QPointF(50, 50)) / zoom, (before + QPointF(90, 60)) / zoom);
            if (isDrawing)
                ben.press((before + QPointF(50, 80)) / zoom);
            all.time.advance(300ms);
            row.act(ann);
            const QPointF place = ann.board.scrollPosition();
            all.time.advance(1500ms);
            if (isDrawing) {
                EXPECT_EQ(ben.board.scrollPosition(), before) << "under his pen";
                EXPECT_EQ(ben.canvas().scale().x(), zoom);
                ben.finger.release((before + QPointF(90, 80)) / zoom, true);
            }
            settle();
            EXPECT_EQ(ann.board.scrollPosition(), place);
            EXPECT_NEAR(ben.board.scrollPosition().y(), place.y(), 1e-6);
            EXPECT_EQ(ben.canvas().scale(), ann.canvas().scale());
        }
    }
}

TEST_F(ContentOnTheBoard, leavesWhoWritesWhereHeWrites)
{
    for (Board* each : {&ann, &ben})
        each->pick(plain);
    for (int word = 0; word < 4; ++word) {
        ben.draw({50.0 + 60 * word, 100}, {90.0 + 60 * word, 110});
        all.time.advance(700ms);
        ann.draw({100, 600}, {200, 610}); // beyond what Ben sees
        all.time.advance(1300ms);
        EXPECT_EQ(ben.board.scrollPosition(), QPointF()) << word;
    }
    all.time.advance(5s);
    ann.draw({100, 600}, {200, 610});
    settle();
    EXPECT_GT(ben.board.scrollPosition().y(), 200) << "he only looks now";
}

TEST_F(ContentOnTheBoard, findsTheClassThoughSomebodyDrawsAsHeComes)
{
    ann.pick(plain);
    Board late{all, files, u"3"_s, {}};
    late.pick(plain);
    ann.draw({400, 400}, {500, 500});
    settle();
    late.show({730, 718});
    EXPECT_EQ(late.board.scrollPosition(), QPointF());
}

TEST_F(ContentOnTheBoard, givesRoomToWriteOnlyWhereThePageEnds)
{
    files.size = {595, 842};
    Board cleo{all, files, u"3"_s};
    for (Board* each : {&ann, &cleo})
        each->pick(document);
    ann.board.pageBar()->zoomInBtn(); // smaller
    for (int page = 1; page < 5; ++page)
        ann.board.pageBar()->nxtBtn();
    settle();
    const double top = ann.board.scrollPosition().y();
    const auto writeAt = [&](double inView) {
        const double y = (top + inView) / 0.75;
        ann.draw({200, y}, {240, y});
        settle();
    };
    writeAt(300);
    EXPECT_EQ(ann.board.scrollPosition().y(), top);
    EXPECT_NEAR(cleo.board.scrollPosition().y(), top, 1e-6);
    writeAt(680);
    EXPECT_EQ(ann.board.scrollPosition().y(), top + 70);
}

TEST_F(ContentOnTheBoard, turnsTheSlideOnceNobodyDrawsOnIt)
{
    for (Board* each : {&ann, &ben})
        each->pick(presentation);
    ann.press({100, 100});
    ann.finger.move({200, 200}, true);
    all.time.advance(100ms);
    ben.board.slides()->pickSlide(3);
    all.time.advance(100ms);
    EXPECT_EQ(ben.board.slides()->selectedSlide(), 0);
    ann.finger.release({200, 200}, true);
    settle();
    EXPECT_EQ(ben.board.slides()->selectedSlide(), 3);
    EXPECT_EQ(ann.board.slides()->selectedSlide(), 3);

    ann.press({100, 100});
    ann.finger.move({200, 200}, true);
    all.time.advance(100ms);
    ben.board.slides()->pickSlide(5);
    ben.user.mayWrite = false;
    ben.board.writingControlChanged(false);
    ann.finger.release({200, 200}, true);
    settle();
    EXPECT_EQ(ben.board.slides()->selectedSlide(), 3) << "it is no more his to choose";
}

TEST_F(ContentOnTheBoard, coversAllOfASlowDocumentWithItsGrid)
{
    ShapeRecord grid{
        .userId = u"9"_s, .parentId = u"content_2"_s, .type = u"grid"_s, .uniqueName = u"grid"_s};
    grid.start = grid.end = u"0:0"_s;
    all.write(all.storage.write(grid, u"addTimeStamp"_s));
    files.http.latency = 4s;
    ann.pick(document);
    all.time.advance(20s);
    const auto lines = ann.canvas().child(u"gridSprite"_s);
    ASSERT_TRUE(lines);
    EXPECT_NEAR(lines->bounds().height(), ann.canvas().size().height(), 5);
}

TEST_F(ContentOnTheBoard, loadsAfterTheReturnWhatFailedWithoutALine)
{
    const auto good = files.http.answer;
    const auto nothing = [](const HttpRequest&) { return HttpReply{.outcome = HttpReply::NoAnswer}; };
    const struct
    {
        const char* what;
        TabItem tab;
        std::function<void()> act;
    } rows[] = {{"slide", presentation, [&] { ann.board.slides()->pickSlide(4); }},
                {"list of pages", document, [&] {}},
                {"page", document, [&] { ann.board.pageBar()->lastBtn(); }}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        files.http.answer = good;
        ann.pick(plain);
        files.http.answer = row.what == "list of pages"_L1 ? decltype(good)(nothing) : good;
        ann.pick(row.tab);
        files.http.answer = nothing;
        row.act();
        all.time.advance(1min);
        EXPECT_NE(ann.board.missing(), QString());
        files.http.answer = good;
        ann.comeBack(row.tab);
        settle();
        EXPECT_EQ(ann.board.missing(), QString());
    }
}

TEST_F(ContentOnTheBoard, saysThatAConversionHasFailedHalfwayAndShowsWhatThereIs)
{
    const auto good = files.http.answer;
    QByteArray state = "r";
    files.http.answer = [&](const HttpRequest& request) {
        if (request.url.fileName() == "77.xml"_L1)
            return std::optional(FakeHttp::page("<s ts=\"5\" state=\"" + state + "\"/>"));
        if (!request.url.path().endsWith(u".xml"_s))
            return good(request);
        return std::optional(
            FakeHttp::page("<r><slides><slide slidestatus=\"" + state + "\"/></slides></r>"));
    };
    TabItem uploaded = presentation;
    uploaded.contentPath = u"http://files.test/playerlocal/77/x/t.xml"_s;
    ann.pick(uploaded);
    EXPECT_EQ(ann.board.message(), QString());
    state = "f";
    all.time.advance(3s);
    EXPECT_EQ(ann.board.message(), u"DVErrConv"_s);
    EXPECT_TRUE(ann.board.isError());
    EXPECT_TRUE(ann.board.isCanvasShown());
    all.time.advance(1min);
    EXPECT_EQ(ann.board.message(), QString());
}

TEST_F(ContentOnTheBoard, canTurnPagesThoughItsTabWasLeftWhileTheyTurned)
{
    ann.pick(document);
    ann.board.pageBar()->rotAllBtn();
    all.time.advance(200ms);
    EXPECT_FALSE(ann.board.pageBar()->canRotate());
    ann.pick(plain);
    ann.pick(document);
    EXPECT_TRUE(ann.board.pageBar()->canRotate());
}

TEST_F(ContentOnTheBoard, movesOnlyTheTabThatWasScrolled)
{
    ann.pick(plain);
    ben.pick(presentation);
    ann.scrollTo({0, 500});
    settle();
    EXPECT_EQ(ben.board.scrollPosition(), QPointF());
    ben.pick(plain);
    EXPECT_EQ(ben.board.scrollPosition(), QPointF(0, 500));
    ann.user.mayWrite = false;
    ann.scrollTo({0, 100}); // for himself
    settle();
    EXPECT_EQ(ben.board.scrollPosition(), QPointF(0, 500));
}

// What was told to a line that was dead already reached nobody: the class has stayed where it was.
TEST_F(ContentOnTheBoard, returnsToTheClassAfterALostConnection)
{
    files.size = {595, 842};
    for (Board* each : {&ann, &ben})
        each->pick(presentation);
    ann.lose();
    ann.board.slides()->pickSlide(4);
    ann.comeBack(presentation);
    EXPECT_EQ(ann.board.slides()->selectedSlide(), 0);
    ann.draw({100, 100}, {300, 300});
    settle();
    EXPECT_EQ(ben.visible().size(), 1);
    EXPECT_EQ(ben.visible(), ann.visible());

    for (Board* each : {&ann, &ben})
        each->pick(document);
    ann.board.pageBar()->lastBtn();
    ann.board.pageBar()->rotAllBtn();
    settle();
    const QPointF place = ann.board.scrollPosition();
    ann.lose();
    ann.board.pageBar()->zoomOutBtn();
    ann.board.pageBar()->rotAllBtn();
    ann.scrollTo({100, 870});
    settle();
    ann.comeBack(document);
    EXPECT_EQ(ann.board.scrollPosition(), place);
    EXPECT_EQ(ann.board.pageBar()->getCurrentPage(), 20);
    EXPECT_EQ(ann.board.pageBar()->getZoomValue(), 1);
    EXPECT_EQ(ann.turn(), 90);
}

TEST_F(ContentOnTheBoard, tellsAScrollThoughItsTabIsLeftAtOnce)
{
    for (Board* each : {&ann, &ben})
        each->pick(plain);
    ann.scrollTo({0, 500});
    ann.pick(presentation);
    EXPECT_EQ(ben.board.scrollPosition(), QPointF(0, 500));
    ann.scrollTo({0, 0}); // a slide has no place to scroll to
    ann.pick(plain);
    EXPECT_EQ(ann.board.scrollPosition(), QPointF(0, 500));
}

// A pupil whose board follows the teacher's hand doesn't take hers along when he taps.
TEST_F(ContentOnTheBoard, isLedByWhoMovesItHimself)
{
    Board cleo{all, files, u"3"_s};
    cleo.user.mayWrite = false;
    for (Board* each : {&ann, &ben, &cleo})
        each->pick(plain);
    ann.draw({100, 500}, {200, 600}); // beyond what Ben sees
    settle();
    const QPointF drawn = ben.board.scrollPosition();
    EXPECT_NE(drawn, QPointF()) << "his board has brought it into view";
    ben.draw(drawn + QPointF(10, 10), drawn + QPointF(20, 20));
    settle();
    EXPECT_EQ(ann.board.scrollPosition(), QPointF());
    EXPECT_EQ(ben.board.scrollPosition(), drawn);

    cleo.scrollTo({0, 700}); // for herself
    all.time.advance(5s);
    ann.draw({100, 700}, {200, 710});
    settle();
    EXPECT_EQ(cleo.board.scrollPosition(), QPointF()) << "a touch of the teacher fetches her";
    ben.scrollTo({0, 300});
    settle();
    for (Board* each : {&ann, &ben, &cleo})
        EXPECT_EQ(each->board.scrollPosition(), QPointF(0, 300));
}

TEST_F(ContentOnTheBoard, showsAllOfAStrokeWhereItFits)
{
    Board upright{all, files, u"3"_s, {420, 700}};
    ann.pick(plain);
    upright.pick(plain);
    ann.draw({300, 800}, {690, 850});
    settle();
    const QPointF seen = upright.board.scrollPosition();
    EXPECT_LE(seen.x(), 300);
    EXPECT_GE(seen.x() + 420, 690);
    EXPECT_LE(seen.y(), 800);
    EXPECT_GE(seen.y() + 700, 850);
}

// Clients of other makes measure their column of pages from the first one's top to the last one's end.
TEST_F(ContentOnTheBoard, isLedToTheTopOfAPageByOtherClients)
{
    files.size = {1317, 740}; // lies, with wide gaps
    ann.pick(document);
    const double page = 680 * 740.0 / 1317, stride = page + 1317 * 0.12;
    const QString down = QString::number(8 * stride / (19 * stride + page), 'g', 12);
    all.write({{u"tabScroll_Fso"_s, {{u"s2"_s, u"²7²content_2²2²scrl²0²"_s + down + u"²s²9²0²1²z²"_s}}}});
    settle();
    EXPECT_NEAR(ann.board.scrollPosition().y(), 8 * stride, 1);
    EXPECT_EQ(ann.board.pageBar()->getCurrentPage(), 9);
}

// Clients of other makes keep one record for each time that somebody turned the pages.
TEST_F(ContentOnTheBoard, turnsPagesAsFarAsAnybodyDid)
{
    for (const int angle : {90, 270, 180}) {
        const QString number = QString::number(angle);
        all.write({{u"tabScroll_Fso"_s,
                    {{u'r' + number, u"²7²content_2²2²scrl²0²0²rt²1²"_s + number + u"²1²z²"_s}}}});
    }
    ann.pick(document);
    EXPECT_EQ(ann.turn(), 270);
}

TEST_F(ContentOnTheBoard, setsPagesStraightThatSomebodyHasTurnedAskew)
{
    ann.pick(document);
    for (const auto& [angle, seen] :
         {std::pair(u"30"_s, 0), {u"2000000010"_s, 180}, {u"2147483647"_s, 90}, {u"-2147483648"_s, -90}}) {
        all.write(
            {{u"tabScroll_Fso"_s, {{u"r2"_s, u"²7²content_2²2²scrl²0²0²rt²1²"_s + angle + u"²1²z²"_s}}}});
        settle();
        EXPECT_EQ(ann.turn(), seen) << angle.toStdString();
        ann.board.pageBar()->rotAllBtn();
        settle();
        EXPECT_EQ(ann.turn(), seen + 90) << angle.toStdString();
    }
}

TEST_F(ContentOnTheBoard, laysContentOnPaperThatSuitsIt)
{
    const auto paper = [&] {
        return std::get<display::Figure>(ann.canvas().child(u"bkRect"_s)->drawing()[0]).fill->name();
    };
    TabItem coloured = presentation;
    coloured.backgroundColor = 0x00FF00;
    ann.pick(coloured);
    EXPECT_EQ(paper(), u"#ffffff"_s);
    coloured = plain;
    coloured.backgroundColor = 0x00FF00;
    ann.pick(coloured);
    EXPECT_EQ(paper(), u"#00ff00"_s);

    files.http.answer = [](const HttpRequest&) { return FakeHttp::page({}, 500); };
    ann.show({1280, 300});
    ann.pick(document);
    EXPECT_NE(ann.board.missing(), QString());
    ann.show({1280, 800});
    EXPECT_EQ(ann.canvas().position(), QPointF(200, 0)) << "the sheet lies in the middle";
    EXPECT_EQ(ann.canvas().size(), QSizeF(880, 800));
}

TEST_F(ContentOnTheBoard, staysWithTheClassWhenTheTabletIsTurned)
{
    for (Board* each : {&ann, &ben})
        each->pick(plain);
    ann.scrollTo({0, 1600 - 718});
    settle();
    ben.show({300, 1000});
    EXPECT_EQ(ben.board.scrollPosition(), QPointF(0, 600)); // as far as it goes
    ben.show({500, 300});
    EXPECT_EQ(ben.board.scrollPosition(), QPointF(0, 1600 - 718));
}

// People scroll, turn pages and slides, zoom, rotate and change tabs while others draw and connections break.
TEST(Views, endAlikeWhateverTheirUsersDo)
{
    for (unsigned seed = 1; seed <= 10; ++seed) {
        SCOPED_TRACE(seed);
        MemoryClass all;
        if (seed % 2 == 0)
            takeHabits(all.habits);
        Files files(all.time);
        files.size = {96, 72}; // to be quick
        Board ann(all, files, u"1"_s), ben(all, files, u"2"_s), cleo(all, files, u"3"_s);
        Board* const users[] = {&ann, &ben, &cleo};
        const TabItem* const tabs[] = {&plain, &document, &presentation};
        std::map<Board*, const TabItem*> shown;
        std::map<Board*, std::pair<QPointF, QPointF>> drawing; // where they look meanwhile
        const auto sight = [](Board& user) {
            return std::pair(user.board.scrollPosition(), user.canvas().scale());
        };
        const auto lift = [&](Board& user) {
            if (drawing.erase(&user) > 0)
                user.finger.release(user.finger.point(), true);
        };
        const auto open = [&](Board& user, const TabItem& tab) {
            user.board.connectToTab(tab);
            shown[&user] = &tab;
        };
        for (Board* user : users)
            open(*user, document);
        all.time.advance(2s);
        std::mt19937 chance(seed);
        const auto upTo = [&](int limit) { return int(chance() % unsigned(limit)); };
        for (int step = 0; step < 300; ++step) {
            Board& user = *users[upTo(3)];
            ButtonContainerComp& bar = *user.board.pageBar();
            const auto tap = [&](bool isPossible, void (ButtonContainerComp::*button)()) {
                if (isPossible)
                    (bar.*button)();
            };
            const int act = upTo(12);
            if (act < 9)
                lift(user); // he has one hand
            switch (act >= 2 && act <= 4 && !bar.isShown() ? 0 : act) {
            case 0:
            case 1:
                user.scrollTo({double(upTo(200)), double(upTo(800))});
                break;
            case 2:
                upTo(2) ? tap(bar.canGoOn(), &ButtonContainerComp::nxtBtn)
                        : tap(bar.canGoBack(), &ButtonContainerComp::prvBtn);
                break;
            case 3:
                upTo(2) ? tap(bar.canShrink(), &ButtonContainerComp::zoomInBtn)
                        : tap(bar.canGrow(), &ButtonContainerComp::zoomOutBtn);
                break;
            case 4:
                tap(bar.canRotate(), &ButtonContainerComp::rotAllBtn);
                break;
            case 5:
                if (SlideLoadContainerMob* slides = user.board.slides())
                    slides->pickSlide(upTo(5));
                break;
            case 6:
                open(user, *tabs[upTo(3)]);
                break;
            case 7:
                user.draw({double(upTo(700)), double(upTo(700))}, {double(upTo(700)), double(upTo(700))});
                break;
            case 8:
                if (user.user.connected) {
                    user.lose();
                    all.time.post([&all, id = user.user.userId()] { all.write(all.storage.leave(id)); });
                } else {
                    user.board.disconnectFso();
                    user.user.connected = true;
                    open(user, *shown[&user]);
                }
                break;
            case 9:
                if (user.user.connected && shown[&user] != &presentation && !drawing.contains(&user)) {
                    user.press({double(upTo(700)), double(upTo(700))});
                    drawing[&user] = sight(user);
                }
                break;
            default:
                if (drawing.contains(&user))
                    user.finger.move({double(upTo(700)), double(upTo(700))}, true);
            }
            if (upTo(2) == 0)
                all.time.advance(std::chrono::milliseconds(upTo(1500)));
            for (const auto& [board, seen] : drawing)
                ASSERT_EQ(sight(*board), seen) << "under the pen, at step " << step;
        }
        for (Board* user : users)
            lift(*user);
        all.time.advance(2s);
        for (Board* user : users) {
            if (!user->user.connected)
                user->comeBack(*shown[user]);
        }
        Board late(all, files, u"4"_s);
        for (const TabItem* tab : tabs) {
            late.pick(tab == &plain ? document : plain);
            late.pick(*tab);
            for (Board* user : users) {
                user->pick(tab == &plain ? document : plain); // who returns sees what the class sees
                user->pick(*tab);
                ASSERT_EQ(user->board.scrollPosition(), late.board.scrollPosition()) << tab->uniqueId;
                ASSERT_EQ(user->board.canvasSize(), late.board.canvasSize()) << tab->uniqueId;
                if (tab != &presentation) {
                    ASSERT_EQ(user->canvas().describeShapes().toStdString(),
                              late.canvas().describeShapes().toStdString());
                }
                if (tab == &document) {
                    ASSERT_EQ(user->turn(), late.turn());
                } else if (tab == &presentation) {
                    ASSERT_EQ(user->board.slides()->selectedSlide(), late.board.slides()->selectedSlide());
                }
            }
        }
    }
}

// Three people write, move, copy, undo and turn the slides at the same time, in windows of their own sizes.
TEST(Presentations, endAlikeWhateverTheirUsersDo)
{
    for (unsigned seed = 1; seed <= 2; ++seed) {
        SCOPED_TRACE(seed);
        MemoryClass all;
        if (seed % 2 == 0)
            takeHabits(all.habits);
        Files files(all.time);
        all.write(sampler(all.storage, presentation.uniqueId, {}));
        Board ann(all, files, u"1"_s), ben(all, files, u"2"_s, {500, 300}), cleo(all, files, u"3"_s);
        Board* const users[] = {&ann, &ben, &cleo};
        for (Board* user : users)
            user->pick(presentation);
        std::mt19937 chance(seed);
        const auto upTo = [&](int limit) { return int(chance() % unsigned(limit)); };
        const auto somewhere = [&] { return QPointF(upTo(700), upTo(500)); };
        for (int edit = 0; edit < 400; ++edit) {
            Board& user = *users[upTo(3)];
            const QPointF from = somewhere();
            switch (upTo(14)) {
            case 0:
            case 1:
                user.draw(from, somewhere());
                break;
            case 2:
                user.press(from); // and stays there
                break;
            case 3:
                user.canvas().history().undoOperation();
                break;
            case 4:
                user.canvas().history().redoOperation();
                break;
            case 5:
                user.command(upTo(2) ? Qt::Key_C : Qt::Key_X);
                break;
            case 6:
            case 7:
                user.command(Qt::Key_V);
                break;
            case 8:
                if (SlideLoadContainerMob* slides = user.board.slides())
                    slides->pickSlide(upTo(3));
                break;
            case 9:
                user.show({double(300 + upTo(900)), double(200 + upTo(700))});
                break;
            case 10:
                user.board.connectToTab(upTo(3) ? presentation : plain);
                break;
            case 11: { // a shape that is held while others go on
                user.take(u"select"_s);
                user.finger.press(from, true);
                user.finger.move(from + QPointF(40, 30), true);
                break;
            }
            default:
                user.take(u"select"_s);
                user.drag(from, somewhere()); // a shape, or a frame around some
                if (upTo(4) == 0)
                    user.keyboard.press(Qt::Key_Delete, {}, {});
            }
            if (upTo(3) == 0)
                all.time.advance(std::chrono::milliseconds(upTo(100)));
        }
        for (Board* user : users) {
            user->finger.release({}, true);
            user->keyboard.focus(nullptr);
            user->take(u"select"_s);
        }
        Board late(all, files, u"4"_s);
        for (Board* user : {&ann, &ben, &cleo, &late})
            user->pick(presentation); // those who are there keep what they see
        qsizetype shapes = 0;         // chance may leave one of the slides empty
        for (int slide : {1, 2, 0}) {
            late.board.slides()->pickSlide(slide);
            all.time.advance(2s);
            shapes += late.visible().size();
            for (Board* user : users) {
                ASSERT_EQ(user->board.slides()->selectedSlide(), slide);
                ASSERT_EQ(user->visible().join(u' ').toStdString(), late.visible().join(u' ').toStdString())
                    << "user " << user->user.userId().toStdString();
                for (const QString& name : late.visible()) {
                    const QPointF apart = user->canvas().shapes().find(name)->position() -
                                          late.canvas().shapes().find(name)->position();
                    ASSERT_LE(apart.manhattanLength(), 2)
                        << name.toStdString(); // parts of a slide are rounded
                }
            }
        }
        EXPECT_GT(shapes, 0);
    }
}

TEST_F(ContentOnTheBoard, turnsTheSlideWhenTheFingerIsUp)
{
    ann.pick(presentation);
    ben.pick(presentation);
    ann.press({100, 100});
    ann.finger.move({300, 300}, true);
    ben.board.slides()->pickSlide(1);
    settle();
    EXPECT_EQ(ann.board.slides()->selectedSlide(), 0);
    ann.finger.move({300, 100}, true);
    ann.finger.release({300, 100}, true);
    settle();
    EXPECT_EQ(ann.board.slides()->selectedSlide(), 1);
    ben.board.slides()->pickSlide(0);
    settle();
    ASSERT_EQ(ben.visible().size(), 1) << "the whole stroke lies where it began";
    const QPointF before = ben.canvas().shapes().onCanvas()[0]->position();

    ann.take(u"select"_s);
    ann.finger.press({200, 200}, true);
    ann.finger.move({250, 200}, true);
    ben.board.slides()->pickSlide(1);
    settle();
    ann.finger.move({300, 200}, true);
    ann.finger.release({300, 200}, true);
    settle();
    EXPECT_EQ(ann.board.slides()->selectedSlide(), 1);
    EXPECT_FALSE(ann.canvas().UndoPossible()) << "it would act on a slide that nobody sees";
    ben.board.slides()->pickSlide(0);
    settle();
    EXPECT_GT(ben.canvas().shapes().onCanvas()[0]->position().x(), before.x());
    EXPECT_TRUE(ann.canvas().UndoPossible());
}

TEST_F(ContentOnTheBoard, takesTheKeyboardFromATextOfAnotherSlide)
{
    all.write(sampler(all.storage, presentation.uniqueId, {}));
    ann.pick(presentation);
    ben.pick(presentation);
    for (const QString& type : {u"text"_s, u"textLanguage"_s}) {
        const auto shapes = ann.canvas().shapes().onCanvas();
        const auto box = std::find_if(shapes.begin(), shapes.end(), [&](const ShapePtr& shape) {
            return shape->shapeInfo->shapeType == type;
        });
        ASSERT_NE(box, shapes.end());
        const QPointF inside = (*box)->position() + QPointF(5, 5);
        ann.take(u"select"_s);
        ann.drag(inside, inside); // selects it
        ann.drag(inside, inside);
        EXPECT_TRUE(ann.keyboard.textInput()) << type.toStdString();
        ben.board.slides()->pickSlide(1);
        settle();
        EXPECT_FALSE(ann.keyboard.textInput()) << type.toStdString();
        ben.board.slides()->pickSlide(0);
        settle();
    }
}

TEST_F(ContentOnTheBoard, takesBackAnEmptiedTextOnItsOwnSlide)
{
    all.write(sampler(all.storage, presentation.uniqueId, {}));
    ann.pick(presentation);
    ben.pick(presentation);
    for (const QString& type : {u"text"_s, u"textLanguage"_s}) {
        const auto shapes = ann.canvas().shapes().onCanvas();
        const auto box = std::find_if(shapes.begin(), shapes.end(), [&](const ShapePtr& shape) {
            return shape->shapeInfo->shapeType == type;
        });
        ASSERT_NE(box, shapes.end());
        const QString name = (*box)->name();
        const QPointF inside = (*box)->position() + QPointF(5, 5);
        ann.take(u"select"_s);
        ann.drag(inside, inside); // selects it
        ann.drag(inside, inside);
        ann.command(Qt::Key_A);
        ann.keyboard.press(Qt::Key_Delete, {}, {});
        settle();
        ben.board.slides()->pickSlide(1);
        settle();
        EXPECT_FALSE(ann.canvas().shapes().find(name)) << type.toStdString();
        EXPECT_FALSE(ann.canvas().UndoPossible()) << type.toStdString();
        ben.board.slides()->pickSlide(0);
        settle();
        ann.canvas().history().undoOperation();
        settle();
        EXPECT_TRUE(ben.canvas().shapes().find(name)) << type.toStdString();
    }
}

TEST_F(ContentOnTheBoard, pastesOntoTheSlideThatIsShown)
{
    ann.pick(plain);
    ann.draw({1200, 1300}, {1300, 1400}); // beyond the edges of any slide
    ann.take(u"select"_s);
    ann.drag({1100, 1200}, {1400, 1500});
    ann.command(Qt::Key_C);
    ann.pick(presentation);
    ben.pick(presentation);
    ben.board.slides()->pickSlide(2);
    settle();
    ann.command(Qt::Key_V);
    settle();
    for (Board* each : {&ann, &ben}) {
        ASSERT_EQ(each->visible().size(), 1);
        const QPointF centre = each->canvas().shapes().onCanvas()[0]->position();
        EXPECT_TRUE(QRectF({}, each->canvas().size()).contains(centre)) << centre.x() << ' ' << centre.y();
    }
    ann.canvas().history().undoOperation();
    settle();
    EXPECT_EQ(ben.visible(), QStringList());
}

TEST_F(ContentOnTheBoard, bringsBackAShapeWhereItLayOnASlideThatHadAnotherSize)
{
    files.size = {1280, 720};
    ann.board.connectToTab(presentation); // its first slide is still to come
    ann.draw({100, 100}, {300, 300});
    settle();
    ben.pick(presentation);
    const QString before = ben.canvas().describeShapes();
    EXPECT_EQ(ann.canvas().describeShapes().toStdString(), before.toStdString());
    ann.canvas().history().undoOperation();
    ann.canvas().history().redoOperation();
    ann.take(u"select"_s);
    settle();
    EXPECT_EQ(ann.canvas().describeShapes().toStdString(), before.toStdString());
    EXPECT_EQ(ben.canvas().describeShapes().toStdString(), before.toStdString());
}

// Its record may come back with another address, or with none yet.
TEST_F(ContentOnTheBoard, takesAlongAllThatItHasBroughtWhenItChangesWhileItLoads)
{
    for (const TabItem& tab : {presentation, document}) {
        for (const QString& path : {u"somePath"_s, u"http://files.test/other.xml"_s}) {
            TabItem changed = tab;
            changed.contentPath = path;
            ann.board.connectToTab(tab);
            for (int i = 0; i < 300; ++i) {
                all.time.advance(1ms);
                if (i % 30 == 0) {
                    ann.board.connectToTab(changed);
                    const auto isContent = [](const auto& child) {
                        return child->name() == "PresentationPlayer"_L1;
                    };
                    EXPECT_LE(std::ranges::count_if(ann.canvas().children(), isContent),
                              path == "somePath"_L1 ? 0 : 1);
                    ann.board.connectToTab(tab);
                }
            }
            settle();
            EXPECT_EQ(ann.board.missing(), QString());
        }
        ann.pick(plain);
    }
}
