#include "whiteboard/workspace/remotepointers.h"

#include "drawing/ratios.h"
#include "drawing/shaperecord.h"
#include "whiteboard/shapes/shapecontext.h"
#include "whiteboard/workspace/boardhost.h"

#include <QFontMetricsF>

using namespace Qt::StringLiterals;

namespace {

constexpr QPointF hides(-1, -1);
constexpr QPointF taps(-10, -10);
constexpr qsizetype longestName = 40;

QFont nameFont()
{
    QFont font(u"Liberation Sans"_s);
    font.setPixelSize(12);
    font.setBold(true);
    return font;
}

display::NodePtr nameLabel(const QString& name)
{
    const auto label = std::make_shared<display::Node>(u"tf"_s);
    const QSizeF size = QFontMetricsF(nameFont()).size(Qt::TextSingleLine, name);
    QPainterPath back;
    back.addRoundedRect({{13, 13}, size + QSizeF(4, 2)}, 2, 2);
    label->draw(display::Figure{back, {}, display::colour(0x0E0E0E, 0.6)});
    label->draw(display::Label{name, {{15, 14}, size}, nameFont(), Qt::white});
    return label;
}

} // namespace

void RemotePointers::CallThePointer(const ShapeRecord& record)
{
    const QString name = m_host.nameOf(record.userId).left(longestName);
    const QPointF point = convertToPoint(record.start);
    if (name.isNull() || !isFinite(point))
        return;
    auto& [arrow, shownName] = m_arrows[record.userId];
    if (!arrow) { // shown by the next record
        arrow = std::make_shared<display::Node>(u"sprPointer"_s + record.userId);
        arrow->takesInput = arrow->childrenTakeInput = false;
        arrow->isRestless = true;
        arrow->setVisible(false);
        arrow->setScale(1.2, 1.2);
        arrow->setPosition(point);
        arrow->draw(pointerArrow(record.fillColor));
        m_canvas.add(arrow);
    } else if (point == hides) {
        arrow->setVisible(false);
    } else if (point == taps) {
        showPointerPosition(arrow->position());
    } else {
        if (std::exchange(shownName, name) != name) {
            arrow->removeChildren();
            arrow->add(nameLabel(name));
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
    m_canvas.add(m_rings);
    m_steps = {m_scheduler.after(70ms, [this] { drawRings(30, 3); }),
               m_scheduler.after(100ms, [this] { drawRings(17, 2); }),
               m_scheduler.after(200ms, [this] { drawRings(5, 2); }),
               m_scheduler.after(300ms, [this] { m_rings->clearDrawing(); })};
}

void RemotePointers::drawRings(double inner, double width)
{
    m_rings->clearDrawing();
    QPainterPath dark, light;
    dark.addEllipse(QPointF(), inner, inner);
    light.addEllipse(QPointF(), inner + 2, inner + 2);
    m_rings->draw(display::Figure{dark, display::Line{width, Qt::black}});
    m_rings->draw(display::Figure{light, display::Line{3, Qt::white}});
}

void RemotePointers::clear()
{
    m_arrows.clear();
    m_rings.reset();
    m_steps = {};
}
