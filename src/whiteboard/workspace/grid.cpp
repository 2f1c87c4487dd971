#include "whiteboard/workspace/grid.h"

#include "drawing/shaperecord.h"
#include "whiteboard/workspace/canvas.h"

using namespace Qt::StringLiterals;

void Grid::createGridOnWorkspace()
{
    const QString name = u"gridSprite"_s;
    if (const display::NodePtr shown = m_canvas.child(name)) {
        m_canvas.remove(*shown);
        return;
    }
    constexpr int step = 5;
    QPainterPath weak, strong; // every tenth line
    const auto add = [&](int count, QPointF from, QPointF to) {
        QPainterPath& path = (count + 1) % 10 == 0 ? strong : weak;
        path.moveTo(from);
        path.lineTo(to);
    };
    const int width = int(m_canvas.size().width()), height = int(m_canvas.size().height());
    for (int i = 0; i * step < width; ++i)
        add(i, QPointF(i * step, 0), QPointF(i * step, height));
    for (int i = 0; i * step < height; ++i)
        add(i, QPointF(0, i * step), QPointF(width, i * step));
    const auto grid = std::make_shared<display::Node>(name);
    grid->takesInput = false;
    grid->draw(display::Figure{weak, display::Line{1, display::colour(0x999999, 0.1)}});
    grid->draw(display::Figure{strong, display::Line{1, display::colour(0x999999, 0.3)}});
    m_canvas.insert(m_canvas.child(u"PresentationPlayer"_s) ? 2 : 1, grid); // it lies on slides and pages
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
