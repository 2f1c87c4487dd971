#include "whiteboard/workspace/remotepointers.h"

#include "drawing/pointers.h"
#include "drawing/ratios.h"
#include "drawing/shaperecord.h"
#include "whiteboard/workspace/boardhost.h"

using namespace Qt::StringLiterals;

namespace {

constexpr QPointF hides(-1, -1);
constexpr QPointF taps(-10, -10);

} // namespace

void RemotePointers::CallThePointer(const ShapeRecord& record)
{
    const QString name = m_host.nameOf(record.userId);
    const QPointF point = convertToPoint(record.start);
    if (name.isNull() || !isFinite(point))
        return;
    auto& [arrow, shownName] = m_arrows[record.userId];
    if (!arrow) { // shown by the next record
        arrow = std::make_shared<display::Node>(u"sprPointer"_s + record.userId);
        arrow->takesInput = arrow->childrenTakeInput = false;
        arrow->isRestless = true;
        arrow->setVisible(false);
        scale(*arrow, drawing::pointerScale);
        arrow->setPosition(point);
        arrow->draw(drawing::pointerArrow(record.fillColor));
        m_canvas.add(arrow);
    } else if (point == hides) {
        arrow->setVisible(false);
    } else if (point == taps) {
        showPointerPosition(arrow->position());
    } else {
        if (std::exchange(shownName, name) != name) {
            arrow->removeChildren();
            const auto label = std::make_shared<display::Node>(u"tf"_s);
            for (const display::Operation& operation : drawing::pointerName(name))
                label->draw(operation);
            arrow->add(label);
        }
        arrow->setPosition(point);
        arrow->setVisible(true);
        arrow->moveTo(m_canvas.childCount() - 1);
    }
}

// Two rings that close in on the point.
void RemotePointers::showPointerPosition(QPointF point)
{
    if (m_rings && m_rings->parent())
        m_canvas.remove(*m_rings);
    m_rings = std::make_shared<display::Node>(u"sprPointerClick"_s);
    m_rings->takesInput = false;
    m_rings->isRestless = true;
    m_rings->setPosition(point);
    scale(*m_rings, 1);
    m_canvas.add(m_rings);
    for (size_t i = 0; i < m_steps.size(); ++i) {
        const auto since = drawing::tapSteps[i];
        m_steps[i] = m_scheduler.after(since, [this, since] {
            m_rings->clearDrawing();
            for (const display::Operation& ring : drawing::tapRings(since))
                m_rings->draw(ring);
        });
    }
}

void RemotePointers::keepTheirSize()
{
    for (const Arrow& arrow : std::as_const(m_arrows)) {
        if (arrow.node)
            scale(*arrow.node, drawing::pointerScale);
    }
    if (m_rings)
        scale(*m_rings, 1);
}

void RemotePointers::scale(display::Node& node, double size) const
{
    const QPointF canvas = m_canvas.scale();
    node.setScale(size / canvas.x(), size / canvas.y());
}

void RemotePointers::left(const QString& userId)
{
    const Arrow gone = m_arrows.take(userId);
    if (gone.node && gone.node->parent())
        gone.node->parent()->remove(*gone.node);
}

void RemotePointers::clear()
{
    m_arrows.clear();
    m_rings.reset();
    m_steps = {};
}
