/*
 * Does the accounting that keeps references and nesting in bounds. A list of three numbers has
 * weight 3: finish() charges these 3 again for the kept copy, and each find() charges 3 more.
 */
#include "rtmp/amfbudget.h"

#include <algorithm>

namespace rtmp {

size_t AmfReferences::begin()
{
    m_entries.push_back({m_budget.spent()});
    return m_entries.size() - 1;
}

bool AmfReferences::finish(size_t index, const Value& value)
{
    auto& entry = m_entries[index];
    entry.weight = m_budget.spent() - entry.spentBefore;
    entry.value = value;
    return m_budget.spend(value.holds<ValueList>() ? entry.weight : 0); // a kept list is a copy
}

std::optional<Value> AmfReferences::find(size_t index)
{
    if (index >= m_entries.size() || m_entries[index].weight < 0 || !m_budget.spend(m_entries[index].weight))
        return {};
    return m_entries[index].value;
}

AmfNesting::AmfNesting(Stack& open, const Record* record) : m_open(open)
{
    const bool holdsItself = record && std::any_of(open.begin(), open.end(), [&](const Record* outer) {
                                 return outer && outer->isSame(*record);
                             });
    m_isAllowed = open.size() < AmfBudget::maxDepth && !holdsItself;
    // Pushed even if it isn't allowed, because the destructor pops in either case.
    open.push_back(record);
}

} // namespace rtmp
