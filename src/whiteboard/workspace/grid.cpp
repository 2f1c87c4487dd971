#include "whiteboard/workspace/grid.h"

#include "drawing/figures.h"
#include "drawing/shaperecord.h"
#include "whiteboard/workspace/canvas.h"

using namespace Qt::StringLiterals;

void Grid::createGridOnWorkspace()
{
    if (isShown()) {
        m_canvas.remove(*m_grid);
        return;
    }
    m_grid = std::make_shared<display::Node>(u"gridSprite"_s);
    m_grid->takesInput = false;
    draw();
    m_canvas.insert(m_canvas.child(u"PresentationPlayer"_s) ? 2 : 1, m_grid); // it lies on slides and pages
}

void Grid::fit()
{
    if (isShown())
        draw();
}

bool Grid::isShown() const { return m_grid && m_grid->parent(); }

void Grid::draw()
{
    m_grid->clearDrawing();
    for (const display::Operation& lines : drawing::boardGrid(m_canvas.size()))
        m_grid->draw(lines);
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
