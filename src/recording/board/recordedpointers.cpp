/*
 * Keeps an arrow for each user and the latest tap, and draws them on a layer of their own. Records
 * change only the kept state; show then makes the nodes, sorts them when the order has changed and
 * draws the rings for the given time. Places stay as recorded until they are shown, so they follow
 * a paper that changes its size.
 */
#include "recording/board/recordedpointers.h"

#include "base/writing.h"
#include "drawing/pointers.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

// What a record doesn't tell is nowhere.
bool isAt(const EventRecord& record, const char* x, const char* y, double value)
{
    // Infinity stands in for a missing number and equals none of the marks asked for, so a record
    // without coordinates neither hides nor taps by them.
    return record.number(x, qInf()) == value && record.number(y, qInf()) == value;
}

bool hides(const EventRecord& record)
{
    return isAt(record, "sx", "sy", -1) || isAt(record, "nsx", "nsy", 0);
}

bool taps(const EventRecord& record)
{
    return isAt(record, "sx", "sy", -10) || isAt(record, "nsx", "nsy", -10) || record.has("clk");
}

void draw(display::Node& node, const drawing::Operations& operations)
{
    for (const display::Operation& operation : operations)
        node.draw(operation);
}

} // namespace

RecordedPointers::RecordedPointers()
{
    m_layer->isRestless = true;
    clear();
}

void RecordedPointers::clear()
{
    m_pointers.clear();
    m_tap.reset();
    m_rings->clearDrawing();
    m_layer->setChildren({m_rings});
}

std::optional<QPointF> RecordedPointers::handlePointer(const EventRecord& record, const Paper& paper)
{
    const QPointF place = paper.pointOf(record);
    const auto [found, isNew] = m_pointers.try_emplace(record.name());
    Pointer& pointer = found->second;
    if (isNew) { // its next record shows it
        pointer.place = place;
        pointer.colour = record.number("fc", 0x999999);
        // The new pointer has no node on the layer yet, so the layer must be filled again.
        m_isReordered = true;
    } else if (hides(record)) {
        pointer.isShown = false;
    } else if (taps(record)) {
        // The ring goes where the pointer was last, as the record's own coordinates may be just
        // the mark -10. A later tap replaces this one.
        m_tap = {pointer.place, record.time()};
    } else {
        pointer.place = place;
        pointer.name = readName(record.has("un") ? record.text("un") : u"Guest "_s + record.name());
        pointer.isShown = true;
        // Whoever moved last is on top already and needs no sorting. The test for 0 is for the
        // very first move, when m_lastOrder is 0 as well.
        if (pointer.order != m_lastOrder || pointer.order == 0) {
            pointer.order = ++m_lastOrder;
            m_isReordered = true;
        }
        return place;
    }
    return {};
}

void RecordedPointers::show(Time now, const Paper& paper)
{
    // Must come before the sorting below, which hands on the nodes that are made here.
    for (auto& [user, pointer] : m_pointers)
        showPointer(pointer, paper);
    if (std::exchange(m_isReordered, false)) {
        std::vector<const Pointer*> pointers;
        for (const auto& [user, pointer] : m_pointers)
            pointers.push_back(&pointer);
        std::sort(pointers.begin(), pointers.end(),
                  [](const Pointer* a, const Pointer* b) { return a->order < b->order; });
        std::vector<display::NodePtr> nodes;
        for (const Pointer* pointer : pointers)
            nodes.push_back(pointer->node);
        // Last, so that the rings lie above the arrows.
        nodes.push_back(m_rings);
        m_layer->setChildren(std::move(nodes));
    }
    showPointerPosition(now, paper);
}

void RecordedPointers::showPointer(Pointer& pointer, const Paper& paper)
{
    if (!pointer.node) {
        pointer.node = std::make_shared<display::Node>(u"sprPointer"_s);
        pointer.node->setScale(drawing::pointerScale, drawing::pointerScale);
    }
    // The arrow and its label are drawn again only for a new name. A user whose name equals the
    // node's first one is caught by the empty drawing.
    if (pointer.isShown && (pointer.node->name() != pointer.name || pointer.node->drawing().empty())) {
        pointer.node->setName(pointer.name);
        pointer.node->clearDrawing();
        pointer.node->draw(drawing::pointerArrow(pointer.colour));
        draw(*pointer.node, drawing::pointerName(pointer.name));
    }
    pointer.node->setPosition(paper.toPaper(pointer.place));
    pointer.node->setVisible(pointer.isShown);
}

void RecordedPointers::showPointerPosition(Time now, const Paper& paper)
{
    // The rings depend on the time since the tap alone, so a moment that stands still gives the
    // same ones and nothing is redrawn.
    const drawing::Operations rings = m_tap ? drawing::tapRings(now - m_tap->time) : drawing::Operations();
    if (rings == m_rings->drawing())
        return;
    m_rings->clearDrawing();
    draw(*m_rings, rings);
    if (m_tap)
        m_rings->setPosition(paper.toPaper(m_tap->place));
}

} // namespace recording
