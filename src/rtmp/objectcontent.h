#pragma once

#include "rtmp/objectmessage.h"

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

    void fill(ObjectMessageReader& first); // anew, with what the server tells at first
    // Takes over what the server says of one slot or of all, and adds to `changes` what that changed.
    void apply(ObjectEvent event, std::vector<SlotChange>& changes);
    std::vector<SlotChange> everything() const;

private:
    // In the order in which they came. A removed one leaves its place until a good part of them is empty.
    struct Slot
    {
        QString name;
        Value value;
        bool isThere = true;
    };
    // Own writes of one slot. A refusal looks like somebody else's change back to the same value, so what
    // seems refused is kept until the next answer.
    struct Written
    {
        std::deque<Value> waiting; // oldest first
        std::optional<Value> refused;
    };
    void set(QString slot, Value value);
    void remove(const QString& slot);
    bool refuse(const QString& slot);
    std::optional<Value> takeWritten(const QString& slot);
    bool isRemoving(const QString& slot) const;

    // A slot's own name, with its hash, so that a search looks at the text of no other.
    struct Key
    {
        Key(const QString& slot) : name(slot), hash(qHash(name, QHashSeed::globalSeed())) {}
        QStringView name;
        size_t hash;
        friend size_t qHash(const Key& key, size_t = 0) { return key.hash; }
        friend bool operator==(const Key& a, const Key& b) { return a.hash == b.hash && a.name == b.name; }
    };

    std::vector<Slot> m_content;
    QHash<Key, size_t> m_places;
    QHash<QString, Written> m_written;
};

} // namespace rtmp
