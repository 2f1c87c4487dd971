#include "whiteboard/workspace/boardshapes.h"

#include "base/numbers.h"
#include "drawing/ratios.h"
#include "whiteboard/shapes/shapegroup.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double unconfirmed = std::numeric_limits<double>::infinity();

// What the others have emptied is no box any more; while this user writes it may be empty.
bool isEmptyTextBox(const ShapeRecord& record)
{
    return record.type == "textLanguage"_L1 &&
           ratios::field(record.shapeRatios, 4).toString().section(u"~#~"_s, 0, 0).isEmpty();
}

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

ShapePtr BoardShapes::replace(const ShapeRecord& record, size_t content, std::optional<double> timeStamp)
{
    // It may leave its group or join one with this record.
    const ShapePtr old = find(record.uniqueName, m_known.value(record.uniqueName).groupName);
    const int oldPlace = old && old->parent() == &m_canvas ? m_canvas.indexOf(*old) : -1;
    const double oldStamp = old ? m_known.value(record.uniqueName).timeStamp : unconfirmed;
    if (old)
        remove(old);

    const QPointF start = convertToPoint(record.start);
    const QPointF end = convertToPoint(record.end);
    const bool hasBox = isFinite(start) && (isFinite(end) || record.type == "content"_L1);
    if (record.deleted != "false"_L1 || !hasBox || (m_context->addingFromFso && isEmptyTextBox(record)))
        return nullptr;
    const ShapePtr shape = createShape(record.type, m_context);
    if (!shape)
        return nullptr;

    const bool isMember = isInGroup(record.groupName);
    const auto group = isMember ? std::dynamic_pointer_cast<ShapeGroup>(find(record.groupName)) : nullptr;
    if (isMember && !group)
        return nullptr;

    const double stamp = timeStamp.value_or(oldStamp);
    m_known.insert(record.uniqueName, {stamp, content, record.groupName});
    shape->setName(record.uniqueName);
    double index = record.index;
    if (group) {
        group->insert(placeInGroup(*group, index), shape);
    } else {
        index = std::min(record.index, quint32(m_canvas.childCount()));
        const bool wasHeld = m_held == record.uniqueName;
        if (wasHeld)
            m_held.clear(); // the finger is on a shape that lies here no more
        const bool staysThere = oldPlace >= 0 && stamp == oldStamp && !wasHeld;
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
        const Known known = earlier.value(record.uniqueName);
        replace(record, known.content, known.timeStamp);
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
    m_held.clear();
}

BoardShapes::Pile BoardShapes::takeUp()
{
    Pile pile{{}, std::exchange(m_known, {})};
    for (const ShapePtr& shape : onCanvas())
        pile.shapes.push_back(shape);
    clear();
    return pile;
}

void BoardShapes::layBack(Pile pile)
{
    m_known = std::move(pile.known);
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
    const auto known = m_known.find(uniqueName);
    if (known == m_known.end() || known->timeStamp == timeStamp)
        return;
    known->timeStamp = timeStamp;
    if (uniqueName != m_held)
        settle(uniqueName);
}

std::optional<double> BoardShapes::timeStampOf(const QString& uniqueName) const
{
    const double stamp = m_known.value(uniqueName, {unconfirmed}).timeStamp;
    return stamp == unconfirmed ? std::nullopt : std::optional(stamp);
}

void BoardShapes::letGo()
{
    if (const QString held = std::exchange(m_held, {}); !held.isEmpty())
        settle(held);
}

void BoardShapes::settle(const QString& uniqueName)
{
    const ShapePtr shape = find(uniqueName);
    if (!shape)
        return;
    const int place = placeFor(m_known.value(uniqueName).timeStamp, uniqueName);
    shape->moveTo(place > m_canvas.indexOf(*shape) ? place - 1 : place);
}

// Above everything older, below the strokes and pointers that are no shapes yet.
int BoardShapes::placeFor(double timeStamp, const QString& itself) const
{
    int place = m_canvas.childCount();
    for (int i = place - 1; i >= 0; --i) {
        const display::Node& child = *m_canvas.children()[size_t(i)];
        const auto known = m_known.constFind(child.name());
        if (child.isRestless)
            place = i; // everything above it would be painted anew with each of its steps
        if (known == m_known.cend() || child.name() == m_held || child.name() == itself)
            continue;
        if (known->timeStamp <= timeStamp)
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
