/*
 * Brings a real whiteboard window to life on an in-memory class with a simulated clock. Content
 * reaches it in several ways: strokes are drawn through pointer events on its canvas, texts are
 * written into the class as another user's shapes, and files come through the practice room.
 * Because work is scheduled on the class's clock, the methods settle or advance it before they go
 * on or return.
 */
#include "app/gallery/samplewhiteboard.h"

#include "base/schedulerworker.h"
#include "display/input.h"
#include "drawing/ratios.h"
#include "practice/board/sampler.h"
#include "shell/texts.h"

#include <cmath>

using namespace Qt::StringLiterals;

static const ContentHosts plain{{}, u"http://"_s};

// The window's user has id 1. It is built from m_class and m_room, which are therefore declared
// before it.
SampleWhiteboard::SampleWhiteboard()
    : m_window(std::make_unique<practice::MemoryUser>(m_class, u"1"_s),
               {.scheduler = m_class.time,
                .textOf = [](const QString& key) { return Texts::bundle().text(key); },
                .tell = [](const QString&) {},
                .askToDelete = [](const QString&) {},
                .takeKeyboard = [] {},
                .content = std::make_shared<const ContentSources>(
                    ContentSources{m_room.http(), workerFor(m_class.time), plain, plain, plain,
                                   u"_960,720.jpg"_s, u"support@classroom.example"_s})})
{
    m_frame.loaderVisible = false;
    m_frame.topBarHeight = 40;
    m_window.joined();
    m_class.time.settle();
}

void SampleWhiteboard::openFile(const QString& title, int slide)
{
    // The title must be one the library knows, since the result is used unchecked.
    const practice::Library::File* const file = practice::Library::findDocument(title);
    const practice::Addresses addresses;
    m_window.addContent({title, file->type, practice::Library(m_class.time, addresses).address(*file),
                         file->version, u"-1"_s, u"-1"_s});
    // Two simulated seconds pass for the file to arrive before a slide is picked, and two more
    // afterwards for the slide. Slide 0 leaves the choice as it is.
    m_class.time.advance(2s);
    if (slide > 0)
        m_window.board()->slides()->pickSlide(slide);
    m_class.time.advance(2s);
}

void SampleWhiteboard::everyKind()
{
    m_class.write(practice::sampler(m_class.storage, 0, {}));
    // The shapes were written straight into the class, so the window drops its connection and
    // joins afresh, like somebody who comes to a board already filled.
    m_window.connectionLost();
    m_window.joined();
    m_class.time.settle();
}

void SampleWhiteboard::lesson()
{
    std::vector<QPointF> curve;
    // One period of a sine, a pixel per degree: dividing by 57.3 turns degrees into radians. At x
    // = 90 the point is (250, 190), the peak, and at 270 it is (430, 410). The axis lies at y =
    // 300, and the red loop drawn below goes round the peak.
    for (int x = 0; x <= 360; x += 6)
        curve.emplace_back(160 + x, 300 - 110 * std::sin(x / 57.3));
    draw({{140, 300}, {340, 300}, {560, 300}}, 0, 3);
    draw({{160, 450}, {160, 300}, {160, 140}}, 0, 3);
    draw(curve, 0x0000FF, 6);
    draw({{250, 190}, {245, 150}, {290, 130}, {300, 170}, {260, 190}}, 0xFF0000, 4);
    m_window.tools()->toolChange(u"freehand"_s);
    m_class.time.settle();
}

void SampleWhiteboard::texts()
{
    write(u"text"_s, {600, 120, 300, 40},
          u"<p><span fontWeight='bold'>The curve</span></p><p>y = sin x</p><p>lies between "
          "<span backgroundColor='#00ff66' backgroundAlpha='0.5'>-1 and 1</span></p>"_s);
    write(u"textLanguage"_s, {600, 330, 260, 30}, u"Who finds its highest point?~#~n~#~i~#~n"_s);
    m_window.tools()->toolChange(u"select"_s);
    WorkSpace& board = m_window.board()->workspace();
    display::PointerDispatcher finger(board.shared_from_this());
    // Two taps at one spot, 100 ms apart, make a double tap. The spot lies within the first text's
    // box, which spans 600 to 900 across and 120 to 160 down.
    for (int tap = 0; tap < 2; ++tap) {
        finger.press({860, 140}, true);
        finger.release({860, 140}, true);
        m_class.time.advance(100ms);
    }
}

// Stores a text shape in the class as user 2, so it reaches the window as somebody else's work.
void SampleWhiteboard::write(const QString& type, QRectF box, const QString& text)
{
    // Shared by all whiteboards of the program, so the names 2_1, 2_2 and so on don't repeat among
    // them.
    static int count = 0;
    ShapeRecord record{.userId = u"2"_s, .parentId = m_window.board()->workspace().view().name, .type = type};
    record.uniqueName = u"2_%1"_s.arg(++count);
    record.start = pointText(box.topLeft());
    record.end = pointText(box.bottomRight());
    record.lineSize = 20;
    record.lineColor = 0x1A237E;
    record.shapeRatios = u"~&~~&~~&~~&~"_s + text;
    m_class.write(m_class.storage.write(record, u"addTimeStamp"_s));
    m_class.time.settle();
}

void SampleProperties::show(const QString& shapeType)
{
    m_panel.FillColor = 0xFFF59D;
    m_panel.LineColor = 0xD32F2F;
    // Only the size depends on the type; the other values are the same for all shapes.
    m_panel.LineSize = shapeType == "text"_L1 ? 18 : 4;
    m_panel.IsBold = true;
    m_panel.BaseLineShift = 2;
    m_panel.showFor(shapeType);
}

void SampleWhiteboard::addTabs()
{
    // A second user opens the tabs, and the window learns of them through the class. Both the user
    // and his switch end with this method, so the last settle must run what they have scheduled
    // while they still exist.
    practice::MemoryUser other(m_class, u"2"_s);
    WhiteboardSwitch tabs(other, m_class.time, [](const QString& key) { return Texts::bundle().text(key); });
    tabs.InitializeTabBar();
    m_class.time.settle();
    tabs.createTabWithFso(u"Exercises"_s, u".pdf"_s);
    tabs.createTabWithFso(u"Homework for Monday"_s);
    tabs.selectTab(0);
    m_class.time.settle();
}

// Draws as a finger would, so the stroke takes the canvas's whole path for input. There must be at
// least one point, as the first is pressed and the last released.
void SampleWhiteboard::draw(const std::vector<QPointF>& points, int colour, int size)
{
    WorkSpace& canvas = m_window.board()->workspace();
    canvas.shapeContext().ShapeToDraw = u"freehand"_s;
    canvas.toolChange();
    canvas.ShapeLineColor = colour;
    canvas.ShapeLineSize = quint32(size);
    display::PointerDispatcher finger(canvas.shared_from_this());
    finger.press(points.front(), true);
    // Starts again at the point already pressed, so three points make one press, three moves and
    // one release.
    for (const QPointF point : points)
        finger.move(point, true);
    finger.release(points.back(), true);
}
