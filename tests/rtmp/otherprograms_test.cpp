#include "otherprograms.h"

#include "net/networkhttpclient.h"
#include "rtmp/connection.h"
#include "rtmp/peer.h"
#include "rtmp/tcptransport.h"
#include "rtmp/tunnel.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

class OtherPrograms : public testing::Test
{
protected:
    // Tries until somebody listens there: asking first would use up the one connection that ffmpeg takes.
    void connect(const QString& address)
    {
        bool hasFailed = true;
        client->onStatus = [&](const Status& status) { hasFailed = status.kind == Status::Failed; };
        EXPECT_TRUE(waitFor([&] {
            if (std::exchange(hasFailed, false))
                client->connect(address, {});
            return client->isConnected();
        }));
        client->onStatus = {};
        stream = client->stream();
        stream->onStatus = [this](const Record& status) { codes.append(status.text(u"code")); };
        stream->onMedia = [this](const MediaView& message) { received.push_back(message.copy()); };
    }
    void publishFile(const QString& name)
    {
        stream->publish(name);
        EXPECT_TRUE(waitFor([this] { return codes.contains(u"NetStream.Publish.Start"_s); }));
        for (const auto& message : messages)
            stream->send(message);
    }

    QTemporaryDir folder;
    QString file = folder.filePath(u"class.flv"_s);
    std::vector<MediaMessage> messages = (makeFlv(file), readFlv(file));
    EventLoopScheduler scheduler;
    std::unique_ptr<Connection> client = makeConnection(scheduler, tcpConnector(scheduler));
    std::unique_ptr<Stream> stream;
    QStringList codes;
    std::vector<MediaMessage> received;
};

} // namespace

TEST_F(OtherPrograms, nginxRecordsWhatWePublish)
{
    const Nginx nginx(folder);
    connect(nginx.address(u"record"_s));
    publishFile(u"ann"_s);
    stream->close();
    EXPECT_TRUE(waitFor([this] { return codes.contains(u"NetStream.Unpublish.Success"_s); }));
    EXPECT_EQ(describe(readFlv(folder.filePath(u"ann-recorded.flv"_s))), describe(messages));
}

TEST_F(OtherPrograms, nginxPlaysUsAFile)
{
    const Nginx nginx(folder);
    connect(nginx.address(u"files"_s));
    stream->setBufferLength(60'000); // so it sends everything at once
    stream->play(u"class.flv"_s);
    EXPECT_TRUE(waitFor([this] { return received.size() >= messages.size(); }));
    EXPECT_EQ(describe(received), describe(messages));
    EXPECT_TRUE(codes.contains(u"NetStream.Play.Start"_s));
}

TEST_F(OtherPrograms, nginxSendsUsALiveStream)
{
    const Nginx nginx(folder);
    connect(nginx.address(u"live"_s));
    stream->play(u"ben"_s, -1);
    const OtherProgram ffmpeg(u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-re"_s, u"-i"_s, file, u"-c"_s, u"copy"_s,
                                            u"-f"_s, u"flv"_s, nginx.address(u"live/ben"_s)});
    EXPECT_TRUE(waitFor([this] { return received.size() > 20; }));
}

TEST_F(OtherPrograms, ffmpegListensToWhatWePublish)
{
    const QString address = u"rtmp://127.0.0.1:%1/live"_s.arg(freePort());
    const QString copy = folder.filePath(u"copy.flv"_s);
    const OtherProgram ffmpeg(u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-listen"_s, u"1"_s, u"-i"_s,
                                            address + u"/ann"_s, u"-c"_s, u"copy"_s, copy});
    connect(address);
    publishFile(u"ann"_s);
    stream->close();
    client->close();
    EXPECT_TRUE(waitFor([&] { return ffmpeg.hasEnded(); }));
    EXPECT_EQ(describe(readFlv(copy)), describe(messages));
}

TEST_F(OtherPrograms, ffmpegServesUsAsAListener)
{
    const QString address = u"rtmp://127.0.0.1:%1/live"_s.arg(freePort());
    const OtherProgram ffmpeg(u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-i"_s, file, u"-c"_s, u"copy"_s, u"-f"_s,
                                            u"flv"_s, u"-listen"_s, u"1"_s, address + u"/ann"_s});
    connect(address);
    stream->play(u"ann"_s);
    EXPECT_TRUE(waitFor([this] { return received.size() >= messages.size(); }));
    EXPECT_EQ(describe(received), describe(messages));
}

namespace {

// Passes one published stream on to whoever plays.
class Relay
{
public:
    Relay()
    {
        m_server.listen(QHostAddress::LocalHost);
        QObject::connect(&m_server, &QTcpServer::newConnection, &m_server, [this] {
            accept(tcpTransport(m_scheduler, std::unique_ptr<QTcpSocket>(m_server.nextPendingConnection())));
        });
        m_tunnel.onAccept = [this](auto transport) { accept(std::move(transport)); };
    }
    QString address() const { return u"rtmp://127.0.0.1:%1/live/ann"_s.arg(m_server.serverPort()); }
    QString tunnelAddress() const { return u"rtmpt://127.0.0.1:%1/live/ann"_s.arg(m_http.port()); }
    size_t players = 0;

private:
    void accept(std::unique_ptr<Transport> transport)
    {
        m_peers.push_back(makePeer(m_scheduler, std::move(transport)));
        Peer* const peer = m_peers.back().get();
        peer->onConnect = [=](const Peer::ConnectRequest&) { peer->accept(); };
        peer->onPlay = [=, this](quint32 stream, const QString&, double) {
            peer->sendStreamBegin(stream, true);
            peer->sendStatus(stream, u"status"_s, u"NetStream.Play.Start"_s, {});
            m_places.emplace_back(peer, stream);
            players = m_places.size();
        };
        peer->onPublish = [=](quint32 stream, const QString&, Stream::Publish) {
            peer->sendStatus(stream, u"status"_s, u"NetStream.Publish.Start"_s, {});
        };
        peer->onMedia = [this](quint32, const MediaView& message) {
            for (const auto& [player, stream] : m_places)
                player->sendMedia(stream, message);
        };
        peer->onCloseStream = [this](quint32) {
            for (const auto& [player, stream] : m_places) {
                player->sendStatus(stream, u"status"_s, u"NetStream.Play.UnpublishNotify"_s, {});
                player->close();
            }
            m_places.clear();
        };
    }

    EventLoopScheduler m_scheduler;
    QTcpServer m_server;
    TunnelServer m_tunnel{m_scheduler};
    PostServer m_http{[this](auto& path, auto& body) { return m_tunnel.answer(path, body); }};
    std::vector<std::unique_ptr<Peer>> m_peers;
    std::vector<std::pair<Peer*, quint32>> m_places;
};

} // namespace

TEST_F(OtherPrograms, ffmpegPublishesToOurServerAndOthersPlayTheSame)
{
    Relay relay;
    const QString first = folder.filePath(u"first.flv"_s), second = folder.filePath(u"second.flv"_s);
    const OtherProgram ffmpeg(u"ffmpeg"_s,
                              {u"-v"_s, u"error"_s, u"-i"_s, relay.address(), u"-c"_s, u"copy"_s, first});
    const OtherProgram rtmpdump(u"rtmpdump"_s, {u"-q"_s, u"-v"_s, u"-r"_s, relay.address(), u"-o"_s, second});
    EXPECT_TRUE(waitFor([&] { return relay.players == 2; }));
    const OtherProgram publisher(u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-i"_s, file, u"-c"_s, u"copy"_s,
                                               u"-f"_s, u"flv"_s, relay.address()});
    EXPECT_TRUE(waitFor([&] { return ffmpeg.hasEnded() && rtmpdump.hasEnded(); }));
    EXPECT_EQ(describe(readFlv(first)), describe(messages));
    EXPECT_EQ(describe(readFlv(second)), describe(messages));
}

TEST_F(OtherPrograms, ffmpegAndWeReachOurServerThroughTheTunnel)
{
    Relay relay;
    const QString copy = folder.filePath(u"copy.flv"_s);
    const OtherProgram ffmpeg(
        u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-i"_s, relay.tunnelAddress(), u"-c"_s, u"copy"_s, copy});
    EXPECT_TRUE(waitFor([&] { return relay.players == 1; }));

    NetworkHttpClient http(scheduler);
    client = makeConnection(scheduler, networkConnector(scheduler, http));
    connect(relay.tunnelAddress());
    publishFile(u"ann"_s);
    stream->close();
    EXPECT_TRUE(waitFor([&] { return ffmpeg.hasEnded(); }));
    EXPECT_EQ(describe(readFlv(copy)), describe(messages));
}
