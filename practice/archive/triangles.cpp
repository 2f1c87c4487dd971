/*
 * Plays a geometry lesson of 260 seconds into a diary, from a drawing on the board over slides and
 * a document back to the board. The voices are entered first with times of their own; then four
 * scenes follow, each of which sets the diary's clock to fixed times of the lesson. Those times
 * rise from scene to scene, so a scene that grows must still end before the next one starts.
 */
#include "practice/archive/pastlessons.h"
#include "practice/archive/people.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace practice::pastlessons {

namespace {

const Diary::Ink black{0x263238, 4}, blue{0x1565C0, 4}, green{0x2E8B57, 3, 0xE2F4EA}, red{0xC9353F, 3};

// All figures share the box from (90, 150) to (570, 390). Whoever moves one of them has to move
// the sketch, the height, the labels and the marked corners along with it.
void drawOnBoard(Diary& diary)
{
    diary.openBoard(u"Area of a triangle"_s, u"board"_s);
    diary.at(2s);
    diary.say(petra, u"Good morning! Today we find out how large a triangle is."_s);
    diary.write(petra, u"How large is a triangle?"_s, {60, 46}, 44, black);
    diary.say(ann, u"Good morning :)"_s);
    diary.at(20s);
    diary.draw(petra, u"rectangle"_s, {90, 150, 480, 240}, green);
    diary.write(petra, u"8"_s, {318, 404}, 38, green);
    diary.write(petra, u"5"_s, {50, 250}, 38, green);
    diary.at(27s);
    diary.say(petra, u"A rectangle first. How many squares fit into it?"_s);
    diary.at(31s);
    diary.say(ann, u"8 · 5 = 40"_s);
    diary.at(34s);
    // The first corner comes again at the end, which closes the outline. The name that stroke()
    // returns is needed four seconds later to take the sketch away.
    const QString sketch =
        diary.stroke(petra, u"freehand"_s, along({{92, 388}, {568, 388}, {330, 152}, {92, 388}}), blue);
    diary.at(38s);
    diary.remove(u"freehand"_s, sketch); // and now properly
    diary.draw(petra, u"triangle"_s, {90, 150, 480, 240}, {0x1565C0, 4, 0xBBD3F7});
    diary.say(petra, u"And the triangle inside?"_s);
    diary.at(41s);
    // A box without width makes the line vertical; x = 330 is the middle of the base, 90 + 480 /
    // 2.
    diary.draw(petra, u"line"_s, {330, 150, 0, 240}, red);
    diary.write(petra, u"h"_s, {346, 262}, 34, red);
    diary.write(petra, u"b"_s, {400, 346}, 34, {0x1565C0, 3});
    diary.at(46s);
    // Three legs of 1.7 s each take 5.1 s, so the pointer is gone before the next entry at 53 s.
    wander(diary, petra, {{330, 300}, {170, 210}, {490, 210}, {330, 300}});
    diary.at(53s);
    diary.say(ben, u"The two corners outside fit into it!"_s);
    diary.stroke(ben, u"hl"_s, along({{110, 180}, {250, 180}}), {0xF9A825, 18});
    diary.stroke(ben, u"hl"_s, along({{410, 180}, {550, 180}}), {0xF9A825, 18});
    diary.at(58s);
    diary.say(petra, u"Exactly. So it is half of the rectangle."_s);
    diary.write(petra, u"A = ½ · b · h"_s, {90, 462}, 56, blue);
    diary.at(70s);
    diary.say(petra, u"Who works it out?"_s);
    diary.at(73s);
    diary.say(ann, u"20"_s);
    diary.say(ben, u"20 squares!"_s);
    diary.at(75s);
    diary.write(ann, u"½ · 8 · 5 = 20"_s, {90, 556}, 46, {0xC2185B, 4});
    diary.at(88s);
    diary.draw(petra, u"starSmiley"_s, {500, 545, 64, 64}, {}, {{u"src"_s, u"starSmiley"_s}});
    diary.say(mia, u"Sorry, my bus was late"_s);
    diary.at(92s);
    diary.say(petra, u"Welcome, Mia. Ann shows you what we found."_s);
    // Another 5.1 s from 92 s on, which leaves the board quiet well before the slides open at 105
    // s.
    wander(diary, ann, {{600, 300}, {330, 270}, {240, 500}, {420, 590}});
}

// The slides begin at number 1 and go on to 2, 3 and 5; number 4 is left out. What is drawn after
// a turn belongs to the slide just shown, so each turnTo() has to stand before its strokes.
void turnSlides(Diary& diary, const QString& web)
{
    diary.at(105s);
    diary.openSlides(u"Triangles"_s, web + "/library/Triangles.xml"_L1, u"2"_s, 1);
    diary.at(109s);
    diary.say(petra, u"Which one has two equal sides?"_s);
    diary.at(114s);
    diary.draw(mia, u"ellipse"_s, {375, 235, 190, 310}, {0xD9480F, 5});
    diary.say(mia, u"The middle one"_s);
    diary.at(120s);
    diary.turnTo(2);
    diary.at(123s);
    // Two legs take 3.4 s, and the highlighter follows at once, without a time of its own.
    wander(diary, petra, {{200, 560}, {560, 320}, {720, 560}});
    diary.stroke(ben, u"hl"_s, along({{290, 642}, {660, 642}}), {0xF9A825, 26});
    diary.at(135s);
    diary.turnTo(3);
    diary.say(petra, u"This is what we found on the board."_s);
    diary.at(140s);
    diary.stroke(petra, u"freehand"_s, along({{320, 660}, {620, 660}}), {0xC9353F, 5});
    diary.at(148s);
    diary.turnTo(5);
    diary.say(petra, u"Two angles are known. And the third?"_s);
    diary.at(156s);
    diary.say(ben, u"180 - 40 - 60"_s);
    diary.at(158s);
    diary.write(mia, u"80"_s, {640, 250}, 60, {0xD9480F, 5});
    diary.say(ann, u"80°"_s);
    diary.at(164s);
    diary.draw(petra, u"thumbUpSmiley"_s, {760, 250, 64, 64}, {}, {{u"src"_s, u"thumbUpSmiley"_s}});
}

void readPages(Diary& diary, const QString& web)
{
    diary.at(172s);
    // The address is joined with + and not with arg(), so the %20 for the space stays as it is.
    diary.openPages(u"Mental arithmetic"_s, web + "/library/Mental%20arithmetic.xml"_L1, 0);
    diary.say(petra, u"Now some sums. Take a sheet of paper."_s);
    diary.at(182s);
    diary.scrollTo(1);
    diary.say(mia, u"Can we use the back, too?"_s);
    diary.at(186s);
    diary.say(petra, u"Of course."_s);
    diary.at(190s);
    diary.scrollTo(1, 1.25);
    diary.at(196s);
    diary.scrollTo(0);
    diary.at(200s);
    diary.say(petra, u"I show you where the solutions are."_s);
    // Shared from 200 s to 230 s, which is over before the board comes back at 234 s.
    diary.share(u"solutions"_s, 30s);
    diary.at(216s);
    diary.say(ben, u"Found it"_s);
}

void sayGoodbye(Diary& diary)
{
    diary.at(234s);
    // Title and id are the same as in drawOnBoard(). The homework goes to y = 640, below the last
    // line written there at 556.
    diary.openBoard(u"Area of a triangle"_s, u"board"_s);
    diary.at(236s);
    diary.write(petra, u"Homework: page 12"_s, {90, 640}, 40, black);
    diary.say(petra, u"That is all for today. Thank you!"_s);
    diary.at(251s);
    diary.say(ann, u"Bye!"_s);
    diary.at(252s);
    diary.say(ben, u"See you on Thursday"_s);
    diary.say(mia, u"Bye bye"_s);
}

// Used for the voice of the teacher, for finish() and for the entry in the list, so that the
// promised and the written length agree.
constexpr auto length = 260s;

// Voices take a start and an end. One pupil has two stretches with a gap from 140 s to 205 s, and
// the one who comes late starts at 88 s, when she excuses herself in the chat.
PastClass write(const QString& web)
{
    Diary diary(web);
    diary.speak(petra, 0s, length);
    diary.speak(ann, 12s, 170s);
    diary.speak(ben, 48s, 140s);
    diary.speak(mia, 88s, 200s, Scene::Voice);
    diary.speak(ben, 205s, 256s);
    drawOnBoard(diary);
    turnSlides(diary, web);
    readPages(diary, web);
    sayGoodbye(diary);
    return diary.finish(length);
}

} // namespace

PastLesson triangles() { return {u"The area of a triangle"_s, length, write}; }

} // namespace practice::pastlessons
