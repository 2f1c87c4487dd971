/*
 * Builds a board full of example shapes, group by group in fixed areas of a canvas of 1600 × 1600,
 * and can write them into a storage. One helper makes the records and numbers them as it goes, so
 * the order of calls decides names and indices. The groups add their finished records to a common
 * list; samples() hands that list out, and sampler() passes it on to the storage one record at a
 * time.
 */
#include "practice/board/sampler.h"

#include "drawing/ratios.h"

#include <QRectF>
#include <cmath>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

// The same size that the storage assumes for a plain board when it finishes a stroke for somebody
// who left.
constexpr QSizeF canvas(1600, 1600);

class Sampler
{
public:
    // Counting goes on from drawnBefore: with 40 the first shape is number 41. A second lot for
    // the same user thus needs a higher start, or it takes the slots of the first.
    Sampler(const QString& user, int tab, quint32 drawnBefore)
        : m_user(user), m_parent(u"content_"_s + QString::number(tab)), m_count(drawnBefore)
    {}

    // Each call uses up a number, whether or not the record is put into the list. `earlier` is for
    // content that travels within the ratios, such as a text or an address.
    ShapeRecord record(const QString& type, QRectF box, const QString& earlier = ratios::none)
    {
        ShapeRecord record;
        record.userId = m_user;
        record.parentId = m_parent;
        record.index = ++m_count;
        record.type = type;
        record.uniqueName = m_user + u'_' + QString::number(m_count);
        record.start = pointText(box.topLeft());
        record.end = pointText(box.bottomRight());
        record.shapeRatios = ratios::generate(type, box.topLeft(), box.bottomRight(), {canvas}, earlier);
        record.lineSize = 2;
        record.fillColor = -1;
        return record;
    }
    void put(const ShapeRecord& shape) { shapes.push_back(shape); }

    void figures();
    void strokes();
    void group();
    void stamps();
    void texts();
    void pictures(const QStringList& addresses);

    std::vector<ShapeRecord> shapes;

private:
    QString m_user;
    QString m_parent;
    quint32 m_count;
};

void Sampler::figures()
{
    const QStringList kinds =
        u"rectangle ellipse line triangle rhombus pentagon parallelogram trapezium hexagon "
        "cube cylinder cone rightarrow leftarrow uparrow downarrow graph"_s.split(u' ');
    const double lines[] = {0xD32F2F, 0x1976D2, 0x388E3C, 0x7B1FA2};
    const double fills[] = {0xFFF59D, -1, 0xB3E5FC, 0xC8E6C9};
    for (int i = 0; i < kinds.size(); ++i) {
        // Six to a row: i = 8 stands at (380, 210). The 17 kinds end at x = 700 in the third row,
        // which leaves room for the two extra shapes from 860 on.
        const QRectF box(60 + i % 6 * 160, 60 + i / 6 * 150, 110, 90);
        ShapeRecord shape = record(kinds[i], box);
        shape.lineColor = lines[i % 4];
        shape.fillColor = fills[i % 4];
        put(shape);
    }
    ShapeRecord turned = record(u"rightarrow"_s, {860, 360, 110, 90});
    turned.rotation = 30;
    turned.fillColor = 0xFFCC80;
    put(turned);
    ShapeRecord mirrored = record(u"parallelogram"_s, {1060, 360, 110, 90});
    // Only start and end are swapped sideways; the ratios still describe the box as it lies.
    mirrored.start = u"1170:360"_s; // drawn from the upper right to the lower left
    mirrored.end = u"1060:450"_s;
    put(mirrored);
}

void Sampler::strokes()
{
    const struct
    {
        QString kind;
        QRectF box;
        quint32 size;
        double colour;
    } strokes[] = {
        {u"freehand"_s, {60, 540, 180, 80}, 4, 0x303F9F},
        {u"hl"_s, {280, 540, 180, 80}, 16, 0xFFEB3B},
        {u"eraser"_s, {40, 575, 440, 10}, 8, 0xFFFFFF}, // across both
    };
    // The eraser is last and so gets the highest index, after the two strokes that it crosses.
    for (const auto& [kind, box, size, colour] : strokes) {
        std::vector<QPointF> points;
        // 61 points from edge to edge; the sine runs up to 10, about one and a half waves within
        // the height of the box.
        for (int step = 0; step <= 60; ++step) {
            points.emplace_back(box.left() + step * box.width() / 60,
                                box.center().y() + box.height() / 2 * std::sin(step / 6.0));
        }
        ShapeRecord stroke = record(kind, box);
        // With the points in place behind the ratios the stroke is complete and needs no running
        // stroke in the storage.
        stroke.shapeRatios += ratios::mark + strokePoints(points, box.center(), box.size());
        stroke.lineSize = size;
        stroke.lineColor = colour;
        put(stroke);
    }
}

void Sampler::group()
{
    const QRectF box(760, 520, 260, 130);
    // Made before its members, since they carry its name. It is put into the list only as `whole`,
    // once their names are known as well.
    const ShapeRecord frame = record(u"group"_s, box);
    const auto member = [&](const QString& type, QRectF local, double fill) {
        ShapeRecord shape = record(type, local);
        // Members are measured from the middle of the group, here from -130 to 130 across and -65
        // to 65 down. These ratios replace the ones that record() took from the whole canvas.
        shape.shapeRatios = ratios::generate(type, local.topLeft(), local.bottomRight(), {box.size(), true});
        shape.groupName = frame.uniqueName;
        shape.fillColor = fill;
        return shape;
    };
    ShapeRecord left = member(u"ellipse"_s, {-120, -55, 110, 110}, 0xF8BBD0);
    ShapeRecord right = member(u"rectangle"_s, {10, -55, 110, 110}, 0xD1C4E9);
    // Within a group the index counts from 0 and not along with the board.
    left.index = 0;
    right.index = 1;
    ShapeRecord whole = frame;
    whole.members = left.uniqueName + u',' + right.uniqueName;
    whole.lineSize = 1;
    whole.fillColor = 0;
    // The group has to be followed directly by its members: a storage that gathers them counts on
    // the next two updates being theirs.
    put(whole);
    put(left);
    put(right);
}

void Sampler::stamps()
{
    const QStringList kinds =
        u"wink smile bigSmile tongue shocked think sad roundEye wavyLip goggle angry weeping "
        "star thumbUp thumbDown clap"_s.split(u' ');
    // Two rows of eight end at x = 600, clear of the texts that begin at 680.
    for (int i = 0; i < kinds.size(); ++i)
        put(record(kinds[i] + "Smiley"_L1, QRectF(60 + i % 8 * 70, 680 + i / 8 * 70, 50, 50)));
}

void Sampler::texts()
{
    // The words themselves go in through the ratios, together with their format; the box gives
    // only the place.
    ShapeRecord plain =
        record(u"textLanguage"_s, {680, 690, 240, 40}, u"~&~~&~~&~~&~Hello, class~#~b~#~n~#~u"_s);
    plain.lineSize = 18;
    plain.lineColor = 0x1A237E;
    plain.fillColor = 0xFFFFFF;
    put(plain);
    ShapeRecord rich = record(u"text"_s, {680, 750, 240, 60},
                              u"~&~~&~~&~~&~<TextFlow><p><span>A rich text of 5 m²</span></p></TextFlow>"_s);
    rich.lineSize = 18;
    rich.fillColor = 0x81C784;
    put(rich);
}

void Sampler::pictures(const QStringList& addresses)
{
    // Seven pictures fit, the last from 1380 to 1580; an eighth would begin at the edge of the
    // canvas. An empty list adds nothing.
    for (int i = 0; i < addresses.size(); ++i)
        put(record(u"content"_s, QRectF(60 + i * 220, 840, 200, 150), u"~&~~&~~&~~&~"_s + addresses[i]));
}

} // namespace

std::vector<ShapeRecord> samples(const QString& user, int tab, const QStringList& pictureAddresses,
                                 quint32 drawnBefore)
{
    Sampler sampler(user, tab, drawnBefore);
    sampler.figures();
    sampler.strokes();
    sampler.group();
    sampler.stamps();
    sampler.texts();
    sampler.pictures(pictureAddresses);
    // A member of a local object is not moved by a plain return, so without std::move the whole
    // list would be copied.
    return std::move(sampler.shapes);
}

QString sampleAction(const ShapeRecord& sample)
{
    // "done" suits strokes that already hold all their points.
    return isStroke(sample.type) ? u"done"_s : u"addTimeStamp"_s;
}

BoardUpdates sampler(BoardStorage& storage, int tab, const QStringList& pictureAddresses)
{
    BoardUpdates updates;
    for (const ShapeRecord& sample : samples(u"900"_s, tab, pictureAddresses)) {
        // There can be fewer updates than samples: if the storage holds a group back, it comes out
        // together with its last member.
        for (auto& update : storage.write(sample, sampleAction(sample)))
            updates.push_back(std::move(update));
    }
    return updates;
}

} // namespace practice
