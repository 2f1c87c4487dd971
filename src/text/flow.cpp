#include "text/flow.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace text {

namespace {

// A line of Japanese changes between three of them all the time, and is laid out as fast as any other.
QChar::Script scriptOf(char32_t letter)
{
    const QChar::Script script = QChar::script(letter);
    return script == QChar::Script_Hiragana || script == QChar::Script_Katakana ? QChar::Script_Han : script;
}

// What it takes to lay out a text, in letters. To find a font for a script and to make its first letters
// takes as long as some hundred letters of a known one, and a text may name a new one for each letter.
class Effort
{
public:
    explicit Effort(qsizetype most) : m_left(most) {}

    bool spend(qsizetype effort) { return (m_left -= effort) >= 0; }

    // Drops the letters for which nothing is left.
    bool spendOn(Span& span)
    {
        constexpr qsizetype ofSpan = 3; // however short it is, or empty
        const QString& text = span.text;
        m_isNewFont = true;
        for (qsizetype at = 0; at < text.size();) {
            const bool isPair = text[at].isHighSurrogate() && at + 1 < text.size();
            const char32_t letter =
                isPair ? QChar::surrogateToUcs4(text[at], text[at + 1]) : text[at].unicode();
            const qsizetype length = isPair ? 2 : 1;
            if (!spend(length + ofChange(span.format, scriptOf(letter)))) {
                span.text.truncate(at);
                return false;
            }
            at += length;
        }
        return spend(std::max<qsizetype>(ofSpan - text.size(), 0));
    }

private:
    qsizetype ofChange(const Format& format, QChar::Script script)
    {
        constexpr qsizetype ofScript = 3, ofFont = 800;
        constexpr size_t usualFonts = 20;
        // Digits, blanks and signs go with the letters around them.
        const bool isOther = script > QChar::Script_Common && script != m_script;
        if (!isOther && !m_isNewFont)
            return 0;
        m_isNewFont = false;
        if (isOther)
            m_script = script;
        const bool isNew =
            m_fonts.emplace(format.family, format.size, format.bold, format.italic, format.baseline, m_script)
                .second;
        return (isOther ? ofScript : 0) + (isNew && m_fonts.size() > usualFonts ? ofFont : 0);
    }

    using Font = std::tuple<std::optional<QString>, std::optional<double>, std::optional<bool>,
                            std::optional<bool>, std::optional<Format::Baseline>, QChar::Script>;
    qsizetype m_left;
    std::set<Font> m_fonts;
    QChar::Script m_script = QChar::Script_Latin;
    bool m_isNewFont = true;
};

} // namespace

bool cutAfter(Flow& flow, qsizetype characters)
{
    Effort effort(characters);
    for (size_t i = 0; i < flow.paragraphs.size(); ++i) {
        Paragraph& paragraph = flow.paragraphs[i];
        for (size_t j = 0; j < paragraph.size(); ++j) {
            if (!effort.spendOn(paragraph[j])) {
                paragraph.resize(j + 1);
                flow.paragraphs.resize(i + 1);
                return true;
            }
        }
        if (!effort.spend(1) && i + 1 < flow.paragraphs.size()) {
            flow.paragraphs.resize(i + 1);
            return true;
        }
    }
    return false;
}

QString plainText(const Flow& flow)
{
    QString text;
    for (const Paragraph& paragraph : flow.paragraphs) {
        if (&paragraph != &flow.paragraphs.front())
            text += u'\n';
        for (const Span& span : paragraph)
            text += span.text;
    }
    return text;
}

} // namespace text
