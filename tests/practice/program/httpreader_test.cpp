/*
 * Checks that an HTTP reader takes whole requests out of a stream of bytes and refuses what it
 * can't delimit. Bytes go in through add(), next() gives one request at a time until none is
 * complete, and refusal() holds the status to answer with when reading has failed.
 */
#include "practice/program/httpreader.h"

#include <gtest/gtest.h>

using practice::HttpReader;
using namespace Qt::StringLiterals;

TEST(HttpReader, readsRequestsHoweverTheyArrive)
{
    // The body is exactly 13 bytes long and the next request follows without a gap, so a wrong
    // count would spoil the second one.
    const QByteArray bytes =
        "POST /RestService.ashx?method=a%20b&r=1 HTTP/1.1\r\nHost: x\r\nContent-Length: 13\r\n\r\n"
        "cu=a%26b+c&d="
        "GET /caf%C3%A9 HTTP/1.1\r\nAuthorization: Bearer abc\r\nConnection: close\r\n\r\n";
    // Once byte by byte and once in a single piece. In the second case one add() completes both
    // requests, hence the inner loop.
    for (const qsizetype piece : {qsizetype(1), bytes.size()}) {
        HttpReader reader;
        std::vector<practice::WebRequest> requests;
        for (qsizetype at = 0; at < bytes.size(); at += piece) {
            reader.add(bytes.mid(at, piece));
            while (const auto request = reader.next())
                requests.push_back(*request);
        }
        ASSERT_EQ(requests.size(), 2u);
        EXPECT_EQ(requests[0].path, "/RestService.ashx");
        EXPECT_EQ(requests[0].query.value(u"method"_s), "a b");
        // The form is split at & before it is decoded, so %26 stays inside the value, and +
        // becomes a blank.
        EXPECT_EQ(requests[0].form.value(u"cu"_s), "a&b c");
        EXPECT_EQ(requests[1].path, u"/café"_s);
        EXPECT_EQ(requests[1].token, "abc");
        EXPECT_FALSE(reader.keepsConnection());
    }
}

TEST(HttpReader, refusesWhatItCantReadWhole)
{
    // Where the end of a body is in doubt, its rest could be taken for another request, so such
    // heads are refused. The huge length exceeds 64 bits and must not wrap round. The last head
    // has no end yet, but it is refused at 20'000 bytes rather than collected without limit.
    const struct
    {
        const char* why;
        QByteArray bytes;
        int status;
    } rows[] = {
        {"no request", "hello\r\n\r\n", 400},
        {"no path", "GET http://elsewhere/ HTTP/1.1\r\n\r\n", 400},
        {"two lengths hide a second request",
         "POST / HTTP/1.1\r\nContent-Length: 1\r\nContent-Length: 9\r\n\r\n", 400},
        {"a negative length", "POST / HTTP/1.1\r\nContent-Length: -5\r\n\r\n", 400},
        {"more than memory holds", "POST / HTTP/1.1\r\nContent-Length: 99999999999999999999\r\n\r\n", 413},
        {"pieces", "POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", 501},
        {"a blank in a name hides a field", "GET / HTTP/1.1\r\nContent-Length : 5\r\n\r\n", 400},
        {"a page of a stranger", "POST /control/end HTTP/1.1\r\nOrigin: http://x\r\n\r\n", 403},
        {"a head without end", QByteArray(20'000, 'x'), 431},
    };
    for (const auto& row : rows) {
        HttpReader reader;
        reader.add(row.bytes);
        EXPECT_FALSE(reader.next()) << row.why;
        ASSERT_TRUE(reader.refusal()) << row.why;
        EXPECT_EQ(reader.refusal()->status, row.status) << row.why;
    }
}
