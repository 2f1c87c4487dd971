#include "whiteboard/workspace/canvas.h"

using namespace Qt::StringLiterals;

Canvas::Canvas(BoardHost& host, Scheduler& scheduler, BoardView& view)
    : Node(u"workspace"_s), m_host(host), m_scheduler(scheduler), m_view(view),
      m_context(std::make_shared<ShapeContext>(scheduler)),
      m_background(std::make_shared<display::Node>(u"bkRect"_s))
{
    m_context->HasWrittingControl = [&host] { return host.HasWrittingControl(); };
    m_context->visiblePart = [this] {
        const QRectF seen(m_view.scrollPosition, m_view.size);
        return transform().inverted().mapRect(seen).intersected({{}, m_size});
    };
    drawBackground();
    add(m_background);
}

void Canvas::resize(QSizeF size)
{
    m_size = size;
    drawBackground();
}

void Canvas::setBackgroundColor(double colour)
{
    m_backgroundColor = colour;
    drawBackground();
}

void Canvas::drawBackground()
{
    QPainterPath canvas;
    canvas.addRect({QPointF(), m_size});
    m_background->clearDrawing();
    m_background->draw(display::Figure{canvas, {}, display::colour(m_backgroundColor)});
}

void Canvas::removeContent()
{
    setChildren({m_background});
    currentSlideNumber = 0;
}

QString Canvas::takeUniqueName()
{
    const QString name = newUniqueName();
    ++uniqueNameIncrementer;
    return name;
}

QString Canvas::takeMemberName() { return m_host.userId() + u'_' + QString::number(uniqueNameIncrementer++); }

QString Canvas::newUniqueName() const
{
    const QString name = m_host.userId() + u'_' + QString::number(uniqueNameIncrementer);
    return showsSlides() ? name + u'_' + QString::number(currentSlideNumber) : name;
}
