#pragma once

#include "rtmp/amfbudget.h"
#include "rtmp/bytes.h"

namespace rtmp {

// Reads AMF 3 values. One reader serves a whole message, because references reach back over its values. What
// can't be read fails the input.
class Amf3Reader
{
public:
    explicit Amf3Reader(AmfBudget& budget) : m_budget(budget), m_references(budget) {}
    Value read(ByteReader& in);

private:
    struct Traits
    {
        QString className;
        QStringList members;
        bool isExternal = false;
        bool isDynamic = false;
    };
    // A number that starts either a reference (its index) or something new (its size or kind).
    struct Head
    {
        bool isReference = false;
        quint32 number = 0;
    };
    static quint32 number(ByteReader& in);
    static Head head(ByteReader& in);
    QString text(ByteReader& in);
    Value content(ByteReader& in, quint8 marker, quint32 size);
    Value array(ByteReader& in, quint32 size);
    Value object(ByteReader& in, quint32 kind);
    std::shared_ptr<const Traits> traits(ByteReader& in, quint32 kind);
    void dynamicFields(ByteReader& in, Record& record);

    AmfBudget& m_budget;
    AmfReferences m_references;
    std::vector<QString> m_texts;
    std::vector<std::shared_ptr<const Traits>> m_traits;
};

// A record that holds itself is written as null where it would start again.
void writeAmf3(QByteArray& out, const Value& value);

} // namespace rtmp
