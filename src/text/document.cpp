#include "text/document.h"

#include "display/writable.h"

#include <QSyntaxHighlighter>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocumentFragment>
#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace text {

namespace {

constexpr int sizeProperty = QTextFormat::UserProperty + 1; // with its fraction
constexpr int pictureProperty = QTextFormat::UserProperty + 2;
constexpr int alignmentProperty = QTextFormat::UserProperty + 3;

Format within(Format own, const Format& around)
{
    withEachField(own, around, [](auto& field, const auto& outer) {
        if (!field)
            field = outer;
    });
    return own;
}

QTextBlockFormat blockFormat(const Format& format)
{
    static constexpr Qt::Alignment alignments[] = {Qt::AlignLeading,
                                                   Qt::AlignTrailing,
                                                   Qt::AlignLeft | Qt::AlignAbsolute,
                                                   Qt::AlignRight | Qt::AlignAbsolute,
                                                   Qt::AlignHCenter,
                                                   Qt::AlignJustify};
    QTextBlockFormat result;
    if (format.alignment)
        result.setAlignment(alignments[*format.alignment]);
    return result;
}

// A picture is one character of the text, so that it can be passed over and deleted. Nothing is loaded for
// it.
void insert(QTextCursor& cursor, const Span& span, const Format& around)
{
    QTextCharFormat format = charFormat(within(span.format, around));
    if (!span.link.isEmpty())
        format.setAnchorHref(span.link);
    if (!span.picture.isEmpty()) {
        format.setObjectType(QTextFormat::UserObject);
        format.setProperty(pictureProperty, span.picture);
        cursor.insertText(QString(QChar::ObjectReplacementCharacter), format);
        return;
    }
    cursor.insertText(QString(span.text).replace(u'\n', QChar(QChar::LineSeparator)), format);
}

Span spanOf(const QTextFragment& fragment)
{
    const QTextCharFormat format = fragment.charFormat();
    const QString picture = format.stringProperty(pictureProperty);
    QString text = picture.isEmpty() ? fragment.text() : QString();
    text.replace(QChar(QChar::LineSeparator), u'\n').remove(QChar(QChar::ObjectReplacementCharacter));
    return {text, formatOf(format), format.anchorHref(), picture};
}

// Letters that no font can write are boxes. They are laid out as such at once, and the text itself doesn't
// know.
class Boxes final : public QSyntaxHighlighter
{
    using QSyntaxHighlighter::QSyntaxHighlighter;

    void highlightBlock(const QString& text) override
    {
        QChar::Script script = QChar::Script_Common;
        int begin = 0;
        for (int at = 0; at < text.size(); ++at) {
            const bool isPair = text[at].isHighSurrogate() && at + 1 < text.size();
            const char32_t letter =
                isPair ? QChar::surrogateToUcs4(text[at], text[at + 1]) : text[at].unicode();
            const QChar::Script next = QChar::script(letter);
            // Signs, and marks of whatever script, go with the letters before them, the first with those
            // after.
            if (next > QChar::Script_Common && next != script &&
                (script <= QChar::Script_Common || !QChar::isMark(letter))) {
                if (script > QChar::Script_Common) {
                    show(script, begin, at);
                    begin = at;
                }
                script = next;
            }
            at += isPair;
        }
        show(script, begin, int(text.size()));
    }

    void show(QChar::Script script, int begin, int end)
    {
        if (display::isWritable(script))
            return;
        QTextCharFormat box;
        box.setFontStyleStrategy(QFont::NoFontMerging);
        setFormat(begin, end - begin, box);
    }
};

} // namespace

void fill(QTextDocument& document, const Flow& flow)
{
    if (!document.findChild<QSyntaxHighlighter*>())
        new Boxes(&document);
    QTextCursor cursor(&document);
    cursor.beginEditBlock();
    const Paragraph* paragraph = flow.paragraphs.empty() ? nullptr : &flow.paragraphs.front();
    for (const Paragraph* last = paragraph + flow.paragraphs.size(); paragraph != last; ++paragraph) {
        if (paragraph != &flow.paragraphs.front())
            cursor.insertBlock();
        const Format first = within(paragraph->empty() ? Format() : paragraph->front().format, flow.format);
        cursor.setBlockFormat(blockFormat(first));
        cursor.setBlockCharFormat(charFormat(first));
        for (const Span& span : *paragraph)
            insert(cursor, span, flow.format);
    }
    if (flow.paragraphs.empty()) {
        cursor.setBlockFormat(blockFormat(flow.format));
        cursor.setBlockCharFormat(charFormat(flow.format));
    }
    cursor.endEditBlock();
}

void Document::setFlow(const Flow& flow)
{
    m_format = flow.format;
    m_others = flow.others;
    m_wraps = flow.wraps;
    m_isRightToLeft = flow.rightToLeft;
    m_text.setUndoRedoEnabled(false);
    m_text.clear();
    m_text.setDocumentMargin(m_margin);
    setRightToLeft(m_isRightToLeft); // before there is a text, which would be laid out each time
    fill(m_text, flow);
    m_text.setUndoRedoEnabled(true);
    compose();
}

void Document::become(const Flow& flow)
{
    Document other(flow);
    const QString before = m_text.toRawText(), after = other.m_text.toRawText();
    const qsizetype shorter = std::min(before.size(), after.size());
    qsizetype start = 0, end = 0; // how much is the same at both ends
    while (start < shorter && before[start] == after[start])
        ++start;
    while (end < shorter - start && before[before.size() - 1 - end] == after[after.size() - 1 - end])
        ++end;
    const auto select = [](QTextDocument& text, qsizetype from, qsizetype to) {
        QTextCursor cursor(&text);
        cursor.setPosition(int(from));
        cursor.setPosition(int(to), QTextCursor::KeepAnchor);
        return cursor;
    };
    m_text.setUndoRedoEnabled(false);
    QTextCursor changed = select(m_text, start, before.size() - end);
    changed.beginEditBlock();
    changed.removeSelectedText();
    changed.insertFragment(select(other.m_text, start, after.size() - end).selection());
    for (QTextBlock block = other.m_text.begin(); block.isValid(); block = block.next()) {
        QTextCursor place = select(m_text, block.position(), block.position());
        place.setBlockFormat(block.blockFormat());
        place.setBlockCharFormat(block.charFormat());
        for (auto at = block.begin(); !at.atEnd(); ++at) {
            const QTextFragment part = at.fragment();
            select(m_text, part.position(), part.position() + part.length()).setCharFormat(part.charFormat());
        }
    }
    lineLooksChanged();
    changed.endEditBlock();
    m_text.setUndoRedoEnabled(true);
    m_format = flow.format;
    m_others = flow.others;
    m_wraps = flow.wraps;
    setRightToLeft(flow.rightToLeft);
}

Flow Document::flow() const
{
    Flow flow{{}, m_format, m_isRightToLeft, m_wraps, m_others};
    for (QTextBlock block = m_text.begin(); block.isValid(); block = block.next()) {
        Paragraph& paragraph = flow.paragraphs.emplace_back();
        for (auto at = block.begin(); !at.atEnd(); ++at)
            paragraph.push_back(spanOf(at.fragment()));
        if (paragraph.empty())
            paragraph.push_back({{}, formatOf(block.charFormat()), {}, {}});
    }
    return flow;
}

void Document::setWidth(double width)
{
    m_width = width;
    compose();
}

void Document::setWraps(bool wraps)
{
    m_wraps = wraps;
    setRightToLeft(m_isRightToLeft);
}

void Document::setRightToLeft(bool rightToLeft)
{
    m_isRightToLeft = rightToLeft;
    QTextOption option = m_text.defaultTextOption();
    option.setTextDirection(rightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    option.setWrapMode(m_wraps ? QTextOption::WrapAtWordBoundaryOrAnywhere : QTextOption::NoWrap);
    m_text.setDefaultTextOption(option);
    compose();
}

void Document::setMargin(double margin)
{
    m_margin = margin;
    m_text.setDocumentMargin(margin);
    compose();
}

void Document::compose()
{
    if (!m_wraps)
        m_text.setTextWidth(-1); // its own width is known only when nothing holds it
    const double width = m_wraps ? std::max(m_width, 2 * m_margin + 1) : std::ceil(m_text.idealWidth());
    if (width != m_text.textWidth())
        m_text.setTextWidth(width);
}

QTextCharFormat charFormat(const Format& format)
{
    QTextCharFormat result;
    if (format.family)
        result.setFontFamilies({*format.family});
    if (format.size) {
        result.setProperty(QTextFormat::FontPixelSize, std::max(1, int(std::lround(*format.size))));
        result.setProperty(sizeProperty, *format.size);
    }
    if (format.bold)
        result.setFontWeight(*format.bold ? QFont::Bold : QFont::Normal);
    if (format.italic)
        result.setFontItalic(*format.italic);
    if (format.underline)
        result.setFontUnderline(*format.underline);
    if (format.colour)
        result.setForeground(QColor::fromRgb(*format.colour));
    if (format.baseline)
        result.setVerticalAlignment(*format.baseline == Format::Superscript
                                        ? QTextCharFormat::AlignSuperScript
                                    : *format.baseline == Format::Subscript ? QTextCharFormat::AlignSubScript
                                                                            : QTextCharFormat::AlignNormal);
    if (format.background) {
        QColor colour = QColor::fromRgb(format.background->colour.value_or(0));
        colour.setAlphaF(format.background->colour ? float(format.background->opacity) : 0);
        result.setBackground(colour);
    }
    if (format.alignment)
        result.setProperty(alignmentProperty, int(*format.alignment));
    return result;
}

Format formatOf(const QTextCharFormat& format)
{
    Format result;
    if (const QStringList families = format.fontFamilies().toStringList(); !families.isEmpty())
        result.family = families.front();
    if (format.hasProperty(sizeProperty))
        result.size = format.doubleProperty(sizeProperty);
    if (format.hasProperty(QTextFormat::FontWeight))
        result.bold = format.fontWeight() > QFont::Normal;
    if (format.hasProperty(QTextFormat::FontItalic))
        result.italic = format.fontItalic();
    if (format.hasProperty(QTextFormat::TextUnderlineStyle))
        result.underline = format.fontUnderline();
    if (format.hasProperty(QTextFormat::ForegroundBrush))
        result.colour = format.foreground().color().rgb() & 0xFFFFFF;
    if (format.hasProperty(QTextFormat::TextVerticalAlignment))
        result.baseline = format.verticalAlignment() == QTextCharFormat::AlignSuperScript
                              ? Format::Superscript
                          : format.verticalAlignment() == QTextCharFormat::AlignSubScript ? Format::Subscript
                                                                                          : Format::Normal;
    if (format.hasProperty(QTextFormat::BackgroundBrush)) {
        const QColor colour = format.background().color();
        result.background = Background{};
        if (colour.alpha() > 0)
            result.background =
                Background{colour.rgb() & 0xFFFFFF, std::round(colour.alphaF() * 1000) / 1000};
    }
    if (format.hasProperty(alignmentProperty))
        result.alignment = Format::Alignment(format.intProperty(alignmentProperty));
    return result;
}

} // namespace text
