/*
 * Translates between AMF 0 bytes and Value trees. On the way in, read() handles simple values
 * itself and passes the compound ones to content(), which comes back to read() for each value
 * inside. The AMF 0 and AMF 3 readers draw on one budget but keep separate reference tables. On
 * the way out, a Writer walks the tree and appends to the caller's array; byte arrays, and
 * compound values where AMF 3 was agreed on, go through writeAmf3() behind a marker.
 */
#include "rtmp/amf0.h"

namespace rtmp {

namespace {

enum Marker : quint8 {
    Number = 0x00,
    Boolean = 0x01,
    Text = 0x02,
    Object = 0x03,
    NullMarker = 0x05,
    Undefined = 0x06,
    Reference = 0x07,
    NamedArray = 0x08,
    ObjectEnd = 0x09,
    List = 0x0a,
    DateMarker = 0x0b,
    LongText = 0x0c,
    Unsupported = 0x0d,
    XmlText = 0x0f,
    TypedObject = 0x10,
    Amf3 = 0x11
};

constexpr qsizetype longestName = 0xffff;

// Keys have to be exactly "0", "1", "2" and so on, in this order: "0", "2" stays a record. An
// empty record is no list either.
bool isListOf(const Record& record, qsizetype size)
{
    for (qsizetype i = 0; i < size; ++i) {
        if (record.keyAt(i) != QString::number(i))
            return false;
    }
    return size > 0;
}

} // namespace

QString readName(ByteReader& in) { return QString::fromUtf8(in.take(in.u16())); }

void writeName(QByteArray& out, QStringView name)
{
    const QByteArray text = name.toUtf8().left(longestName);
    ByteWriter writer(out);
    writer.u16(quint16(text.size()));
    writer.bytes(text);
}

// Each value costs one unit of the budget and one level of depth, also when it is read from within
// another. The level is given back when this call returns, whichever way it does.
Value AmfReader::read(ByteReader& in)
{
    const AmfBudget::Level level(m_budget);
    if (level.isTooDeep() || !m_budget.spend(1)) {
        in.fail();
        return {};
    }
    const quint8 marker = in.u8();
    switch (marker) {
    case Number:
        return in.real();
    case Boolean:
        return in.u8() != 0;
    case Text:
        return readName(in);
    case LongText:
        return QString::fromUtf8(in.take(in.u32()));
    case XmlText:
        return Xml{QString::fromUtf8(in.take(in.u32()))};
    case NullMarker:
        return nullptr;
    case Undefined:
    case Unsupported:
        return {};
    case DateMarker: {
        const double milliseconds = in.real();
        in.u16(); // a time zone that nobody sets
        return Date{milliseconds};
    }
    case Amf3:
        return m_amf3.read(in);
    case Reference: {
        if (auto known = m_references.find(in.u16()))
            return std::move(*known);
        in.fail();
        return {};
    }
    default:
        break;
    }
    // The entry is taken before the content is read, so that an outer object gets a lower index
    // than those inside it. Until finish() a reference to it finds nothing, which keeps cycles
    // out. Markers nobody knows come this way too and fail in content().
    const size_t index = m_references.begin();
    Value value = content(in, marker);
    if (in.failed() || !m_references.finish(index, value))
        in.fail();
    return value;
}

// A value that fails is dropped while those before it are kept, so the caller has to ask the input
// whether the list is complete.
ValueList AmfReader::readAll(ByteReader& in)
{
    ValueList values;
    while (in.left() > 0) {
        Value value = read(in);
        if (in.failed())
            break;
        values.push_back(std::move(value));
    }
    return values;
}

Value AmfReader::content(ByteReader& in, quint8 marker)
{
    switch (marker) {
    case TypedObject:
        // The class name is read only to get past it; the fields are those of a plain object.
        readName(in);
        return record(in);
    case Object:
        return record(in);
    case NamedArray:
        return namedArray(in);
    case List:
        return list(in);
    default:
        in.fail();
        return {};
    }
}

// Servers write their lists in this form too, with the numbers as names.
Value AmfReader::namedArray(ByteReader& in)
{
    in.u32(); // a size that writers don't keep to
    const Record record = AmfReader::record(in);
    if (!isListOf(record, record.size()))
        return record;
    ValueList list;
    list.reserve(size_t(record.size()));
    for (qsizetype i = 0; i < record.size(); ++i)
        list.push_back(record.valueAt(i));
    return list;
}

Value AmfReader::list(ByteReader& in)
{
    const quint32 size = in.u32();
    // This has to come before reserve(), or a few bytes that claim four billion values would ask
    // for that much memory.
    if (size > in.left()) { // each value takes a byte at least
        in.fail();
        return {};
    }
    ValueList list;
    list.reserve(size);
    while (list.size() < size && !in.failed())
        list.push_back(read(in));
    return list;
}

Record AmfReader::record(ByteReader& in)
{
    Record record;
    while (!in.failed()) {
        const QString key = readName(in);
        // An empty name alone doesn't end the record, as a field may have one; the end marker must
        // follow. At the end of the input peek() gives -1, so read() runs, fails and thereby stops
        // the loop.
        if (key.isEmpty() && in.peek() == ObjectEnd) {
            in.u8();
            break;
        }
        record.set(key, read(in));
    }
    return record;
}

namespace {

// Both members append to the same array, so that what writeAmf() adds through m_bytes lands right
// after what m_out wrote.
class Writer
{
public:
    explicit Writer(QByteArray& out) : m_bytes(out), m_out(out) {}

    void write(const Value& value)
    {
        if (value.isUndefined())
            m_out.u8(Undefined);
        else if (const auto* flag = value.get<bool>()) {
            m_out.u8(Boolean);
            m_out.u8(*flag);
        } else if (const auto* number = value.get<double>()) {
            m_out.u8(Number);
            m_out.real(*number);
        } else if (const auto* text = value.get<QString>())
            write(text->toUtf8());
        else if (const auto* record = value.get<Record>())
            write(*record);
        else if (const auto* list = value.get<ValueList>())
            write(*list);
        else if (const auto* xml = value.get<Xml>())
            longText(XmlText, xml->text.toUtf8());
        else if (const auto* date = value.get<Date>()) {
            m_out.u8(DateMarker);
            m_out.real(date->milliseconds);
            m_out.u16(0);
        } else if (value.holds<QByteArray>())
            writeAmf(m_bytes, value, Encoding::Amf3); // AMF 0 has no bytes of its own
        else
            m_out.u8(NullMarker);
    }

private:
    void write(const QByteArray& text)
    {
        // The limit counts UTF-8 bytes, not characters: 65,535 still fit the 16-bit size, and
        // 65,536 need the long form.
        if (text.size() > longestName) {
            longText(LongText, text);
            return;
        }
        m_out.u8(Text);
        m_out.u16(quint16(text.size()));
        m_out.bytes(text);
    }
    void longText(Marker marker, const QByteArray& text)
    {
        m_out.u8(marker);
        m_out.u32(quint32(text.size()));
        m_out.bytes(text);
    }
    void write(const Record& record)
    {
        // It has to live until the fields are written, because its destructor takes the record off
        // the stack. The same record may therefore appear twice side by side, but not inside
        // itself.
        const AmfNesting nesting(m_open, &record);
        if (!nesting.isAllowed()) {
            m_out.u8(NullMarker);
            return;
        }
        m_out.u8(Object);
        for (qsizetype i = 0; i < record.size(); ++i) {
            writeName(m_bytes, record.keyAt(i));
            write(record.valueAt(i));
        }
        // An empty name and the end marker, 00 00 09, are what AmfReader::record() stops at.
        m_out.u16(0);
        m_out.u8(ObjectEnd);
    }
    void write(const ValueList& list)
    {
        // Lists pass no record, so only the depth limit stops them.
        const AmfNesting nesting(m_open, nullptr);
        if (!nesting.isAllowed()) {
            m_out.u8(NullMarker);
            return;
        }
        m_out.u8(List);
        m_out.u32(quint32(list.size()));
        for (const auto& item : list)
            write(item);
    }

    QByteArray& m_bytes;
    ByteWriter m_out;
    AmfNesting::Stack m_open;
};

} // namespace

void writeAmf(QByteArray& out, const Value& value, Encoding encoding)
{
    const bool isCompound = value.holds<Record>() || value.holds<ValueList>() || value.holds<QByteArray>();
    // Simple values stay as they are: some servers agree to AMF 3 and read none.
    if (encoding == Encoding::Amf0 || !isCompound) {
        Writer(out).write(value);
        return;
    }
    // The marker switches to AMF 3 for this one value; what follows it in the message is AMF 0
    // again.
    ByteWriter(out).u8(Amf3);
    writeAmf3(out, value);
}

} // namespace rtmp
