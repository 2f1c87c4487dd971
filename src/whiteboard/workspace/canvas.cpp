#include "whiteboard/workspace/canvas.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Four for each second since the day before the class, when somebody may have prepared it.
quint32 beyondOlderNames(std::chrono::milliseconds classTime)
{
    const auto sinceDayBefore = std::clamp<std::chrono::milliseconds>(classTime + 24h, 0h, 24h * 365);
    return quint32(sinceDayBefore / 250ms);
}

} // namespace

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

void Canvas::setReach(const QRectF& reach)
{
    m_reach = reach;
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
    canvas.addRect(QRectF({}, m_size) | m_reach);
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
    return takeName(showsSlides() ? u'_' + QString::number(currentSlideNumber) : QString());
}

QString Canvas::takeMemberName() { return takeName({}); }

// The counter begins anew with the program, and which names this user gave before is told by records that
// may still be on their way. Until they are here he begins higher than his hand can have counted.
QString Canvas::takeName(const QString& slide)
{
    if (isLoading)
        uniqueNameIncrementer = std::max(uniqueNameIncrementer, beyondOlderNames(m_host.classTimeAtJoin()));
    QString name;
    do
        name = m_host.userId() + u'_' + QString::number(uniqueNameIncrementer++) + slide;
    while (isTaken(name));
    return name;
}
