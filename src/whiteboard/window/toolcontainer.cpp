#include "whiteboard/window/toolcontainer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int thinnest = 2, thickest = 30;
constexpr int colours[] = {0xFF0000, 0x00FF00, 0x0000FF, 0xFFFF00, 0x00FFFF,
                           0xFF00FF, 0xC0C0C0, 0xFF9900, 0x000000};

} // namespace

ToolContainer::ToolContainer(ShapeContext& context) : m_context(context) { updateCursor(); }

void ToolContainer::toolChange(const QString& tool)
{
    m_context.ShapeToDraw = tool;
    m_paletteOpen = false;
    updateCursor();
    raise<SelectedToolEvent>();
    emit changed();
}

void ToolContainer::writing_changeHandler(bool mayWrite)
{
    m_mayWrite = mayWrite;
    closePopUps();
    if (mayWrite)
        emit changed();
    else
        toolChange(u"select"_s);
}

void ToolContainer::setBlocked(bool blocked)
{
    m_isBlocked = blocked;
    emit changed();
}

bool ToolContainer::marksWithTaps() const
{
    return isEnabled() && tool() != "select"_L1 && tool() != "handstop"_L1;
}

QList<QColor> ToolContainer::palette() const
{
    QList<QColor> swatches;
    for (const int colour : colours)
        swatches.append(display::colour(colour));
    return swatches;
}

void ToolContainer::openPalette()
{
    m_paletteOpen = isPen() && !m_paletteOpen;
    emit changed();
}

void ToolContainer::pickColor(int index)
{
    m_lineColor = colours[std::clamp(index, 0, int(std::size(colours)) - 1)];
    m_paletteOpen = false;
    updateCursor();
    raise<FreehandColorEvent>();
    emit changed();
}

void ToolContainer::closePopUps()
{
    if (!m_paletteOpen && !m_widthShown)
        return;
    m_paletteOpen = m_widthShown = false;
    emit changed();
}

int ToolContainer::tipSize() const
{
    if (m_lineSize <= 8)
        return 8;
    return m_lineSize >= 22 ? 22 : m_lineSize - 2;
}

int ToolContainer::thinnestLine() { return thinnest; }
int ToolContainer::thickestLine() { return thickest; }

void ToolContainer::pressWidth(int y)
{
    m_lastY = y;
    m_isSliding = false;
    m_wasWidthShown = m_widthShown;
    m_widthShown = isPen();
    emit changed();
}

void ToolContainer::dragWidth(int y)
{
    constexpr int waver = 4; // of a finger that taps
    if (!m_widthShown || y == m_lastY || (!m_isSliding && std::abs(y - m_lastY) < waver))
        return;
    m_isSliding = true;
    m_lineSize = std::clamp(m_lineSize + (y < m_lastY ? 1 : -1), thinnest, thickest);
    m_lastY = y;
    updateCursor();
    emit changed();
}

void ToolContainer::releaseWidth()
{
    if (!m_widthShown)
        return;
    m_widthShown = !m_isSliding && !m_wasWidthShown;
    if (std::exchange(m_isSliding, false))
        raise<FreehandLineSize>();
    emit changed();
}

void ToolContainer::setWidth(int width)
{
    m_lineSize = std::clamp(width, thinnest, thickest);
    updateCursor();
    raise<FreehandLineSize>();
    emit changed();
}

void ToolContainer::updateCursor()
{
    m_context.cursors.cursorName = tool();
    m_context.cursors.toolLineColor = m_context.cursors.toolFillColor = m_lineColor;
    m_context.cursors.toolLineSize = m_lineSize;
}
