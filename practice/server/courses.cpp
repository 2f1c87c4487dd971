/*
 * Draws the pages of the practice courses in code and gives them their titles. Course::picture()
 * picks the canvas size for the kind of course, lets one drawing function fill it and returns the
 * finished image; Course::titleOf() supplies the headings. Page numbers start at 1, and tasks,
 * cards and slides are computed from the number alone, so the same page has the same content each
 * time. The functions paint over what is there, so order decides what is visible, and those that
 * set a pen on the shared painter remove it before they return, except where a slide removes it
 * right after its loop.
 */
#include "practice/server/courses.h"

#include "practice/server/easel.h"

#include <QPainterPath>
#include <cmath>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

// Most come in pairs, a strong colour for outlines and text and a pale one for the area: blue and
// sky, orange and sand, green and mint, red and rose.
const QColor ink = 0x1E2A3A, soft = 0x5B6B7D, blue = 0x2457C9, sky = 0xE3ECFD, orange = 0xE07A1F,
             sand = 0xFDEFDF, green = 0x2E8B57, mint = 0xE2F4EA, red = 0xC9353F, rose = 0xFCE8EA,
             sea = 0x2B7FB8;

// The canvas of the slides only. Arithmetic sheets, cards and the landscape use fixed coordinates
// for their own sizes, set in picture().
constexpr double width = 960, height = 720;
constexpr double left = 84; // the tools of a whiteboard lie over the edge

// The foot's box ends 48 short of the right edge, at 84 + 828 = 912.
void head(Easel& easel, const QString& title, QColor colour, const QString& foot)
{
    easel.painter.fillRect(QRectF(0, 0, 14, height), colour);
    easel.write({left, 52, width - left - 60, 70}, 46, title, ink, Qt::AlignLeft, Easel::Strong);
    easel.write({left, height - 52, width - left - 48, 28}, 18, foot, soft, Qt::AlignRight);
}

void points(Easel& easel, double top, const QStringList& texts, QColor colour)
{
    // Each line sits 50 below the one before. From 140, two lines end at 230, which leaves room
    // for the triangle whose tip is at 290.
    for (const QString& text : texts) {
        easel.disc({left + 8, top + 18}, 6, colour);
        easel.write({left + 34, top, width - left - 90, 40}, 27, text, ink);
        top += 50;
    }
}

// Fills the whole slide, so it has to come before anything else on it.
void cover(Easel& easel, const QString& title, const QString& subject, QColor colour)
{
    easel.painter.fillRect(QRectF(0, 0, width, height), colour);
    easel.write({left, 120, 700, 40}, 26, subject, QColor(255, 255, 255, 190));
    easel.write({left, 166, 780, 170}, 76, title, Qt::white, Qt::AlignLeft, Easel::Strong);
}

// Angles are in degrees, counter-clockwise from three o'clock, as Qt's pies have them.
void angle(Easel& easel, QPointF corner, double from, double span, QColor colour, const QString& text,
           double radius = 46)
{
    const QRectF box(corner.x() - radius, corner.y() - radius, 2 * radius, 2 * radius);
    QColor fill = colour;
    fill.setAlpha(70);
    easel.painter.setBrush(fill);
    easel.painter.setPen(QPen(colour, 4));
    // Qt counts in sixteenths of a degree: 41.4 becomes 662.
    easel.painter.drawPie(box, int(from * 16), int(span * 16));
    easel.painter.setPen(Qt::NoPen);
    // The label lies on the bisector, 30 beyond the arc. The sine is negated because y grows
    // downwards. For corner (220, 590) with 0, 41.4 and radius 62, the middle is 20.7° and the
    // label is centred near (306, 557).
    const double middle = (from + span / 2) * M_PI / 180;
    const QPointF at = corner + QPointF(std::cos(middle), -std::sin(middle)) * (radius + 30);
    easel.write({at.x() - 40, at.y() - 18, 80, 36}, 27, text, colour, Qt::AlignCenter, Easel::Strong);
}

void triangles(Easel& easel, int number)
{
    // The angles drawn on this triangle are written out by hand below: 41.4 at a, 59 at b and 79.6
    // at c, 180 together. Whoever moves a point must work them out anew, for slide 3 and for the
    // default one.
    const QPointF a(220, 590), b(740, 590), c(560, 290);
    switch (number) {
    case 1:
        cover(easel, u"Triangles"_s, u"Geometry · Grade 7"_s, blue);
        easel.polygon({{120, 620}, {560, 620}, {300, 350}}, QColor(255, 255, 255, 45), Qt::white, 5);
        easel.polygon({{480, 620}, {880, 620}, {820, 380}}, QColor(255, 255, 255, 80), Qt::white, 5);
        break;
    case 2: {
        // The shapes have to be what they are called: the sides are about 220, 220 and 220, then
        // 160, 272 and 272, then 260, 184 and 255.
        const std::pair<QString, QPolygonF> kinds[] = {
            {u"equilateral"_s, {{100, 520}, {320, 520}, {210, 330}}},
            {u"isosceles"_s, {{390, 520}, {550, 520}, {470, 260}}},
            {u"scalene"_s, {{620, 520}, {880, 520}, {690, 350}}}};
        // Colours and notes go with the kinds by index, so the order must be the same in each
        // array.
        const QColor edges[] = {blue, orange, green}, fills[] = {sky, sand, mint};
        const QString notes[] = {u"3 equal sides"_s, u"2 equal sides"_s, u"no equal sides"_s};
        for (int i = 0; i < 3; ++i) {
            easel.polygon(kinds[i].second, fills[i], edges[i], 6);
            // Names are centred under the shapes. The boxes are 260 wide and start at 80, 340 and
            // 620, so they do not overlap.
            const QRectF box = kinds[i].second.boundingRect();
            easel.write({box.center().x() - 130, 545, 260, 40}, 30, kinds[i].first, edges[i],
                        Qt::AlignHCenter, Easel::Strong);
            easel.write({box.center().x() - 130, 586, 260, 34}, 23, notes[i], soft, Qt::AlignHCenter);
        }
        easel.write({left, 140, 760, 40}, 27, u"Which one can you find in this room?"_s, soft);
        break;
    }
    case 3:
        points(easel, 140,
               {u"Tear off the three corners of a paper triangle."_s,
                u"Side by side they make a straight line."_s},
               blue);
        easel.polygon({a, b, c}, sky, blue, 6);
        // Each pie starts at the side that comes first counter-clockwise. At b that is the side to
        // c, at 180 - 59 = 121; at c it is the side to a, at 180 + 41.4 = 221.4.
        angle(easel, a, 0, 41.4, red, u"α"_s, 62);
        angle(easel, b, 121, 59, green, u"β"_s, 52);
        angle(easel, c, 221.4, 79.6, orange, u"γ"_s, 46);
        easel.write({left, 620, 800, 44}, 32, u"α + β + γ = 180°"_s, ink, Qt::AlignHCenter, Easel::Strong);
        break;
    case 4:
        points(easel, 140, {u"Every triangle is half of a rectangle."_s}, green);
        // The triangle shares the rectangle's lower side and has its tip on the upper one, which
        // makes it exactly half: 560 × 280 = 156800 against 78400.
        easel.painter.fillRect(QRectF(190, 250, 560, 280), mint);
        easel.polygon({{190, 530}, {750, 530}, {400, 250}}, QColor(0x9FD8B8), green, 6);
        // The height must stand on the base right below the tip, so both ends have the tip's x.
        easel.line({400, 250}, {400, 530}, red, 4);
        easel.write({412, 370, 60, 40}, 32, u"h"_s, red, Qt::AlignLeft, Easel::Strong);
        easel.write({190, 536, 560, 40}, 32, u"b"_s, green, Qt::AlignHCenter, Easel::Strong);
        easel.write({left, 596, 800, 50}, 38, u"A = ½ · b · h"_s, ink, Qt::AlignHCenter, Easel::Strong);
        break;
    case 5: {
        const double s = 42; // one unit of the 3-4-5 triangle
        // The corner with the right angle. The legs run 168 to the right and 126 up from here, and
        // their squares lie on the outer sides.
        const QPointF r(430, 470);
        easel.polygon({r, r + QPointF(4 * s, 0), r + QPointF(4 * s, 4 * s), r + QPointF(0, 4 * s)}, sky, blue,
                      4);
        easel.polygon({r, r - QPointF(3 * s, 0), r - QPointF(3 * s, 3 * s), r - QPointF(0, 3 * s)}, mint,
                      green, 4);
        // The long side runs from p to q by (168, 126). Turned by a right angle that is (126,
        // -168), which is just as long, 210, and points away from the triangle, so p, q and the
        // two shifted points form a true square.
        const QPointF p = r - QPointF(0, 3 * s), q = r + QPointF(4 * s, 0), out(3 * s, -4 * s);
        easel.polygon({p, q, q + out, p + out}, rose, red, 4);
        // Drawn after the squares, so that its outline lies on top of theirs.
        easel.polygon({r, p, q}, sand, ink, 5);
        easel.write({r.x(), r.y(), 4 * s, 4 * s}, 36, u"a²"_s, blue, Qt::AlignCenter, Easel::Strong);
        easel.write({r.x() - 3 * s, r.y() - 3 * s, 3 * s, 3 * s}, 36, u"b²"_s, green, Qt::AlignCenter,
                    Easel::Strong);
        // The square is tilted, but its bounding box has the same centre, (577, 323), so the text
        // lands in the middle.
        easel.write(QPolygonF{p, q, q + out, p + out}.boundingRect(), 40, u"c²"_s, red, Qt::AlignCenter,
                    Easel::Strong);
        easel.write({left, 150, 330, 120}, 40, u"a² + b² = c²"_s, ink, Qt::AlignLeft, Easel::Strong);
        break;
    }
    default:
        // The drawn angles are rounded in the labels to 40° and 60°, so the answer is 80°, close
        // to the 79.6 in the picture.
        points(easel, 140, {u"Two angles are known. How large is the third one?"_s}, orange);
        easel.polygon({a, b, c}, sand, orange, 6);
        angle(easel, a, 0, 41.4, ink, u"40°"_s, 62);
        angle(easel, b, 121, 59, ink, u"60°"_s, 52);
        angle(easel, c, 221.4, 79.6, red, u"?"_s, 46);
        easel.write({left, 620, 800, 44}, 26, u"Write your answer on the board."_s, soft, Qt::AlignHCenter);
    }
}

void waterCycle(Easel& easel, int number)
{
    // The scene is painted from back to front: sky, sun, mountains, land, sea, clouds. Each later
    // shape hides the lower edge or a part of those before it, so the order must stay.
    QLinearGradient air(0, 0, 0, 480);
    air.setColorAt(0, 0xBFE0FB);
    air.setColorAt(1, 0xF2FAFF);
    easel.painter.fillRect(QRectF(0, 0, width, height), air);
    easel.disc({830, 130}, 56, 0xFFD54F);
    easel.polygon({{0, 470}, {150, 250}, {250, 360}, {360, 210}, {560, 500}, {0, 560}}, 0x8FA3B5);
    // The snow follows the mountain's edges: at x = 411 the right slope, from (360, 210) to (560,
    // 500), has come down to 284.
    easel.polygon({{310, 284}, {360, 210}, {411, 284}, {370, 268}, {340, 290}}, Qt::white);
    QPainterPath land;
    land.moveTo(0, 470);
    land.cubicTo(200, 430, 420, 500, 600, 600);
    land.lineTo(600, height);
    land.lineTo(0, height);
    easel.painter.fillPath(land, QColor(0x7DBB6B));
    easel.painter.fillRect(QRectF(0, 610, width, 110), sea);
    easel.polygon({{470, 610}, {960, 540}, {960, 612}}, sea);
    // The first entry must be written as a tuple, since the type of the whole list is taken from
    // it.
    for (const auto& [x, y, size] :
         {std::tuple(300, 140, 40), {350, 118, 54}, {408, 138, 44}, {560, 110, 30}, {600, 96, 38}})
        easel.disc({double(x), double(y)}, size, Qt::white);

    const struct
    {
        QString title, text;
        // The arrow runs between the first two; the third is the upper left corner of the title's
        // box.
        QPointF from, to, label;
    } stages[] = {{u"Evaporation"_s,
                   u"The sun warms the sea. Water rises as vapour."_s,
                   {800, 530},
                   {800, 250},
                   {636, 380}},
                  {u"Condensation"_s,
                   u"High up it is cold. The vapour becomes drops: a cloud."_s,
                   {760, 180},
                   {480, 120},
                   {560, 176}},
                  {u"Precipitation"_s,
                   u"The drops grow heavy and fall as rain or snow."_s,
                   {350, 190},
                   {330, 400},
                   {150, 300}},
                  {u"Runoff"_s,
                   u"Rivers and groundwater bring the water back to the sea."_s,
                   {330, 480},
                   {640, 620},
                   {520, 494}}};
    // The title slide shows the scene without arrows. Returning here also keeps the index further
    // down from going below zero.
    if (number == 1) {
        easel.write({490, 300, 460, 80}, 60, u"The water cycle"_s, ink, Qt::AlignLeft, Easel::Strong);
        easel.write({left, 650, 800, 44}, 28, u"Where does the rain come from?"_s, Qt::white, Qt::AlignLeft,
                    Easel::Strong);
        return;
    }
    // Slide 2 shows the first stage, slide 5 all four, and slide 6 stays at four.
    for (int i = 0; i < std::min(number - 1, 4); ++i) {
        // The newest arrow is red and thick. On slide 6 this would be stage 4, which does not
        // exist, so none stands out.
        const bool isNow = i == number - 2;
        easel.arrow(stages[i].from, stages[i].to, isNow ? red : QColor(0x4C6075), isNow ? 14 : 8);
        easel.write({stages[i].label.x(), stages[i].label.y(), 240, 36}, 26, stages[i].title,
                    isNow ? red : ink, Qt::AlignLeft, Easel::Strong);
    }
    // Slide 2 reads text 0 and slide 5 text 3. The limit keeps later slides inside the array,
    // though they show the closing sentence instead.
    const int last = std::min(number - 2, 3);
    easel.write({left, 640, 830, 44}, 28, number > 5 ? u"And then it all begins again."_s : stages[last].text,
                Qt::white, Qt::AlignLeft, Easel::Strong);
}

QString fractionName(int parts)
{
    static const QStringList names{u"half"_s,    u"third"_s,  u"quarter"_s, u"fifth"_s, u"sixth"_s,
                                   u"seventh"_s, u"eighth"_s, u"ninth"_s,   u"tenth"_s};
    // Halves are entry 0, so 10 parts give "tenth". Beyond the list the fallback applies: 11 gives
    // "of 11 parts".
    return names.value(parts - 2, u"of %1 parts"_s.arg(parts));
}

void fractions(Easel& easel, int number)
{
    // Slide 1 starts with halves, because one part would be no fraction. titleOf() adds the same
    // 1, and the two must agree.
    const int parts = number + 1;
    const QPointF centre(330, 390);
    const QRectF box(centre.x() - 190, centre.y() - 190, 380, 380);
    for (int i = 0; i < parts; ++i) {
        easel.painter.setBrush(i == 0 ? orange : sand);
        easel.painter.setPen(QPen(Qt::white, 6));
        // The slices go clockwise from twelve o'clock, which is 90 × 16, and 5760 is the full
        // circle. With 4 parts, slice 0 covers 0 to 1440, from three o'clock back to twelve. Where
        // the division leaves a remainder, as with 7 parts, the gaps are below a sixteenth of a
        // degree and vanish under the white outline.
        easel.painter.drawPie(box, 90 * 16 - (i + 1) * 5760 / parts, 5760 / parts);
    }
    easel.painter.setPen(Qt::NoPen);
    easel.write({600, 250, 260, 90}, 84, u"1"_s, orange, Qt::AlignCenter, Easel::Strong);
    easel.line({660, 352}, {800, 352}, ink, 7);
    easel.write({600, 366, 260, 100}, 84, QString::number(parts), ink, Qt::AlignCenter, Easel::Strong);
    easel.write({560, 490, 340, 80}, 25, u"One of %1 equal parts"_s.arg(parts), soft, Qt::AlignHCenter);
    // The bar shows the same fraction again, from 84 to 860. With 4 parts a step is 194, of which
    // 189 are painted and 5 stay as a gap.
    const double step = 776.0 / parts;
    for (int i = 0; i < parts; ++i)
        easel.painter.fillRect(QRectF(left + i * step, 610, step - 5, 30), i == 0 ? orange : sand);
}

void arithmetic(Easel& easel, const QString& title, int number, int count)
{
    easel.painter.fillRect(QRectF(0, 0, 595, 96), sky);
    easel.write({52, 28, 360, 40}, 28, u"Day %1"_s.arg(number), blue, Qt::AlignLeft, Easel::Strong);
    easel.write({300, 36, 243, 30}, 15, title, soft, Qt::AlignRight);
    const QChar signs[] = {u'+', u'−', u'×', u'+'};
    // Two columns of eight: i % 2 picks the column and i / 2 the row. The last answer box ends at
    // 684, above the strip at 732.
    for (int i = 0; i < 16; ++i) {
        // From 2 to 11. Together with a, which is at least 12 outside multiplication, this keeps
        // every difference positive.
        const int b = 2 + (number * 7 + i * 5) % 10;
        // Multiplication, sign 2 of the four, takes its first factor from 2 to 12, the others from
        // 12 to 91. Whoever reorders the signs must change the 2 here. Day 1 begins with 29 + 9,
        // 58 − 4 and 9 × 9.
        const int a = i % 4 == 2 ? 2 + (number * 5 + i) % 11 : 12 + (number * 17 + i * 29) % 80;
        const QPointF at(52 + (i % 2) * 256, 128 + (i / 2) * 74);
        easel.write({at.x(), at.y() + 10, 30, 30}, 14, u"%1"_s.arg(i + 1), soft);
        easel.write({at.x() + 28, at.y(), 120, 40}, 24, u"%1 %2 %3 ="_s.arg(a).arg(signs[i % 4]).arg(b), ink);
        easel.painter.setPen(QPen(QColor(0xB8C4D6), 1.5));
        easel.painter.setBrush(Qt::NoBrush);
        easel.painter.drawRoundedRect(QRectF(at.x() + 150, at.y() - 6, 82, 44), 6, 6);
        easel.painter.setPen(Qt::NoPen);
    }
    easel.painter.fillRect(QRectF(52, 732, 491, 52), mint);
    easel.write({68, 732, 460, 52}, 15, u"Done? Colour one star for every five right answers:   ☆ ☆ ☆"_s,
                green, Qt::AlignVCenter);
    easel.write({52, 802, 491, 24}, 13, u"%1 / %2"_s.arg(number).arg(count), soft, Qt::AlignHCenter);
}

void card(Easel& easel, int number, int count)
{
    // Both run from 2 to 10. The rows repeat after nine cards, and the division by 9 then shifts
    // the columns by one, so the first 81 cards are all different. Card 1 is 2 × 5 and card 10 is
    // 2 × 6.
    const int rows = 2 + (number - 1) % 9, columns = 2 + (number * 3 + (number - 1) / 9) % 9;
    const QColor colours[] = {blue, orange, green, red};
    const QColor colour = colours[number % 4];
    easel.painter.fillRect(QRectF(0, 0, 1020, 12), colour);
    easel.write({60, 60, 900, 150}, 120, u"%1 × %2"_s.arg(rows).arg(columns), ink, Qt::AlignHCenter,
                Easel::Strong);
    // The largest distance, up to 84, at which the dots fit into 840 by 420. Ten rows get 42.
    const double step = std::min({84.0, 420.0 / rows, 840.0 / columns});
    // The centre of the first dot, hence one step fewer than there are columns or rows. Card 1 has
    // a step of 84 and starts at (342, 418), which centres its dots on (510, 460).
    const QPointF corner(510 - (columns - 1) * step / 2, 460 - (rows - 1) * step / 2);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column)
            easel.disc(corner + QPointF(column * step, row * step), step * 0.36, colour);
    }
    easel.write({60, 706, 900, 30}, 20, u"%1 / %2"_s.arg(number).arg(count), soft, Qt::AlignRight);
}

void landscape(Easel& easel)
{
    QLinearGradient evening(0, 0, 0, 620);
    evening.setColorAt(0, 0x3B5B8C);
    evening.setColorAt(0.6, 0xF3B183);
    evening.setColorAt(1, 0xFFE3B8);
    easel.painter.fillRect(QRectF(0, 0, 1280, 960), evening);
    easel.disc({880, 430}, 60, 0xFFF3C9);
    // From far to near: each range starts lower, is darker and covers the foot of the one before.
    const std::pair<double, QColor> ranges[] = {
        {470, 0x8C7CA6}, {570, 0x5F6B94}, {690, 0x3B4F73}, {810, 0x22324D}};
    for (const auto& [base, colour] : ranges) {
        // The outline starts and ends at the bottom corners, so the area below the ridge is
        // filled.
        QPolygonF range{{0, 960}};
        // Steps of 40 hit 1280 exactly, so the ridge reaches the right edge. The two waves
        // together move it by at most 94 from its base, and as the base also enters the sines,
        // every range gets its own shape.
        for (int x = 0; x <= 1280; x += 40)
            range.append(
                {double(x), base + 60 * std::sin(x / 97.0 + base) + 34 * std::sin(x / 31.0 + base * 3)});
        range.append({1280, 960});
        easel.polygon(range, colour);
    }
}

} // namespace

QString Course::titleOf(int number) const
{
    static const QStringList aboutTriangles{u"Triangles"_s, u"Three kinds"_s, u"The sum of the angles"_s,
                                            u"The area"_s,  u"Pythagoras"_s,  u"Your turn"_s};
    static const QStringList aboutWater{u"The water cycle"_s, u"Evaporation"_s, u"Condensation"_s,
                                        u"Precipitation"_s,   u"Runoff"_s,      u"All together"_s};
    // A number outside the two lists gives an empty title. Courses without slides use the course's
    // own title on each page.
    switch (kind) {
    case Triangles:
        return aboutTriangles.value(number - 1);
    case WaterCycle:
        return aboutWater.value(number - 1);
    case Fractions:
        return u"One "_s + fractionName(number + 1);
    default:
        return title;
    }
}

QByteArray Course::picture(int number) const
{
    const bool isSlide = kind == Triangles || kind == WaterCycle || kind == Fractions;
    // The sizes belong to the coordinates in the drawing functions: a change here needs one there
    // too.
    const QSize size = isSlide              ? QSize(int(width), int(height))
                       : kind == Arithmetic ? QSize(595, 842)
                       : kind == Cards      ? QSize(1020, 765)
                                            : QSize(1280, 960);
    Easel easel(size, Qt::white);
    const QString foot = u"%1 · %2 / %3"_s.arg(title).arg(number).arg(count);
    switch (kind) {
    case Triangles:
        // Slide 1 is a cover that fills the canvas and would hide the heading. The water cycle
        // paints its whole canvas as well and gets none.
        if (number > 1)
            head(easel, titleOf(number), blue, foot);
        triangles(easel, number);
        break;
    case WaterCycle:
        waterCycle(easel, number);
        break;
    case Fractions:
        head(easel, titleOf(number), orange, foot);
        fractions(easel, number);
        break;
    case Arithmetic:
        arithmetic(easel, title, number, count);
        break;
    case Cards:
        card(easel, number, count);
        break;
    case Landscape:
        landscape(easel);
        break;
    }
    return easel.finish("JPEG");
}

} // namespace practice
