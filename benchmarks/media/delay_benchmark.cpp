// From a camera's picture to another client's pixel, over loopback and through the practice classroom's
// relay. The painted camera writes the time into each picture; every step reads the clock again.

#include "base/eventloopscheduler.h"
#include "media/engine.h"
#include "media/pictureview.h"
#include "media/standins.h"
#include "net/networkhttpclient.h"
#include "streamroom.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

constexpr auto length = 20s;

// Keeps the delays of one stage of a picture's way until print() sums them up. The delays stay in
// order of arrival until then, because only print() sorts them.
class Step
{
public:
    explicit Step(const char* name) : m_name(name) {}
    void add(std::optional<int> shown, Scheduler::Duration now)
    {
        // A picture whose time can't be read is left out. The cast takes the difference modulo
        // 65536, so the delay stays right even if the picture holds just the low 16 bits of the
        // clock: at 65560 ms a shown 4 gives 65556, and 65556 - 65536 is 20 ms. A delay of 65536
        // ms or more would come out too small.
        if (shown)
            m_delays.push_back(quint16(int(now.count()) - *shown));
    }
    void print()
    {
        std::sort(m_delays.begin(), m_delays.end());
        // Takes the value at a part of the sorted list, with the index rounded down: of 10 delays,
        // 0.95 gives index 8. Without delays it gives -1.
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

// Returns only once the connection stands. The server lives in the same thread, so its side of the
// connect also gets its turn in this loop.
std::unique_ptr<rtmp::Connection> connectTo(const StreamRoom& server, Scheduler& scheduler)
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
    // Qt reads the platform when the application is made, so this has to come first.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication app(argc, argv);
    EventLoopScheduler time;
    NetworkHttpClient web(time);
    media::StandIns hardware(time);
    const auto engine = media::makeEngine(time, web, hardware);
    const StreamRoom server(time);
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
    // Reads the camera's own picture, before it has gone over the network.
    QObject::connect(&camera->picture(), &media::Picture::changed,
                     [&] { taken.add(media::StandIns::readTime(camera->picture().image()), time.now()); });
    QQuickWindow window;
    window.resize(640, 480);
    media::PictureView view(window.contentItem());
    view.setSize({640, 480});
    view.setPicture(&player->picture());
    window.show();
    // The time in the latest decoded picture, until a frame has shown it.
    std::optional<int> newest;
    QObject::connect(&player->picture(), &media::Picture::changed, [&] {
        newest = media::StandIns::readTime(player->picture().image());
        decoded.add(newest, time.now());
    });
    // The exchange empties newest, so a frame swapped without a new picture adds nothing. If two
    // pictures are decoded between two frames, only the later one counts as painted, and this step
    // can list fewer pictures than the one before.
    QObject::connect(&window, &QQuickWindow::frameSwapped,
                     [&] { painted.add(std::exchange(newest, std::nullopt), time.now()); });
    const Timer end = time.after(length, [&] { app.quit(); });
    QGuiApplication::exec();
    for (Step* step : {&taken, &decoded, &painted})
        step->print();
}
