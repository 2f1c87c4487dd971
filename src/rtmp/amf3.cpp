/*
 * Translates between AMF 3 bytes and Value trees. Most items start with a number of up to 29 bits
 * whose lowest bit tells a reference from something new. The reader keeps three tables for these
 * references, one each for texts, traits and compound values, and they must be filled in the order
 * of the input or later indexes point to the wrong item. Compound values pass from read() through
 * content() and back to read() for what they hold. The Writer produces no references: it spells
 * out each text and object in full.
 */
#include "rtmp/amf3.h"

#include <algorithm>
#include <cmath>

namespace rtmp {

namespace {

enum Marker : quint8 {
    Undefined = 0x00,
    NullMarker = 0x01,
    False = 0x02,
    True = 0x03,
    Integer = 0x04,
    Real = 0x05,
    Text = 0x06,
    XmlDocument = 0x07,
    DateMarker = 0x08,
    Array = 0x09,
    Object = 0x0a,
    XmlText = 0x0b,
    Bytes = 0x0c
};

constexpr qint32 largestInteger = (1 << 28) - 1;
constexpr quint32 numberBits = 29;

} // namespace

// Seven bits in each of the first three bytes, eight in the fourth.
quint32 Amf3Reader::number(ByteReader& in)
{
    quint32 value = 0;
    for (int i = 0; i < 3; ++i) {
        const quint8 byte = in.u8();
        value = value << 7 | (byte & 0x7f);
        if (!(byte & 0x80))
            return value;
    }
    return value << 8 | in.u8();
}

Amf3Reader::Head Amf3Reader::head(ByteReader& in)
{
    const quint32 value = number(in);
    // A number of 7 means something new with size 3, and 6 means the reference with index 3.
    return {!(value & 1), value >> 1};
}

QString Amf3Reader::text(ByteReader& in)
{
    const Head head = Amf3Reader::head(in);
    if (head.isReference) {
        if (head.number < m_texts.size())
            return m_texts[head.number];
        in.fail();
        return {};
    }
    const auto text = QString::fromUtf8(in.take(head.number));
    // Empty texts get no index. Storing one would shift the indexes of all texts after it.
    if (!text.isEmpty())
        m_texts.push_back(text);
    return text;
}

Value Amf3Reader::read(ByteReader& in)
{
    const AmfBudget::Level level(m_budget);
    if (level.isTooDeep() || !m_budget.spend(1)) {
        in.fail();
        return {};
    }
    const quint8 marker = in.u8();
    switch (marker) {
    case Undefined:
        return {};
    case NullMarker:
        return nullptr;
    case False:
        return false;
    case True:
        return true;
    case Integer: {
        const auto value = qint32(number(in));
        // The 29 bits hold a two's complement number, so the upper half is negative: 0x1fffffff is
        // 536,870,911 - 536,870,912 = -1.
        return value > largestInteger ? value - (1 << numberBits) : value;
    }
    case Real:
        return in.real();
    case Text:
        return text(in);
    default:
        break;
    }

    // Dates, XML, bytes, arrays and objects all start with a head and share one table. For a date
    // only the reference bit matters; its number goes unused.
    const Head head = Amf3Reader::head(in);
    if (head.isReference) {
        if (auto known = m_references.find(head.number))
            return std::move(*known);
        in.fail();
        return {};
    }
    // Taken before the content, so that a container comes before what it holds. A container around
    // another one, as in object(), takes an entry of its own besides the inner one.
    const size_t index = m_references.begin();
    Value value = content(in, marker, head.number);
    if (in.failed() || !m_references.finish(index, value))
        in.fail();
    return value;
}

Value Amf3Reader::content(ByteReader& in, quint8 marker, quint32 size)
{
    switch (marker) {
    case DateMarker:
        return Date{in.real()};
    case XmlDocument:
    case XmlText:
        return Xml{QString::fromUtf8(in.take(size))};
    case Bytes:
        return in.take(size).toByteArray();
    case Array:
        return array(in, size);
    case Object:
        return object(in, size);
    default:
        in.fail();
        return {};
    }
}

// Named entries come first; an array that has any becomes a record, with the numbered ones under their
// number.
Value Amf3Reader::array(ByteReader& in, quint32 size)
{
    Record record;
    dynamicFields(in, record);
    // Checked only after the named entries, since what is left now is all that the numbered ones
    // can use, and before reserve(), which would otherwise trust the size.
    if (size > in.left()) { // each value takes a byte at least
        in.fail();
        return {};
    }
    if (record.isEmpty()) {
        ValueList list;
        list.reserve(size);
        while (list.size() < size && !in.failed())
            list.push_back(read(in));
        return list;
    }
    for (quint32 i = 0; i < size && !in.failed(); ++i)
        record.set(QString::number(i), read(in));
    return record;
}

void Amf3Reader::dynamicFields(ByteReader& in, Record& record)
{
    while (!in.failed()) {
        // A failed text is empty as well, so broken input ends the loop here.
        const QString key = text(in);
        if (key.isEmpty())
            return;
        record.set(key, read(in));
    }
}

std::shared_ptr<const Amf3Reader::Traits> Amf3Reader::traits(ByteReader& in, quint32 kind)
{
    // The head has already taken one bit off. Of the rest, bit 0 means new traits, bit 1 external,
    // bit 2 dynamic, and the bits above count the fixed members. Without bit 0, the bits above it
    // are an index into the known traits.
    if (!(kind & 1)) {
        const quint32 index = kind >> 1;
        return index < m_traits.size() ? m_traits[index] : nullptr;
    }
    const auto traits = std::make_shared<Traits>();
    traits->isExternal = kind & 2;
    traits->isDynamic = kind & 4;
    traits->className = text(in);
    const quint32 members = kind >> 3;
    // Each name takes a byte at least, so a larger count can't be true. The caller turns the null
    // into a failed input.
    if (members > in.left())
        return nullptr;
    for (quint32 i = 0; i < members && !in.failed(); ++i)
        traits->members.append(text(in));
    m_traits.push_back(traits);
    return traits;
}

Value Amf3Reader::object(ByteReader& in, quint32 kind)
{
    // This shared pointer keeps the traits alive while the reads below add to m_traits, which may
    // move its elements.
    const auto traits = Amf3Reader::traits(in, kind);
    if (!traits) {
        in.fail();
        return {};
    }
    if (traits->isExternal) {
        // Two classes that servers wrap around lists and records; others write themselves in unknown ways.
        if (traits->className.endsWith(u".ArrayCollection") || traits->className.endsWith(u".ObjectProxy"))
            return read(in);
        in.fail();
        return {};
    }
    Record record;
    // Fixed members come as bare values in the order of the traits; their names were sent only
    // once, with the traits.
    for (const auto& member : traits->members) {
        if (in.failed())
            break;
        record.set(member, read(in));
    }
    if (traits->isDynamic)
        dynamicFields(in, record);
    return record;
}

namespace {

class Writer
{
public:
    explicit Writer(QByteArray& out) : m_out(out) {}

    void write(const Value& value)
    {
        if (value.isUndefined())
            m_out.u8(Undefined);
        else if (const auto* flag = value.get<bool>())
            m_out.u8(*flag ? True : False);
        else if (const auto* real = value.get<double>())
            write(*real);
        else if (const auto* text = value.get<QString>())
            marked(Text, text->toUtf8());
        else if (const auto* record = value.get<Record>())
            write(*record);
        else if (const auto* list = value.get<ValueList>())
            write(*list);
        else if (const auto* bytes = value.get<QByteArray>())
            marked(Bytes, *bytes);
        else if (const auto* xml = value.get<Xml>())
            marked(XmlText, xml->text.toUtf8());
        else if (const auto* date = value.get<Date>()) {
            m_out.u8(DateMarker);
            number(1);
            m_out.real(date->milliseconds);
        } else
            m_out.u8(NullMarker);
    }

private:
    void write(double value)
    {
        // NaN differs from itself and infinity is out of range, so both go out as Real, and the
        // cast to qint32 below sees only numbers that fit.
        const bool isWhole = std::trunc(value) == value && std::abs(value) <= largestInteger;
        // An integer has no negative zero, so that one is written as Real to keep its sign.
        if (isWhole && !(value == 0 && std::signbit(value))) {
            m_out.u8(Integer);
            // The mask cuts a negative number to 29 bits: -1 becomes 0x1fffffff, which the reader
            // turns back into -1.
            number(quint32(qint32(value)) & ((1U << numberBits) - 1));
        } else {
            m_out.u8(Real);
            m_out.real(value);
        }
    }
    void write(const Record& record)
    {
        const AmfNesting nesting(m_open, &record);
        if (!nesting.isAllowed()) {
            m_out.u8(NullMarker);
            return;
        }
        m_out.u8(Object);
        // In the reader, 0x0b is 11: the lowest bit says new and leaves 5, which is binary 101, so
        // new traits, not external, dynamic, and 5 >> 3 = 0 members.
        m_out.u8(0x0b); // new object, new traits, dynamic, no fixed members
        // The empty class name. The same single byte, 0x01, ends the fields below.
        sized({});
        for (qsizetype i = 0; i < record.size(); ++i) {
            if (record.keyAt(i).isEmpty())
                continue; // would end the record
            sized(record.keyAt(i).toUtf8());
            write(record.valueAt(i));
        }
        sized({});
    }
    void write(const ValueList& list)
    {
        const AmfNesting nesting(m_open, nullptr);
        if (!nesting.isAllowed()) {
            m_out.u8(NullMarker);
            return;
        }
        m_out.u8(Array);
        number(quint32(list.size()) << 1 | 1);
        // An empty key says that no named entries come before the items.
        sized({});
        for (const auto& item : list)
            write(item);
    }

    void marked(Marker marker, const QByteArray& bytes)
    {
        m_out.u8(marker);
        sized(bytes);
    }
    void sized(const QByteArray& bytes)
    {
        number(quint32(bytes.size()) << 1 | 1);
        m_out.bytes(bytes);
    }
    void number(quint32 value)
    {
        // In the long form the last byte carries eight bits, so the shifts are 22, 15 and 8
        // instead of multiples of seven. The first byte is written even if its bits are zero: 1 <<
        // 21 becomes 80 c0 80 00.
        if (value >= 1U << 21) {
            m_out.u8(quint8(value >> 22 | 0x80));
            m_out.u8(quint8(value >> 15 | 0x80));
            m_out.u8(quint8(value >> 8 | 0x80));
            m_out.u8(quint8(value));
            return;
        }
        if (value >= 1U << 14)
            m_out.u8(quint8(value >> 14 | 0x80));
        if (value >= 1U << 7)
            m_out.u8(quint8(value >> 7 | 0x80));
        m_out.u8(quint8(value & 0x7f));
    }

    ByteWriter m_out;
    AmfNesting::Stack m_open;
};

} // namespace

void writeAmf3(QByteArray& out, const Value& value) { Writer(out).write(value); }

} // namespace rtmp
