#include "whiteboard/workspace/boardshapes.h"

#include "base/numbers.h"
#include "drawing/ratios.h"
#include "text/markup.h"
#include "whiteboard/shapes/shapegroup.h"
#include "whiteboard/workspace/canvas.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// A shape's corners are told as parts of a box, and counted from this point of it.
bool place(ShapeRecord& record, QSizeF box, QPointF from)
{
    const QPointF start = ratios::start(record.shapeRatios, box) - from;
    const QPointF end = ratios::end(record.shapeRatios, box) - from;
    if (!isFinite(start) || !isFinite(end))
        return false;
    record.start = pointText(start);
    record.end = pointText(end);
    return true;
}

quint32 unsignedOf(double value) { return value > 0 && value < 0xFFFFFFFF ? quint32(value) : 0; }

} // namespace

BoardShapes::BoardShapes(Canvas& canvas, std::shared_ptr<ShapeContext> context)
    : m_canvas(canvas), m_context(std::move(context)), m_stack(m_context->scheduler, [this] { stack(); })
{
    m_context->events.on<TextLeft>(m_life, [this] {
        m_written.clear();
        stack();
        if (onLetGo)
            onLetGo();
    });
}

ShapePtr BoardShapes::replace(const StoredRecord& record, size_t content)
{
    const ShapePtr shape = build(record, content);
    m_stack.ask();
    return shape;
}

ShapePtr BoardShapes::build(const StoredRecord& record, size_t content)
{
    // The shape may leave its group or join one with this record.
    const ShapePtr old = findAnywhere(record.uniqueName);
    const int oldChild = old && old->parent() == &m_canvas ? m_canvas.indexOf(*old) : -1;
    const bool isMember = isInGroup(record.groupName);
    m_places.insert(record.uniqueName, placeOf(record));
    if (old)
        remove(old);

    const QPointF start = convertToPoint(record.start);
    const QPointF end = convertToPoint(record.end);
    const bool hasBox = isFinite(start) && (isFinite(end) || record.type == "content"_L1);
    // What the others have emptied is no plain box any more. While this user writes there, it may be empty.
    const bool isEmptied = m_context->addingFromFso && record.type == "textLanguage"_L1 &&
                           isEmptyText(record.type, record.shapeRatios);
    if (record.deleted != "false"_L1 || !hasBox || (isEmptied && !(old && old->isWritten())))
        return nullptr;
    const ShapePtr shape = createShape(record.type, m_context);
    if (!shape)
        return nullptr;

    const auto group = isMember ? std::dynamic_pointer_cast<ShapeGroup>(find(record.groupName)) : nullptr;
    if (isMember && !group)
        return nullptr;

    m_known.insert(record.uniqueName, {content, shape});
    shape->setName(record.uniqueName);
    double index = record.index;
    if (group) {
        group->insert(placeInGroup(*group, index), shape);
    } else {
        index = std::min(record.index, quint32(m_canvas.childCount()));
        const int child = oldChild < 0 ? firstAbove() : oldChild;
        m_stacking.add(*shape, placeOf(record), child - lowest());
        m_canvas.insert(child, shape);
    }
    if (old) {
        shape->takeOver(*old);
        shape->setVisible(old->isVisible()); // on another slide it is not
    }
    shape->PrepareShape(record.parentId, index, record.uniqueName, sharedPoint(start.x(), start.y()),
                        sharedPoint(end.x(), end.y()), record.shapeRatios, record.rotation, record.lineSize,
                        record.lineColor, record.fillColor, 1, record.groupName);
    if (onBuilt)
        onBuilt(*shape);
    if (group)
        group->dicShapeInfo.insert(record.uniqueName, shape->shapeInfo->copy());
    return shape;
}

void BoardShapes::remove(const ShapePtr& shape)
{
    for (const ShapePtr& member : membersOf(*shape))
        m_known.remove(member->name());
    m_known.remove(shape->name());
    if (shape->parent() == &m_canvas)
        m_stacking.remove(*shape);
    shape->parent()->remove(*shape);
}

void BoardShapes::layOutAnew(QSizeF canvas)
{
    const bool wasAdding = std::exchange(m_context->addingFromFso, true); // nothing is selected or told
    const auto earlier = m_known; // a group takes the entries of its members along
    const auto buildAnew = [&](const ShapeRecord& shape) {
        const Place place = m_places.value(shape.uniqueName);
        build({shape, {}, {}}, earlier.value(shape.uniqueName).content);
        setPlace(shape.uniqueName, place);
    };
    for (const ShapePtr& shape : onCanvas()) {
        ShapeRecord record = recordOf(*shape->shapeInfo, {});
        if (!place(record, canvas, {}))
            continue;
        const std::vector<ShapePtr> members = membersOf(*shape);
        buildAnew(record);
        for (const ShapePtr& member : members) {
            record = recordOf(*member->shapeInfo, {});
            if (placeInGroup(record))
                buildAnew(record);
        }
    }
    m_context->addingFromFso = wasAdding;
}

// Members are placed from the middle of their group.
bool BoardShapes::placeInGroup(ShapeRecord& member) const
{
    const ShapePtr group = find(member.groupName);
    if (!group)
        return false;
    const QSizeF box(group->shapeWidth, group->shapeHeight);
    return place(member, box, QPointF(box.width(), box.height()) / 2);
}

void BoardShapes::clear()
{
    m_known.clear();
    m_places.clear();
    m_stacking = {};
    m_held.clear();
    m_written.clear();
}

BoardShapes::Pile BoardShapes::takeUp()
{
    Pile pile{{}, std::exchange(m_known, {}), std::exchange(m_places, {}), std::exchange(m_stacking, {})};
    for (const ShapePtr& shape : onCanvas())
        pile.shapes.push_back(shape);
    clear();
    return pile;
}

void BoardShapes::layBack(Pile pile)
{
    m_known = std::move(pile.known);
    m_places = std::move(pile.places);
    m_stacking = std::move(pile.stacking);
    std::vector<display::NodePtr> children = m_canvas.children(); // the background
    children.insert(children.end(), pile.shapes.begin(), pile.shapes.end());
    m_canvas.setChildren(std::move(children));
    m_stack.ask(); // something may have come in the turn in which they were taken up
}

// Whoever writes a record names its shape, perhaps like the grid or the slides, which lie there as well: so
// the names on the canvas don't tell which is which.
ShapePtr BoardShapes::findAnywhere(const QString& uniqueName) const
{
    return m_known.value(uniqueName).shape;
}

ShapePtr BoardShapes::find(const QString& uniqueName) const
{
    const ShapePtr shape = findAnywhere(uniqueName);
    return shape && shape->parent() == &m_canvas ? shape : nullptr;
}

ShapePtr BoardShapes::find(const QString& uniqueName, const QString& groupName) const
{
    const ShapePtr shape = findAnywhere(uniqueName), group = find(groupName);
    const bool isMember = shape && group && shape->parent() == group.get();
    return isMember ? shape : find(uniqueName);
}

std::vector<ShapePtr> BoardShapes::onCanvas() const { return membersOf(m_canvas); }

std::vector<ShapePtr> BoardShapes::membersOf(const display::Node& group)
{
    std::vector<ShapePtr> members;
    for (const display::NodePtr& child : group.children()) {
        if (const auto member = std::dynamic_pointer_cast<ShapesOutterContainer>(child))
            members.push_back(member);
    }
    return members;
}

std::vector<ShapeObjectInfo> BoardShapes::recordsOfMembers(const display::Node& group)
{
    std::vector<ShapeObjectInfo> records;
    for (const ShapePtr& member : membersOf(group))
        records.push_back(member->shapeInfo->copy());
    return records;
}

std::optional<size_t> BoardShapes::contentOf(const QString& uniqueName) const
{
    const auto known = m_known.constFind(uniqueName);
    return known == m_known.cend() ? std::nullopt : std::optional(known->content);
}

void BoardShapes::wrote(const ShapeRecord& record)
{
    if (const auto known = m_known.find(record.uniqueName); known != m_known.end())
        known->content = contentHash(record);
}

void BoardShapes::confirm(const StoredRecord& record)
{
    setPlace(record.uniqueName, placeOf(record));
    m_stack.ask();
}

void BoardShapes::setPlace(const QString& uniqueName, const Place& place)
{
    m_places.insert(uniqueName, place);
    if (const ShapePtr shape = find(uniqueName))
        m_stacking.replace(*shape, place);
}

// Of a shape that lies there it is what the others know, unless something above it has a lower one.
quint32 BoardShapes::indexOf(const QString& uniqueName) const
{
    const ShapePtr shape = find(uniqueName);
    if (!shape && m_places.contains(uniqueName))
        return m_places[uniqueName].index;
    constexpr quint32 highest = std::numeric_limits<quint32>::max();
    quint32 index = shape ? m_places[uniqueName].index : quint32(firstAbove());
    const auto& pile = m_stacking.pile();
    for (auto other = pile.rbegin(); other != pile.rend() && other->shape != shape.get(); ++other) {
        if (shape)
            index = std::min(index, std::max(other->place.index, 1U) - 1);
        else
            index = std::max(index, std::min(other->place.index, highest - 1) + 1);
    }
    return index;
}

void BoardShapes::letGo()
{
    if (const QString held = std::exchange(m_held, {}); !held.isEmpty()) {
        for (const ShapePtr& shape : onCanvas()) {
            shape->giveUpDrag();
            for (const ShapePtr& member : membersOf(*shape)) // the finger may be on one
                member->giveUpDrag();
        }
        stack();
    }
    if (onLetGo)
        onLetGo();
}

void BoardShapes::write(const QString& uniqueName)
{
    m_written = uniqueName;
    stack();
}

void BoardShapes::stack()
{
    m_stacking.arrange(m_canvas.ContentType == "wb"_L1 ? 1 : 2); // above the background, and slides or pages
    const ShapePtr held = find(m_held), written = find(m_written);
    const int highest = firstAbove() - 1;
    int child = lowest();
    for (const bool isOnTop : {false, true}) {
        for (const auto& [shape, place] : m_stacking.pile()) {
            if ((shape == held.get() || shape == written.get()) != isOnTop)
                continue;
            if (m_canvas.children()[size_t(child)].get() != shape) {
                // Mostly one of them has come or moved, and the rest lies as it should.
                const bool otherMustRise = m_canvas.childAt(child + 1).get() == shape;
                if (otherMustRise)
                    m_canvas.childAt(child)->moveTo(highest);
                else
                    shape->moveTo(child);
            }
            ++child;
        }
    }
}

int BoardShapes::lowest() const { return firstAbove() - int(m_stacking.pile().size()); }

// Strokes and pointers lie above: whatever lies on them would be painted anew with each of their steps.
int BoardShapes::firstAbove() const
{
    const auto& children = m_canvas.children();
    const auto last = std::find_if(children.rbegin(), children.rend(),
                                   [](const display::NodePtr& child) { return !child->isRestless; });
    return int(children.rend() - last);
}

// Members tell their rank, and mostly come in that order. The group's frame and handles are no members.
int BoardShapes::placeInGroup(const display::Node& group, double index)
{
    const auto isBelow = [index](const display::NodePtr& child) {
        const auto* const member = dynamic_cast<const ShapesOutterContainer*>(child.get());
        return member && member->shapeInfo->currentIndex <= index;
    };
    const auto& children = group.children();
    return int(children.rend() - std::find_if(children.rbegin(), children.rend(), isBelow));
}

bool isEmptyText(const QString& type, const QString& shapeRatios)
{
    const QString content = ratios::field(shapeRatios, 4).toString();
    if (type == "text"_L1)
        return text::plainText(text::readOrPlain(content)).isEmpty();
    return type == "textLanguage"_L1 && content.section(u"~#~"_s, 0, 0).isEmpty();
}

ShapeRecord recordOf(const ShapeObjectInfo& info, const QString& userId)
{
    ShapeRecord record;
    record.userId = userId;
    record.parentId = info.parentId;
    record.index = unsignedOf(info.currentIndex);
    record.type = info.shapeType;
    record.uniqueName = info.shapeUniqueName;
    record.start = pointText(*info.startPoint);
    record.end = pointText(*info.endPoint);
    record.shapeRatios = info.shapeRatios;
    record.rotation = info.rotationAngle;
    record.lineSize = unsignedOf(info.shapeLineSize);
    record.lineColor = info.shapeLineColor;
    record.fillColor = info.shapeFillColor;
    record.groupName = isInGroup(info.groupName) ? info.groupName : u"noGroup"_s;
    return record;
}
