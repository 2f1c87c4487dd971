/*
 * Feeds RTMP chunks, written by hand or by the writer, to the chunk reader and compares the
 * messages that come out. The bytes are cut into pieces, the reader is drained after each piece,
 * and every message becomes a line of text, so that results from different cuts can be compared
 * directly.
 */
#include "rtmp/chunks.h"

#include <QStringList>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

// Each message as "type stream time content", whether the bytes come in one piece or one by one.
QStringList read(const QByteArray& bytes, qsizetype piece)
{
    ChunkReader reader;
    QStringList messages;
    for (qsizetype at = 0; at < bytes.size(); at += piece) {
        reader.add(bytes.mid(at, piece));
        // One piece can finish several messages, so the reader is emptied before it gets more.
        while (const auto message = reader.next()) {
            messages.append(u"%1 %2 %3 %4"_s.arg(message->type)
                                .arg(message->stream)
                                .arg(message->timestamp)
                                .arg(QString::fromLatin1(message->payload)));
        }
    }
    if (reader.failed())
        messages.append(u"failed"_s);
    return messages;
}

QByteArray hex(const QByteArray& text) { return QByteArray::fromHex(text); }

} // namespace

TEST(Chunks, becomeMessagesHoweverTheBytesAreCut)
{
    const auto small = hex("02 000000 000004 01 00000000 00000002"); // from here on two bytes to a chunk
    const struct
    {
        const char* why;
        QByteArray bytes;
        // First bytes 04, 44, 84 and c4 all mean channel 4, with less header each time. In the
        // second row the time starts at 2000, grows by 20 and by 10, and c4 repeats the 10 to
        // reach 2040. Straight after a full header, c4 keeps the time 2000.
        QStringList messages;
    } rows[] = {
        {"two messages interleaved",
         small + hex("04 000014 000003 08 01000000 6161 06 000015 000003 09 01000000 6262 c4 61 c6 62"),
         {u"8 1 20 aaa"_s, u"9 1 21 bbb"_s}},
        {"shorter headers say what changed",
         hex("04 0007d0 000001 08 01000000 61 44 000014 000002 09 6262 84 00000a 6363 c4 6464"),
         {u"8 1 2000 a"_s, u"9 1 2020 bb"_s, u"9 1 2030 cc"_s, u"9 1 2040 dd"_s}},
        {"the same again after a full header",
         hex("04 0007d0 000001 08 01000000 61 c4 62"),
         {u"8 1 2000 a"_s, u"8 1 2000 b"_s}},
        {"a late time stands in every chunk",
         small + hex("04 ffffff 000003 08 01000000 01000000 6161 c4 01000000 61"),
         {u"8 1 16777216 aaa"_s}},
        {"far channels",
         hex("00 05 000001 000001 08 01000000 61 01 0501 000002 000001 08 01000000 62"),
         {u"8 1 1 a"_s, u"8 1 2 b"_s}},
        {"a message given up",
         small + hex("04 000001 000003 08 01000000 6161 02 000000 000004 02 00000000 0000 c2 0004 04 000002 "
                     "000001 08 01000000 62"),
         {u"8 1 2 b"_s}},
        {"an empty message", hex("04 000001 000000 08 01000000"), {u"8 1 1 "_s}},
        {"chunks of nothing", hex("02 000000 000004 01 00000000 00000000"), {u"failed"_s}},
    };
    for (const auto& row : rows) {
        // Pieces of 1 cut inside every field; 1000 is longer than any row, so the row arrives
        // whole.
        for (const qsizetype piece : {1, 3, 1000})
            EXPECT_EQ(read(row.bytes, piece), row.messages) << row.why << ", in pieces of " << piece;
    }
}

TEST(Chunks, bringBackWhatWasWritten)
{
    for (const quint32 chunkSize : {128U, 4096U}) {
        ChunkWriter writer;
        writer.setChunkSize(chunkSize);
        // setChunkSize is given no buffer to write to, so the reader learns the size from this
        // message built by hand.
        QByteArray bytes =
            hex("02 000000 000004 01 00000000") + hex(chunkSize == 128 ? "00000080" : "00001000");
        // 0xffffff is the first time that needs the longer form, because that value in the
        // three-byte field is itself the mark for it.
        for (const quint32 time : {5U, 0xffffffU, 0xfffffffeU})
            writer.write(bytes, {Message::Video, 3, time, QByteArray(4096, 'v')});
        const QString content(4096, u'v');
        EXPECT_EQ(read(bytes, 100), QStringList({u"9 3 5 "_s + content, u"9 3 16777215 "_s + content,
                                                 u"9 3 4294967294 "_s + content}));
    }
}
