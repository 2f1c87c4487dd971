/*
 * Tests the AMF reader and writer against each other and against messages given in hex. readHex
 * turns a whole message into the description of its values, or into "refused" when reading fails,
 * so one table serves good and bad input. throughBytes writes one value and reads it back.
 */
#include "rtmp/amf0.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

std::string readHex(const QByteArray& hex)
{
    // fromHex skips what is not a hex digit, so the tables can use spaces to set the parts of a
    // message apart.
    const auto bytes = QByteArray::fromHex(hex);
    ByteReader in(bytes);
    AmfReader amf(bytes.size());
    const auto values = amf.readAll(in);
    // Failure is kept in the byte reader and has to be asked for after reading; the values alone
    // don't tell it.
    return in.failed() ? "refused" : Value(values).describe().toStdString();
}

Value throughBytes(const Value& value, Encoding encoding)
{
    QByteArray bytes;
    writeAmf(bytes, value, encoding);
    ByteReader in(bytes);
    return AmfReader(bytes.size()).read(in);
}

} // namespace

TEST(Amf, readsWhatPeersWrite)
{
    // All values of a message are read, so each expected text is a list, even around a single
    // value. The rows that are refused hold themselves, claim more than the message has, or cannot
    // be read to the end.
    const struct
    {
        const char* why;
        QByteArray hex;
        const char* value;
    } rows[] = {
        {"simple values", "003ff8000000000000 0101 02000161 05 06", "[1.5, true, \"a\", null, undefined]"},
        {"a record, and a reference to it", "03 0001 78 0000000000000000 00 000009 070000",
         "[{x: 0}, {x: 0}]"},
        {"a class of the server's", "10 0001 43 0001 78 05 000009", "[{x: null}]"},
        {"named fields with a wrong size", "08 00000000 0001 78 0101 000009", "[{x: true}]"},
        {"a list that comes with numbers as names", "08 00000002 0001 30 05 0001 31 0101 000009",
         "[[null, true]]"},
        {"a date and a long text", "0b 40f8000000000000 0000 0c 00000002 6869", "[98304, \"hi\"]"},
        {"AMF 3 integers", "11 04 ff7f 11 04 ffffffff 11 04 bfffffff 11 04 c0808000",
         "[16383, -1, 268435455, -268435456]"},
        {"texts and records by reference", "11 0a 0b 01 03 78 06 05 6869 01 11 0a 00 11 06 02",
         "[{x: \"hi\"}, {x: \"hi\"}, \"hi\"]"},
        {"fixed members, by reference too", "11 09 05 01 0a 13 01 03 78 04 01 0a 01 04 02",
         "[[{x: 1}, {x: 2}]]"},
        {"a list of a server's own class",
         "11 0a 07 43 666c65782e6d6573736167696e672e696f2e4172726179436f6c6c656374696f6e 09 03 01 04 05",
         "[[5]]"},
        {"bytes", "11 0c 05 beef", "[bytes(beef)]"},
        {"a record that holds itself", "03 0001 78 070000 000009", "refused"},
        {"a list that holds itself", "11 09 03 01 09 00", "refused"},
        {"a list longer than the message", "0a ffffffff 05", "refused"},
        {"a text longer than the message", "0c ffffffff 05", "refused"},
        {"an AMF 3 list longer than the message", "11 09 ffffffff 01 01", "refused"},
        {"an unknown kind", "42", "refused"},
        {"a number cut short", "003ff8", "refused"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(readHex(row.hex), row.value) << row.why;
}

TEST(Amf, bringsBackWhatWasWritten)
{
    // In UTF-8 this takes 140,000 bytes, more than the 65,535 that the short AMF 0 text can count,
    // so the long form is needed.
    const QString longText(70'000, u'ж');
    // AMF 3 integers have 29 bits and end at -268,435,456. The negative number lies one below that
    // and 4,000,000,000 far above the range, so both must travel in another form. The bytes are
    // given with their length because they begin with a zero.
    const Value value = Record{{u"number"_s, -0.5},
                               {u"big"_s, 4'000'000'000.0},
                               {u"negative"_s, -268435457},
                               {u"none"_s, nullptr},
                               {u"text"_s, longText},
                               {u"list"_s, ValueList{1, Record{{u"ü"_s, false}}, ValueList{}}},
                               {u"bytes"_s, QByteArray("\0\xff", 2)},
                               {u"date"_s, Date{1.5e12}},
                               {u"xml"_s, Xml{u"<a/>"_s}},
                               {u"undefined"_s, Value()}};
    for (const auto encoding : {Encoding::Amf0, Encoding::Amf3})
        EXPECT_TRUE(throughBytes(value, encoding) == value)
            << throughBytes(value, encoding).describe().toStdString();
}

TEST(Amf, refusesWhatUnfoldsWithoutEnd)
{
    // Each repetition opens one more level. A reader that followed them all by recursion would run
    // out of stack, so it has to give up before that.
    EXPECT_EQ(readHex(QByteArray("0a00000001").repeated(1'000'000)), "refused") << "a million lists deep";
    EXPECT_EQ(readHex(QByteArray("03000161").repeated(1'000'000)), "refused") << "a million records deep";
    EXPECT_EQ(readHex("11" + QByteArray("090301").repeated(1'000'000)), "refused");

    // Each list holds the one before ten times: a hundred bytes for ten thousand million values.
    QByteArray laughs = "11 09 1f 01 09 03 01 01";
    // In AMF 3 a reference is the index times two, its lowest bit being 0. For i = 5 this writes
    // 0a, ten times, for the fifth inner list; the largest, 28, still fits in one byte.
    for (int i = 1; i < 15; ++i)
        laughs +=
            "09 15 01" + QByteArray("09" + QByteArray::number(i * 2, 16).rightJustified(2, '0')).repeated(10);
    EXPECT_EQ(readHex(laughs), "refused");
}

TEST(Amf, writesARecordThatHoldsItselfOnce)
{
    Record record{{u"x"_s, 1}};
    record.set(u"self", ValueList{record});
    // Where the record meets itself again null is written, which ends the descent in both
    // encodings.
    for (const auto encoding : {Encoding::Amf0, Encoding::Amf3})
        EXPECT_EQ(throughBytes(record, encoding).describe(), u"{x: 1, self: [null]}");
    // Takes the record out of itself, so that the two no longer keep each other alive.
    record.clear();
}
