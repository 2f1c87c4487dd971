#include "whiteboard/window/presentationtab.h"

PresentationTab::PresentationTab(WorkSpace& canvas, BoardView& view, Player player)
    : m_canvas(canvas), m_view(view), m_player(std::move(player))
{
    m_player->on<slides::ResizeSlide>(m_life, [this] { fillBoard(); });
    m_player->on<slides::SlideChange>(m_life, [this] {
        const auto [slide, frame, count, animation] = m_player->position();
        m_canvas.slides().slideChangeToFso({slide, frame, count, animation});
    });
}

PresentationTab::~PresentationTab()
{
    m_player->pptPlayerClear();
    m_canvas.remove(*m_player->picture());
}

void PresentationTab::putOnCanvas()
{
    m_canvas.insert(1, m_player->picture());
    place();
}

void PresentationTab::fit() { m_player->resizeSlide(m_view.size); }

void PresentationTab::follow(const SlideChanges::Position& position)
{
    const auto [slide, frame, count, animation] = position;
    m_player->showSlide({slide, frame, count, animation});
}

// What was chosen on a line that was dead already reached nobody, and the class has stayed where it was.
void PresentationTab::followCanvas()
{
    if (m_player->position().slide != m_canvas.currentSlideNumber)
        m_player->showSlide({.slide = m_canvas.currentSlideNumber});
}

// The board takes the size of a new slide only when no hand is on it. Until then the slide takes that of the
// board: whatever lies there, and the ink that is just being drawn, has its place as a part of both.
void PresentationTab::fillBoard()
{
    const QSizeF board = m_canvas.size(), slide = m_player->slideSize();
    m_player->picture()->setScale(board.width() / slide.width(), board.height() / slide.height());
}

void PresentationTab::place()
{
    const QSizeF slide = m_player->slideSize(), shown = slide * m_player->scale();
    if (slide != m_canvas.size())
        m_canvas.resize(slide);
    fillBoard();
    m_canvas.zoomTo(m_player->scale());
    m_canvas.setPosition({std::max(0.0, (m_view.size.width() - shown.width()) / 2),
                          std::max(0.0, (m_view.size.height() - shown.height()) / 2)});
    m_view.resizeContent(shown);
}
