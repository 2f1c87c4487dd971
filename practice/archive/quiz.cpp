/*
 * Writes a lesson of fifty sums in one loop, where each question has a slot of ten seconds and its
 * times count from the start of that slot. Sums, places, speakers and mistakes follow from the
 * question's number alone, so the lesson comes out the same each time.
 */
#include "practice/archive/pastlessons.h"
#include "practice/archive/people.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace practice::pastlessons {

namespace {

constexpr int questions = 50, rows = 17;
constexpr auto pause = 10s; // from one question to the next

PastClass write(const QString& web)
{
    Diary diary(web);
    diary.openBoard(u"Times tables"_s, u"board"_s);
    const Person* const pupils[] = {&ann, &ben, &mia};
    for (int i = 0; i < questions; ++i) {
        // a lies between 3 and 12, b between 2 and 12. i = 4 gives 11 · 3, and since that one is
        // answered wrongly at first, the first pupil says 33 - 11 = 22.
        const int a = 3 + i * 7 % 10, b = 2 + i * 3 % 11;
        const QString question = u"%1 · %2"_s.arg(a).arg(b);
        // Whole-number division fills columns of 17 rows: i = 20 lands in the second column and
        // fourth row, at (275, 141).
        const QPointF place(50 + i / rows * 225, 30 + i % rows * 37);
        const Person &first = *pupils[i % 3], &second = *pupils[(i + 1) % 3];
        diary.at(i * pause + 1s);
        diary.say(petra, question + u'?');
        diary.write(petra, question + " ="_L1, place, 22, {0x263238, 2});
        diary.at(i * pause + 4s);
        const bool isWrong = i % 6 == 4;
        diary.say(first, QString::number(a * b - (isWrong ? a : 0)));
        diary.at(i * pause + 5s);
        diary.say(second, QString::number(a * b));
        diary.write(second, QString::number(a * b), place + QPointF(135, 0), 22, {second.colour, 2});
        diary.at(i * pause + 7s);
        diary.say(petra, isWrong ? u"%1 is right."_s.arg(a * b) : u"Right!"_s);
        diary.at(i * pause + 8s);
        diary.say(first, isWrong ? u"Oh, of course."_s : u"That was easy :)"_s);
    }
    return diary.finish(questions * pause);
}

} // namespace

PastLesson quiz() { return {u"Times tables: a quiz"_s, questions * pause, write}; }

} // namespace practice::pastlessons
