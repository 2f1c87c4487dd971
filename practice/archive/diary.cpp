/*
 * Builds up one PastClass from calls made in the order in which things happen, along a clock,
 * m_now, that at() moves only forward. Opening something adds a tab and settles how positions are
 * written: as they are on boards and pages, as fractions of 960 by 720 on slides. What is drawn,
 * said or turned afterwards becomes an event of the latest tab, so one must be open first.
 * finish() sorts events and streams by time and gives the class away, so it comes last.
 */
#include "practice/archive/diary.h"

#include "base/numbers.h"
#include "drawing/figures.h"
#include "drawing/ratios.h"
#include "practice/archive/handwriting.h"
#include "text/markup.h"

#include <QPolygonF>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace practice {

namespace {

// Only stroke() spends these two: ten points take 10 * 25 + 90 = 340 ms.
constexpr auto betweenPoints = 25ms;
constexpr auto betweenStrokes = 90ms;
constexpr QSizeF board(1600, 1600), slide(960, 720);

// An outline as numbers: 1 moves to a point, 2 draws a line there, 6 a curve with two points between.
struct Outline
{
    QStringList commands, points;

    void add(int command) { commands.append(QString::number(command)); }
    void add(QPointF point, QSizeF unit)
    {
        points.append(numberText(point.x() / unit.width(), 4));
        points.append(numberText(point.y() / unit.height(), 4));
    }
    Attributes attributes() const { return {{u"p"_s, commands.join(u',')}, {u"l"_s, points.join(u',')}}; }
};

// Qt stores a curve as three elements, of which the last two are mere data. Those add their points
// but no command, so a move, a line and a curve give 1,2,6 and five points, ten numbers in all.
Outline outline(const QPainterPath& path, QSizeF unit)
{
    Outline result;
    for (int i = 0; i < path.elementCount(); ++i) {
        const QPainterPath::Element element = path.elementAt(i);
        if (element.type != QPainterPath::CurveToDataElement)
            result.add(element.type == QPainterPath::MoveToElement   ? 1
                       : element.type == QPainterPath::LineToElement ? 2
                                                                     : 6);
        result.add(element, unit);
    }
    return result;
}

// Of these a recording only tells the box.
bool hasOutline(const QString& kind)
{
    static const QStringList boxes{u"rectangle"_s, u"ellipse"_s, u"cone"_s, u"cylinder"_s, u"graph"_s};
    return !boxes.contains(kind);
}

// The path lies around (0, 0), not where the box stands: a line of 200 by 100 goes from (-100,
// -50) to (100, 50). Kinds told by their box alone, and those without a figure, give an empty
// path.
QPainterPath pathOf(const QString& kind, QSizeF size)
{
    const QRectF box(QPointF(-size.width() / 2, -size.height() / 2), size);
    QPainterPath path;
    if (kind == "line"_L1) {
        path.moveTo(box.topLeft());
        path.lineTo(box.bottomRight());
    } else if (const auto figure = drawing::figure(kind); figure && hasOutline(kind)) {
        const drawing::Proportions cut{ratios::proportion(kind, {}, 4), ratios::proportion(kind, {}, 5)};
        for (const auto& operation : figure(box, {}, cut))
            path.addPath(std::get<display::Figure>(operation).path);
    }
    return path;
}

void append(Attributes& to, const Attributes& more) { to.insert(to.end(), more.begin(), more.end()); }

} // namespace

Diary::Diary(const QString& web, Slides slides) : m_web(web)
{
    m_past.isOlder = slides == AsOlderFilms;
    m_past.attributes = {{u"cType"_s, slides == AsPictures ? u"true"_s : u"false"_s},
                         {u"aratio"_s, u"1"_s},
                         {u"iz"_s, u"false"_s}};
}

PastClass Diary::finish(Time length)
{
    m_past.length = length;
    // Films and shared screens are kept in others and do not count here: without a call of speak()
    // the class is a chat.
    if (m_past.streams.empty())
        m_past.attributes.emplace_back(u"sessiontype"_s, u"chat"_s);
    // What ends by itself has been written down before the rest.
    for (PastTab& tab : m_past.tabs)
        std::stable_sort(tab.events.begin(), tab.events.end(),
                         [](const PastEvent& a, const PastEvent& b) { return a.time < b.time; });
    std::stable_sort(m_past.streams.begin(), m_past.streams.end(),
                     [](const PastStream& a, const PastStream& b) { return a.start < b.start; });
    return std::move(m_past);
}

// A time already past changes nothing: when the clock stands at 5 s, at(3s) leaves it there.
void Diary::at(Time time) { m_now = std::max(m_now, time); }

void Diary::open(const QString& name, const QString& what, Attributes attributes)
{
    attributes.emplace_back(u"l"_s, name);
    m_past.tabs.push_back({what, m_now, std::move(attributes), {}});
}

void Diary::openBoard(const QString& name, const QString& what)
{
    open(name, what, {{u"c"_s, u"16777215"_s}});
    m_isScaled = false;
    m_canvas = board;
    m_slide = -1;
}

void Diary::openSlides(const QString& name, const QString& address, const QString& type, int number)
{
    open(name, address,
         {{u"src"_s, address},
          {u"tt"_s, u"pptx"_s},
          {u"scl"_s, u"1"_s},
          {u"ppttype"_s, type},
          {u"pptw"_s, QString::number(slide.width())},
          {u"ppth"_s, QString::number(slide.height())},
          {u"sn"_s, QString::number(number)},
          {u"an"_s, u"0"_s},
          {u"fn"_s, u"1"_s},
          {u"cs"_s, u"0"_s}});
    m_isScaled = true;
    m_canvas = slide;
    m_slide = number;
}

void Diary::openPages(const QString& name, const QString& address, int page)
{
    open(name, address, {{u"src"_s, address}, {u"tt"_s, u"pdf"_s}});
    m_isScaled = false;
    m_canvas = board;
    m_slide = -1;
    scrollTo(page);
}

void Diary::turnTo(int number, int step, const QString& way, int steps)
{
    // Things drawn after the turn get names that end in this number.
    m_slide = number;
    note(u"slideChange"_s, {{u"sn"_s, QString::number(number)},
                            {u"an"_s, QString::number(step)},
                            {u"ac"_s, QString::number(steps)},
                            {u"nt"_s, way},
                            {u"fn"_s, u"1"_s},
                            {u"cs"_s, QString::number(step)}});
}

void Diary::scrollTo(int page, double zoom, int rotation)
{
    // Callers count pages from 0, the record from 1: page 2 is written as 3.
    note(u"scrl"_s, {{u"sld"_s, QString::number(page + 1)},
                     {u"zv"_s, numberText(zoom)},
                     {u"sr"_s, QString::number(rotation)},
                     {u"sx"_s, u"0"_s},
                     {u"sy"_s, u"0"_s}});
}

// The stream's name is the first word of the person's name, the kind and a number counted over all
// people: somebody called Ben, only heard, in the third stream becomes ben_a_3. Use the returned
// reference at once, as a further stream may move the list in memory.
PastStream& Diary::speak(const Person& person, std::chrono::seconds from, std::chrono::seconds to,
                         Scene scene)
{
    const QString kind = scene == Scene::Voice ? u"a"_s : u"v"_s;
    const QString name =
        u"%1_%2_%3"_s.arg(person.name.section(u' ', 0, 0).toLower(), kind).arg(m_past.streams.size() + 1);
    return m_past.streams.emplace_back(PastStream{name, scene, from, to, person.name, person.look});
}

void Diary::share(const QString& name, std::chrono::seconds length, const QString& type)
{
    // Cut to whole seconds for the stream, while the events keep the milliseconds: at 118.4 s the
    // stream starts at 118 s.
    const auto start = std::chrono::duration_cast<std::chrono::seconds>(m_now);
    m_past.others.push_back({name, Scene::Screen, start, start + length, {}});
    const auto tell = [&](Time time, const QString& action) {
        m_past.tabs.back().events.push_back({time,
                                             {{u"s"_s, u"screen"_s},
                                              {u"n"_s, u"screen"_s},
                                              {u"u"_s, name + u'.' + type},
                                              {u"a"_s, action},
                                              {u"duration"_s, QString::number(length.count())}},
                                             {}});
    };
    // Both ends are written now and the clock stands still, so callers wait out the length
    // themselves; finish() sorts the second into its place.
    tell(m_now, u"d"_s);
    tell(m_now + length, u"c"_s);
}

QString Diary::film(const QString& name, std::chrono::seconds length)
{
    m_past.others.push_back({name, Scene::Camera, 0s, length, {}, 4});
    return m_web + "/recordings/films/"_L1 + name + ".flv"_L1;
}

void Diary::say(const Person& person, const QString& words)
{
    const text::Format name{.bold = true, .colour = quint32(person.colour)};
    const text::Flow line{{{text::Span{person.name + ": "_L1, name, {}, {}}, text::Span{words, {}, {}, {}}}}};
    QString markup = text::write(line);
    // Lines are put together in one text, so each comes without the element around it.
    markup = markup.sliced(markup.indexOf("<p>"_L1));
    markup.truncate(markup.indexOf("</TextFlow>"_L1));
    note(u"chat"_s, {}, markup);
}

// One counter serves everybody, so two things of one person never share a name. The third name,
// for the id 7, is 7_3 on a board and 7_3_2 on slide 2.
QString Diary::nextName(const Person& person)
{
    const QString name = person.id + u'_' + QString::number(++m_names);
    return m_slide < 0 ? name : name + u'_' + QString::number(m_slide);
}

// Its place among all that lies on the board, whose paper is the lowest.
std::pair<QString, QString> Diary::onTop()
{
    // The count goes by board and not by tab, so a board opened a second time goes on counting:
    // after 40 things the next gets 41. A new board starts with 1.
    return {u"i"_s, QString::number(++m_piles[m_past.tabs.back().board])};
}

// On slides the attribute gets an n in front and the value becomes a fraction: sx at 480 turns
// into nsx at 0.5. On boards both stay as they are.
void Diary::place(Attributes& attributes, const char* x, const char* y, QPointF point) const
{
    const QString prefix = m_isScaled ? u"n"_s : QString();
    const QSizeF unit = m_isScaled ? m_canvas : QSizeF(1, 1);
    attributes.emplace_back(prefix + QLatin1String(x), numberText(point.x() / unit.width(), 4));
    attributes.emplace_back(prefix + QLatin1String(y), numberText(point.y() / unit.height(), 4));
}

namespace {

Attributes look(const Diary::Ink& ink)
{
    Attributes attributes{{u"ls"_s, QString::number(ink.width)}};
    // 0 is black and has to be written; only negative colours are left out.
    if (ink.line >= 0)
        attributes.emplace_back(u"lc"_s, QString::number(ink.line));
    if (ink.fill >= 0)
        attributes.emplace_back(u"fc"_s, QString::number(ink.fill));
    return attributes;
}

// A box at (480, 360) of 96 by 72 has its centre at (528, 396). On a slide that gives 0.55 for rcx
// and rcy, 0.5 for nsx and nsy, 0.6 for nex and ney. On a board the centre and size stay as they
// are, and sx and sy count from the centre: -48 and -36.
Attributes whereabouts(const QRectF& box, QSizeF canvas, bool isScaled)
{
    const QPointF centre = box.center();
    const auto across = [&](double x) { return numberText(x / canvas.width(), 5); };
    const auto down = [&](double y) { return numberText(y / canvas.height(), 5); };
    if (isScaled)
        return {{u"rcx"_s, across(centre.x())},  {u"rcy"_s, down(centre.y())},
                {u"nsx"_s, across(box.left())},  {u"nsy"_s, down(box.top())},
                {u"nex"_s, across(box.right())}, {u"ney"_s, down(box.bottom())}};
    return {{u"cx"_s, numberText(centre.x(), 1)},       {u"cy"_s, numberText(centre.y(), 1)},
            {u"w"_s, numberText(box.width(), 1)},       {u"h"_s, numberText(box.height(), 1)},
            {u"sx"_s, numberText(-box.width() / 2, 1)}, {u"sy"_s, numberText(-box.height() / 2, 1)}};
}

} // namespace

QString Diary::draw(const Person& person, const QString& kind, QRectF box, const Ink& ink,
                    const Attributes& more, const QString& text)
{
    const QString name = nextName(person);
    Attributes attributes{{u"n"_s, name}, onTop()};
    append(attributes, whereabouts(box, m_canvas, m_isScaled));
    append(attributes, look(ink));
    // On a slide the outline is told in parts of the box, not of the slide: a line from corner to
    // corner is -0.5, -0.5, 0.5, 0.5 at any size. A kind without a path gets no p and l.
    if (const QPainterPath path = pathOf(kind, box.size()); !path.isEmpty())
        append(attributes, outline(path, m_isScaled ? box.size() : QSizeF(1, 1)).attributes());
    append(attributes, more);
    note(kind, attributes, text);
    return name;
}

// Told twice under one name: first point by point as the pen goes, with f for the first and m for
// the others, then as a finished shape with box, outline and place in the pile. Three points begun
// at 0 ms are noted at 0, 25 and 50, the whole at 75, and the clock ends at 165.
QString Diary::stroke(const Person& person, const QString& kind, const std::vector<QPointF>& points,
                      const Ink& ink)
{
    const QString name = nextName(person);
    const Ink line{ink.line, ink.width}; // strokes have nothing to fill
    QPolygonF way;
    for (const QPointF& point : points) {
        Attributes attributes{{u"n"_s, name}, {u"a"_s, way.isEmpty() ? u"f"_s : u"m"_s}};
        place(attributes, "sx", "sy", point);
        append(attributes, look(line));
        note(kind, attributes);
        way << point;
        m_now += betweenPoints;
    }
    QRectF box = way.boundingRect();
    box.setSize(box.size().expandedTo({1, 1})); // positions are fractions of it
    Outline path;
    for (const QPointF& point : points) {
        path.add(path.commands.isEmpty() ? 1 : 2);
        path.add(point - box.center(), m_isScaled ? box.size() : QSizeF(1, 1));
    }
    Attributes attributes{{u"n"_s, name}, onTop()};
    append(attributes, whereabouts(box, m_canvas, m_isScaled));
    append(attributes, look(line));
    append(attributes, path.attributes());
    note(kind, attributes);
    m_now += betweenStrokes;
    return name;
}

void Diary::write(const Person& person, const QString& words, QPointF corner, double height, const Ink& ink)
{
    for (const auto& points : handwriting(words, corner, height))
        stroke(person, u"freehand"_s, points, ink);
}

QString Diary::type(const Person& person, const QString& words, QRectF box, const Ink& ink)
{
    return draw(person, u"textLanguage"_s, box, ink, {}, words + "~#~n~#~n~#~n"_L1);
}

void Diary::move(const QString& name, QPointF by)
{
    const auto& events = m_past.tabs.back().events;
    // Searched from the end, as the newest record holds the latest position: two moves by 10 add
    // up to 20. The thing must have been drawn on the latest tab. A copy is changed, so its place
    // in the pile, look and outline are kept.
    PastEvent moved = *std::find_if(events.rbegin(), events.rend(), [&](const PastEvent& event) {
        return valueOf(event.attributes, "n"_L1) == name;
    });
    for (const auto& [across, distance] : {std::pair(u"cx"_s, by.x()), {u"cy"_s, by.y()}}) {
        const double before = valueOf(moved.attributes, QLatin1StringView(across.toLatin1())).toDouble();
        setValue(moved.attributes, across, numberText(before + distance, 1));
    }
    moved.time = m_now;
    m_past.tabs.back().events.push_back(moved);
    ++m_count;
}

void Diary::remove(const QString& kind, const QString& name)
{
    note(kind, {{u"n"_s, name}, {u"d"_s, u"1"_s}});
}

void Diary::point(const Person& person, QPointF where, bool clicks)
{
    Attributes attributes{
        {u"n"_s, person.id}, {u"un"_s, person.name}, {u"fc"_s, QString::number(person.colour)}};
    place(attributes, "sx", "sy", where);
    if (clicks)
        attributes.emplace_back(u"clk"_s, u"1"_s);
    note(u"p"_s, attributes);
}

void Diary::stopPointing(const Person& person)
{
    // Written under both names, plain and with n, so m_isScaled does not matter here.
    note(u"p"_s, {{u"n"_s, person.id},
                  {u"sx"_s, u"-1"_s},
                  {u"sy"_s, u"-1"_s},
                  {u"nsx"_s, u"0"_s},
                  {u"nsy"_s, u"0"_s}});
}

void Diary::note(const QString& kind, const Attributes& attributes, const QString& text)
{
    // The clock stays as it is, so several notes in a row share one time; the stable sort in
    // finish() keeps them in the order of the calls.
    ++m_count;
    Attributes all{{u"s"_s, kind}};
    append(all, attributes);
    m_past.tabs.back().events.push_back({m_now, std::move(all), text});
}

} // namespace practice
