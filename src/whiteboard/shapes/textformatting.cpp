#include "whiteboard/shapes/textformatting.h"

#include "whiteboard/shapes/enhancedtext.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr text::Background transparent{};
constexpr text::Background highlighted{0x00FF66, 0.5};

bool isMarked(const text::Format& format) { return format.background && format.background->colour; }

QString symbolFor(int key)
{
    static constexpr std::pair<Qt::Key, char16_t> symbols[] = {
        {Qt::Key_F, u'α'}, {Qt::Key_B, u'β'}, {Qt::Key_Z, u'±'}, {Qt::Key_N, u'≠'},
        {Qt::Key_L, u'≤'}, {Qt::Key_G, u'≥'}, {Qt::Key_D, u'÷'}, {Qt::Key_S, u'∑'},
        {Qt::Key_I, u'∞'}, {Qt::Key_P, u'π'}, {Qt::Key_M, u'×'}, {Qt::Key_Y, u'√'},
    };
    const auto symbol = std::find_if(std::begin(symbols), std::end(symbols),
                                     [&](const auto& each) { return each.first == key; });
    return symbol == std::end(symbols) ? QString() : QString(QChar(symbol->second));
}

} // namespace

void TextFormatting::updateFormatting(const QString& command, const QVariant& value)
{
    const QString text = value.toString();
    const bool isOn = text == "true"_L1;
    if (command == "bold"_L1) {
        apply({.bold = isOn});
    } else if (command == "italics"_L1) {
        apply({.italic = isOn});
    } else if (command == "underLine"_L1) {
        apply({.underline = isOn});
    } else if (command == "fontColor"_L1) {
        apply({.colour = quint32(value.toDouble()) & 0xFFFFFF});
        m_box.publishFormat();
    } else if (command == "fontSize"_L1) {
        apply({.size = std::max(1.0, value.toDouble())});
    } else if (command == "baseLine"_L1) {
        apply({.baseline = text == "0"_L1   ? text::Format::Subscript
                           : text == "1"_L1 ? text::Format::Normal
                                            : text::Format::Superscript});
    } else if (command == "backColor"_L1) {
        m_box.shapeInfo->shapeFillColor = value.toDouble();
        m_box.drawTint();
    } else if (command == "highlighter"_L1) {
        highlight(isOn);
    }
}

void TextFormatting::apply(const text::Format& change)
{
    m_box.m_layer->editor().apply(change);
    display::takeFocus(*m_box.m_layer);
}

void TextFormatting::insertSpecialSymbol(const QString& code)
{
    m_box.m_layer->editor().insert(QChar(char16_t(code.toUInt(nullptr, 16))));
    display::takeFocus(*m_box.m_layer);
}

bool TextFormatting::press(const display::KeyPressed& event)
{
    if (!(event.modifiers & Qt::ControlModifier) || event.modifiers & Qt::AltModifier)
        return false;
    if (const QString symbol = symbolFor(event.key);
        event.modifiers & Qt::ShiftModifier && !symbol.isEmpty()) {
        m_box.m_layer->editor().insert(symbol);
        return true;
    }
    const text::Format now = m_box.m_layer->editor().format();
    const auto toggle = [&](const QString& command, std::optional<bool> isOn) {
        updateFormatting(command, !isOn.value_or(false));
    };
    const auto shift = [&](text::Format::Baseline baseline, int command) {
        updateFormatting(u"baseLine"_s, now.baseline == baseline ? 1 : command);
    };
    switch (event.key) {
    case Qt::Key_B:
        toggle(u"bold"_s, now.bold);
        return true;
    case Qt::Key_I:
        toggle(u"italics"_s, now.italic);
        return true;
    case Qt::Key_U:
        toggle(u"underLine"_s, now.underline);
        return true;
    case Qt::Key_Plus:
        shift(text::Format::Superscript, 2);
        return true;
    case Qt::Key_Equal:
        shift(text::Format::Subscript, 0);
        return true;
    case Qt::Key_BracketRight:
    case Qt::Key_BracketLeft:
        if (now.size)
            updateFormatting(u"fontSize"_s, *now.size + (event.key == Qt::Key_BracketRight ? 1 : -1));
        return true;
    default:
        return false;
    }
}

void TextFormatting::highlight(bool marks)
{
    if (marks && m_box.m_layer->editor().hasSelection()) {
        mark(format.background == transparent ? highlighted : transparent);
        display::takeFocus(*m_box.m_layer);
    }
    highlights = marks;
    m_box.selectionChange();
}

void TextFormatting::pointerReleased()
{
    text::Editor& editor = m_box.m_layer->editor();
    if (!highlights || !editor.hasSelection())
        return;
    const auto before = format.background;
    if (before == transparent)
        mark(highlighted);
    else if (isMarked(format) && before->colour == highlighted.colour)
        mark(transparent);
    else
        mark({highlighted.colour});
    editor.apply({.background = transparent});
}

void TextFormatting::mark(const text::Background& background)
{
    text::Editor& editor = m_box.m_layer->editor();
    editor.apply({.background = background});
    editor.select(editor.position(), editor.position());
}

void TextFormatting::endHighlight()
{
    text::Editor& editor = m_box.m_layer->editor();
    const int caret = editor.position();
    if (m_isApplying || highlights || editor.hasSelection() || caret == 0 ||
        !isMarked(editor.format(caret - 1, caret)))
        return;
    const bool isAtEnd = caret == editor.length();
    if ((isAtEnd || !isMarked(editor.format(caret, caret + 1))) && isMarked(editor.format())) {
        m_isApplying = true;
        editor.apply({.background = transparent});
        m_isApplying = false;
    }
}

void TextFormatting::follow(int length)
{
    if (std::exchange(m_length, length) == length || !std::exchange(highlights, false))
        return;
    m_box.raise(LengthChange{{m_box}});
}
