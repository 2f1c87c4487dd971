#include "whiteboard/workspace/unconfirmed.h"

#include "drawing/ratios.h"

#include <algorithm>
#include <ranges>

using namespace Qt::StringLiterals;

namespace {

bool isSameShape(const ShapeRecord& one, const ShapeRecord& other)
{
    return one.uniqueName == other.uniqueName && one.parentId == other.parentId;
}

} // namespace

void Unconfirmed::sent(Change change)
{
    const ShapeRecord& record = change.record;
    const bool isWhole = !isStroke(record.type) || ratios::field(record.shapeRatios, 4).contains(u';');
    if (isWhole) // else the stroke lacks what was drawn before
        std::erase_if(m_lost, [&](const Change& older) { return isSameShape(older.record, record); });
    const size_t content = contentHash(record);
    m_sent.push_back({std::move(change), content, ++m_count});
}

void Unconfirmed::finished(const ShapeRecord& stroke)
{
    const auto complete = [&](Change& change) {
        if (!isSameShape(change.record, stroke))
            return false;
        change.record = stroke;
        change.action = u"done"_s;
        return true;
    };
    std::ranges::any_of(m_sent | std::views::reverse, [&](Sent& sent) { return complete(sent.change); });
    std::ranges::any_of(m_lost, complete); // the connection was lost while he drew
}

void Unconfirmed::cameBack(const ShapeRecord& own)
{
    const auto isIts = [&](const Sent& sent) { return isSameShape(sent.change.record, own); };
    auto found = std::ranges::find_if(m_sent, [&, content = contentHash(own)](const Sent& sent) {
        return sent.content == content && isIts(sent);
    });
    if (found == m_sent.end())
        found = std::ranges::find_if(m_sent, isIts); // the server has written it in another way
    if (found != m_sent.end())
        m_sent.erase(m_sent.begin(), found + 1);
}

void Unconfirmed::arrived(quint64 count)
{
    while (!m_sent.empty() && m_sent.front().number <= count)
        m_sent.pop_front();
}

void Unconfirmed::othersWrote(const ShapeRecord& record)
{
    for (Sent& sent : m_sent) {
        if (isSameShape(sent.change.record, record))
            sent.change.before = contentOf(record);
    }
}

void Unconfirmed::connectionLost()
{
    for (Sent& sent : std::exchange(m_sent, {})) {
        const auto older = std::ranges::find_if(
            m_lost, [&](const Change& change) { return isSameShape(change.record, sent.change.record); });
        if (older != m_lost.end()) {
            sent.change.before = older->before;
            m_lost.erase(older);
        }
        m_lost.push_back(std::move(sent.change));
    }
}

QStringList Unconfirmed::lostOn() const
{
    QStringList parents;
    for (const Change& change : m_lost)
        parents.append(change.record.parentId);
    parents.removeDuplicates();
    return parents;
}

std::vector<Unconfirmed::Change> Unconfirmed::takeLost(const QString& parentId)
{
    std::vector<Change> taken;
    std::erase_if(m_lost, [&](Change& change) {
        const bool isThere = change.record.parentId == parentId;
        if (isThere)
            taken.push_back(std::move(change));
        return isThere;
    });
    return taken;
}

void Unconfirmed::moveLost(const QString& parentId, const QString& toParentId)
{
    for (Change& change : m_lost) {
        if (change.record.parentId == parentId)
            change.record.parentId = toParentId;
    }
}
