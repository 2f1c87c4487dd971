#include "whiteboard/workspace/slidechanges.h"

#include "base/numbers.h"
#include "drawing/shaperecord.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/recordsender.h"

using namespace Qt::StringLiterals;

namespace {

// Of the place in a presentation, as it travels. Older clients tell it also when they switch its sound.
enum Field { Slide, Frame, Count, Animation };

// Unfinished strokes have names of their own around that of the shape that they will be.
std::optional<QString> shapeNameOf(const display::Node& node)
{
    const QString stroke = u"dummyFreehand_"_s;
    if (node.name().startsWith(stroke))
        return node.name().mid(stroke.size());
    const bool isShape = !node.name().isEmpty() && node.name()[0].isDigit();
    return isShape ? std::optional(node.name()) : std::nullopt;
}

} // namespace

bool SlideChanges::isOnSlide(const QString& uniqueName) const
{
    if (!m_canvas.showsSlides())
        return true;
    const auto brought = m_brought.constFind(uniqueName);
    const int slide = brought == m_brought.cend() ? readInt(uniqueName.section(u'_', 2, 2)) : *brought;
    return slide == m_canvas.currentSlideNumber;
}

void SlideChanges::slideChangeToFso(const Position& position)
{
    go(position);
    ShapeRecord record;
    record.userId = m_canvas.host().userId();
    record.parentId = m_canvas.view().name;
    record.index = quint32(m_canvas.childCount());
    record.type = record.uniqueName = u"slideChange"_s;
    record.start = record.end = u"0:0"_s;
    const auto [slide, frame, count, animation] = position;
    record.shapeRatios = u"%1:%2:%3:%4:0:"_s.arg(slide).arg(frame).arg(count).arg(animation); // without sound
    record.lineSize = m_canvas.ShapeLineSize;
    record.lineColor = m_canvas.ShapeLineColor;
    record.fillColor = m_canvas.ShapeFillColor;
    m_sender.createShapeFso(u"slideChangeToFso"_s, record);
}

void SlideChanges::changePptSlide(const ShapeRecord& record)
{
    const QStringList fields = record.shapeRatios.split(u':');
    const auto number = [&](Field field) { return readInt(fields.value(field)); };
    go({number(Slide), number(Frame), number(Count), number(Animation)});
}

void SlideChanges::go(const Position& position)
{
    if (position.slide != m_canvas.currentSlideNumber) {
        onLeave();
        m_canvas.currentSlideNumber = position.slide;
        for (const display::NodePtr& child : m_canvas.children()) {
            if (const auto name = shapeNameOf(*child))
                child->setVisible(isOnSlide(*name));
        }
    }
    if (onSlide)
        onSlide(position);
}
