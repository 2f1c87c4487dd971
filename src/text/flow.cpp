#include "text/flow.h"

#include <algorithm>

namespace text {

bool cutAfter(Flow& flow, qsizetype characters)
{
    for (size_t i = 0; i < flow.paragraphs.size(); ++i) {
        Paragraph& paragraph = flow.paragraphs[i];
        for (size_t j = 0; j < paragraph.size(); ++j) {
            QString& text = paragraph[j].text;
            const qsizetype length = std::max<qsizetype>(text.size(), 1); // an empty span costs, too
            if (length > characters) {
                text.truncate(characters);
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
