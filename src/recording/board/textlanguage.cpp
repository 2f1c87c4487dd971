/*
 * Builds the node for one box of recorded text: a coloured ground, and the words as a child node
 * on it. PrepareShape() sets place, size and ground at once, but leaves reading and laying out the
 * words to the shared turns.
 */
#include "recording/board/textlanguage.h"

#include "text/flow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr double margin = 4;

// The text, then "b", "i" and "u" for how it is written.
QStringList partsOf(const EventRecord& record) { return record.content().split(u"~#~"_s); }

text::Flow flowOf(const EventRecord& record, double width)
{
    // Parts that are absent read as empty, which means plain: "Hi~#~b~#~~#~u" gives bold and
    // underlined, "Hi" alone neither.
    const QStringList parts = partsOf(record);
    text::Flow flow{.format = {.bold = parts.value(1) == "b"_L1,
                               .italic = parts.value(2) == "i"_L1,
                               .underline = parts.value(3) == "u"_L1,
                               .colour = display::colour(record.number("lc")).rgb() & 0xFFFFFF,
                               .size = std::clamp(record.whole("ls", 18), 6, 200),
                               .family = u"Arial"_s}};
    for (const QString& line : parts.front().split(u"~*~"_s))
        flow.paragraphs.push_back({{line, {}, {}, {}}});
    text::cutAfter(flow, text::longestText, width);
    return flow;
}

} // namespace

bool TextLanguage::isBlank(const EventRecord& record) { return partsOf(record).front().trimmed().isEmpty(); }

void TextLanguage::PrepareShape(const EventRecord& record)
{
    QSizeF size = m_paper.sizeOf(record);
    setName(record.name());
    // Placed by the recorded size, before the defaults below apply: a box recorded without a width
    // starts at its centre and extends 200 to the right.
    setPosition(m_paper.centreOf(record) - QPointF(size.width(), size.height()) / 2);
    if (size.width() <= 1)
        size.setWidth(200);
    if (size.height() <= 1)
        size.setHeight(25);

    constexpr double white = 0xFFFFFF;
    QPainterPath ground;
    ground.addRect({{}, size});
    draw(display::Figure{ground, {}, display::colour(record.number("fc", white), 0.7)});
    add(m_text);
    const double width = size.width();
    const auto layOut = [this, width](const text::Flow& flow) {
        m_text->document().setMargin(margin);
        m_text->document().setWidth(width);
        m_text->document().setFlow(flow);
    };
    // The record and the width are captured by value, since the turn may come after the caller's
    // record has gone.
    m_turns->add(
        {weak_from_this(), [=] { return flowOf(record, width); }, layOut, [this] { m_text->refresh(); }},
        *m_text, size);
}

} // namespace recording
