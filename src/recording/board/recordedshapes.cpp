/*
 * Keeps the shapes of a tab by name and brings them to the canvas in the order in which they are
 * piled. Records change the elements and note what changed or went; show then either works through
 * those notes or lays everything out anew. An element's order tells which version of it was built,
 * its rank where it lies in the pile. Strokes that still grow keep their recorded points and are
 * lengthened in place. The canvas must already have the ground as its first child and the pointers
 * as its last.
 */
#include "recording/board/recordedshapes.h"

#include "base/numbers.h"
#include "recording/board/textlanguage.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

bool isGroup(const EventRecord& record) { return record.kind() == "group"_L1; }

} // namespace

bool RecordedShapes::isGrowing(const EventRecord& record)
{
    // A stroke grows while its action is "f", its first point, or "m", a further one. With any
    // other action it is drawn from its record as a whole.
    if (!AllShapes::isStroke(record.kind()) || record.has("d"))
        return false;
    const QString action = record.text("a");
    return action == "f"_L1 || action == "m"_L1;
}

QString RecordedShapes::groupOf(const EventRecord& record)
{
    const QString group = record.text("g");
    return group == "n"_L1 ? QString() : group;
}

void RecordedShapes::clear()
{
    m_elements.clear();
    m_places.clear();
    m_changes.clear();
    m_gone.clear();
    m_slide = {};
    // The next show fills the canvas from the elements alone, so the old nodes needn't be listed
    // in m_gone. m_lastOrder runs on, as orders are only compared.
    m_isNew = true;
}

void RecordedShapes::setPaper(const Paper& paper)
{
    if (paper == m_paper)
        return;
    m_paper = paper;
    // Nodes were built for the old paper. Without them build starts afresh, and strokes are
    // converted again from their recorded points.
    for (auto& [name, element] : m_elements)
        element.node.reset();
    m_isNew = true;
}

void RecordedShapes::showSlideShapes(std::optional<int> slide)
{
    m_isNew |= slide != m_slide;
    m_slide = slide;
}

void RecordedShapes::apply(const EventRecord& record)
{
    if (!isGrowing(record)) {
        draw(record);
        return;
    }
    const QPointF point = m_paper.pointOf(record);
    const auto begun = m_elements.find(record.name());
    // A second "f" under the same name is ignored, and so is an "m" whose stroke never began or is
    // already finished.
    if (begun == m_elements.end() && record.text("a") == "f"_L1) {
        put(record, {}, {point});
    } else if (begun != m_elements.end() && !begun->second.stroke.empty() && record.text("a") == "m"_L1) {
        begun->second.stroke.push_back(point);
        // The order stays the same, which is how build knows that it has only to add points.
        changed(begun->second);
    }
}

void RecordedShapes::draw(const EventRecord& record)
{
    const bool isText = record.kind() == "textLanguage"_L1; // which is in no group
    const QString group = isText ? QString() : groupOf(record);
    if (!group.isEmpty()) {
        // Only what lies on the canvas itself takes members: no chain of groups grows long.
        const auto holder = m_elements.find(group);
        // A member whose group isn't there, isn't a group or is itself a member is dropped, and so
        // is a group that names itself.
        if (holder == m_elements.end() || !isGroup(holder->second.record) ||
            !holder->second.group.isEmpty() || group == record.name())
            return;
    }
    if (record.has("d") || (isText && TextLanguage::isBlank(record)))
        remove(record.name());
    else
        put(record, group);
}

void RecordedShapes::put(const EventRecord& record, const QString& group, std::vector<QPointF> stroke)
{
    const QString name = record.name();
    auto found = m_elements.find(name);
    // A group that is moved or turned takes its members along.
    const bool isSameGroup = found != m_elements.end() && isGroup(found->second.record) && isGroup(record) &&
                             found->second.group.isEmpty() && group.isEmpty();
    if (isSameGroup) {
        found->second.record = record;
    } else {
        remove(name);
        found = m_elements.emplace(name, Element{record, std::move(stroke), group, {}}).first;
        if (!group.isEmpty())
            m_elements.at(group).members.push_back(name);
    }
    // Counted up before rankOf, which takes m_lastOrder as the top of the pile.
    found->second.order = ++m_lastOrder;
    found->second.rank = rankOf(record);
    // Placing one by one can only add on top. A shape that belongs further down, and isn't there
    // yet, needs the whole pile laid out.
    m_isNew |= found->second.rank != m_lastOrder && found->second.rank != found->second.placedRank;
    changed(found->second);
}

// Who moves something leaves it where it is in the pile, and what comes back lies there again. Without an
// index nobody knows: then it lies on top, as a stroke does once it is finished.
qint64 RecordedShapes::rankOf(const EventRecord& record)
{
    // No place is remembered for a growing stroke; the finished one gets its own.
    if (isGrowing(record))
        return m_lastOrder;
    const double index = record.number("i", qInf());
    Place& place = m_places.try_emplace(record.name(), Place{index, m_lastOrder}).first->second;
    // A shape with index 3 and rank 10 keeps rank 10 when it comes again with 3 or less; with 5 it
    // goes on top. remove leaves m_places alone, so a shape that comes back finds its rank.
    if (index > place.index || !record.has("i"))
        place.rank = m_lastOrder;
    place.index = index;
    return place.rank;
}

void RecordedShapes::remove(const QString& name)
{
    const auto found = m_elements.find(name);
    if (found == m_elements.end())
        return;
    // put only ever adds to this list, so it may hold a name twice, or one that has since left the
    // group. Hence each is looked up and its group compared.
    for (const QString& member : std::exchange(found->second.members, {})) {
        if (const auto held = m_elements.find(member); held != m_elements.end() && held->second.group == name)
            forget(held);
    }
    forget(found);
}

void RecordedShapes::forget(Elements::iterator element)
{
    // The node may still be on the canvas, and show takes it off. An element that was never built
    // has none.
    if (element->second.node)
        m_gone.push_back(std::move(element->second.node));
    m_elements.erase(element);
}

void RecordedShapes::changed(const Element& element)
{
    // Name and order are noted, not the element itself, which may be gone or replaced by the time
    // of show. Before a new layout no notes are needed.
    if (!m_isNew)
        m_changes.push_back({element.record.name(), element.order});
}

void RecordedShapes::show()
{
    constexpr size_t few = 200; // one by one these are faster than all anew
    if (m_isNew || m_changes.size() + m_gone.size() > few) {
        layOutAnew();
    } else {
        // What has gone is taken off first, before new nodes are put in.
        for (const display::NodePtr& node : m_gone) {
            if (node->parent())
                node->parent()->remove(*node);
        }
        for (const Change& change : m_changes) {
            const auto found = m_elements.find(change.name);
            // An older note about a shape that was replaced doesn't match its order any more; the
            // newer note places it. Several notes for one growing stroke do no harm, as the first
            // adds all the points.
            if (found != m_elements.end() && found->second.order == change.order && isOnSlide(change.name))
                place(found->second);
        }
    }
    m_changes.clear();
    m_gone.clear();
    m_isNew = false;
}

void RecordedShapes::place(Element& element)
{
    const display::NodePtr node = build(element);
    // At an unchanged rank the node lies where it should, and building it was enough.
    if (std::exchange(element.placedRank, element.rank) == element.rank)
        return;
    if (node->parent())
        node->parent()->remove(*node);
    // Beneath the pointers, which stay last: with ground, one shape and pointers there are 3
    // children, and the new node goes in at 2.
    if (element.group.isEmpty())
        m_canvas.insert(m_canvas.childCount() - 1, node);
    else
        build(m_elements.at(element.group))->add(node);
}

void RecordedShapes::layOutAnew()
{
    std::vector<Element*> elements;
    for (auto& [name, element] : m_elements) {
        if (isOnSlide(name))
            elements.push_back(&element);
    }
    // Members are sorted along with the rest, so they come to their groups in the right order,
    // too.
    std::sort(elements.begin(), elements.end(),
              [](const Element* a, const Element* b) { return a->rank < b->rank; });
    std::vector<display::NodePtr> onCanvas{m_canvas.childAt(0)};
    std::unordered_map<display::NodePtr, std::vector<display::NodePtr>> onGroups;
    for (Element* element : elements) {
        element->placedRank = element->rank;
        const display::NodePtr& node = build(*element);
        // An entry with no members makes setChildren below empty the group.
        if (isGroup(element->record))
            onGroups[node]; // it may have lost its last member
        // The group may come later in the pile, so it is built here if need be; if it is built
        // already, the same node comes back.
        if (element->group.isEmpty())
            onCanvas.push_back(node);
        else
            onGroups[build(m_elements.at(element->group))].push_back(node);
    }
    for (auto& [group, members] : onGroups)
        group->setChildren(std::move(members));
    // Fetched before setChildren replaces the children from which it is read.
    onCanvas.push_back(m_canvas.childAt(m_canvas.childCount() - 1));
    m_canvas.setChildren(std::move(onCanvas));
}

const display::NodePtr& RecordedShapes::build(Element& element)
{
    // The record is the one that was built, so at most a stroke has grown since.
    if (element.node && element.builtOrder == element.order) {
        lengthen(element);
        return element.node;
    }
    element.builtOrder = element.order;
    const EventRecord& record = element.record;
    if (record.kind() == "textLanguage"_L1) {
        const auto text = std::make_shared<TextLanguage>(m_paper, m_texts);
        text->PrepareShape(record);
        element.node = text;
        return element.node;
    }
    // A group keeps its node, on which its members lie.
    const auto shape = element.node ? std::static_pointer_cast<AllShapes>(element.node)
                                    : std::make_shared<AllShapes>(m_paper, m_pictures, m_texts);
    element.node = shape;
    if (element.stroke.empty()) {
        shape->createShapePoints(record);
    } else {
        std::vector<QPointF> points;
        for (const QPointF& point : element.stroke)
            points.push_back(m_paper.toPaper(point));
        shape->beginStroke(record, std::move(points));
    }
    return element.node;
}

void RecordedShapes::lengthen(Element& element)
{
    if (element.stroke.empty())
        return;
    // Relies on the ink being the first thing that beginStroke draws. Its number of points tells
    // how far it got: with 5 drawn and 8 kept, those at 5, 6 and 7 are added.
    const auto& ink = std::get<display::Ink>(element.node->drawing().front());
    for (size_t i = ink.points.size(); i < element.stroke.size(); ++i)
        element.node->lineTo(m_paper.toPaper(element.stroke[i]));
}

// The third part of a name tells the slide to which a shape belongs. Without one it shows on all of them.
bool RecordedShapes::isOnSlide(const QString& name) const
{
    // On slide 3 "a_b_3" shows and "a_b_4" doesn't, while "a_b" shows on any slide. When no slide
    // is set, all shapes show.
    return !m_slide || name.count(u'_') != 2 || readInt(name.section(u'_', 2)) == *m_slide;
}

} // namespace recording
