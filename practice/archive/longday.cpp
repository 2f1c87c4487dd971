/*
 * Makes a long recorded class with about as many records as the caller asks for. write() splits
 * the length into equal lessons, opens a board or slides for each, and calls work() until the
 * diary has grown by that lesson's share. Places, colours, persons and kinds follow from the step
 * number alone, so the same count gives the same class again.
 */
#include "practice/archive/pastlessons.h"
#include "practice/archive/people.h"

#include <cmath>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace practice::pastlessons {

namespace {

constexpr std::chrono::seconds length = 3h; // in hours a sixth of them would be none
constexpr int lessons = 6;

std::vector<QPointF> wave(QPointF from)
{
    std::vector<QPointF> points;
    for (int i = 0; i < 25; ++i)
        points.push_back(from + QPointF(5 * i, 12 * std::sin(i / 2.)));
    return points;
}

// Shapes that stay, shapes that take the place of others, lines of chat and a pointer that is never still.
void work(Diary& diary, int step)
{
    static const QStringList kinds{u"rectangle"_s, u"ellipse"_s, u"triangle"_s, u"hexagon"_s,
                                   u"rightarrow"_s};
    // The remainders keep both coordinates from 40 to 1439, however far the steps run.
    const QPointF place(40 + step * 37 % 1400, 40 + step * 91 % 1400);
    const Person& person = step % 2 ? ann : petra;
    const int colour = 0x1565C0 + step * 0x1357 % 0x400000;
    const QString stroke = diary.stroke(person, u"freehand"_s, wave(place), {colour, 3});
    // Two strokes out of three are removed at once; those of steps 0, 3, 6 and so on stay.
    if (step % 3)
        diary.remove(u"freehand"_s, stroke);
    diary.draw(person, kinds[step % kinds.size()], {place + QPointF(0, 20), QSizeF(90, 60)},
               {colour, 2, 0xE3ECFD});
    for (int i = 0; i < 10; ++i)
        diary.point(petra, place + QPointF(9 * i, 4 * i));
    if (step % 4 == 0)
        diary.say(person, u"This is line %1 of a long day."_s.arg(step / 4 + 1));
}

PastClass write(const QString& web, int records)
{
    Diary diary(web);
    for (int lesson = 0; lesson < lessons; ++lesson) {
        const Diary::Time start = length / lessons * lesson;
        diary.at(start);
        if (lesson == 2)
            diary.openSlides(u"Fractions"_s, web + "/library/Fractions.xml"_L1, u"2"_s, 1);
        else
            diary.openBoard(u"Lesson %1"_s.arg(lesson + 1), lesson % 2 ? u"left"_s : u"right"_s);
        // Counted after the opening, so its records are not part of the share. Fewer records than
        // lessons make the share 0, and the loop below ends before it could divide by it.
        const int before = diary.count(), wanted = records / lessons;
        for (int step = 0; diary.count() - before < wanted; ++step) {
            // Time follows the records written, not the steps: 250 of 1000 wanted is 450 s into a
            // lesson of 1800 s. Multiplying first matters, as whole seconds are divided.
            diary.at(start + length / lessons * (diary.count() - before) / wanted);
            work(diary, step);
        }
    }
    return diary.finish(length);
}

} // namespace

PastLesson longDay(int records)
{
    // The count is captured by value because the function is called after longDay() has returned.
    return {u"A long day"_s, length, [records](const QString& web) { return write(web, records); }};
}

} // namespace practice::pastlessons
