#include "whiteboard/workspace/grid.h"

#include "drawing/figures.h"
#include "drawing/shaperecord.h"
#include "whiteboard/workspace/canvas.h"

using namespace Qt::StringLiterals;

namespace {

const QString name = u"gridSprite"_s;

} // namespace

void Grid::createGridOnWorkspace()
{
    if (const display::NodePtr shown = m_canvas.child(name)) {
        m_canvas.remove(*shown);
        return;
    }
    const auto grid = std::make_shared<display::Node>(name);
    grid->takesInput = false;
    drawOn(*grid);
    m_canvas.insert(m_canvas.child(u"PresentationPlayer"_s) ? 2 : 1, grid); // it lies on slides and pages
}

void Grid::fit()
{
    if (const display::NodePtr shown = m_canvas.child(name))
        drawOn(*shown);
}

void Grid::drawOn(display::Node& grid) const
{
    grid.clearDrawing();
    for (const display::Operation& lines : drawing::boardGrid(m_canvas.size()))
        grid.draw(lines);
}

// A grid over a document waits until the pages have come.
void Grid::recognizeGrid(const ShapeRecord& record)
{
    if (!m_canvas.isLoading)
        createGridOnWorkspace();
    else if (record.deleted != "true"_L1 && m_canvas.ContentType == "wb"_L1)
        createGridOnWorkspace();
    else if (record.deleted != "true"_L1)
        m_showLater = m_canvas.scheduler().after(1500ms, [this] { createGridOnWorkspace(); });
}
