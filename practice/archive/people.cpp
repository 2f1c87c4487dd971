/*
 * Makes drawn lines look like handwork and lets a pointer stroll between places. One function only
 * computes points, the other writes into the diary and lets time pass there.
 */
#include "practice/archive/people.h"

#include <cmath>

using namespace std::chrono_literals;

namespace practice {

std::vector<QPointF> along(const std::vector<QPointF>& corners)
{
    std::vector<QPointF> points;
    for (size_t i = 1; i < corners.size(); ++i) {
        // Later segments begin at step 1, since the corner they share is there already: three
        // corners give 13 + 12 = 25 points, fewer than two give none.
        for (int step = i > 1; step <= 12; ++step) {
            const double way = step / 12.;
            const QPointF straight = corners[i - 1] * (1 - way) + corners[i] * way;
            points.push_back(straight + QPointF(0, 3 * std::sin(way * 9))); // nobody has a ruler
        }
    }
    return points;
}

void wander(Diary& diary, const Person& person, const std::vector<QPointF>& places)
{
    for (size_t i = 1; i < places.size(); ++i) {
        for (int step = 0; step < 20; ++step) {
            diary.point(person, places[i - 1] + (places[i] - places[i - 1]) * (step / 20.));
            diary.wait(50ms);
        }
        diary.point(person, places[i], true);
        diary.wait(700ms);
    }
    diary.stopPointing(person);
}

} // namespace practice
