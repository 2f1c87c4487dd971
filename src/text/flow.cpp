#include "text/flow.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace text {

namespace {

// What it takes to lay out a text, in letters. To find a font and to make its first letters takes as long as
// some hundred letters of a known one, and a text may name a new one for each letter.
class Effort
{
public:
    qsizetype of(const Span& span)
    {
        constexpr qsizetype effortOfSpan = 3; // however short it is, or empty
        constexpr size_t usualFonts = 20;
        constexpr qsizetype effortOfFont = 200;
        const Format& format = span.format;
        const bool isNew =
            m_fonts.emplace(format.family, format.size, format.bold, format.italic, format.baseline).second;
        return std::max(span.text.size(), effortOfSpan) +
               (isNew && m_fonts.size() > usualFonts ? effortOfFont : 0);
    }

private:
    using Font = std::tuple<std::optional<QString>, std::optional<double>, std::optional<bool>,
                            std::optional<bool>, std::optional<Format::Baseline>>;
    std::set<Font> m_fonts;
};

} // namespace

bool cutAfter(Flow& flow, qsizetype characters)
{
    Effort effort;
    for (size_t i = 0; i < flow.paragraphs.size(); ++i) {
        Paragraph& paragraph = flow.paragraphs[i];
        for (size_t j = 0; j < paragraph.size(); ++j) {
            const qsizetype length = effort.of(paragraph[j]);
            if (length > characters) {
                paragraph[j].text.truncate(characters);
                paragraph.resize(j + 1);
                flow.paragraphs.resize(i + 1);
                return true;
            }
            characters -= length;
        }
        if (--characters < 0 && i + 1 < flow.paragraphs.size()) {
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
