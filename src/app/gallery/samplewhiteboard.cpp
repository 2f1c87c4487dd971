#include "app/gallery/samplewhiteboard.h"

#include "display/input.h"
#include "practice/board/sampler.h"
#include "shell/texts.h"

#include <cmath>

using namespace Qt::StringLiterals;

SampleWhiteboard::SampleWhiteboard()
    : m_window(std::make_unique<practice::MemoryUser>(m_class, u"1"_s),
               {.scheduler = m_class.time,
                .frame = m_frame,
                .textOf = [](const QString& key) { return Texts::bundle().text(key); },
                .tell = [](const QString&) {},
                .askToDelete = [](const QString&) {},
                .takeKeyboard = [] {}})
{
    m_frame.loaderVisible = false;
    m_frame.topBarHeight = 40;
    m_window.InitializeTabBar();
    m_class.time.settle();
}

void SampleWhiteboard::everyKind()
{
    m_class.write(practice::sampler(m_class.storage, 0, {}));
    m_window.disconnectFso();
    m_window.InitializeTabBar();
    m_class.time.settle();
}

void SampleWhiteboard::lesson()
{
    std::vector<QPointF> curve;
    for (int x = 0; x <= 360; x += 6)
        curve.emplace_back(160 + x, 300 - 110 * std::sin(x / 57.3));
    draw({{140, 300}, {340, 300}, {560, 300}}, 0, 3);
    draw({{160, 450}, {160, 300}, {160, 140}}, 0, 3);
    draw(curve, 0x0000FF, 6);
    draw({{250, 190}, {245, 150}, {290, 130}, {300, 170}, {260, 190}}, 0xFF0000, 4);
    m_window.tools()->toolChange(u"freehand"_s);
    m_class.time.settle();
}

void SampleWhiteboard::addTabs()
{
    practice::MemoryUser other(m_class, u"2"_s);
    WhiteboardSwitch tabs(other, m_class.time, [](const QString& key) { return Texts::bundle().text(key); });
    tabs.InitializeTabBar();
    m_class.time.settle();
    tabs.createTabWithFso(u"Exercises"_s, u".pdf"_s);
    tabs.createTabWithFso(u"Homework for Monday"_s);
    tabs.selectTab(0);
    m_class.time.settle();
}

void SampleWhiteboard::draw(const std::vector<QPointF>& points, int colour, int size)
{
    WorkSpace& canvas = m_window.board()->workspace();
    canvas.shapeContext().ShapeToDraw = u"freehand"_s;
    canvas.toolChange();
    canvas.ShapeLineColor = colour;
    canvas.ShapeLineSize = quint32(size);
    display::PointerDispatcher finger(canvas.shared_from_this());
    finger.press(points.front(), true);
    for (const QPointF point : points)
        finger.move(point, true);
    finger.release(points.back(), true);
}
