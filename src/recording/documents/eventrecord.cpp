#include "recording/documents/eventrecord.h"

#include "base/numbers.h"

#include <algorithm>
#include <cmath>

namespace recording {

EventRecord::EventRecord(XmlNode node)
    : m_node(std::move(node)), m_kind(m_node.attribute("s")), m_time(readTime(m_node.attribute("t")))
{}

double EventRecord::number(const char* attribute, double otherwise) const
{
    const double value = readNumber(text(attribute)).value_or(otherwise);
    return std::isfinite(value) ? value : otherwise;
}

int EventRecord::whole(const char* attribute, int otherwise) const
{
    return readInt(text(attribute), otherwise);
}

// Around an element the record itself would count as the text's outermost one, which tells its looks.
QString EventRecord::markup() const
{
    const std::vector<XmlNode> elements = m_node.children();
    const bool isWhole = elements.size() == 1 && !elements.front().children().empty();
    return isWhole ? elements.front().content() : content();
}

std::vector<EventRecord> EventRecord::readAll(const XmlNode& parent)
{
    std::vector<EventRecord> records;
    for (const XmlNode& node : parent.children("s"))
        records.emplace_back(node);
    // Whoever plays them and whoever jumps into their middle must meet them in the same order.
    std::stable_sort(records.begin(), records.end(),
                     [](const EventRecord& a, const EventRecord& b) { return a.time() < b.time(); });
    return records;
}

Time readTime(const QString& text)
{
    constexpr double longest = 1e12; // thirty years
    const double value = readNumber(text).value_or(0);
    return Time(value > 0 ? qint64(std::min(value, longest)) : 0);
}

} // namespace recording
