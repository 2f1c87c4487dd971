#include "whiteboard/shapes/enhancedtext.h"

#include "text/markup.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double widestBox = 1400;
constexpr double widthInstead = 200;
constexpr double gapToEdge = 40; // of the visible part: there a growing box begins to wrap
constexpr double gapInside = 10; // the text's column is that much wider than the box

} // namespace

EnhancedText::EnhancedText(std::shared_ptr<ShapeContext> context)
    : TextTool(std::move(context)), m_layer(std::make_shared<text::TextNode>(u"mainSprite"_s)),
      m_tint(std::make_shared<display::Node>(u"topSprite"_s))
{
    m_tint->on<display::PointerPressed>(
        m_life, [this](const display::PointerPressed& event) { m_pressed = event.point; });
    m_tint->on<display::PointerReleased>(m_life,
                                         [this](const display::PointerReleased& event) { click(event); });
    on<display::PointerReleased>(m_life, [this] { m_formatting.pointerReleased(); });
    // The keys of a text are no commands for the board; only those that lead out of it go on.
    on<display::KeyPressed>(m_life, [](const display::KeyPressed& event) {
        if (event.key != Qt::Key_Escape && event.key != Qt::Key_Back)
            event.stop();
    });
    this->context()->events.on<DirectionChanged>(m_life, [this] { followDirection(); });
}

void EnhancedText::takeOver(ShapesOutterContainer& old)
{
    const auto* box = dynamic_cast<EnhancedText*>(&old);
    if (!box || !box->m_isEdited)
        return;
    m_layer = box->m_layer;
    m_isEdited = true;
    m_propertiesShown = box->m_propertiesShown;
}

void EnhancedText::DrawShape()
{
    if (shapeWidth > widestBox)
        placeBox({widthInstead, shapeHeight});
    document().setWidth(shapeWidth + gapInside);
    m_layer->onChanged = [this] { selectionChange(); };
    m_layer->onKey = [this](const display::KeyPressed& event) {
        if (event.key != Qt::Key_F3)
            return m_formatting.press(event);
        context()->changeWrittingDirection(context()->WritingDirection == "rtl"_L1 ? u"ltr"_s : u"rtl"_s);
        return true;
    };
    m_layer->on<display::FocusGained>(m_life, [this] { context()->textBeingEdited = true; });
    m_layer->on<display::FocusLost>(m_life, [this] {
        context()->textBeingEdited = false;
        context()->events.raise<TextLeft>();
    });
    add(m_layer);
    add(m_tint);
    drawTint();
    if (m_isEdited || textToolXmlData.isEmpty()) {
        layOut(read());
        showText();
        if (!m_isWhole)
            endEditing(); // what he writes would cut off the rest for everybody
    } else {
        takesInput = false; // until it has its text and its height
        context()->texts.add({weak_from_this(), [this] { return read(); },
                              [this](const text::Flow& flow) { layOut(flow); }, [this] { showText(); }},
                             *m_layer, {shapeWidth, shapeHeight});
    }
    const bool isNew = !textToolXmlData.isNull() && textToolXmlData.isEmpty();
    if (m_isEdited || (isNew && !group() && !context()->addingFromFso)) {
        showAnchors();
        beginEditing();
    } else {
        m_layer->takesInput = false;
    }
    if (isNew)
        publishFormat();
}

void EnhancedText::layOut(const text::Flow& flow)
{
    if (std::exchange(m_isLaidOut, true))
        return;
    if (m_isEdited && m_isWhole)
        m_layer->editor().follow(flow);
    else
        document().setFlow(flow);
    m_textData = text::write(document().flow());
}

void EnhancedText::showText()
{
    if (const double height = document().size().height(); m_isWhole && height != shapeHeight)
        placeBox({shapeWidth, height});
    drawTint();
    m_layer->refresh();
    takesInput = true;
}

text::Flow EnhancedText::read()
{
    const ShapeObjectInfo& info = *shapeInfo;
    text::Flow flow;
    if (textToolXmlData.isEmpty()) {
        flow.rightToLeft = context()->WritingDirection != "ltr"_L1;
        flow.wraps = textToolXmlData.isNull();
    } else if (auto read = text::read(textToolXmlData)) {
        flow = *std::move(read);
        flow.wraps = true; // only a new box grows to the side
    } else if (m_isEdited) {
        return document().flow(); // his next letter brings everybody the text again
    } else {
        m_isWhole = false; // shown empty: whoever wrote it still has it
    }
    if (!flow.format.family)
        flow.format.family = u"Arial"_s;
    if (!flow.format.size)
        flow.format.size = std::clamp(info.shapeLineSize, 6.0, 200.0);
    if (!flow.format.colour)
        flow.format.colour = quint32(display::colour(info.shapeLineColor).rgb()) & 0xFFFFFF;
    if (text::cutAfter(flow, text::longestText, shapeWidth + gapInside))
        m_isWhole = false;
    return flow;
}

void EnhancedText::drawTint()
{
    m_layer->setPosition(box().topLeft());
    QPainterPath area;
    area.addRect(QRectF(box().topLeft(), QSizeF(shapeWidth + gapInside, shapeHeight)));
    m_tint->clearDrawing();
    m_tint->draw(display::Figure{area, {}, display::colour(shapeInfo->shapeFillColor, 0.1)});
}

// While the box is selected its tint lies over the text, so that it can be dragged by any place of it.
void EnhancedText::click(const display::PointerReleased& event)
{
    constexpr double fingerWavers = 8;
    const bool isTap = (event.point - m_pressed).manhattanLength() <= fingerWavers;
    if (!isTap || !shapeInFocus || !m_isWhole || group() || !context()->HasWrittingControl() ||
        context()->ShapeToDraw != "select"_L1 || context()->clusterSelected)
        return;
    giveUpDrag();
    beginEditing();
    m_layer->editor().selectAt(m_layer->fromRoot(event.point), false);
    m_publishing = context()->scheduler.after(60ms, [this] {
        m_formatting.format = m_layer->editor().format(0, m_layer->editor().length());
        raise(GetFormat{{*this}});
    });
}

void EnhancedText::beginEditing()
{
    m_isEdited = true;
    m_length = m_layer->editor().length();
    m_layer->takesInput = true;
    m_layer->moveTo(childCount() - 1);
    m_layer->setEditable(true);
    display::takeFocus(*m_layer);
}

void EnhancedText::endEditing()
{
    if (!std::exchange(m_isEdited, false))
        return;
    m_layer->takesInput = false;
    m_layer->setEditable(false);
    m_tint->moveTo(childCount() - 1);
}

void EnhancedText::showAnchors()
{
    if (!m_isLaidOut) {
        layOut(read());
        showText();
    }
    TextTool::showAnchors();
}

void EnhancedText::hideAnchors()
{
    const bool isEmptied = m_isEdited && document().isEmpty();
    if (m_isEdited && !isEmptied)
        keepWords();
    endEditing();
    TextTool::hideAnchors();
    m_propertiesShown = false;
    if (!isEmptied)
        return;
    setVisible(false);
    if (group() || !parent())
        return;
    const auto self = shared_from_this(); // the canvas lets go of it
    *shapeInfo = oldInfo->copy();         // taking the removal back brings the text from before
    removeShape = true;
    raise(ShapeUpdate{{*this}});
    removeShape = false;
}

void EnhancedText::selectionChange()
{
    if (!parent())
        return;
    if (!m_propertiesShown && !context()->clusterSelected) {
        m_propertiesShown = true;
        m_formatting.highlights = false;
        raise(ShowProperties{{*this}});
        if (context()->showCursor)
            context()->showCursor(nullptr);
    }
    exportText();
    publishFormat();
    m_formatting.endHighlight();
    m_formatting.follow(m_layer->editor().length());
}

// What was only looked at is not told: two who have their carets in one box would answer each other for ever.
void EnhancedText::exportText()
{
    const QString markup = text::write(document().flow());
    const bool isNews = std::exchange(m_textData, markup) != markup;
    if (isNews)
        shapeInfo->shapeRatios = u"~&~~&~~&~~&~"_s + markup;
    fitBox(); // letters that are being composed take their room already
    if (!isNews)
        return;
    raise(TextChange{{*this}});
    const int length = m_layer->editor().length();
    if (std::exchange(m_length, length) <= length)
        keepWords();
}

void EnhancedText::fitBox()
{
    const QSizeF content = document().size();
    const double width = document().wraps() ? shapeWidth : content.width() + gapInside;
    if (int(width) == int(shapeWidth) && int(content.height()) == int(shapeHeight))
        return;
    if (!document().wraps() && document().isRightToLeft())
        shapeInfo->startPoint->rx() -= width - shapeWidth; // it grows to the left
    placeBox({width, content.height()});
    if (!document().wraps())
        wrapAtEdge();
    *shapeInfo->endPoint = *shapeInfo->startPoint + QPointF(shapeWidth, shapeHeight);
    drawTint();
}

void EnhancedText::wrapAtEdge()
{
    const QRectF seen = context()->visiblePart();
    const double start = shapeInfo->startPoint->x();
    const bool isAtEdge = document().isRightToLeft() ? start - gapToEdge < seen.left()
                                                     : start + shapeWidth + gapToEdge >= seen.right();
    if (!isAtEdge)
        return;
    if (shapeWidth > widestBox)
        shapeWidth = std::max(seen.right() - start, widthInstead);
    document().setWraps(true);
    document().setWidth(shapeWidth + gapInside);
    placeBox({shapeWidth, document().size().height()});
}

void EnhancedText::publishFormat()
{
    m_formatting.format = m_layer->editor().format();
    raise(GetFormat{{*this}});
}

void EnhancedText::followDirection()
{
    if (!m_isLaidOut)
        return;
    document().setRightToLeft(context()->WritingDirection != "ltr"_L1);
    m_layer->refresh();
}
