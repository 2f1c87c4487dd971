#pragma once

#include "rtmp/objectmessage.h"
#include "rtmp/slottable.h"

#include <deque>
#include <optional>

namespace rtmp {

// What a client knows of a shared object, and its own writes that the server has yet to answer.
class ObjectContent
{
public:
    const Value& value(const QString& slot) const;
    QStringList slotNames() const; // in the order in which they came

    void expect(const QString& slot, const Value& written); // undefined stands for a removal
    void clear();                                           // also what was expected

    // Anew, with what the server tells at first. Gives what everything() would, while the names are at hand.
    std::vector<SlotChange> fill(ObjectMessageReader& first);
    // Takes over what the server says of one slot or of all, and adds to `changes` what that changed.
    void apply(ObjectEvent event, std::vector<SlotChange>& changes);
    std::vector<SlotChange> everything() const;

private:
    // Own writes of one slot. A refusal looks like somebody else's change back to the same value, so what
    // seems refused is kept until the next answer.
    struct Written
    {
        std::deque<Value> waiting; // oldest first
        std::optional<Value> refused;
    };
    bool refuse(const QString& slot);
    std::optional<Value> takeWritten(const QString& slot);
    bool isRemoving(const QString& slot) const;

    SlotTable m_content;
    QHash<QString, Written> m_written;
};

} // namespace rtmp
