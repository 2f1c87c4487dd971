/*
 * Writes a class of 240 seconds as a script for a Diary: a board with figures, strokes, texts and
 * pictures, then films, a media player, shared screens, slides and pages. The steps run one after
 * another on the diary's clock, which they set to fixed seconds with at() and push on with wait().
 * A step that grows must still end before the next one's time, or what follows is shifted. The
 * script is handed out as a function and runs only when that is called with the web address.
 */
#include "practice/archive/pastlessons.h"
#include "practice/archive/people.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace practice::pastlessons {

namespace {

constexpr auto length = 240s;
// Used in pairs by i % 4, so the second figure, and every fourth one after it, has no fill.
constexpr int lines[] = {0xD32F2F, 0x1976D2, 0x388E3C, 0x7B1FA2},
              fills[] = {0xFFF59D, -1, 0xB3E5FC, 0xC8E6C9};

void drawFigures(Diary& diary)
{
    const QStringList kinds =
        u"rectangle ellipse line triangle rhombus pentagon parallelogram trapezium "
        "hexagon cube cylinder cone rightarrow leftarrow uparrow downarrow graph"_s.split(u' ');
    for (int i = 0; i < kinds.size(); ++i) {
        // Six in a row: the last of the 17, with i at 16, stands in column 4 of row 2, at (498,
        // 240). That leaves the place at (610, 240) for the arrow below.
        const QRectF box(50 + i % 6 * 112, 40 + i / 6 * 100, 84, 70);
        const bool isRound = kinds[i] == "cylinder"_L1 || kinds[i] == "cone"_L1;
        diary.draw(petra, kinds[i], box, {lines[i % 4], 2, fills[i % 4]},
                   isRound ? Attributes{{u"ry"_s, u"0.25"_s}} : Attributes());
        diary.wait(400ms);
    }
    diary.draw(ann, u"rightarrow"_s, {610, 240, 84, 70}, {0xE65100, 2, 0xFFCC80}, {{u"r"_s, u"30"_s}});
    diary.draw(ann, u"wedge"_s, {610, 240, 84, 70}, {0xE65100}); // that nobody knows: it shows nothing
}

void drawStrokes(Diary& diary)
{
    const std::vector<QPointF> up = along({{50, 400}, {130, 350}, {210, 400}, {290, 350}});
    diary.stroke(ben, u"freehand"_s, up, {0x303F9F, 4});
    const auto lower = [&](double by) {
        std::vector<QPointF> points = up;
        for (QPointF& point : points)
            point.ry() += by;
        return points;
    };
    diary.stroke(ben, u"fh"_s, lower(14), {0xC2185B, 4});
    diary.stroke(ben, u"hl"_s, lower(30), {0xF9A825, 16});
    // The erasers come after the three lines and run from 340 to 440, across all of them: the
    // corners of the lines lie between 350 and 430.
    diary.stroke(ben, u"eraser"_s, along({{110, 340}, {110, 440}}), {0, 10});
    diary.stroke(ben, u"er"_s, along({{230, 340}, {230, 440}}), {0x00897B, 10});
}

// The group is moved, and so is what has something written on it.
void drawGroup(Diary& diary)
{
    // Its name is what the members carry in g, so it has to be drawn first. Their boxes count from
    // its middle, hence the negative corners: -80 to 80 fits into the width of 180.
    const QString group = diary.draw(mia, u"group"_s, {330, 320, 180, 100}, {0, 1});
    const Attributes member{{u"g"_s, group}};
    diary.draw(mia, u"ellipse"_s, {-80, -40, 70, 80}, {0xC2185B, 2, 0xF8BBD0}, member);
    diary.draw(mia, u"rectangle"_s, {10, -40, 70, 80}, {0x512DA8, 2, 0xD1C4E9}, member);
    diary.wait(100ms);
    // Writes only the group's record again, its centre going from 370 to 390; the members count
    // from it, so their numbers stay.
    diary.move(group, {0, 20});
    const QString ground = diary.draw(mia, u"rectangle"_s, {700, 330, 90, 50}, {0x00695C, 2, 0xB2DFDB});
    diary.write(mia, u"Hi!"_s, {722, 352}, 26, {0x004D40, 3});
    // Comes after the writing, and again only the rectangle is written anew, with its centre at
    // 367 instead of 355.
    diary.move(ground, {0, 12});
}

void writeTexts(Diary& diary)
{
    diary.draw(
        petra, u"text"_s, {530, 336, 170, 44}, {-1, 1, 0x81C784}, {},
        u"<TextFlow fontFamily=\"Arial\" fontSize=\"18\"><p><span>Five </span><span fontWeight=\"bold\" "
        "color=\"#C62828\">square</span><span> metres</span></p></TextFlow>"_s);
    diary.draw(petra, u"text"_s, {720, 420, 150, 40}, {}, {},
               u"<TextFlow fontFamily=\"Arial\" fontSize=\"18\" textAlign=\"center\"><p><span>In the middle"
               "</span></p></TextFlow>"_s);
    // Goes through draw() because it brings its own parts after the words; type() below adds such
    // parts itself.
    diary.draw(ann, u"textLanguage"_s, {530, 388, 170, 30}, {0x1A237E, 18, 0xFFFFFF}, {},
               u"Hello, class~#~b~#~i~#~u"_s);
    diary.type(ann, u"Two~*~lines"_s, {530, 422, 170, 52}, {0x263238, 18, 0xFFF8E1});
}

void putPictures(Diary& diary)
{
    const QStringList smileys = u"wink smile bigSmile tongue shocked think sad roundEye wavyLip goggle angry "
                                "weeping star thumbUp thumbDown clap"_s.split(u' ');
    for (int i = 0; i < smileys.size(); ++i) {
        const QString name = smileys[i] + "Smiley"_L1;
        // There are 16, each 36 wide and 42 from the one before: the last starts at 680 and ends
        // at 716.
        diary.draw(ben, name, QRectF(50 + i * 42, 480, 36, 36), {}, {{u"src"_s, name}});
        diary.wait(100ms);
    }
    diary.draw(petra, u"content"_s, {50, 530, 150, 110}, {}, {{u"src1"_s, u"picture.png"_s}});
    diary.draw(petra, u"content"_s, {215, 530, 150, 110}, {},
               {{u"src1"_s, u"picture.png"_s}, {u"hf"_s, u"true"_s}, {u"vf"_s, u"true"_s}});
    diary.draw(petra, u"content"_s, {380, 530, 150, 110}, {}, {{u"src1"_s, u"Mountains-1.jpg"_s}});
    diary.draw(petra, u"content"_s, {710, 530, 150, 110}, {}, {{u"src1"_s, u"Evening-1.jpg"_s}});
    diary.draw(petra, u"content"_s, {545, 530, 150, 110}, {}, {{u"src1"_s, u"missing.jpg"_s}});
}

void useTheBoard(Diary& diary)
{
    diary.openBoard(u"Shapes"_s, u"shapes"_s);
    diary.at(1s);
    diary.say(petra, u"Here is one of everything."_s);
    diary.say(ben, u"“Très bien!” – Zoë would say"_s);
    drawFigures(diary);
    drawStrokes(diary);
    drawGroup(diary);
    writeTexts(diary);
    putPictures(diary);
    // Jumps to 30 s if the drawing is done earlier; otherwise these notes follow at once.
    diary.at(30s);
    diary.note(u"g"_s, {{u"h"_s, u"true"_s}});
    diary.note(u"cc"_s, {{u"c"_s, QString::number(0xFFFDE7)}});
    diary.note(u"rn"_s, {{u"l"_s, u"All the shapes"_s}});
    wander(diary, ann, {{500, 300}, {100, 80}, {400, 390}});
    diary.at(36s);
    diary.note(u"g"_s, {{u"h"_s, u"false"_s}});
}

void showFilms(Diary& diary)
{
    diary.at(40s);
    diary.openBoard(u"Films"_s, u"films"_s);
    const QString address = diary.film(u"visitor"_s, 40s);
    // The second says where the film stands and must fit the clock: begun at 42 s, it is at 10 at
    // 52 s, still at 10 at 56 s, and from 30 at 62 s it gets to 36 at 68 s.
    const auto movie = [&](const QString& kind, const QString& action, int second,
                           const QString& state = {}) {
        diary.note(kind, {{u"n"_s, kind == "lv"_L1 ? u"live"_s : u"visitor"_s},
                          {u"u"_s, address},
                          {u"a"_s, action},
                          {u"k"_s, QString::number(second)},
                          {u"st"_s, state},
                          {u"x"_s, u"60"_s},
                          {u"y"_s, u"50"_s},
                          {u"w"_s, u"610"_s},
                          {u"h"_s, u"420"_s},
                          {u"d"_s, u"40"_s}});
    };
    diary.at(42s);
    movie(u"vPlayer"_s, u"d"_s, 0, u"playing"_s);
    diary.at(52s);
    movie(u"vPlayer"_s, u"h"_s, 10);
    diary.say(ben, u"Who is that?"_s);
    diary.at(56s);
    movie(u"vPlayer"_s, u"p"_s, 10);
    diary.at(62s);
    movie(u"vPlayer"_s, u"k"_s, 30);
    diary.at(68s);
    movie(u"vPlayer"_s, u"c"_s, 36);
    diary.at(70s);
    movie(u"lv"_s, u"d"_s, 0);
    diary.at(80s);
    movie(u"lv"_s, u"c"_s, 10);
    diary.at(81s);
    movie(u"yPlayer"_s, u"d"_s, 0); // needs a service that isn't here
    diary.at(84s);
    movie(u"yPlayer"_s, u"c"_s, 0);
}

void useTheMediaPlayer(Diary& diary)
{
    QString film = u"Volcanoes"_s, address = u"http://os.storage.example/films/Volcanoes.mp4"_s;
    // Takes film and address by reference, so that once they are changed below, the same call
    // tells of the second film. The seconds follow the clock here too: 40 at 104 s makes 44 at 108
    // s.
    const auto tell = [&](const QString& change, const QString& action, const QString& state, int second,
                          const QString& deleted = u"N"_s) {
        diary.note(u"mp"_s, {{u"n"_s, film},
                             {u"mtype"_s, u"wp"_s},
                             {u"mURL"_s, address},
                             {u"mchange"_s, change},
                             {u"maction"_s, action},
                             {u"mstate"_s, state},
                             {u"mprog"_s, QString::number(second)},
                             {u"mseek"_s, QString::number(second)},
                             {u"mvol"_s, u"um"_s},
                             {u"mlabel"_s, film},
                             {u"mfiletype"_s, u"mp4"_s},
                             {u"pstate"_s, u"none~none"_s},
                             {u"mdel"_s, deleted},
                             {u"mdur"_s, u"60"_s}});
    };
    diary.at(86s);
    tell(u"action"_s, u"launch"_s, u"play"_s, 0);
    diary.at(96s);
    tell(u"medAct"_s, {}, u"pause"_s, 10);
    diary.at(99s);
    tell(u"medAct"_s, {}, u"play"_s, 10);
    diary.at(104s);
    tell(u"seek"_s, {}, u"play"_s, 40);
    diary.at(108s);
    tell(u"action"_s, u"close"_s, u"pause"_s, 44);
    film = u"Tides"_s;
    address = u"http://s.storage.example/films/Tides.flv"_s;
    // Still at 108 s, the same time as the close before it, so the order of these two calls
    // matters.
    tell(u"action"_s, u"launch"_s, u"play"_s, 0);
    diary.at(114s);
    tell(u"del"_s, {}, u"play"_s, 6, u"Y"_s);
}

// One of each kind: with the speakers' streams, beside them, on a server of its own, and kept as a file.
void shareScreens(Diary& diary)
{
    diary.at(116s);
    diary.openBoard(u"Screens"_s, u"screens"_s);
    for (const auto& [name, type] : {std::pair(u"desk"_s, u"flv"_s),
                                     {u"javaDesk"_s, u"flv"_s},
                                     {u"javaSS_K2_7"_s, u"flv"_s},
                                     {u"desk_K1_8"_s, u"mp4"_s}}) {
        // Each round takes 12 s, so the four start at 118, 130, 142 and 154 s and the last ends at
        // 164 s, before the slides at 168 s.
        diary.wait(2s);
        diary.share(name, 10s, type);
        // share() leaves the clock alone; without this wait the screens would overlap.
        diary.wait(10s);
    }
}

void readOn(Diary& diary, const QString& web, int page)
{
    diary.openPages(u"Three cards"_s, web + "/library/Three%20cards.xml"_L1, page);
}

void turnPages(Diary& diary, const QString& web)
{
    diary.at(168s);
    diary.openSlides(u"The water cycle"_s, web + "/library/The%20water%20cycle.xml"_L1, u"3"_s, 0);
    for (int slide = 1; slide <= 4; ++slide) {
        diary.wait(4s);
        diary.turnTo(slide, slide);
    }
    // Slide 4 is still on show, so the name ends in _4 and the box is written in fractions of 960
    // by 720.
    diary.draw(mia, u"ellipse"_s, {520, 440, 260, 160}, {0xD9480F, 5});
    diary.wait(4s);
    diary.turnTo(1);
    diary.at(196s);
    readOn(diary, web, 0);
    diary.wait(4s);
    diary.scrollTo(1, 1, 90);
    diary.wait(4s);
    diary.scrollTo(2, 0.75);
    diary.wait(4s);
    diary.scrollTo(1, 1, 270);
}

} // namespace

PastLesson recordedByOthers()
{
    // Both lessons run the same script, so a change in everything() reaches this one too.
    PastLesson lesson = everything();
    lesson.title += u", by another program"_s;
    lesson.isByOthers = true;
    return lesson;
}

PastLesson everything()
{
    return {u"One of everything"_s, length, [](const QString& web) {
                Diary diary(web);
                diary.speak(petra, 0s, length);
                diary.speak(ann, 0s, 40s); // both begin at once
                // Filled in before speak() is called again, as the reference may not outlive that.
                PastStream& voice = diary.speak(ben, 50s, 120s, Scene::Voice);
                voice.silentFrom = 20s;
                voice.silentTo = 32s;
                useTheBoard(diary);
                showFilms(diary);
                useTheMediaPlayer(diary);
                shareScreens(diary);
                turnPages(diary, web);
                diary.at(212s);
                // A second tab on the same board. It starts without the records of the first, so
                // rn and cc are written once more.
                diary.openBoard(u"Shapes"_s, u"shapes"_s);
                diary.note(u"rn"_s, {{u"l"_s, u"All the shapes"_s}});
                diary.note(u"cc"_s, {{u"c"_s, QString::number(0xFFFDE7)}});
                diary.at(226s);
                readOn(diary, web, 2);
                PastClass past = diary.finish(length);
                past.attributes.emplace_back(u"clogo"_s, web + "/library/picture.png"_L1);
                return past;
            }};
}

} // namespace practice::pastlessons
