/*
 * Turns the calls of whiteboard clients into changes of shared-object slots and remembers what
 * later calls depend on. A call passes take(), which asks for the right to write and picks a
 * handler; the handler compares the author with the caller, and shapes then go through store(),
 * which counts their size and stamps them. The result passes gathered(), which may hold an update
 * back until those that belong to it have come. A stroke lives in m_strokes from its first point
 * until finish() writes all its points into one record, either at the client's word or through
 * leave().
 */
#include "practice/board/boardstorage.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "drawing/ratios.h"

#include <QRectF>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString prefix = u"TabCreation.vantel7_0."_s;
const QString tabObject = u"tabCreation_Fso"_s;
// Far beyond what a class draws; a client that goes wrong must not fill the machine.
constexpr qsizetype mostText = 48 << 20; // characters of all shapes
constexpr qsizetype mostStrokes = 1000;  // in progress
constexpr size_t mostPoints = 50'000;    // of one stroke

// What is no record, or somebody else's, gives nothing.
std::optional<ShapeRecord> recordOf(const ValueList& arguments, const QString& caller)
{
    // The handlers for shapes and strokes read arguments up to [4] without asking for the size
    // again; they rely on this check. Only the tenth, in extend(), is asked for separately.
    if (arguments.size() < 9)
        return {};
    const auto record = readRecord(arguments[0].toText());
    // The author stands both in the record and beside it, and both must be the user of the
    // connection. The name must agree too, since the slot is named after it.
    if (!record || record->userId != caller || arguments[5].toText() != caller ||
        record->uniqueName != arguments[1].toText() || record->uniqueName.isEmpty())
        return {};
    return record;
}

// "tab_7" for "content_7"; nothing for other parents.
QString objectOf(const ShapeRecord& record)
{
    // The number is written anew, so "content_07" and "content_7" mean the same object. A negative
    // or missing number gives an empty name, which the callers take as a refusal.
    const QString start = u"content_"_s;
    bool isNumber = false;
    const int tab = record.parentId.mid(start.size()).toInt(&isNumber);
    return isNumber && tab >= 0 && record.parentId.startsWith(start) ? u"tab_"_s + QString::number(tab)
                                                                     : QString();
}

// Names of slots must not begin with "m": those hold the points of strokes. Each user has a pointer of his
// own.
QString slotOf(const ShapeRecord& record)
{
    // A shape "101_5" lies in "s_101_5". Two users may give their pointers the same name and still
    // not overwrite each other.
    const QString slot = u"s_"_s + record.uniqueName;
    return record.type == "pointer"_L1 ? slot + u'_' + record.userId : slot;
}

QRectF boxAround(const std::vector<QPointF>& points)
{
    // Needs at least one point. A running stroke has one from draw() on; a list that may be empty
    // has to be asked first, as leave() does.
    QPointF low = points.front();
    QPointF high = low;
    for (const QPointF point : points) {
        low = {std::min(low.x(), point.x()), std::min(low.y(), point.y())};
        high = {std::max(high.x(), point.x()), std::max(high.y(), point.y())};
    }
    return {low, high};
}

} // namespace

bool BoardStorage::handles(const QString& method) { return method.startsWith(prefix); }

BoardUpdates BoardStorage::begin()
{
    // The slot is "tab10000" with the tab's number 0 behind it, the same name that plotTab()
    // builds, so a later action on this tab replaces it.
    const QString tab = delimited::frame({u"0"_s, u"wb"_s, u"0"_s, u"WhiteBoard 0"_s, u"16777215"_s,
                                          u"false"_s, u"1:f,2:d,3:rw"_s, u"wb"_s, u"somePath"_s, u"none"_s,
                                          u"noId"_s, u"noName"_s, u"-1"_s, u"-1"_s, u"-1"_s, u"-1"_s});
    const QString selected = delimited::frame({u"0"_s, u"0"_s, u"s"_s});
    return {{tabObject, {{u"tab100000"_s, tab}, {u"tabselected"_s, selected}}}};
}

BoardUpdates BoardStorage::call(const QString& method, const ValueList& arguments, const QString& caller)
{
    // A refused call goes through gathered() as well: its empty result is the sign that a held
    // update need not wait any longer.
    return gathered(take(method, arguments, caller));
}

// In one message each slot stands once, and in whatever order.
BoardUpdates BoardStorage::gathered(BoardUpdates updates)
{
    BoardUpdates told;
    if (updates.empty() && std::exchange(m_awaited, 0) > 0)
        told.push_back(std::exchange(m_held, {})); // what it waited for was refused
    // A group with two members sets m_awaited to 2 and is held. The first member joins and leaves
    // 1, the second leaves 0, and then all three slots go out as one update. An update for another
    // object ends the waiting: what was held goes out before it.
    for (BoardUpdate& update : updates) {
        const bool joins = m_awaited > 0 && update.object == m_held.object;
        if (m_awaited > 0 && !joins)
            told.push_back(std::exchange(m_held, {}));
        // Has to come before the older changes are appended, because followers() looks at the
        // first and the last change of the new update alone.
        m_awaited = std::max(joins ? m_awaited - 1 : 0, followers(update));
        // If a slot was changed twice, the newer value stays and the held one is dropped.
        for (const auto& earlier : std::exchange(m_held.changes, {})) {
            if (std::ranges::none_of(update.changes, [&](auto& slot) { return slot.name == earlier.name; }))
                update.changes.push_back(earlier);
        }
        if (m_awaited > 0)
            m_held = std::move(update);
        else
            told.push_back(std::move(update));
    }
    return told;
}

// How many that belong to it come right behind it.
qsizetype BoardStorage::followers(const BoardUpdate& update) const
{
    if (update.changes.empty())
        return 0;
    // plotTab() puts "tabselected" last, and there the action can be read. After a deletion, one
    // more action is waited for if the habits say so.
    if (update.object == tabObject) {
        const delimited::Fields action(update.changes.back().value.toText());
        return m_habits[Habit::tabDeletedWithTheNextAction] && action.text(3) == "d"_L1 ? 1 : 0;
    }
    // The shape's own slot is the first change; the points of a stroke stand behind it. Members
    // "900_2,900_3" give 2, a group marked "Empty" waits for nobody.
    const auto record = readStoredRecord(update.changes.front().value.toText());
    const bool isGroup = record && record->type == "group"_L1 && record->members != "Empty"_L1;
    return isGroup && m_habits[Habit::groupBehindItsMembers]
               ? record->members.split(u',', Qt::SkipEmptyParts).size()
               : 0;
}

BoardUpdates BoardStorage::take(const QString& method, const ValueList& arguments, const QString& caller)
{
    // Asked before any handler runs, so a refused user changes neither shapes nor running strokes
    // nor the list of deleted tabs.
    if (caller.isEmpty() || !mayWrite(caller))
        return {};
    if (method == prefix + "PlotShapesFso"_L1)
        return plotShape(arguments, caller);
    if (method == prefix + "PlotFreehandFso"_L1)
        return plotStroke(arguments, caller);
    if (method == prefix + "PlotTabFso"_L1)
        return plotTab(arguments, caller);
    if (method == prefix + "ScrollTabContent"_L1)
        return scroll(arguments, caller);
    return {};
}

BoardUpdates BoardStorage::plotShape(const ValueList& arguments, const QString& caller)
{
    const auto record = recordOf(arguments, caller);
    const QString object = record ? objectOf(*record) : QString();
    // Strokes are turned away here and everything else in plotStroke(), so a shape cannot get past
    // the handling of points by coming through the other method.
    if (object.isEmpty() || isStroke(record->type))
        return {};
    BoardUpdates updates{store(object, *record, arguments[0].toText(), arguments[2].toText())};
    if (m_habits[Habit::soundAfterSlide] && record->type == "slideChange"_L1) {
        // The sound has the same name and therefore the same slot as the slide. It is an update of
        // its own, since in a single one only one of the two could stand. Ratios "a:b:c:d:e"
        // become "a:b:c:d:1:sc".
        ShapeRecord sound = *record;
        sound.userId = u"0"_s;
        sound.shapeRatios = record->shapeRatios.section(u':', 0, 3) + ":1:sc"_L1;
        updates.push_back(store(object, sound, writeRecord(sound), arguments[2].toText()));
    }
    return updates;
}

BoardUpdates BoardStorage::plotStroke(const ValueList& arguments, const QString& caller)
{
    const auto record = recordOf(arguments, caller);
    const QString object = record ? objectOf(*record) : QString();
    if (object.isEmpty() || !isStroke(record->type))
        return {};
    const QString action = arguments[2].toText();
    const StrokeKey key(object, record->uniqueName);
    if (action == "draw"_L1)
        return draw(key, *record, arguments);
    if (action == "m"_L1)
        return extend(key, *record, arguments);
    // A fifth part that begins with a colon holds only the box, and the points must come from
    // m_strokes. Otherwise the client has sent the whole stroke, and it is stored as it came.
    if (action == "done"_L1 && ratios::field(record->shapeRatios, 4).startsWith(u':'))
        return finish(key, *record);
    m_strokes.remove(key); // who tells all of it has finished it
    return {store(object, *record, arguments[0].toText(), action)};
}

BoardUpdates BoardStorage::draw(const StrokeKey& key, const ShapeRecord& record, const ValueList& arguments)
{
    const QPointF point = convertToPoint(arguments[4].toText());
    // Beyond the limit new strokes are refused, while those already running can still grow and
    // end.
    if (!isFinite(point) || m_strokes.size() >= mostStrokes)
        return {};
    Stroke stroke{record, {point}, {}, pointText(point)};
    // Only a stroke that brings ratios gets a first ratio point; leave() tells strokes on slides
    // from others by whether there are any.
    if (const QPointF ratio = convertToPoint(record.shapeRatios); !record.shapeRatios.isEmpty())
        stroke.ratioPoints.push_back(ratio);
    BoardUpdate update = store(key.first, record, arguments[0].toText(), u"draw"_s);
    // Without changes, store() has refused for lack of room. The stroke is then not entered in
    // m_strokes, and its further points find nothing to join.
    if (update.changes.empty())
        return {};
    // Clients present get each point through the record itself. Those who come later need all
    // points so far, hence the kept slot beside it.
    update.changes.push_back({u'm' + key.second, stroke.pointText, true});
    m_strokes.insert(key, std::move(stroke));
    return {update};
}

BoardUpdates BoardStorage::extend(const StrokeKey& key, const ShapeRecord& record, const ValueList& arguments)
{
    const auto stroke = m_strokes.find(key);
    const QPointF point = convertToPoint(arguments[4].toText());
    // Only the one who began the stroke may lengthen it. A point that is not finite or one too
    // many is dropped, but the stroke stays open and can still be finished.
    if (stroke == m_strokes.end() || stroke->record.userId != record.userId || !isFinite(point) ||
        stroke->points.size() >= mostPoints)
        return {};
    stroke->points.push_back(point);
    stroke->pointText += u';' + pointText(point);
    if (arguments.size() > 9 && !arguments[9].toText().isEmpty())
        stroke->ratioPoints.push_back(convertToPoint(arguments[9].toText()));
    BoardUpdate update = store(key.first, record, arguments[0].toText(), u"move"_s);
    update.changes.push_back({u'm' + key.second, stroke->pointText, true});
    return {update};
}

// The client tells the centre and the size of the box; the points are those that came one by one.
BoardUpdates BoardStorage::finish(const StrokeKey& key, ShapeRecord record)
{
    const auto stroke = m_strokes.constFind(key);
    if (stroke == m_strokes.cend())
        return {}; // finished when its author's connection broke
    // ":120:80:40:20:" splits into an empty text, then 120 and 80 for the centre, 40 and 20 for
    // the size, which is why the numbers begin at index 1. A missing one counts as 0.
    const QStringList box = ratios::field(record.shapeRatios, 4).toString().split(u':');
    const auto number = [&](int index) { return readNumber(box.value(index)).value_or(0); };
    const QString points = strokePoints(stroke->points, {number(1), number(2)}, {number(3), number(4)});
    // The first four parts stay as the client sent them; the collected points take the place of
    // the bare box.
    record.shapeRatios = record.shapeRatios.section(ratios::mark, 0, 3) + ratios::mark + points;
    // Ends the life of `stroke`, so its points had to be read before this.
    m_strokes.remove(key);
    BoardUpdate update = store(key.first, record, writeRecord(record), u"done"_s);
    // The record holds all points now; the empty value takes away the slot that kept them for
    // latecomers.
    update.changes.push_back({u'm' + key.second, {}, true});
    return {update};
}

BoardUpdates BoardStorage::leave(const QString& user)
{
    BoardUpdates updates;
    // What is held goes out first, whoever it came from, so that it does not wait for members that
    // may not come any more.
    if (std::exchange(m_awaited, 0) > 0)
        updates.push_back(std::exchange(m_held, {}));
    // keys() gives a list of its own, so finish() can take strokes out of the map during the loop.
    for (const StrokeKey& key : m_strokes.keys()) {
        const Stroke& stroke = m_strokes[key];
        if (stroke.record.userId != user)
            continue;
        const QRectF box = boxAround(stroke.points);
        const QSizeF plainBoard(1600, 1600);
        const bool onSlide = !stroke.ratioPoints.empty();
        // On a slide the ratio points are parts of the page already, so they are set against a
        // size of 1 × 1; on a plain board the drawn points are set against 1600 × 1600.
        const QRectF part = onSlide ? boxAround(stroke.ratioPoints) : box;
        ShapeRecord record = stroke.record;
        record.start = pointText(box.topLeft());
        record.end = pointText(box.bottomRight());
        // Builds the form that finish() expects from a client. Points at (10, 20) and (50, 80)
        // give ":30:50:40:60:" as the fifth part.
        record.shapeRatios = ratios::generate(record.type, part.topLeft(), part.bottomRight(),
                                              {onSlide ? QSizeF(1, 1) : plainBoard}) +
                             ratios::mark + u':' + pointText(box.center()) + u':' +
                             pointText({box.width(), box.height()}) + u':';
        for (auto& update : finish(key, record))
            updates.push_back(std::move(update));
    }
    return updates;
}

BoardUpdate BoardStorage::store(const QString& object, const ShapeRecord& record, const QString& sent,
                                const QString& action)
{
    auto& shapes = m_shapes[object];
    const QString slot = slotOf(record);
    const auto earlier = shapes.constFind(slot);
    const bool isNew = earlier == shapes.cend();
    const qsizetype before = isNew ? 0 : earlier->size;
    const bool isRemoved = record.deleted == "true"_L1;
    // With this habit a removed shape leaves no trace and gives back its room. Without it the
    // record is stored like any other, marked as deleted.
    if (isRemoved && m_habits[Habit::removalEmptiesTheSlot]) {
        m_size -= before;
        shapes.remove(slot);
        return {object, {{slot, {}}}};
    }
    // Only the difference counts: 130 characters in place of 100 need 30 more. A shape that gets
    // no longer is accepted even when the storage is full.
    const qsizetype growth = sent.size() - before;
    if (growth > 0 && m_size + growth > mostText)
        return {};
    m_size += growth;
    const bool keepsStamp =
        (action == "update"_L1 || action == "delete"_L1) && !isNew && m_habits[Habit::moveKeepsTheStamp];
    // Stamps rise by one for each stored record. A move or deletion may keep the old one; it is
    // read here because insert() below replaces the entry that `earlier` points to.
    const double stamp = keepsStamp ? earlier->record.timeStamp : ++m_timeStamp;
    shapes.insert(slot, {{record, action, stamp}, sent.size()});
    // The text goes on just as it was sent, with action and stamp behind it. Whoever alters a
    // record must therefore hand over writeRecord() of it, as finish() does.
    const QString text = sent + action + delimited::mark + numberText(stamp) + delimited::mark;
    return {object, {{slot, text}}};
}

std::optional<StoredRecord> BoardStorage::shape(int tab, const QString& uniqueName) const
{
    // value() gives an empty map for an unknown tab and creates none. Pointers are not found by
    // their name alone, since their slots end with the user's id.
    const auto shapes = m_shapes.value(u"tab_"_s + QString::number(tab));
    const auto found = shapes.constFind(u"s_"_s + uniqueName);
    return found == shapes.cend() ? std::nullopt : std::optional(found->record);
}

BoardUpdates BoardStorage::write(const ShapeRecord& record, const QString& action)
{
    // Neither the author nor mayWrite is asked here. A stroke has to bring all its points, because
    // m_strokes is not looked at; a group waits for its members as it does in call().
    const QString object = objectOf(record);
    return object.isEmpty() ? BoardUpdates() : gathered({store(object, record, writeRecord(record), action)});
}

BoardUpdates BoardStorage::plotTab(const ValueList& arguments, const QString& caller)
{
    if (arguments.size() < 14)
        return {};
    const QString head = arguments[0].toText();
    const int tab = arguments[1].toInt(-1);
    const delimited::Fields fields(head);
    // The head names author and tab once more, and both must agree with the call.
    if (tab < 0 || fields.count() < 8 || fields.text(1) != caller || fields.integer(3, -1) != tab)
        return {};
    // Who acts on a tab in the moment of its deletion must not bring it back for those who join later.
    const QString action = arguments[3].toText();
    // Only "a" brings a deleted number back. Anything else for it is refused, a second "d"
    // included.
    if (action == "a"_L1)
        m_deletedTabs.remove(tab);
    else if (m_deletedTabs.contains(tab))
        return {};
    if (action == "d"_L1)
        m_deletedTabs.insert(tab);
    QString record = head;
    for (size_t i = 4; i < 14; ++i)
        record += delimited::plain(arguments[i].toText()) + delimited::mark;
    const QString selected =
        delimited::frame({QString::number(tab), arguments[2].toText(), delimited::plain(action)});
    // The order matters: followers() reads the action from the last change.
    return {{tabObject, {{u"tab10000"_s + QString::number(tab), record}, {u"tabselected"_s, selected}}}};
}

// Rotations lie in slots of their own: they hold for all pages, while the last scroll position of a tab
// replaces the one before.
BoardUpdates BoardStorage::scroll(const ValueList& arguments, const QString& caller)
{
    if (arguments.size() < 10)
        return {};
    const QString head = arguments[0].toText();
    const int tab = arguments[1].toInt(-1);
    if (tab < 0 || delimited::Fields(head).text(1) != caller)
        return {};
    QString record = head;
    for (size_t i = 1; i < 10; ++i)
        record += delimited::plain(arguments[i].toText()) + delimited::mark;
    // Tab 3 has "r3" for its rotation and "s3" for its position, so scrolling on does not wipe out
    // the rotation.
    const QChar kind = arguments[5].toText() == "rt"_L1 ? u'r' : u's';
    return {{u"tabScroll_Fso"_s, {{kind + QString::number(tab), record}}}};
}

} // namespace practice
