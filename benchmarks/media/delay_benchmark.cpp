// From a camera's picture to another client's pixel, over loopback and through the practice classroom's
// relay. The painted camera writes the time into each picture; every step reads the clock again.

#include "base/eventloopscheduler.h"
#include "media/engine.h"
#include "media/pictureview.h"
#include "media/standins.h"
#include "net/networkhttpclient.h"
#include "practice/server/streamrelay.h"
#include "rtmp/tcptransport.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QTcpServer>
#include <QTcpSocket>
#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

constexpr auto length = 20s;

// A media server with one room.
class Server
{
public:
    explicit Server(Scheduler& scheduler) : m_scheduler(scheduler), m_relay(scheduler, m_recorded)
    {
        m_door.listen(QHostAddress::LocalHost);
        QObject::connect(&m_door, &QTcpServer::newConnection, &m_door, [this] {
            accept(
                rtmp::tcpTransport(m_scheduler, std::unique_ptr<QTcpSocket>(m_door.nextPendingConnection())));
        });
    }
    QString address() const { return u"rtmp://127.0.0.1:%1/room"_s.arg(m_door.serverPort()); }

private:
    void accept(std::unique_ptr<rtmp::Transport> transport)
    {
        auto& peer = *m_peers.emplace_back(rtmp::makePeer(m_scheduler, std::move(transport)));
        peer.onConnect = [&](const rtmp::Peer::ConnectRequest&) { peer.accept(); };
        peer.onPublish = [&](quint32 stream, const QString& name, rtmp::Stream::Publish mode) {
            m_relay.publish(peer, stream, name, mode);
        };
        peer.onPlay = [&](quint32 stream, const QString& name, double start) {
            m_relay.play(peer, stream, name, start);
        };
        peer.onMedia = [&](quint32 stream, const rtmp::MediaView& message) {
            m_relay.take(peer, stream, message);
        };
        peer.onClosed = [&] { m_relay.forget(peer); };
    }

    Scheduler& m_scheduler;
    practice::RecordedStreams m_recorded;
    practice::StreamRelay m_relay;
    std::vector<std::unique_ptr<rtmp::Peer>> m_peers;
    QTcpServer m_door;
};

class Step
{
public:
    explicit Step(const char* name) : m_name(name) {}
    void add(std::optional<int> shown, Scheduler::Duration now)
    {
        if (shown)
            m_delays.push_back(quint16(int(now.count()) - *shown));
    }
    void print()
    {
        std::sort(m_delays.begin(), m_delays.end());
        const auto at = [this](double part) {
            return m_delays.empty() ? -1 : m_delays[size_t(part * double(m_delays.size() - 1))];
        };
        std::printf("%-34s median %3d ms, 95 %% %3d ms, most %3d ms (%zu pictures)\n", m_name, at(0.5),
                    at(0.95), at(1), m_delays.size());
    }

private:
    const char* m_name;
    std::vector<int> m_delays;
};

std::unique_ptr<rtmp::Connection> connectTo(const Server& server, Scheduler& scheduler)
{
    auto connection = rtmp::makeConnection(scheduler, rtmp::tcpConnector(scheduler));
    connection->connect(server.address(), {});
    while (!connection->isConnected())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return connection;
}

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication app(argc, argv);
    EventLoopScheduler time;
    NetworkHttpClient web(time);
    media::StandIns hardware(time);
    const auto engine = media::makeEngine(time, web, hardware);
    const Server server(time);
    const auto anns = connectTo(server, time), bens = connectTo(server, time);

    const auto camera = engine->openCamera(engine->cameras().front(), {});
    const auto microphone = engine->openMicrophone(engine->microphones().front(), {});
    const auto sender = engine->sender(anns->stream());
    sender->attach(camera.get());
    sender->attach(microphone.get());
    sender->publish(u"ann"_s);
    const auto player = engine->player(bens->stream());
    player->play(u"ann"_s, true);

    Step taken("taken by the camera and packed"), decoded("decoded, and its time has come"),
        painted("painted in the window");
    QObject::connect(&camera->picture(), &media::Picture::changed,
                     [&] { taken.add(media::StandIns::readTime(camera->picture().image()), time.now()); });
    QQuickWindow window;
    window.resize(640, 480);
    media::PictureView view(window.contentItem());
    view.setSize({640, 480});
    view.setPicture(&player->picture());
    window.show();
    std::optional<int> newest;
    QObject::connect(&player->picture(), &media::Picture::changed, [&] {
        newest = media::StandIns::readTime(player->picture().image());
        decoded.add(newest, time.now());
    });
    QObject::connect(&window, &QQuickWindow::frameSwapped,
                     [&] { painted.add(std::exchange(newest, std::nullopt), time.now()); });
    const Timer end = time.after(length, [&] { app.quit(); });
    QGuiApplication::exec();
    for (Step* step : {&taken, &decoded, &painted})
        step->print();
}
