#pragma once

#include "base/schedulerworker.h"
#include "media/standins.h"
#include "practice/server/practiceroom.h"
#include "recording/voices/flvcontroller.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>

// A past class of the practice classroom, all in memory: whoever was on tells the time of his own stream, so
// that what is seen and heard shows which moment of the class it belongs to.
class PastClass : public testing::Test
{
protected:
    using Time = recording::Time;

    explicit PastClass(Time distance = 20ms) : wire(fake.time, distance)
    {
        wire.onAccept = [this](auto transport) { room.accept(std::move(transport)); };
        fake.platform.connections = [this] { return rtmp::makeConnection(fake.time, wire.connector()); };
        gate.on<recording::ReadinessGate::Changed>(life, [this] { ran = 0ms; });
        playback.configuration.streams = QStringLiteral("rtmp://past.test/recorded");
        playback.jump = [this](Time time) { jump(time); };
        fake.hardware.onHeard = [this](const media::Block& block) { hear(block); };
        static const practice::Recording camera = practice::record(practice::Scene::Camera, 40s);
        for (const char* name : {"ann", "ben", "carl", "dora"})
            room.recorded().add(QString::fromLatin1(name), camera);
        connections.open();
    }

    void open(const QByteArray& mediaSync)
    {
        playback.documents.insert(QStringLiteral("mediaSync"), *XmlNode::read(mediaSync));
        voices = std::make_unique<recording::FlvController>(playback, connections);
        jump(0ms);
    }
    void jump(Time time)
    {
        now = time;
        ran = 0ms;
        voices->beginAnew();
        show();
        gate.setWanted(true);
    }
    void show()
    {
        voices->show(now);
        if (alsoShow)
            alsoShow(now);
    }
    // The clock of the class, as the player has it. While it stands, what was asked for has to come.
    void run(Time length)
    {
        for (Time passed = 0ms; passed < length; passed += tick) {
            fake.time.advance(tick);
            if (!gate.runs()) {
                stood += tick;
                continue;
            }
            const auto streams = voices->time();
            now = streams ? std::max(now, *streams) : now + tick;
            show();
            if ((ran += tick) > pictureTime) // the place may lie before the first picture
                compare();
        }
    }
    // How far what is seen is from the moment of the class.
    void compare()
    {
        for (QObject* const camera : voices->container()->cameras()) {
            const auto& tile = static_cast<const recording::StreamTile&>(*camera);
            const auto seen = media::StandIns::readTime(tile.picture()->image());
            if (!seen || !tile.player.isRunning())
                continue;
            note(tile.stream.stTime + Time(*seen) - now, tile.name());
        }
    }
    // Everybody speaks for the first 400 ms of each second. Who is late makes it begin or end elsewhere.
    void hear(const media::Block& block)
    {
        const bool isLoud = media::loudness({&block[0].left, 2 * media::blockSize}) > 10;
        if (std::exchange(wasLoud, isLoud) == isLoud || ran < 500ms)
            return;
        const Time second = now % 1000;
        note(isLoud ? second - (second > 500ms ? 1000ms : 0ms) : second - 400ms, QStringLiteral("sound"));
    }
    void note(Time distance, const QString& what)
    {
        if (std::chrono::abs(distance) <= farthest)
            return;
        farthest = std::chrono::abs(distance);
        farthestName = what + QStringLiteral(" at ") + QString::number(now.count());
    }

    static constexpr auto tick = 20ms;
    static constexpr auto pictureTime = 100ms;
    FakePlatform fake;
    practice::PracticeRoom room{fake.time};
    rtmp::MemoryWire wire;
    recording::ReadinessGate gate;
    std::unique_ptr<Worker> worker = workerFor(fake.time);
    recording::Playback playback{fake.platform, *worker, gate};
    recording::Connections connections{playback};
    std::unique_ptr<recording::FlvController> voices;

    std::function<void(Time)> alsoShow; // what else plays

    Time now{0};
    Time ran{0}, stood{0};
    bool wasLoud = false;
    Time farthest{0};
    QString farthestName;
    Lifetime life;
};
