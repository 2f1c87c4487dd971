#include "recording/board/allshapes.h"

#include "drawing/figures.h"
#include "drawing/picturecache.h"
#include "drawing/pictures.h"
#include "drawing/strokes.h"
#include "recording/board/outline.h"
#include "text/markup.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

double widthOf(const EventRecord& record)
{
    return std::clamp(record.whole("ls", 2), 0, int(drawing::widestLine));
}

// What a record gives no colour is not seen. Some programs leave its field empty then.
QColor colourOf(const EventRecord& record, const char* attribute, double opacity = 1)
{
    return display::colour(record.number(attribute), record.text(attribute).isEmpty() ? 0 : opacity);
}

drawing::Look lookOf(const EventRecord& record)
{
    return {{widthOf(record), colourOf(record, "lc")}, colourOf(record, "fc")};
}

display::Line strokeOf(const EventRecord& record)
{
    const bool isEraser = record.kind() == "eraser"_L1; // white, whatever colour it tells
    display::Line line =
        drawing::strokeLine(record.kind(), widthOf(record), isEraser ? 0xFFFFFF : record.number("lc"));
    if (!isEraser && record.kind() != "hl"_L1)
        line.colour = colourOf(record, "lc");
    return line;
}

drawing::Operations groupFrame(const QRectF& box, const drawing::Look&, const drawing::Proportions&)
{
    QPainterPath frame;
    frame.addRect(box);
    return {display::Figure{frame, display::Line{1, display::colour(0, 0.1)}}};
}

// Of these only the box is recorded. Every other figure comes with its outline.
drawing::Figure boxed(const QString& kind)
{
    static const QSet<QString> kinds{u"rectangle"_s, u"ellipse"_s, u"cone"_s, u"cylinder"_s, u"graph"_s};
    return kind == "group"_L1 ? groupFrame : kinds.contains(kind) ? drawing::figure(kind) : nullptr;
}

text::Flow flowOf(const QString& markup, double size, double width)
{
    text::Flow flow = text::read(markup).value_or(text::Flow());
    if (!flow.format.family)
        flow.format.family = u"Arial"_s;
    if (!flow.format.size)
        flow.format.size = size;
    text::cutAfter(flow, text::longestText, width);
    return flow;
}

// These attributes count by being there, whatever their value is.
display::Picture mirroredAs(const EventRecord& record, display::Picture picture)
{
    picture.mirrored = record.has("hf");
    picture.upsideDown = record.has("vf");
    return picture;
}

} // namespace

QString PictureSources::addressOf(const QString& recorded) const
{
    const QString path = QString(recorded).replace(u'\\', u'/');
    const auto isOne = [&](QLatin1StringView ending) { return path.contains(ending, Qt::CaseInsensitive); };
    if (isOne(".jpg"_L1) || isOne(".jpeg"_L1))
        return basePathJpg + path;
    return isOne(".png"_L1) || isOne(".gif"_L1) ? basePathPngGif + path : QString();
}

bool AllShapes::isStroke(const QString& kind) { return drawingOf(kind) == &AllShapes::drawStroke; }

AllShapes::Drawing AllShapes::drawingOf(const QString& kind)
{
    static const QHash<QString, Drawing> others{
        {u"text"_s, &AllShapes::drawText},       {u"content"_s, &AllShapes::drawContent},
        {u"smiley"_s, &AllShapes::drawSmiley},   {u"line"_s, &AllShapes::drawOutline},
        {u"freehand"_s, &AllShapes::drawStroke}, {u"fh"_s, &AllShapes::drawStroke},
        {u"hl"_s, &AllShapes::drawStroke},       {u"eraser"_s, &AllShapes::drawStroke},
        {u"er"_s, &AllShapes::drawStroke}};
    if (boxed(kind))
        return &AllShapes::drawFigure;
    if (drawing::figure(kind))
        return &AllShapes::drawOutline;
    const Drawing known = others.value(kind);
    return known || !kind.contains("Smiley"_L1) ? known : &AllShapes::drawSmiley;
}

// Corners are told in whole units: a part of one is cut off.
void AllShapes::createShapePoints(const EventRecord& record)
{
    const QSizeF size = m_paper.sizeOf(record);
    const QPointF corner =
        m_paper.isScaled ? QPointF(-size.width() / 2, -size.height() / 2) : Paper::point(record, "sx", "sy");
    m_box = {{std::trunc(corner.x()), std::trunc(corner.y())}, size};
    clearDrawing();
    setName(record.name());
    setPosition(m_paper.centreOf(record));
    setRotation(std::fmod(record.number("r"), 360));
    if (const Drawing draw = drawingOf(record.kind()))
        (this->*draw)(record);
}

void AllShapes::drawFigure(const EventRecord& record)
{
    drawing::Look look = lookOf(record);
    if (record.kind() == "graph"_L1)
        look.line.colour = display::colour(record.number("lc"));
    const drawing::Proportions cut{.q = std::clamp(record.number("ry"), 0.0, 1.0)};
    for (const display::Operation& operation : boxed(record.kind())(m_box, look, cut))
        draw(operation);
}

QSizeF AllShapes::unit() const { return m_paper.isScaled ? m_box.size() : QSizeF(1, 1); }

void AllShapes::drawOutline(const EventRecord& record)
{
    const drawing::Look look = lookOf(record);
    draw(display::Figure{pathOf(record.text("p"), record.text("l"), unit()), look.line, look.fill});
}

void AllShapes::drawStroke(const EventRecord& record)
{
    for (std::vector<QPointF>& line : linesOf(record.text("p"), record.text("l"), unit()))
        draw(display::Ink{std::move(line), strokeOf(record)});
}

void AllShapes::beginStroke(const EventRecord& record, std::vector<QPointF> points)
{
    display::Line line = strokeOf(record);
    if (record.kind() == "er"_L1) // until it is finished
        line.colour = Qt::white;
    else if (record.kind() != "hl"_L1 && record.kind() != "eraser"_L1 && record.number("lc") == -1)
        line.colour.setAlpha(0);
    setName(record.name());
    isRestless = true;
    draw(display::Ink{std::move(points), line});
}

// The tint lies over the text.
void AllShapes::drawText(const EventRecord& record)
{
    const QString markup = record.markup();
    if (markup.trimmed().isEmpty())
        return;
    const auto text = std::make_shared<text::TextNode>();
    text->setPosition(m_box.topLeft());
    add(text);
    const auto tint = std::make_shared<display::Node>();
    QPainterPath area;
    area.addRect(m_box);
    tint->draw(display::Figure{area, {}, colourOf(record, "fc", 0.1)});
    add(tint);
    const double size = std::clamp(record.number("ls", 18), 6.0, 200.0);
    const double width = m_box.width() + 10; // as in the class: the column is wider than its box
    const auto layOut = [width, text = text.get()](const text::Flow& flow) {
        text->document().setWidth(width);
        text->document().setFlow(flow);
    };
    m_texts->add(
        {text, [=] { return flowOf(markup, size, width); }, layOut, [text = text.get()] { text->refresh(); }},
        *text, m_box.size());
}

void AllShapes::drawSmiley(const EventRecord& record)
{
    for (const display::Operation& stamp : drawing::stamp(record.text("src"), m_box))
        draw(mirroredAs(record, std::get<display::Picture>(stamp)));
}

// An outline stands for a picture that has not come, and for what is none.
void AllShapes::drawContent(const EventRecord& record)
{
    const QString path = record.text("src1");
    if (path.isEmpty())
        return;
    const QString address = m_pictures.addressOf(path);
    const auto drawPicture = [this, record, address] {
        const QImage image =
            address.isEmpty() ? QImage() : m_pictures.cache.find(address, m_box.normalized().size());
        clearDrawing();
        if (image.isNull())
            draw(drawing::placeholder(m_box));
        else
            draw(mirroredAs(record, drawing::stretched(image, m_box)));
    };
    m_pictures.cache.on<PictureLoaded>(m_life, [address, drawPicture](const PictureLoaded& loaded) {
        if (loaded.address == address)
            drawPicture();
    });
    drawPicture();
}

} // namespace recording
