/*
 * Times the painting of whiteboards in an offscreen Qt application and prints each figure beside
 * the limit wanted; a figure over its limit is printed like the others and stops nothing. Shapes
 * are made through a shared context and put on a canvas, pointer events go through a dispatcher on
 * the same canvas, and a tiled picture paints the view. The comparisons take the same steps over a
 * small and a large board and divide the medians; the rest prints plain times or the growth of the
 * heap. The random generators have fixed seeds, so each run sees the same boards.
 */
#include "display/tiledpicture.h"
#include "whiteboard/shapes/shapesouttercontainer.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QRandomGenerator>
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <malloc.h>

// What a full board costs against an almost empty one: while a stroke is drawn, and while a shape is dragged.

using namespace display;
using namespace Qt::StringLiterals;

namespace {

const QRect view(0, 0, 1280, 800);

struct Board
{
    explicit Board(int shapes)
    {
        context->addingFromFso = true;
        context->HasWrittingControl = [] { return true; };
        QPainterPath paper;
        paper.addRect(0, 0, 1600, 1600);
        const auto background = std::make_shared<Node>(u"background"_s);
        background->draw(Figure{paper, {}, QColor(Qt::white)});
        canvas->add(background);
        // One seed for both sizes: the 10 shapes of a small board are also the first 10 of a board
        // of 5000.
        QRandomGenerator random(5);
        const QStringList types = {u"rectangle"_s, u"ellipse"_s, u"rightarrow"_s, u"cube"_s, u"freehand"_s};
        for (int i = 0; i < shapes; ++i)
            add(types[i % types.size()], {random.bounded(1500.0), random.bounded(1500.0)}, {100, 80});
        // The first painting of all shapes happens here, before a clock runs, so that the steps
        // are charged for changes and not for this.
        picture.update(view);
    }

    ShapePtr add(const QString& type, QPointF at, QPointF size)
    {
        return add(type, at, size,
                   type == "freehand"_L1 ? u"-0.5:-0.5;0:0.5;0.5:-0.5;0.5:0.5;"_s : u"0.3~&~0.3"_s);
    }
    ShapePtr add(const QString& type, QPointF at, QPointF size, const QString& own)
    {
        const ShapePtr shape = createShape(type, context);
        canvas->add(shape);
        // The shape is already on the canvas when the children are counted: the first one after
        // the background finds 2 of them, gets depth 1 and the name 900_2.
        shape->PrepareShape(u"content_1"_s, canvas->childCount() - 1, u"900_%1"_s.arg(canvas->childCount()),
                            sharedPoint(at.x(), at.y()), sharedPoint(at.x() + size.x(), at.y() + size.y()),
                            u"0~&~0~&~1~&~1~&~"_s + own, 0, 2, 0x3366CC, 0xFFEEAA);
        return shape;
    }

    // The order matters, as members are built from the top down: the context needs the time, the
    // pointer and the picture need the canvas.
    ManualScheduler time;
    std::shared_ptr<ShapeContext> context = std::make_shared<ShapeContext>(time);
    NodePtr canvas = std::make_shared<Node>(u"canvas"_s);
    PointerDispatcher pointer{canvas};
    TiledPicture picture{canvas, [] {}};
};

// Stays within the view, x from 140 to 1140 and y from 100 to 700. Step 0 is (640, 700).
QPointF onAWalk(int step) { return {640 + 500 * std::sin(step * 0.021), 400 + 300 * std::cos(step * 0.034)}; }

// The finger has gone one step further: the line grows, and the frame is painted.
struct Drawing : Board
{
    explicit Drawing(int shapes) : Board(shapes)
    {
        canvas->childrenTakeInput = false; // as with the pen in hand
        canvas->add(stroke);
        // Starts at the point of the press that follows, and each step moves the pointer before it
        // lengthens the line to the same point.
        stroke->draw(Ink{{onAWalk(0)}, {4, Qt::black}});
        pointer.press(onAWalk(0), true);
    }
    void step(int i)
    {
        pointer.move(onAWalk(i), true);
        stroke->lineTo(onAWalk(i));
        picture.update(view);
    }
    NodePtr stroke = std::make_shared<Node>(u"stroke"_s);
};

// Drags one ellipse across the full board. The press in the constructor is never released, so each
// step goes on with the same drag.
struct Dragging : Board
{
    explicit Dragging(int shapes) : Board(shapes)
    {
        // At 120 by 80, moved back by 60 and 40, its middle lies exactly under the press. It is
        // added last, after all other shapes.
        add(u"ellipse"_s, onAWalk(0) - QPointF(60, 40), {120, 80});
        pointer.press(onAWalk(0), true);
    }
    void step(int i)
    {
        pointer.move(onAWalk(i), true);
        picture.update(view);
    }
};

// Both take turns, so that what else the machine does hits them alike. The middle of all steps counts.
template <class Work>
void compare(const char* what, int few, int many, double most)
{
    Work small(few);
    Work large(many);
    std::vector<double> times[2];
    for (int i = 1; i <= 1000; ++i) {
        for (const bool big : {false, true}) {
            QElapsedTimer timer;
            timer.start();
            (big ? large : small).step(i);
            times[big].push_back(double(timer.nsecsElapsed()) / 1000);
        }
    }
    double middle[2];
    for (int big : {0, 1}) {
        // Puts the value that sorting would bring to place 500 there, without sorting the rest. A
        // few steps that took far too long therefore don't move the result.
        std::nth_element(times[big].begin(), times[big].begin() + 500, times[big].end());
        middle[big] = times[big][500];
    }
    std::printf("%s: %.1f us over %d shapes, %.1f us over %d: ratio %.2f (wanted: %.1f at most)\n", what,
                middle[0], few, middle[1], many, middle[1] / middle[0], most);
}

// A whole class writes over each other. Finished strokes come to rest beneath those that still grow, as the
// canvas places them.
void manyPens()
{
    constexpr int pens = 39, pointsOfAStroke = 400, frames = 2000;
    Board board(200);
    std::vector<NodePtr> strokes(pens);
    std::vector<double> times;
    for (int frame = 0; frame < frames; ++frame) {
        const std::clock_t start = std::clock(); // what else the machine does must not count
        for (int pen = 0; pen < pens; ++pen) {
            // Each pen is 53 steps ahead of the one before, so that strokes end in different
            // frames: pen 0 begins anew in frame 400, pen 1 already in frame 347, as 347 + 53 =
            // 400.
            const int step = frame + pen * 53;
            const QPointF point = onAWalk(step) * 0.6 + QPointF(pen * 5, pen * 3);
            NodePtr& stroke = strokes[size_t(pen)];
            if (!stroke || step % pointsOfAStroke == 0) {
                // Leaves the top places to the growing strokes. At the first change there are 240
                // children, the background, 200 shapes and 39 strokes, so the finished one goes to
                // 201, just above the shapes.
                if (stroke)
                    stroke->moveTo(board.canvas->childCount() - pens);
                stroke = std::make_shared<Node>(u"stroke"_s);
                stroke->isRestless = true;
                stroke->draw(Ink{{point}, {4, display::colour(0x123456 * (pen + 1))}});
                board.canvas->add(stroke);
            }
            stroke->lineTo(point);
        }
        board.picture.update(view);
        times.push_back(double(std::clock() - start) * 1000 / CLOCKS_PER_SEC);
    }
    // Once sorted, the middle of the list is the median frame and its end the longest.
    std::sort(times.begin(), times.end());
    std::printf(
        "a frame while %d pens write over each other: %.1f ms, the longest %.1f ms (wanted: 50 at most)\n",
        pens, times[frames / 2], times.back());
}

// Records that nobody writes who wants to learn something.
void hostileRecords()
{
    QRandomGenerator random(3);
    QString scribble, text;
    for (int i = 0; i < 500'000; ++i)
        scribble +=
            u"%1:%2;"_s.arg(random.bounded(1.0) - 0.5, 0, 'f', 4).arg(random.bounded(1.0) - 0.5, 0, 'f', 4);
    while (text.size() < 10'000)
        text += u"words and more words "_s;
    const auto measure = [](const char* what, auto fill) {
        // The empty board is built before the clock starts: what counts is adding the records and
        // painting them once.
        Board board(0);
        const std::clock_t start = std::clock(); // what else the machine does must not count
        fill(board);
        board.picture.update(view);
        std::printf("%s: %.0f ms (wanted: 1000 at most)\n", what,
                    double(std::clock() - start) * 1000 / CLOCKS_PER_SEC);
    };
    measure("forty huge rhombs", [](Board& board) {
        for (int i = 0; i < 40; ++i)
            board.add(u"rhombus"_s, {-100000.0 + i, -100000}, {200000, 200000});
    });
    measure("150 text boxes of 10 kB", [&](Board& board) {
        for (int i = 0; i < 150; ++i)
            board.add(u"textLanguage"_s, {i * 5.0, i * 3.0}, {200, 40}, text);
    });
    measure("a stroke of 500,000 points", [&](Board& board) {
        board.add(u"freehand"_s, {0, 0}, {1500, 1500}, scribble);
    });
}

void weighAStroke()
{
    Board board(0);
    QString points = u"0~&~0~&~1~&~1~&~"_s;
    for (int i = 0; i < 1000; ++i)
        points += u"%1:%2;"_s.arg(std::sin(i) / 2, 0, 'f', 4).arg(std::cos(i) / 2, 0, 'f', 4);
    // Spare room is given back before the first reading of the heap, so that it can't blur the
    // difference.
    points.squeeze();
    const size_t before = mallinfo2().uordblks;
    const ShapePtr stroke = createShape(u"freehand"_s, board.context);
    // Built from the bare characters, this is a real copy, made after the first reading and so
    // part of the weight. A plain copy of the string would share its data and weigh nothing.
    const QString own(points.constData(), points.size()); // each record brings its own text
    stroke->PrepareShape(u"content_1"_s, 0, u"900_1"_s, sharedPoint(0, 0), sharedPoint(300, 200), own, 0, 4);
    const double size = double(mallinfo2().uordblks - before) / 1024;
    std::printf("a stroke of 1000 points: %.1f KB (wanted: under 64)\n", size);
}

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication app(argc, argv);
    compare<Drawing>("a new point of a stroke", 10, 5000, 1.3);
    compare<Dragging>("a frame while a shape is dragged", 50, 5000, 1.5);
    manyPens();
    hostileRecords();
    weighAStroke();
}
