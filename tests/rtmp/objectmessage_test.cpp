/*
 * Compares shared object messages with fixed bytes, in both directions. Reading turns a payload
 * into events that are described as text; writing turns an event into a payload that is compared
 * as hex. The last tests give the reader an event with an unknown value and one that is far too
 * large.
 */
#include "rtmp/objectmessage.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

// Object name with its length, version 0, the value 2 that marks the object as persistent, and
// four more bytes. fromHex skips the spaces. Each event behind it is a kind byte, a four-byte size
// and its content.
const QByteArray head = "0004 726f6f6d 00000000 00000002 00000000 ";

QString describe(const ObjectEvent& event)
{
    // Gives the kind as a number, then name, value and arguments: a change of x to 6 is "4 x 6
    // []". A missing name leaves two spaces.
    return u"%1 %2 %3 %4"_s.arg(event.kind)
        .arg(event.name, event.value.describe(), Value(event.arguments).describe());
}

} // namespace

// The bytes are those of other people's clients and servers: our two ends share this code, so they would
// agree on any mistake.
TEST(ObjectMessages, readWhatOthersSend)
{
    const struct
    {
        Message::Type type;
        QByteArray event;
        QString meaning;
    } rows[] = {
        {Message::Object, "04 0000000c 0001 78 00 4018000000000000", u"4 x 6 []"_s},
        {Message::Object, "05 00000003 0001 78", u"5 x undefined []"_s},
        {Message::Object, "06 00000017 02 0005 68656c6c6f 02 0003 796f75 00 4000000000000000",
         u"6 hello undefined [\"you\", 2]"_s},
        {Message::Object,
         "07 00000024 001b 5368617265644f626a6563742e42616450657273697374656e6365 0005 6572726f72",
         u"7 SharedObject.BadPersistence \"error\" []"_s},
        {Message::Object, "09 00000003 0001 79", u"9 y undefined []"_s},
        {Message::Object, "0b 00000000", u"11  undefined []"_s},
        {Message::Object3, "04 00000006 0001 78 11 04 06", u"4 x 6 []"_s},
    };
    for (const auto& row : rows) {
        // Payloads of type Object3 have one extra byte in front of the name.
        const QByteArray start = row.type == Message::Object3 ? "00" : "";
        const auto message =
            readObjectMessage({row.type, 0, 0, QByteArray::fromHex(start + head + row.event)});
        // Stops the test here on failure, because events[0] is used below.
        ASSERT_TRUE(message && message->events.size() == 1) << row.event.constData();
        EXPECT_EQ(message->object, u"room"_s);
        EXPECT_TRUE(message->persistent);
        EXPECT_EQ(describe(message->events[0]).toStdString(), row.meaning.toStdString());
    }
}

TEST(ObjectMessages, areWrittenAsOtherClientsWriteThem)
{
    const struct
    {
        ObjectEvent event;
        QByteArray bytes;
    } rows[] = {
        {{ObjectEvent::Use}, "01 00000000"},
        {{ObjectEvent::Release}, "02 00000000"},
        {{ObjectEvent::RequestChange, u"x"_s, 5}, "03 0000000c 0001 78 00 4014000000000000"},
        {{ObjectEvent::RequestRemove, u"x"_s}, "0a 00000003 0001 78"},
        {{ObjectEvent::Message, u"hello"_s, {}, {u"you"_s, 2}},
         "06 00000017 02 0005 68656c6c6f 02 0003 796f75 00 4000000000000000"},
    };
    for (const auto& row : rows) {
        const auto message = writeObjectMessage({u"room"_s, 0, true, {row.event}}, Encoding::Amf0);
        // Going through fromHex and back removes the spaces, so both sides are plain hex.
        EXPECT_EQ(message.payload.toHex(), QByteArray::fromHex(head + row.bytes).toHex());
    }
}

TEST(ObjectMessages, keepNothingOfAnEventThatCantBeRead)
{
    // ff is no known type of value. The event's size of 4 covers the name and this byte, so the
    // reader can still find the event behind it.
    const QByteArray unknownValue = "04 00000004 0001 78 ff", success = "0b 00000000";
    const auto message =
        readObjectMessage({Message::Object, 0, 0, QByteArray::fromHex(head + unknownValue + success)});
    ASSERT_TRUE(message && message->events.size() == 1);
    EXPECT_EQ(describe(message->events[0]).toStdString(), "11  undefined []");
}

TEST(ObjectMessages, bringABoundedNumberOfEvents)
{
    const auto size = QByteArray::number(8'000'000, 16).rightJustified(8, '0');
    // One event of kind 9, whose content is names to remove. Two zero bytes make an empty name, so
    // 8,000,000 of them could become 4,000,000 events.
    const auto start = QByteArray::fromHex(head + "09" + size);
    const auto message = readObjectMessage({Message::Object, 0, 0, start + QByteArray(8'000'000, '\0')});
    ASSERT_TRUE(message);
    EXPECT_LE(message->events.size(), 500'000U);
}
