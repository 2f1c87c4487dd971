#include "whiteboard/workspace/boardshapes.h"

#include "base/numbers.h"
#include "drawing/ratios.h"
#include "text/markup.h"
#include "whiteboard/shapes/shapegroup.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double unconfirmed = std::numeric_limits<double>::infinity();

// Its corners are told as parts of a box, and counted from this point of it.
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

BoardShapes::BoardShapes(display::Node& canvas, std::shared_ptr<ShapeContext> context)
    : m_canvas(canvas), m_context(std::move(context))
{
    m_context->events.on<TextLeft>(m_life, [this] {
        settle(std::exchange(m_written, {}));
        if (onLetGo)
            onLetGo();
    });
}

ShapePtr BoardShapes::replace(const ShapeRecord& record, size_t content, std::optional<double> timeStamp)
{
    // It may leave its group or join one with this record.
    const ShapePtr old = findAnywhere(record.uniqueName);
    const int oldPlace = old && old->parent() == &m_canvas ? m_canvas.indexOf(*old) : -1;
    const double oldStamp = old ? m_stamps.value(record.uniqueName, unconfirmed) : unconfirmed;
    const double stamp = timeStamp.value_or(oldStamp);
    m_stamps.insert(record.uniqueName, stamp);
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

    const bool isMember = isInGroup(record.groupName);
    const auto group = isMember ? std::dynamic_pointer_cast<ShapeGroup>(find(record.groupName)) : nullptr;
    if (isMember && !group)
        return nullptr;

    m_known.insert(record.uniqueName, {content, record.groupName});
    shape->setName(record.uniqueName);
    double index = record.index;
    if (group) {
        group->insert(placeInGroup(*group, index), shape);
    } else {
        index = std::min(record.index, quint32(m_canvas.childCount()));
        const bool staysThere = oldPlace >= 0 && stamp == oldStamp && m_held != record.uniqueName;
        m_canvas.insert(staysThere ? oldPlace : placeFor(stamp), shape);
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
    shape->parent()->remove(*shape);
}

void BoardShapes::layOutAnew(QSizeF canvas)
{
    const bool wasAdding = std::exchange(m_context->addingFromFso, true); // nothing is selected or told
    const auto earlier = m_known; // a group takes the entries of its members along
    const auto build = [&](const ShapeRecord& record) {
        replace(record, earlier.value(record.uniqueName).content, timeStampOf(record.uniqueName));
    };
    for (const ShapePtr& shape : onCanvas()) {
        ShapeRecord record = recordOf(*shape->shapeInfo, {});
        if (!place(record, canvas, {}))
            continue;
        const std::vector<ShapePtr> members = membersOf(*shape);
        build(record);
        for (const ShapePtr& member : members) {
            record = recordOf(*member->shapeInfo, {});
            if (placeInGroup(record))
                build(record);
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
    m_stamps.clear();
    m_held.clear();
    m_written.clear();
}

BoardShapes::Pile BoardShapes::takeUp()
{
    Pile pile{{}, std::exchange(m_known, {}), std::exchange(m_stamps, {})};
    for (const ShapePtr& shape : onCanvas())
        pile.shapes.push_back(shape);
    clear();
    return pile;
}

void BoardShapes::layBack(Pile pile)
{
    m_known = std::move(pile.known);
    m_stamps = std::move(pile.stamps);
    std::vector<display::NodePtr> children = m_canvas.children(); // the background
    children.insert(children.end(), pile.shapes.begin(), pile.shapes.end());
    m_canvas.setChildren(std::move(children));
}

ShapePtr BoardShapes::find(const QString& uniqueName) const
{
    return std::dynamic_pointer_cast<ShapesOutterContainer>(m_canvas.child(uniqueName));
}

ShapePtr BoardShapes::find(const QString& uniqueName, const QString& groupName) const
{
    if (const ShapePtr shape = find(uniqueName))
        return shape;
    const ShapePtr group = isInGroup(groupName) ? find(groupName) : nullptr;
    return group ? std::dynamic_pointer_cast<ShapesOutterContainer>(group->child(uniqueName)) : nullptr;
}

ShapePtr BoardShapes::findAnywhere(const QString& uniqueName) const
{
    return find(uniqueName, m_known.value(uniqueName).groupName);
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

bool BoardShapes::shows(const QString& uniqueName, std::optional<size_t> content) const
{
    const auto known = m_known.constFind(uniqueName);
    return known == m_known.cend() ? !content : known->content == content;
}

void BoardShapes::wrote(const ShapeRecord& record)
{
    if (const auto known = m_known.find(record.uniqueName); known != m_known.end())
        known->content = contentHash(record);
}

void BoardShapes::confirm(const QString& uniqueName, double timeStamp)
{
    if (std::exchange(m_stamps[uniqueName], timeStamp) != timeStamp)
        settle(uniqueName);
}

std::optional<double> BoardShapes::timeStampOf(const QString& uniqueName) const
{
    const double stamp = m_stamps.value(uniqueName, unconfirmed);
    return stamp == unconfirmed ? std::nullopt : std::optional(stamp);
}

void BoardShapes::letGo()
{
    if (const QString held = std::exchange(m_held, {}); !held.isEmpty()) {
        for (const ShapePtr& shape : onCanvas()) {
            shape->giveUpDrag();
            for (const ShapePtr& member : membersOf(*shape)) // the finger may be on one
                member->giveUpDrag();
        }
        settle(held);
    }
    if (onLetGo)
        onLetGo();
}

void BoardShapes::write(const QString& uniqueName)
{
    m_written = uniqueName;
    settle(uniqueName);
}

bool BoardShapes::liesOnTop(const QString& uniqueName) const
{
    return uniqueName == m_held || uniqueName == m_written;
}

void BoardShapes::settle(const QString& uniqueName)
{
    const ShapePtr shape = uniqueName.isEmpty() ? nullptr : find(uniqueName);
    if (!shape)
        return;
    const double stamp = liesOnTop(uniqueName) ? unconfirmed : m_stamps.value(uniqueName, unconfirmed);
    const int place = placeFor(stamp, uniqueName);
    shape->moveTo(place > m_canvas.indexOf(*shape) ? place - 1 : place);
}

// Above everything older, below the strokes and pointers that are no shapes yet.
int BoardShapes::placeFor(double timeStamp, const QString& itself) const
{
    int place = m_canvas.childCount();
    for (int i = place - 1; i >= 0; --i) {
        const display::Node& child = *m_canvas.children()[size_t(i)];
        const auto stamp = m_stamps.constFind(child.name());
        if (child.isRestless)
            place = i; // everything above it would be painted anew with each of its steps
        if (stamp == m_stamps.cend() || liesOnTop(child.name()) || child.name() == itself)
            continue;
        if (*stamp <= timeStamp)
            return i + 1;
        place = i;
    }
    return place;
}

// Members tell their rank. The group's frame and handles are no members.
int BoardShapes::placeInGroup(const display::Node& group, double index)
{
    int place = 0;
    for (int i = 0; i < group.childCount(); ++i) {
        const auto member = std::dynamic_pointer_cast<ShapesOutterContainer>(group.childAt(i));
        if (member && member->shapeInfo->currentIndex <= index)
            place = i + 1;
    }
    return place;
}

bool isEmptyText(const QString& type, const QString& shapeRatios)
{
    const QString content = ratios::field(shapeRatios, 4).toString();
    if (type == "text"_L1)
        return text::plainText(text::readOrPlain(content)).isEmpty();
    return type == "textLanguage"_L1 && content.section(u"~#~"_s, 0, 0).isEmpty();
}

std::optional<size_t> contentOf(const ShapeRecord& record)
{
    return record.deleted == "false"_L1 ? std::optional(contentHash(record)) : std::nullopt;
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

bool isInGroup(const QString& groupName) { return !groupName.isEmpty() && groupName != "noGroup"_L1; }
