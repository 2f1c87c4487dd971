/*
 * Times a whiteboard from a user's action to what the boards show, with a class that lives in
 * memory in place of a network. The class is filled with shape records first, then boards of
 * single users are opened on it, and settling its time lets pending work run, such as passing a
 * new point on to the other board. Each part repeats its action, takes the median and prints it
 * beside the limit wanted, if it has one. The allocator is set up before all else, because it
 * influences every figure.
 */
#include "display/tiledpicture.h"
#include "drawing/ratios.h"
#include "tests/whiteboard/support/board.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QRandomGenerator>
#include <algorithm>
#include <cstdio>
#include <ctime>
#ifdef __GLIBC__
#include <malloc.h>
#endif

// What it costs to open a tab, to write on it, and to show what others write, on full boards and on empty
// ones.

using namespace Qt::StringLiterals;

namespace {

// A class in which user 9 has already put the given number of shapes on content_3, before any
// board is opened. The fixed seed makes a smaller class the beginning of a larger one.
struct FullClass : practice::MemoryClass
{
    explicit FullClass(int shapes)
    {
        QRandomGenerator random(7);
        const QStringList types = {u"rectangle"_s, u"ellipse"_s, u"rightarrow"_s, u"cube"_s, u"freehand"_s};
        for (int i = 0; i < shapes; ++i) {
            const QPointF start(random.bounded(1500.0), random.bounded(1500.0)),
                end = start + QPointF(90, 70);
            ShapeRecord record;
            record.userId = u"9"_s;
            record.parentId = u"content_3"_s;
            record.type = types[i % types.size()];
            record.uniqueName = u"9_%1"_s.arg(i);
            record.start = pointText(start);
            record.end = pointText(end);
            record.shapeRatios = ratios::generate(record.type, start, end, {{1600, 1600}});
            // The ratios alone don't hold a freehand's line: its points follow behind one more
            // mark.
            if (record.type == "freehand"_L1)
                record.shapeRatios += ratios::mark + u"-0.5:-0.5;0:0.5;0.5:-0.5;0.5:0.5;"_s;
            write(storage.write(record, u"addTimeStamp"_s));
        }
    }
};

// Takes a copy, so the caller's list keeps its order. The list must not be empty; of an even
// number the upper middle counts, as place 500 of 1000.
double middle(std::vector<double> times)
{
    std::sort(times.begin(), times.end());
    return times[times.size() / 2];
}

template <class Work>
double microseconds(Work work)
{
    QElapsedTimer timer;
    timer.start();
    work();
    return double(timer.nsecsElapsed()) / 1000;
}

void openTabs()
{
    FullClass half(5000), whole(10000);
    std::vector<double> times[2];
    for (int i = 0; i < 15; ++i) {
        for (const bool big : {false, true}) {
            FullClass& all = big ? whole : half;
            // The board ends with this block, so the time includes taking it down, and the next
            // round opens a new one on the same class.
            times[big].push_back(microseconds([&] {
                Board board(all, u"1"_s);
                all.time.settle();
            }));
        }
    }
    const double five = middle(times[0]), ten = middle(times[1]);
    std::printf(
        "opening a tab: %.0f ms for 5000 records, %.0f ms for 10000: ratio %.2f (wanted: 2.3 at most)\n",
        five / 1000, ten / 1000, ten / five);
}

// As the user sees it: with the picture that his screen shows. What else the machine does doesn't count.
void returnToATab()
{
    FullClass all(5000);
    Board board(all, u"1"_s);
    display::TiledPicture picture(board.canvas, [] {});
    std::vector<double> reading, painting;
    for (int i = 0; i < 30; ++i) {
        const std::clock_t start = std::clock();
        board.open(i % 2 ? 3 : 4);
        all.time.settle();
        const std::clock_t read = std::clock();
        picture.update({0, 0, 1280, 800});
        // Odd rounds open tab 3, where the shapes are, and even ones only lead away to tab 4.
        // Round 1 isn't counted, which leaves 14 returns, rounds 3 to 29.
        if (i % 2 && i > 1) {
            reading.push_back(double(read - start) * 1000 / CLOCKS_PER_SEC);
            painting.push_back(double(std::clock() - read) * 1000 / CLOCKS_PER_SEC);
        }
    }
    std::printf("going back to a tab with 5000 shapes: %.0f ms to know them, %.0f ms to paint them\n",
                middle(reading), middle(painting));
}

// From the finger to the ink on both boards, without the network between them.
struct Writing
{
    explicit Writing(int shapes) : all(shapes)
    {
        all.time.settle();
        ann.take(u"freehand"_s);
        ann.finger.press({10, 10}, true);
        // The press is dealt with on both boards before the first step, so the steps measure moves
        // alone.
        all.time.settle();
    }
    void step(int i)
    {
        const QPointF point(800 + 600 * std::sin(i * 0.02), 800 + 600 * std::cos(i * 0.03));
        // Split in two: what the finger's own board does at once, and then what is left to do
        // until the point has reached everybody.
        here.push_back(microseconds([&] { ann.finger.move(point, true); }));
        there.push_back(microseconds([&] { all.time.settle(); }));
    }
    FullClass all;
    // The boards hang on the class, so it must stand above them: it is built first and goes last.
    Board ann{all, u"1"_s};
    Board ben{all, u"2"_s};
    std::vector<double> here, there;
};

void write()
{
    Writing few(10), many(5000);
    for (int i = 0; i < 1000; ++i) {
        few.step(i);
        many.step(i);
    }
    const auto print = [](const char* what, double small, double large) {
        std::printf("%s: %.1f us over 10 shapes, %.1f us over 5000: ratio %.2f (wanted: 1.3 at most)\n", what,
                    small, large, large / small);
    };
    print("a new point on the own board", middle(few.here), middle(many.here));
    print("through the server to all boards", middle(few.there), middle(many.there));
}

// From a key to the letter on the screen and on the other board.
struct Typing
{
    explicit Typing(int shapes) : all(shapes)
    {
        ShapeRecord box{
            .userId = u"9"_s, .parentId = u"content_3"_s, .type = u"text"_s, .uniqueName = u"9_t"_s};
        box.start = u"100:100"_s;
        box.end = u"700:140"_s;
        box.lineSize = 20;
        box.shapeRatios = u"0~&~0~&~0~&~0~&~<p>Text</p>"_s;
        // The box is stored and the class settled before anything is tapped, as the taps need it
        // on the board. It reaches from (100, 100) to (700, 140), so (690, 110) is inside, near
        // its right end.
        all.write(all.storage.write(box, u"addTimeStamp"_s));
        all.time.settle();
        ann.take(u"select"_s);
        for (int tap = 0; tap < 2; ++tap) // selects it, then begins to write
            ann.tap({690, 110});
        picture.update(screen);
    }
    void step(int i)
    {
        times.push_back(microseconds([&] {
            // A space comes at every eighth step, beginning with step 0, so the text grows in
            // words of seven letters.
            ann.type(i % 8 ? u"x"_s : u" "_s);
            all.time.settle();
            picture.update(screen);
        }));
    }
    static constexpr QRect screen{0, 0, 1280, 800};
    FullClass all;
    Board ann{all, u"1"_s};
    // Nobody types here, but this board takes up each letter while time settles, and that work is
    // counted too.
    Board ben{all, u"2"_s};
    display::TiledPicture picture{ann.canvas, [] {}};
    std::vector<double> times;
};

void typeText()
{
    Typing few(10), many(5000);
    for (int i = 0; i < 200; ++i) {
        few.step(i);
        many.step(i);
    }
    const double small = middle(few.times), large = middle(many.times);
    std::printf("a letter in a text box: %.0f us over 10 shapes, %.0f us over 5000: ratio %.2f (wanted: 1.3 "
                "at most)\n",
                small, large, large / small);
}

// Memory that went back to the system comes anew page by page, which some machines make dearer than all else.
void keepMemory()
{
#ifdef __GLIBC__
    constexpr int much = 1 << 30;
    // Free memory at the top of the heap is kept up to 1 GiB, large blocks come from the heap
    // instead of mappings that vanish when freed, and the heap grows by 256 MiB more than was
    // asked for.
    mallopt(M_TRIM_THRESHOLD, much);
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TOP_PAD, much / 4);
#endif
}

} // namespace

int main(int argc, char** argv)
{
    // Comes before the application and the boards, since the settings only guide what malloc and
    // free do from then on.
    keepMemory();
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication app(argc, argv);
    openTabs();
    returnToATab();
    write();
    typeText();
}
