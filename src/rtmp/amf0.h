#pragma once

#include "rtmp/amf3.h"

namespace rtmp {

// Reads the values of one message: AMF 0, and AMF 3 where it is marked. One reader serves the whole message,
// because references reach back over its values. What can't be read fails the input.
class AmfReader
{
public:
    explicit AmfReader(qsizetype messageSize) : m_budget(messageSize) {}
    explicit AmfReader(AmfBudget budget) : m_budget(budget) {}

    Value read(ByteReader& in);
    ValueList readAll(ByteReader& in); // up to the end, or to the first that can't be read

private:
    Value content(ByteReader& in, quint8 marker);
    Value namedArray(ByteReader& in);
    Value list(ByteReader& in);
    Record record(ByteReader& in);

    AmfBudget m_budget;
    AmfReferences m_references{m_budget};
    Amf3Reader m_amf3{m_budget};
};

// What the two ends of a connection agreed on for values inside a message.
enum class Encoding : quint8 { Amf0 = 0, Amf3 = 3 };

// A record that holds itself is written as null where it would start again.
void writeAmf(QByteArray& out, const Value& value, Encoding encoding = Encoding::Amf0);

// Names stand without a marker and have 65,535 bytes at most; what is longer is cut.
QString readName(ByteReader& in);
void writeName(QByteArray& out, QStringView name);

} // namespace rtmp
