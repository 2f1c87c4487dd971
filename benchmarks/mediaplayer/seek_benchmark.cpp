// From the user's finger on the slider to the picture of the place that he wants, over loopback. Films have
// few key frames, and a server begins with the one before. Each picture carries its number.

#include "base/eventloopscheduler.h"
#include "benchmarks/media/streamroom.h"
#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/displaycomp.h"
#include "net/networkhttpclient.h"
#include "shell/texts.h"
#include "tests/media/recordings.h"
#include "tests/support/fakeplatform.h"

#include <QGuiApplication>
#include <cstdio>
#include <random>

using namespace Qt::StringLiterals;

namespace {

// Gives 150 numbered pictures for each film.
constexpr int length = 10, picturesPerSecond = 15;
constexpr int seeks = 40;

// Sleeps until something happens and asks again after each batch of events. A condition that turns
// true without any event would not be noticed.
void wait(const std::function<bool()>& done)
{
    while (!done())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

void measure(const char* what, mediaplayer::DisplayComp& player, const QString& address,
             EventLoopScheduler& time)
{
    player.playMedia(address, u"wp"_s, {}, {});
    // The loop below reads the number from the shown picture, so there must be one before the
    // first seek.
    wait([&] { return player.screen()->picture() && !player.screen()->picture()->image().isNull(); });
    // A fixed seed, so that every film is asked for the same places in the same order, in each
    // run.
    std::mt19937 chance(7);
    std::vector<int> delays;
    for (int i = 0; i < seeks; ++i) {
        // Places from 10 to 90 percent in steps of 10, never the very start or end. 30 percent of
        // 10 s is second 3, so picture 45 is wanted.
        const int percent = std::uniform_int_distribution(1, 9)(chance) * 10;
        const int wanted = percent * length / 100 * picturesPerSecond;
        const auto asked = time.now();
        player.seekTo(percent);
        wait([&] {
            // For picture 45, anything from 44 to 50 will do. Neighbouring places lie 15 pictures
            // apart, so a picture that belongs to another one can't pass.
            const int shown = numberOf(player.screen()->picture()->image());
            return shown >= wanted - 1 && shown <= wanted + 5;
        });
        delays.push_back(int((time.now() - asked).count()));
        // Lets the film play on for about three pictures before the next seek, so that the seeks
        // don't run into each other.
        bool isRested = false;
        const Timer rest = time.after(200ms, [&] { isRested = true; });
        wait([&] { return isRested; });
    }
    // Of 40 sorted delays this takes index 20, the upper of the two in the middle.
    std::sort(delays.begin(), delays.end());
    std::printf("%-40s median %3d ms, most %3d ms\n", what, delays[delays.size() / 2], delays.back());
}

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication app(argc, argv);
    EventLoopScheduler time;
    NetworkHttpClient web(time);
    const FakeMachine machine(time, web, rtmp::tcpConnector(time));
    mediaplayer::CommonEventDispatcher reports;
    mediaplayer::DisplayComp player({machine.platform, Texts::bundle(), reports});

    StreamRoom server(time);
    // With -r 25 and -g 250 key frames may lie 250 pictures, or 10 s, apart: the whole length of
    // the film. A seek then has to start from the first picture.
    const struct
    {
        const char* what;
        QString codecs;
    } films[] = {{"320 x 240, key frames every 3 s", u"-c:v flv -q:v 4 -c:a libmp3lame -ar 22050"_s},
                 {"640 x 360, one key frame", u"-c:v libx264 -s 640x360 -r 25 -g 250 -c:a aac"_s},
                 {"1280 x 720, one key frame", u"-c:v libx264 -s 1280x720 -r 25 -g 250 -c:a aac"_s}};
    for (const auto& each : films) {
        // The film has to be in the room before measure() plays it under this name.
        server.recorded().add(u"film"_s, {record(each.codecs), std::chrono::seconds(length)});
        measure(each.what, player, server.address() + "/film"_L1, time);
    }
}
