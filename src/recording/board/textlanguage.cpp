#include "recording/board/textlanguage.h"

#include "text/flow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr qsizetype longestText = 10000; // characters that are laid out, whatever a record holds
constexpr double margin = 4;

// The text, then "b", "i" and "u" for how it is written.
QStringList partsOf(const EventRecord& record) { return record.content().split(u"~#~"_s); }

QFont fontOf(const EventRecord& record, const QStringList& parts)
{
    QFont font(u"Arial"_s);
    font.setPixelSize(std::clamp(record.whole("ls", 18), 6, 200));
    font.setBold(parts.value(1) == "b"_L1);
    font.setItalic(parts.value(2) == "i"_L1);
    font.setUnderline(parts.value(3) == "u"_L1);
    return font;
}

// As much of it as the class saw. Some signs take far longer than others.
QString wordsOf(const QStringList& parts, const QFont& font)
{
    const QString words = QString(parts.front()).replace(u"~*~"_s, u"\n"_s);
    text::Flow flow{.paragraphs = {{{words, {.size = font.pixelSize()}, {}, {}}}}};
    text::cutAfter(flow, longestText);
    return text::plainText(flow);
}

} // namespace

bool TextLanguage::isBlank(const EventRecord& record) { return partsOf(record).front().trimmed().isEmpty(); }

void TextLanguage::PrepareShape(const EventRecord& record)
{
    QSizeF size = m_paper.sizeOf(record);
    setName(record.name());
    setPosition(m_paper.centreOf(record) - QPointF(size.width(), size.height()) / 2);
    if (size.width() <= 1)
        size.setWidth(200);
    if (size.height() <= 1)
        size.setHeight(25);

    const QStringList parts = partsOf(record);
    constexpr double white = 0xFFFFFF;
    QPainterPath ground;
    ground.addRect({{}, size});
    draw(display::Figure{ground, {}, display::colour(record.number("fc", white), 0.7)});
    // As in the class, where a first line in Hebrew doesn't turn round the sum below it.
    const QFont font = fontOf(record, parts);
    draw(display::Label{QChar(0x200E) + wordsOf(parts, font),
                        QRectF({}, size).adjusted(margin, margin, -margin, -margin), font,
                        display::colour(record.number("lc"))});
}

} // namespace recording
