#include "people/chat/chatmarkup.h"

#include "base/writing.h"
#include "text/markup.h"

#include <array>
#include <utility>

using namespace Qt::StringLiterals;

namespace people {

namespace {

// "smiley/s1" and so on, as other kinds of client name their pictures.
constexpr std::array<QStringView, 16> smileys{u";)", u":)",        u":D",          u":p",   u":o", u":?",
                                              u":(", u":|",        u":s",          u":B",   u":x", u":[",
                                              u"★",  u"Thumbs Up", u"Thumbs down", u"Claps"};
constexpr auto smileyCode = "smiley/s"_L1;

QStringView smileyIn(QStringView path)
{
    const qsizetype code = path.indexOf(smileyCode);
    if (code < 0)
        return {};
    QStringView number = path.sliced(code + smileyCode.size());
    if (number.endsWith(".png"_L1))
        number.chop(4);
    const size_t index = size_t(number.toUInt()) - 1;
    return index < smileys.size() ? smileys[index] : QStringView();
}

// Some write only the code, as a word of its own.
QString withSmileys(const QString& text)
{
    if (!text.contains(smileyCode))
        return text;
    QStringList words = text.split(u' ');
    for (QString& word : words) {
        if (word.startsWith(smileyCode) && !smileyIn(word).isEmpty())
            word = smileyIn(word).toString();
    }
    return words.join(u' ');
}

bool isBlank(QChar letter)
{
    return letter.isSpace() || letter.category() == QChar::Other_Format ||
           letter.category() == QChar::Other_Control;
}

// Thousands of empty lines would push away what the others have said.
void closeGaps(text::Flow& flow)
{
    constexpr int most = 2; // in a row
    int emptyLines = 0;
    bool isLineEmpty = true;
    const auto endLine = [&] { // false: it is one empty line too many
        return !std::exchange(isLineEmpty, true) || ++emptyLines <= most;
    };
    std::vector<text::Paragraph> kept;
    for (text::Paragraph& paragraph : flow.paragraphs) {
        bool isEmpty = true;
        for (text::Span& span : paragraph) {
            QString text;
            for (const QChar letter : std::as_const(span.text)) {
                const bool ends = letter == u'\n' || letter == QChar::LineSeparator;
                if (ends && !endLine())
                    continue;
                if (!isBlank(letter)) {
                    isLineEmpty = false;
                    emptyLines = 0;
                }
                isEmpty = isEmpty && !ends && isBlank(letter);
                text += letter;
            }
            span.text = text;
        }
        if (endLine() || !isEmpty)
            kept.push_back(std::move(paragraph));
    }
    flow.paragraphs = std::move(kept);
}

// The words on a link could promise another place than the one where it leads.
QString addressOf(const QString& link)
{
    const qsizetype scheme = link.startsWith("http://"_L1) ? 7 : link.startsWith("https://"_L1) ? 8 : 0;
    return link.sliced(scheme);
}

} // namespace

QString markupOf(const QString& typed) { return "<p><span>"_L1 + text::escaped(typed) + "</span></p>"_L1; }

text::Flow convertIntoFlow(QStringView markup)
{
    text::Flow flow = text::readOrPlain(markup);
    for (text::Paragraph& paragraph : flow.paragraphs) {
        QString link;
        for (text::Span& span : paragraph) {
            if (!span.picture.isEmpty())
                span.text = smileyIn(span.picture).toString();
            else if (span.link.isEmpty())
                span.text = withSmileys(span.text);
            else
                span.text = span.link == link ? QString() : addressOf(span.link);
            link = std::exchange(span.link, {});
            span.picture.clear();
        }
    }
    closeGaps(flow);
    return flow;
}

QString convertIntoPlainText(QStringView markup)
{
    text::Flow flow = convertIntoFlow(markup);
    text::cutAfter(flow, longestText);
    return withoutPiles(text::plainText(flow)).replace(u'\t', u' ');
}

} // namespace people
