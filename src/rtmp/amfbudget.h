#pragma once

#include "base/value.h"

#include <optional>

namespace rtmp {

// How much one message may unfold to, by its size. A reference costs as much as what it stands for, so that a
// few bytes can't become a tree that fills the memory or that nobody can walk.
class AmfBudget
{
public:
    static constexpr int maxDepth = 64;

    explicit AmfBudget(qsizetype messageSize)
        : m_limit(std::min<qsizetype>(10'000 + 30 * messageSize, 2'000'000))
    {}
    // For what comes by the thousand: no more values than there are bytes, so references gain nothing.
    static AmfBudget withoutGain(qsizetype messageSize)
    {
        AmfBudget budget(0);
        budget.m_limit = 100 + messageSize;
        return budget;
    }
    bool spend(qsizetype values) { return (m_spent += values) <= m_limit; }
    qsizetype spent() const { return m_spent; }

    // One level of nesting, for as long as it lives.
    class Level
    {
    public:
        explicit Level(AmfBudget& budget) : m_budget(budget) { ++m_budget.m_depth; }
        ~Level() { --m_budget.m_depth; }
        bool isTooDeep() const { return m_budget.m_depth > maxDepth; }

    private:
        AmfBudget& m_budget;
    };

private:
    qsizetype m_limit;
    qsizetype m_spent = 0;
    int m_depth = 0;
};

// What later values of a message may refer to, by the order in which it began.
class AmfReferences
{
public:
    explicit AmfReferences(AmfBudget& budget) : m_budget(budget) {}

    size_t begin(); // until it is finished, a reference to it would be a cycle
    bool finish(size_t index, const Value& value);
    std::optional<Value> find(size_t index);

private:
    struct Entry
    {
        qsizetype spentBefore = 0;
        qsizetype weight = -1;
        Value value;
    };
    AmfBudget& m_budget;
    std::vector<Entry> m_entries;
};

// One record or list that is being written, inside those that are open already.
class AmfNesting
{
public:
    using Stack = std::vector<const Record*>;
    AmfNesting(Stack& open, const Record* record);
    ~AmfNesting() { m_open.pop_back(); }
    bool isAllowed() const { return m_isAllowed; } // not too deep, and no record inside itself

private:
    Stack& m_open;
    bool m_isAllowed;
};

} // namespace rtmp
