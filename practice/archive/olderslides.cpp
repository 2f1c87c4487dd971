#include "practice/archive/pastlessons.h"
#include "practice/archive/people.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace practice::pastlessons {

namespace {

constexpr auto length = 60s;

// A slide is left by "n" or "p", or its next step is shown; each record tells where that began.
PastClass write(const QString& web)
{
    Diary diary(web, Diary::AsOlderFilms);
    diary.speak(petra, 0s, length);
    diary.speak(ann, 0s, 40s);
    diary.speak(ben, 28s, length);
    diary.openSlides(u"The water cycle"_s, web + "/library/The%20water%20cycle.xml"_L1, {}, 0);
    diary.at(3s);
    diary.say(petra, u"Where does the rain come from?"_s);
    diary.at(8s);
    diary.turnTo(0, 0, u"n"_s, 0);
    for (int step = 0; step <= 3; ++step) {
        diary.at(12s + step * 4s);
        diary.turnTo(1, step, u"n"_s, 3);
    }
    diary.at(32s);
    diary.say(ben, u"Can you go back, please?"_s);
    diary.at(35s);
    diary.turnTo(2, 0, u"p"_s, 3);
    diary.at(45s);
    diary.turnTo(4, 0, u"c"_s, 3); // chosen from the list
    diary.stroke(petra, u"hl"_s, along({{200, 500}, {600, 520}}), {0xF9A825, 20});
    return diary.finish(length);
}

} // namespace

PastLesson olderSlides() { return {u"The water cycle"_s, length, write}; }

} // namespace practice::pastlessons
