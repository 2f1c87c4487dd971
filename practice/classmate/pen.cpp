/*
 * Turns points into shape records and tells them to the server. next() starts a record with a new
 * number, the drawing methods add its position and ratios, and send() chooses the call. A stroke
 * needs begin(), extend() and finish() in this order. m_last keeps the latest shape, on which
 * moveLast() and removeLast() work, so something must have been drawn before them.
 */
#include "practice/classmate/pen.h"

#include "drawing/ratios.h"
#include "practice/board/sampler.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const ratios::Frame board{{1600, 1600}};
constexpr quint32 onTop = 1'000'000; // beyond all that lies on a board

QString boxText(QPointF low, QPointF high)
{
    // Centre, then size: corners (10, 20) and (50, 40) give (30, 30) and (40, 20).
    return u':' + pointText((low + high) / 2) + u':' + pointText(high - low) + u':';
}

} // namespace

ShapeRecord Pen::next(const QString& type)
{
    const QString name = u"tab_"_s + QString::number(tab);
    // Opened anew when the tab has changed, as placeOfLast() reads the shapes of the current tab
    // from it.
    if (!m_board || m_board->name() != name)
        m_board = m_mate.main().sharedObject(name);
    ShapeRecord record;
    record.userId = QString::number(m_mate.id());
    record.parentId = u"content_"_s + QString::number(tab);
    // Counted up here and used again for the name: the first shape of user 7 gets index 1000001
    // and name 7_1.
    record.index = onTop + ++m_count;
    record.type = type;
    record.uniqueName = record.userId + u'_' + QString::number(m_count);
    record.lineSize = width;
    record.lineColor = color;
    record.fillColor = fill;
    return record;
}

void Pen::send(const ShapeRecord& record, const QString& action, const QString& point)
{
    // A growing stroke sends just the first letter of its type, f for freehand, and no parent.
    const bool grows = action == "m"_L1;
    ValueList arguments{writeRecord(record),
                        record.uniqueName,
                        action,
                        grows ? record.type.left(1) : record.type,
                        point,
                        record.userId,
                        grows ? QString() : record.parentId,
                        QString(),
                        QString()};
    if (isStroke(record.type))
        arguments.push_back(QString());
    m_mate.call(isStroke(record.type) ? u"TabCreation.vantel7_0.PlotFreehandFso"_s
                                      : u"TabCreation.vantel7_0.PlotShapesFso"_s,
                arguments);
}

void Pen::begin(const QString& type, QPointF point)
{
    m_last = next(type);
    m_last.start = pointText(point);
    m_points = {point};
    send(m_last, u"draw"_s, m_last.start);
}

void Pen::extend(QPointF point)
{
    m_points.push_back(point);
    // While the stroke grows, start carries the newest point; finish() replaces it with the corner
    // of the box.
    m_last.start = pointText(point);
    send(m_last, u"m"_s, m_last.start);
}

void Pen::finish()
{
    // Finds the box around all points: (5, 9), (2, 4) and (8, 6) give (2, 4) and (8, 9). begin()
    // must have put in the first point.
    QPointF low = m_points.front(), high = low;
    for (const QPointF point : m_points) {
        low = {std::min(low.x(), point.x()), std::min(low.y(), point.y())};
        high = {std::max(high.x(), point.x()), std::max(high.y(), point.y())};
    }
    m_last.start = pointText(low);
    m_last.end = pointText(high);
    const QString corners = ratios::generate(m_last.type, low, high, board);
    // Only the box goes out, since the points went ahead one by one.
    m_last.shapeRatios = corners + ratios::mark + boxText(low, high);
    send(m_last, u"done"_s);
    // What the server keeps, for when the stroke is moved or removed.
    m_last.shapeRatios = corners + ratios::mark +
                         strokePoints(m_points, (low + high) / 2, {high.x() - low.x(), high.y() - low.y()});
}

void Pen::draw(const QString& type, QPointF start, QPointF end)
{
    m_last = next(type);
    m_last.start = pointText(start);
    m_last.end = pointText(end);
    m_last.shapeRatios = ratios::generate(type, start, end, board);
    send(m_last, u"addTimeStamp"_s);
}

void Pen::write(const QString& words, QPointF start, QPointF end)
{
    m_last = next(u"textLanguage"_s);
    m_last.start = pointText(start);
    m_last.end = pointText(end);
    m_last.lineSize = 18;
    m_last.shapeRatios =
        ratios::generate(m_last.type, start, end, board, u"~&~~&~~&~~&~%1~#~n~#~n~#~n"_s.arg(words));
    send(m_last, u"addTimeStamp"_s);
}

void Pen::drawSamples(const QStringList& pictureAddresses)
{
    for (const ShapeRecord& sample : samples(QString::number(m_mate.id()), tab, pictureAddresses, m_count)) {
        m_last = sample;
        // samples() was called once with the old count, so counting here only brings m_count up to
        // the names already given.
        ++m_count;
        // Members of a group keep their index; only shapes that stand alone are lifted.
        if (sample.groupName == "noGroup"_L1)
            m_last.index += onTop;
        send(m_last, sampleAction(sample));
    }
}

// Above all that was stored before it.
quint32 Pen::placeOfLast()
{
    std::vector<StoredRecord> shapes;
    for (const QString& slot : m_board->slotNames()) {
        // Unreadable, deleted and grouped records don't count for the place.
        const auto record = readStoredRecord(m_board->value(slot).toText());
        if (record && record->deleted == "false"_L1 && record->groupName == "noGroup"_L1)
            shapes.push_back(*record);
    }
    // The place is one more than the number of older shapes: with stamps 10, 20 and 30, the shape
    // of 30 is third. If the board doesn't have the shape yet, its index stays.
    const auto own = std::ranges::find(shapes, m_last.uniqueName, &StoredRecord::uniqueName);
    return own == shapes.end() ? m_last.index
                               : quint32(1 + std::ranges::count_if(shapes, [&](const StoredRecord& other) {
                                             return other.timeStamp < own->timeStamp;
                                         }));
}

void Pen::moveLast(QPointF by)
{
    // An index above onTop is still the provisional one. Once replaced by the place it is kept for
    // later moves.
    if (m_last.index > onTop)
        m_last.index = placeOfLast();
    const QPointF start = convertToPoint(m_last.start) + by, end = convertToPoint(m_last.end) + by;
    m_last.start = pointText(start);
    m_last.end = pointText(end);
    // The former ratios go in too, as they hold more than corners, such as the points of a stroke
    // or the words of a text.
    m_last.shapeRatios = ratios::generate(m_last.type, start, end, board, m_last.shapeRatios);
    send(m_last, u"update"_s);
}

void Pen::removeLast()
{
    m_last.deleted = u"true"_s;
    send(m_last, u"delete"_s);
}

void Pen::pointTo(QPointF point)
{
    ShapeRecord pointer = next(u"pointer"_s);
    // Gives back the number that next() took, so that pointing leaves no gap in the names of
    // shapes.
    --m_count;
    pointer.index = 0;
    pointer.uniqueName = u"pointer"_s;
    // stopPointing() sends (-1, -1), which gets the fixed end (10, 10). Any other point ends ten
    // further on: (100, 50) at (110, 60).
    const bool isAway = point == QPointF(-1, -1);
    pointer.start = pointText(point);
    pointer.end = pointText(isAway ? QPointF(10, 10) : point + QPointF(10, 10));
    pointer.fillColor = color;
    send(pointer, u"pmove"_s);
}

} // namespace practice
