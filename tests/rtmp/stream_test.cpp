/*
 * Runs a client connection and a server-side peer against each other in one process, over a
 * simulated wire and a clock moved by hand, and checks how streams share that connection. The
 * fixture connects in its constructor and turns what the peer is told into lines of text. Tests
 * act on client streams or let the peer send, advance the clock so that messages travel, and
 * compare whole lists, so order counts as much as content.
 */
#include "rtmp/connection.h"
#include "rtmp/memorywire.h"
#include "rtmp/peer.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

class Streams : public testing::Test
{
protected:
    Streams()
    {
        // The peer exists only once the wire has accepted, so its handlers are set here, before
        // the client's first request can reach it. Tests may use it at once because the
        // constructor has already let a second pass.
        wire.onAccept = [this](std::unique_ptr<Transport> transport) {
            peer = makePeer(time, std::move(transport));
            peer->onConnect = [this](const Peer::ConnectRequest&) { peer->accept(); };
            peer->onPublish = [this](quint32 stream, const QString& name, Stream::Publish mode) {
                heard.append(u"%1 publishes %2 %3"_s.arg(stream).arg(name).arg(int(mode)));
            };
            peer->onPlay = [this](quint32 stream, const QString& name, double start) {
                heard.append(u"%1 plays %2 from %3"_s.arg(stream).arg(name).arg(start));
            };
            peer->onStreamCommand = [this](quint32 stream, const QString& command,
                                           const ValueList& arguments) {
                heard.append(QString::number(stream) + u' ' + command + Value(arguments).describe());
            };
            peer->onCloseStream = [this](quint32 stream) { heard.append(u"%1 closed"_s.arg(stream)); };
            peer->onMedia = [this](quint32 stream, const MediaView& message) {
                heard.append(u"%1 sends %2 at %3: %4"_s.arg(stream)
                                 .arg(message.kind)
                                 .arg(message.timestamp)
                                 .arg(QString::fromLatin1(message.payload.toByteArray().left(20).toHex())));
            };
        };
        client->connect(u"rtmp://class/room"_s, {});
        time.advance(1s);
    }

    // The order matters: the wire is built on the clock and the client on both, so the clock comes
    // first and is destroyed last.
    ManualScheduler time;
    MemoryWire wire{time, 10ms};
    std::unique_ptr<Peer> peer;
    std::unique_ptr<Connection> client = makeConnection(time, wire.connector());
    QStringList heard;
};

} // namespace

TEST_F(Streams, tellTheServerEverythingInOrderOnceItHasMadeThem)
{
    // No time passes until all these calls are made, so the server has not answered yet. The
    // streams must hold everything back and then send it in the order of the calls.
    auto voice = client->stream();
    voice->publish(u"ann"_s, Stream::Publish::Record);
    // This time stamp is one more than 24 bits can hold, so RTMP has to use its extended field;
    // 16777216 must arrive, not 0.
    voice->send({MediaMessage::Audio, 0x01000000, "abc"});
    voice->sendData(u"onCue"_s, {1});
    const auto picture = client->stream();
    picture->setBufferLength(3000);
    picture->play(u"ben"_s, 2.5);
    time.advance(1s);
    EXPECT_EQ(heard, QStringList({u"1 publishes ann 1"_s, u"1 sends 8 at 16777216: 616263"_s,
                                  u"1 sends 18 at 0: 0200056f6e437565003ff0000000000000"_s,
                                  u"2 setBufferLength[3000]"_s, u"2 plays ben from 2.5"_s}));
    EXPECT_EQ(voice->statistics().audioBytes, 3u);

    heard.clear();
    picture->receiveVideo(false);
    picture->receiveAudio(true);
    // The clock has to move before pause(), since the 700 that pause tells the server is the time
    // stamp of this picture, the last one received.
    peer->sendMedia(2, {MediaMessage::Video, 700, "x"});
    time.advance(1s);
    picture->pause(true);
    picture->seek(5000);
    voice.reset();
    // Given up before the server could answer, this stream leaves no line, while the reset of the
    // publishing one gives "1 closed".
    auto leftAtOnce = client->stream();
    leftAtOnce.reset();
    time.advance(1s);
    EXPECT_EQ(heard, QStringList({u"2 receiveVideo[false]"_s, u"2 receiveAudio[true]"_s,
                                  u"2 pause[true, 700]"_s, u"2 seek[5000]"_s, u"1 closed"_s}));
}

TEST_F(Streams, getWhatIsTheirs)
{
    const auto first = client->stream();
    auto second = client->stream();
    QStringList got;
    first->onMedia = [&](const MediaView& message) { got.append(u"first %1"_s.arg(message.timestamp)); };
    first->onStatus = [&](const Record& status) { got.append(status.text(u"code")); };
    second->onData = [&](const QString& handler, const ValueList& arguments) {
        got.append(handler + Value(arguments).describe());
        // Destroys the stream from within its own handler, so nothing may follow in the lambda.
        // The data at 60 then finds no taker, yet the first stream must still get its status.
        second.reset();
    };
    time.advance(1s);
    peer->sendMedia(1, {MediaMessage::Audio, 20, "abc"});
    peer->sendMedia(2, {MediaMessage::Data, 40, QByteArray::fromHex("0200056f6e437565003ff0000000000000")});
    peer->sendMedia(2, {MediaMessage::Data, 60, QByteArray::fromHex("0200056f6e437565003ff0000000000000")});
    peer->sendStatus(1, u"status"_s, u"NetStream.Play.Stop"_s, {});
    time.advance(1s);
    EXPECT_EQ(got, QStringList({u"first 20"_s, u"onCue[1]"_s, u"NetStream.Play.Stop"_s}));
}

TEST_F(Streams, letVoicesPassPicturesOnASlowLine)
{
    const auto stream = client->stream();
    QList<int> got;
    const QByteArray picture(20'000, 'p');
    stream->onMedia = [&](const MediaView& message) {
        got.append(int(message.timestamp));
        // Sound sent between the parts of a picture must not end up among its bytes.
        EXPECT_TRUE(message.kind == MediaMessage::Audio || message.payload == picture);
    };
    time.advance(1s);
    // The times below fit 10'000 bytes a second: a picture takes two seconds, so the third travels
    // from about 4 s to 6 s. The sound leaves at 4.95 s and has to arrive within 200 ms.
    wire.narrow(10'000);
    for (const int stamp : {1, 2, 3}) { // until it is clear that the line is slow they all go at once
        peer->sendLive(1, {MediaMessage::Video, quint32(stamp), picture});
        time.advance(150ms);
    }
    time.advance(4500ms); // the third one is on its way
    peer->sendLive(1, {MediaMessage::Audio, 4, "abc"});
    peer->sendMedia(1, {MediaMessage::Video, 5, picture}); // not into the middle of another one
    time.advance(200ms);
    EXPECT_EQ(got, QList({1, 2, 4}));
    // Roughly 8'500 bytes of the third picture and all 20'000 of the fifth still wait.
    EXPECT_GT(peer->unsent(), 20'000);
    time.advance(10s);
    EXPECT_EQ(got, QList({1, 2, 4, 3, 5}));
    EXPECT_EQ(peer->unsent(), 0);

    for (const int stamp : {6, 7})
        peer->sendLive(1, {MediaMessage::Video, quint32(stamp), picture});
    peer->sendStatus(1, u"status"_s, u"NetStream.Play.UnpublishNotify"_s,
                     {}); // comes after all that was sent
    // Set in time, as nothing arrives until the clock moves. Unlike the sound above, a status must
    // not overtake pictures, so the 0 follows 6 and 7.
    stream->onStatus = [&](const Record&) { got.append(0); };
    time.advance(10s);
    EXPECT_EQ(got.mid(5), QList({6, 7, 0}));
}
