// Records whose names, groups and kinds are exchanged, also for names that the board has for things of its
// own, while a user works with what they show.

#include "tests/whiteboard/support/board.h"

#include <QPainter>
#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;

namespace {

// Throws random records at a board while random deeds of its user go on, to see that no mixture of
// them brings it down. Each step of the story is either othersWrite(), which puts a record
// straight into the shared objects, or work(), which does something with Ann's finger or keys.
// Both draw from one generator, seeded by the parameter, and both pick from what is on Ann's
// canvas at that moment, so they keep meeting on the same shapes. Nothing is compared at the end;
// getting there and painting is the whole demand.
class Names : public testing::TestWithParam<unsigned>
{
protected:
    // Gives 0 to limit - 1, and limit must not be 0. Used as a condition it is false once in limit
    // times, so upTo(12) takes the rare way in one of twelve cases.
    int upTo(int limit) { return int(chance() % unsigned(limit)); }
    template <class List>
    const auto& oneOf(const List& list)
    {
        // The list must not be empty, and the result refers into it, so the list has to live as
        // long as the result is used.
        return list[typename List::size_type(upTo(int(list.size())))];
    }
    QPointF somewhere() { return QPointF(upTo(700), upTo(600)); }

    QString name()
    {
        static const QStringList ofTheBoard{u"gridSprite"_s,        u"bkRect"_s,      u"PresentationPlayer"_s,
                                            u"outerBorder"_s,       u"sprPointer1"_s, u"slideChange"_s,
                                            u"dummyFreehand_9_1"_s, u"pointer"_s,     u"picture"_s,
                                            u"mainSprite"_s,        u"workspace"_s,   u""_s};
        const auto shapes = ann.canvas->shapes().onCanvas();
        // Of twelve, five give one of six short names, so that records often hit the same shape,
        // and two give a name with a third part. Three take a name that is on the canvas, and the
        // rest a name of the board's own or an empty one. On an empty canvas those three go to the
        // board's names as well.
        const int what = upTo(12);
        if (what < 5)
            return u"9_%1"_s.arg(upTo(6));
        if (what < 7)
            return u"9_%1_%2"_s.arg(upTo(6)).arg(upTo(3));
        return what < 10 && !shapes.empty() ? oneOf(shapes)->name() : oneOf(ofTheBoard);
    }
    void othersWrite()
    {
        // The group stands here twice and so comes twice as often as the others.
        static const QStringList kinds{u"rectangle"_s, u"group"_s,        u"group"_s,      u"text"_s,
                                       u"freehand"_s,  u"hl"_s,           u"eraser"_s,     u"grid"_s,
                                       u"content"_s,   u"textLanguage"_s, u"line"_s,       u"slideChange"_s,
                                       u"cube"_s,      u"nothing"_s,      u"winkSmiley"_s, u"pointer"_s};
        static const QStringList actions{u"addTimeStamp"_s, u"update"_s, u"draw"_s, u"move"_s,
                                         u"done"_s,         u"delete"_s, u"add"_s,  u"pmove"_s};
        static const QStringList words{u"<P>abc</P>"_s, u"0.1:0.1;0.5:0.5;"_s, u"abc~#~b~#~n~#~n"_s,
                                       u"group"_s,      u"slideChange"_s,      u"NaN"_s};
        static const QStringList odd{u"NaN:1"_s, u"-1:-1"_s, u"-10:-10"_s, u"1e300:5"_s, u""_s};
        const QString kind = oneOf(kinds), which = name();
        // The end is between 20 before the start and 279 behind it, so boxes without extent or
        // turned inside out occur too.
        const QPointF start = somewhere(), end = start + QPointF(upTo(300) - 20, upTo(300) - 20);
        const auto point = [&](QPointF at) { return upTo(12) ? pointText(at) : oneOf(odd); };
        const QString looks =
            kind == "slideChange"_L1
                ? u"%1:0:0:0:0"_s.arg(upTo(3))
                : ratios::generate(u"line"_s, start, end, {{1600, 1600}}) + ratios::mark + oneOf(words);
        // The group is a random name in half of the cases. So a record can name itself as its
        // group, and two groups can each claim to be inside the other.
        const QStringList fields{{},
                                 upTo(4) ? u"9"_s : u"1"_s,
                                 u"content_3"_s,
                                 QString::number(upTo(9)),
                                 kind,
                                 which,
                                 point(start),
                                 point(end),
                                 looks,
                                 QString::number(upTo(3) * 45),
                                 u"2"_s,
                                 u"0"_s,
                                 u"255"_s,
                                 upTo(2) ? u"noGroup"_s : name(),
                                 u"Empty"_s,
                                 upTo(6) ? u"false"_s : u"true"_s,
                                 oneOf(actions),
                                 QString::number(++stamp),
                                 {}};
        // Once in five times the key is drawn apart from the name in the record, so the two can
        // disagree. Once in forty a null string is put there in place of a record.
        all.objects.set(u"tab_3"_s, u"s_"_s + (upTo(5) ? which : name()),
                        upTo(40) ? fields.join(u'²') : QString());
    }
    void work()
    {
        static const QStringList tools{u"select"_s, u"select"_s,  u"select"_s,
                                       u"del"_s,    u"pointer"_s, u"freehand"_s};
        static const std::vector<int> keys{Qt::Key_C, Qt::Key_X, Qt::Key_V, Qt::Key_D, Qt::Key_Z, Qt::Key_Y};
        const auto shapes = ann.canvas->shapes().onCanvas();
        // Aiming at the centre of a shape makes most gestures hit something; random points would
        // mostly miss.
        const QPointF target = shapes.empty() ? somewhere() : oneOf(shapes)->position();
        // Press, move and release are deeds of their own. A finger can stay down while records
        // arrive, and a release can come without a press.
        const std::function<void()> deeds[] = {
            [&] { ann.take(oneOf(tools)); },
            [&] {
                ann.drag({target, somewhere()});
            },
            [&] { ann.finger.press(target, true); },
            [&] { ann.finger.move(somewhere(), true); },
            [&] { ann.finger.release(somewhere(), true); },
            [&] { ann.tap(target); },
            [&] { ann.command(oneOf(keys)); },
            [&] { ann.type(u"ab"_s); },
            [&] { upTo(10) ? ann.tap(target) : ann.loseConnection(); },
            [&] {
                for (const int tab : {4, 3}) // he looks at another one for a moment
                    ann.open(tab);
            },
        };
        deeds[upTo(int(std::size(deeds)))]();
    }
    static void paint(const Board& board)
    {
        QImage picture(400, 300, QImage::Format_ARGB32_Premultiplied);
        // Declared after the image, the painter is destroyed before it, as a painter must not
        // outlive what it paints on.
        QPainter painter(&picture);
        display::paint(painter, *board.canvas, picture.rect());
    }

    std::mt19937 chance{GetParam()};
    practice::MemoryClass all;
    // Ann's board is built on the class above it, so the class has to be declared first; it is
    // then also destroyed last.
    Board ann{all, u"1"_s};
    int stamp = 1000;
};

} // namespace

TEST_P(Names, endNoBoard)
{
    all.time.advance(1s);
    // Of the seeds 1 to 6 this concerns 3 and 6.
    if (GetParam() % 3 == 0)
        ann.canvas->ContentType = u".ppt"_s;
    for (int step = 0; step < 1000; ++step) {
        upTo(2) ? othersWrite() : work();
        // Time moves on in about one of three steps only, so several records and deeds can pile up
        // at the same moment.
        if (upTo(3) == 0)
            all.time.advance(std::chrono::milliseconds(upTo(300)));
    }
    paint(ann);
    // Somebody who joins now reads the whole heap at once, not record by record as Ann did, and
    // has to get through it too.
    Board late(all, u"3"_s);
    all.time.advance(3s);
    paint(late);
}
// The end of the range is excluded, so the seeds are 1 to 6. A failing seed can be run again by
// its number.
INSTANTIATE_TEST_SUITE_P(Seeds, Names, testing::Range(1u, 7u));
