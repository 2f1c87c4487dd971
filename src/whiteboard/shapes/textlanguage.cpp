#include "whiteboard/shapes/textlanguage.h"

#include "base/delimited.h"
#include "drawing/ratios.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

const QString partMark = u"~#~"_s; // between the text and its bold, italic and underline signs
constexpr double heightBelow = 10; // that a box has beyond what its record says

quint32 orWhite(double colour) { return colour == -1 ? 0xFFFFFF : display::colour(colour).rgb() & 0xFFFFFF; }

// What would part the record is written with signs that read the same.
QString withoutMarks(QString text)
{
    for (const QString& mark : {partMark, ratios::mark})
        text.replace(mark, u'\u223C' + mark.mid(1));
    return delimited::asPower(text);
}

} // namespace

TextLanguage::TextLanguage(std::shared_ptr<ShapeContext> context)
    : ShapesOutterContainer(std::move(context)), m_textArea(std::make_shared<text::TextNode>(u"textArea"_s))
{
    ignorePresses();
    on<display::KeyPressed>(m_life, [this](const display::KeyPressed& event) {
        if (event.key == Qt::Key_Escape)
            display::leaveFocus(*m_textArea);
        else if (event.key != Qt::Key_Back)
            event.stop();
    });
    this->context()->events.on<PlaceLeft>(m_life, [this] { finish(); });
}

void TextLanguage::takeOver(ShapesOutterContainer& old)
{
    auto* box = dynamic_cast<TextLanguage*>(&old);
    if (!box || !box->m_textArea->hasFocus())
        return;
    m_textArea = box->m_textArea;
    m_textArea->off(box->m_life);
    if (box->m_updating.active())
        changed(); // what was written last is still to be told
}

void TextLanguage::DefineAnchorPoints()
{
    ShapeObjectInfo& info = *shapeInfo;
    if (info.endPoint->y() == 0)
        info.endPoint->setY(10);
    shapeWidth = info.endPoint->x() - info.startPoint->x();
    shapeHeight = info.endPoint->y() - info.startPoint->y();
    if (shapeWidth <= 1)
        shapeWidth = 200;
    if (shapeHeight <= 1)
        shapeHeight = 25;
    setPosition(home());
    childrenTakeInput = true;
}

void TextLanguage::DrawShape()
{
    shapeHeight += heightBelow;
    // Who has the caret when his control ends still completes the word that he composes.
    const auto mayWrite = [this] {
        return m_isWhole && (context()->HasWrittingControl() || m_textArea->hasFocus()) &&
               context()->ShapeToDraw != "del"_L1;
    };
    m_textArea->isAllowed = mayWrite;
    m_textArea->onChanged = [this] {
        fitHeight();
        if (content() != m_textData)
            changed();
    };
    m_textArea->onKey = [this](const display::KeyPressed& event) { return press(event); };
    m_textArea->document().setMargin(4);
    m_textArea->document().setWidth(shapeWidth);
    m_textArea->on<display::PointerPressed>(m_life,
                                            [this](const display::PointerPressed& event) { pressed(event); });
    m_textArea->on<display::FocusGained>(m_life, [this] { context()->textBeingEdited = true; });
    m_textArea->on<display::FocusLost>(m_life, [this] {
        context()->textBeingEdited = false;
        leave();
        context()->events.raise<TextLeft>();
    });
    drawBackground();
    add(m_textArea);
    m_textArea->setEditable(true);
    if (m_textArea->hasFocus()) {
        layOut(read());
        showText();
    } else {
        childrenTakeInput = false; // what is written before the text is there would replace it
        context()->texts.add({weak_from_this(), [this] { return read(); },
                              [this](const text::Flow& flow) { layOut(flow); }, [this] { showText(); }},
                             *m_textArea, {shapeWidth, shapeHeight});
    }
    buildDragger();
}

void TextLanguage::showText()
{
    fitHeight();
    m_textArea->refresh();
    childrenTakeInput = true;
}

void TextLanguage::fitHeight()
{
    const double height = std::max(shapeHeight, m_textArea->document().size().height());
    if (std::exchange(shapeHeight, height) != height)
        drawBackground();
    m_textArea->setRoom({shapeWidth, shapeHeight});
}

text::Flow TextLanguage::read()
{
    const ShapeObjectInfo& info = *shapeInfo;
    const QStringList parts = ratios::field(info.shapeRatios, 4).toString().split(partMark);
    const text::Format looks{.bold = parts.value(1) == "b"_L1,
                             .italic = parts.value(2) == "i"_L1,
                             .underline = parts.value(3) == "u"_L1,
                             .colour = orWhite(info.shapeLineColor),
                             .size = std::clamp(info.shapeLineSize, 6.0, 200.0),
                             .family = u"Arial"_s};
    text::Flow flow{.format = looks};
    for (const QString& line : parts.value(0).replace(u'\r', u'\n').split(u'\n'))
        flow.paragraphs.push_back({{line, looks, {}, {}}});
    m_isWhole = !text::cutAfter(flow, text::longestText, shapeWidth);
    m_length = int(parts.value(0).size());
    return flow;
}

void TextLanguage::layOut(const text::Flow& flow)
{
    if (m_updating.active())
        return;
    if (m_textArea->hasFocus())
        m_textArea->editor().follow(flow);
    else
        m_textArea->document().setFlow(flow);
    m_textData = content();
}

QString TextLanguage::content()
{
    const text::Format looks = this->looks();
    const auto sign = [](const std::optional<bool>& isOn, const QString& ifOn) {
        return isOn.value_or(false) ? ifOn : u"n"_s;
    };
    return QStringList{text::plainText(m_textArea->document().flow()), sign(looks.bold, u"b"_s),
                       sign(looks.italic, u"i"_s), sign(looks.underline, u"u"_s)}
        .join(partMark);
}

void TextLanguage::drawBackground()
{
    QPainterPath area;
    area.addRect({0, 0, shapeWidth, shapeHeight});
    clearDrawing();
    draw(display::Figure{area, {}, display::colour(orWhite(shapeInfo->shapeFillColor), 0.7)});
}

void TextLanguage::buildDragger()
{
    constexpr double side = 20, fingertip = 44;
    const auto square = [](double size) {
        QPainterPath path;
        path.addRect({-size / 2, -size / 2, size, size});
        return path;
    };
    QPainterPath lines = square(side);
    lines.moveTo(0, -side / 2);
    lines.lineTo(0, side / 2);
    lines.moveTo(-side / 2, 0);
    lines.lineTo(side / 2, 0);
    const bool wasShown = m_dragger ? m_dragger->isVisible() : m_textArea->hasFocus();
    if (m_dragger)
        remove(*m_dragger);
    m_dragger = std::make_shared<display::Node>(u"dragger"_s);
    m_dragger->setPosition({shapeWidth - 10, -10});
    m_dragger->draw(display::Figure{square(fingertip), {}, display::colour(0xFFFFFF, 0)});
    m_dragger->draw(display::Figure{square(side), {}, display::colour(0xFFFFFF)});
    m_dragger->draw(display::Figure{lines, display::Line{1, display::colour(0x777777)}});
    m_dragger->setVisible(wasShown);
    m_dragger->on<display::PointerPressed>(m_life, [this](const display::PointerPressed& event) {
        event.stop();
        m_leaving.cancel();
        if (!context()->HasWrittingControl())
            return;
        display::takeFocus(*m_textArea); // it goes on where it is dropped
        event.pointer.drag(shared_from_this());
        raise(SelectTextLanguage{{*this}});
    });
    m_dragger->on<display::PointerReleased>(m_life, [this] {
        if (hasMoved())
            UpdateShapeInfo();
    });
    m_dragger->on<display::RolledOver>(m_life, [this] { showMoveCursor(); });
    m_dragger->on<display::RolledOut>(m_life, [this] {
        if (context()->showCursor)
            context()->showCursor(nullptr);
    });
    add(m_dragger);
}

void TextLanguage::pressed(const display::PointerPressed& event)
{
    if (!context()->HasWrittingControl())
        return;
    event.stop();
    m_leaving.cancel();
    if (context()->ShapeToDraw == "del"_L1) {
        raise(RemoveTextLanguage{{*this}});
        return;
    }
    m_dragger->setVisible(true);
    raise(SelectTextLanguage{{*this}});
}

// Of all its text, or of what will be written in an empty box.
text::Format TextLanguage::looks() const
{
    const text::Editor& editor = m_textArea->editor();
    return editor.length() > 0 ? editor.format(0, 1) : editor.format();
}

bool TextLanguage::press(const display::KeyPressed& event)
{
    if (event.modifiers != Qt::ControlModifier)
        return false;
    const text::Format looks = this->looks();
    if (event.key == Qt::Key_B)
        changeLooks({.bold = !looks.bold.value_or(false)});
    else if (event.key == Qt::Key_I)
        changeLooks({.italic = !looks.italic.value_or(false)});
    else if (event.key == Qt::Key_U)
        changeLooks({.underline = !looks.underline.value_or(false)});
    else
        return false;
    return true;
}

void TextLanguage::changeLooks(const text::Format& change)
{
    text::Editor& editor = m_textArea->editor();
    const int anchor = editor.anchor(), position = editor.position();
    editor.select(0, editor.length());
    editor.apply(change);
    editor.select(anchor, position);
}

void TextLanguage::changed()
{
    m_updating = context()->scheduler.after(200ms, [this] { updateOnNoOperation(); });
}

void TextLanguage::updateOnNoOperation()
{
    if (!parent())
        return;
    text::Flow flow = m_textArea->document().flow();
    for (text::Paragraph& paragraph : flow.paragraphs) {
        for (text::Span& span : paragraph)
            span.text = withoutMarks(span.text);
    }
    if (flow != m_textArea->document().flow()) {
        m_textArea->editor().follow(flow); // here, too, it is what everybody reads
        m_textArea->refresh();
    }
    fitHeight();
    m_textData = content();
    *shapeInfo->startPoint = position();
    *shapeInfo->endPoint =
        position() + QPointF(shapeWidth, shapeHeight - heightBelow); // else it grows each time
    shapeInfo->shapeRatios = u"~&~~&~~&~~&~"_s + m_textData;
    raise(TextLanguageChange{{*this}});
    const int length = m_textArea->editor().length();
    if (std::exchange(m_length, length) <= length)
        keepWords();
    buildDragger();
    if (!m_textArea->hasFocus())
        leave();
}

void TextLanguage::leave()
{
    m_leaving = context()->scheduler.after(500ms, [this] { focusOut(); });
}

void TextLanguage::focusOut()
{
    m_dragger->setVisible(false);
    if (!m_isWhole)
        return;
    if (!text::plainText(m_textArea->document().flow()).trimmed().isEmpty()) {
        keepWords();
        return;
    }
    *shapeInfo = oldInfo->copy(); // taking the removal back brings the text from before
    raise(RemoveTextLanguage{{*this}});
}

void TextLanguage::finish()
{
    if (m_updating.active()) {
        m_updating.cancel();
        updateOnNoOperation();
    }
    if (m_leaving.active()) {
        m_leaving.cancel();
        focusOut();
    }
}
