#include "text/flow.h"

#include <QTextBoundaryFinder>
#include <algorithm>
#include <cmath>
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

// Small pictures in colour, and what joins several of them to a flag or a family. Each is unpacked anew
// wherever it stands.
bool isPicture(char32_t letter)
{
    constexpr std::pair<char32_t, char32_t> ranges[] = {
        {0x200D, 0x200D}, {0x20E3, 0x20E3}, {0x231A, 0x23FF}, {0x24C2, 0x24C2},  {0x2600, 0x27BF},
        {0x2B00, 0x2BFF}, {0x3030, 0x303D}, {0x3297, 0x3299}, {0x1F000, 0x1FAFF}};
    return std::ranges::any_of(
        ranges, [letter](const auto& range) { return letter >= range.first && letter <= range.second; });
}

// Of what Qt looks for a font.
using Font = std::tuple<std::optional<QString>, std::optional<double>, std::optional<bool>,
                        std::optional<bool>, std::optional<Format::Baseline>, QChar::Script>;
Font fontOf(const Format& format, QChar::Script script)
{
    return {format.family, format.size, format.bold, format.italic, format.baseline, script};
}

// What it takes to lay out a text, in letters. To find a font for a script and to make its first letters
// takes as long as some hundred letters of a known one, and a text may name a new one for each letter. In a
// narrow column each letter has a line of its own: a word is gone through anew for each of its lines, and
// beyond some 8 million pixels of height Qt hardly comes to an end.
class Effort
{
public:
    Effort(qsizetype most, const Format& around, double column)
        : m_left(most), m_around(around), m_column(column)
    {}

    // Drops the letters for which nothing is left.
    bool spendOn(Span& span)
    {
        constexpr qsizetype ofSpan = 3; // however short it is, or empty
        const QString& text = span.text;
        const qsizetype ofLine = this->ofLine(span.format);
        m_usualWord = usualWord(span.format);
        QTextBoundaryFinder words(QTextBoundaryFinder::Line,
                                  QStringView(text).first(std::min(text.size(), m_left + 1)));
        qsizetype nextWord = words.toNextBoundary();
        m_isNewFont = true;
        for (qsizetype at = 0; at < text.size();) {
            const bool isPair = text[at].isHighSurrogate() && at + 1 < text.size();
            const char32_t letter =
                isPair ? QChar::surrogateToUcs4(text[at], text[at + 1]) : text[at].unicode();
            const qsizetype length = isPair ? 2 : 1;
            if (at == nextWord) {
                m_inWord = 0;
                nextWord = words.toNextBoundary();
            }
            m_inWord += length;
            if (!spend(length * ofLine + ofKind(letter) + ofChange(span.format, letter))) {
                span.text.truncate(at);
                return false;
            }
            at += length;
        }
        if (text.endsWith(u' '))
            m_inWord = 0;
        return spend(std::max<qsizetype>(ofSpan - text.size(), 0) * ofLine);
    }

    bool spendOnEnd(const Paragraph& paragraph)
    {
        m_inWord = 0;
        return spend(ofLine(paragraph.empty() ? Format() : paragraph.back().format));
    }

private:
    bool spend(qsizetype effort) { return (m_left -= effort) >= 0; }

    qsizetype ofLine(const Format& format) const
    {
        constexpr double countsOnce = 200; // pixels
        return qsizetype(std::ceil(format.size.value_or(m_around.size.value_or(countsOnce)) / countsOnce));
    }

    // The fewer lines it needs, the longer it may be.
    qsizetype usualWord(const Format& format) const
    {
        constexpr double usualSize = 18, forEachInLine = 900;
        const double size = format.size.value_or(m_around.size.value_or(usualSize));
        return std::max(qsizetype(m_column / size * forEachInLine), qsizetype(forEachInLine));
    }

    qsizetype ofKind(char32_t letter) const
    {
        constexpr qsizetype ofPicture = 15;
        return m_inWord / m_usualWord + (isPicture(letter) ? ofPicture : 0);
    }

    // A word whose looks, script or direction change is gone through piece by piece.
    qsizetype ofChange(const Format& format, char32_t letter)
    {
        constexpr qsizetype ofScript = 3, ofFont = 800, shortWord = 100;
        constexpr size_t usualFonts = 20;
        const QChar::Script script = scriptOf(letter);
        // Digits, blanks and signs go with the letters around them.
        const bool isOther = script > QChar::Script_Common && script != m_script;
        const bool isPiece = isOther || m_isNewFont || QChar::category(letter) == QChar::Other_Format;
        const qsizetype ofPiece = isPiece ? m_inWord / shortWord : 0;
        if (!isOther && !m_isNewFont)
            return ofPiece;
        m_isNewFont = false;
        if (isOther)
            m_script = script;
        const bool isNew = m_fonts.insert(fontOf(format, m_script)).second;
        return ofPiece + (isOther ? ofScript : 0) + (isNew && m_fonts.size() > usualFonts ? ofFont : 0);
    }

    qsizetype m_left;
    const Format& m_around;
    const double m_column;
    qsizetype m_usualWord = 0;
    qsizetype m_inWord = 0; // letters since the last place where a line could end
    std::set<Font> m_fonts;
    QChar::Script m_script = QChar::Script_Latin;
    bool m_isNewFont = true;
};

} // namespace

bool cutAfter(Flow& flow, qsizetype characters, double column)
{
    Effort effort(characters, flow.format, column);
    for (size_t i = 0; i < flow.paragraphs.size(); ++i) {
        Paragraph& paragraph = flow.paragraphs[i];
        for (size_t j = 0; j < paragraph.size(); ++j) {
            if (!effort.spendOn(paragraph[j])) {
                paragraph.resize(j + 1);
                flow.paragraphs.resize(i + 1);
                return true;
            }
        }
        if (!effort.spendOnEnd(paragraph) && i + 1 < flow.paragraphs.size()) {
            flow.paragraphs.resize(i + 1);
            return true;
        }
    }
    return false;
}

std::vector<Flow> lettersOfEachFont(const Flow& flow)
{
    std::vector<Flow> letters;
    std::set<Font> known;
    for (const Paragraph& paragraph : flow.paragraphs) {
        for (const Span& span : paragraph) {
            QChar::Script last = QChar::Script_Common; // its signs go with the letters around them
            for (const char32_t letter : span.text.toUcs4()) {
                const QChar::Script script = QChar::script(letter);
                if (script <= QChar::Script_Common || std::exchange(last, script) == script ||
                    !known.insert(fontOf(span.format, script)).second)
                    continue;
                const Span alone{QString::fromUcs4(&letter, 1), span.format, {}, {}};
                letters.push_back({.paragraphs = {{alone}}, .format = flow.format});
            }
        }
    }
    return letters;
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
