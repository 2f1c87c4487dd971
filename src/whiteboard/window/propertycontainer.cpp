#include "whiteboard/window/propertycontainer.h"

#include "display/operations.h"

#include <algorithm>
#include <array>

using namespace Qt::StringLiterals;

namespace {

constexpr std::array defaultColours = {0x000000, 0x2156AC, 0x639124, 0x9595EE, 0xC1D6CC, 0xDBCF61, 0x53134C,
                                       0x9D673D, 0x748F71, 0x6BA6D5, 0xBDAB4A, 0x99CC00, 0x5D0513, 0xC25398,
                                       0xFF6600, 0x999999, 0xFF0000, 0xFFFF00, 0x36CB00, 0xFFFFFF};
constexpr int defaultSize = 2;

} // namespace

void PropertyContainer::showFor(const QString& shapeType)
{
    const bool isPicture = shapeType == "content"_L1 || shapeType.contains("Smiley"_L1);
    const bool isLine = shapeType == "freehand"_L1 || shapeType == "line"_L1;
    const bool isGraph = shapeType == "graph"_L1;
    ShowTextStyle = shapeType == "text"_L1;
    ShowFillColor = !isPicture && !isLine && !isGraph;
    ShowLineSize = !isPicture && !isGraph;
    ShowLineColor = !isPicture;
    refresh();
}

void PropertyContainer::setDefaultIndex(int index)
{
    const int colour = defaultColours[size_t(std::clamp(index, 0, int(defaultColours.size()) - 1))];
    m_defaultColour = m_scheduler.nextFrame([this, colour] {
        LineColor = colour;
        LineSize = defaultSize;
        refresh();
        raise<LineColorChange>();
    });
}

QColor PropertyContainer::lineColor() const { return display::colour(LineColor); }
QColor PropertyContainer::fillColor() const { return display::colour(FillColor); }

void PropertyContainer::tapFillColor(QPointF corner)
{
    if (!EnableFillColor)
        return;
    propertyName = u"FillColor"_s;
    globalPointForColorComponent = corner;
    raise<ShowFillColors>();
}

void PropertyContainer::tapLineColor(QPointF corner)
{
    if (!EnableLineColor)
        return;
    propertyName = u"LineColor"_s;
    globalPointForColorComponent = corner;
    raise<ShowLineColors>();
}

void PropertyContainer::changeLineSize(int size)
{
    LineSize = std::clamp(size, Minimum, Maximum);
    refresh();
    raise<NumericStepTextChange>();
}

void PropertyContainer::tapBold()
{
    IsBold = !IsBold;
    refresh();
    raise<ChangeWeight>();
}

void PropertyContainer::tapItalic()
{
    IsItalic = !IsItalic;
    refresh();
    raise<ChangeItalic>();
}

void PropertyContainer::tapUnderLine()
{
    IsUnderLine = !IsUnderLine;
    refresh();
    raise<ChangeUnderLine>();
}

void PropertyContainer::tapHighlight()
{
    IsHighlighted = !IsHighlighted;
    refresh();
    raise<HighlightText>();
}

void PropertyContainer::shiftBaseLine(int shift)
{
    BaseLineShift = BaseLineShift == shift ? 1 : shift;
    refresh();
    raise<ChangeBaseLine>();
}
