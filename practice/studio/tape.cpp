#include "practice/studio/tape.h"

#include "media/engine.h"
#include "media/standins.h"
#include "net/http.h"
#include "practice/studio/sharedscreen.h"
#include "rtmp/media.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr auto betweenPointers = 100ms;

// Keeps what is sent on it.
class Tape final : public rtmp::Stream
{
public:
    explicit Tape(Recording& recording) : m_recording(recording) {}
    void publish(const QString&, Publish) override
    {
        onStatus(Record{{u"code"_s, u"NetStream.Publish.Start"_s}});
    }
    void send(const rtmp::MediaMessage& message) override { m_recording.messages.push_back(message); }
    void sendData(const QString&, const ValueList&) override {}
    void play(const QString&, double) override {}
    void pause(bool) override {}
    void seek(quint32) override {}
    void setBufferLength(quint32) override {}
    void receiveAudio(bool) override {}
    void receiveVideo(bool) override {}
    void close() override {}
    Statistics statistics() const override { return {}; }

private:
    Recording& m_recording;
};

class NoWeb final : public HttpClient
{
    HttpCall send(const HttpRequest&, Done) override { return {}; }
    void sendDetached(const HttpRequest&, Done) override {}
};

rtmp::MediaMessage description(Scene scene, std::chrono::seconds length, const Role& role, QSize size)
{
    Record record{{u"hasVideo"_s, scene != Scene::Voice}};
    if (role.tellsLength)
        record.set(u"duration", double(length.count()));
    if (scene != Scene::Voice) {
        record.set(u"width", size.width());
        record.set(u"height", size.height());
    }
    return {rtmp::MediaMessage::Data, 0, rtmp::writeData({u"onMetaData"_s, {record}})};
}

} // namespace

Recording record(Scene scene, std::chrono::seconds length, const Role& role)
{
    const bool isScreen = scene == Scene::Screen;
    const media::CameraMode mode{.size = isScreen ? sharedscreen::size : QSize(320, 240),
                                 .framesPerSecond = isScreen ? 5 : 15,
                                 .keyFrameInterval = isScreen ? 15 : 48};
    ManualScheduler time;
    time.advance(role.clock);
    media::StandIns hardware(time);
    hardware.painter = [&](QSize size, auto now) {
        return isScreen ? sharedscreen::paint(size, now) : media::StandIns::paint(size, now, role.look);
    };
    NoWeb web;
    const auto engine = media::makeEngine(time, web, hardware);
    Recording recording{{description(scene, length, role, mode.size)}, length};
    const auto sender = engine->sender(std::make_unique<Tape>(recording));
    const auto camera = engine->openCamera(engine->cameras().front(), mode);
    const auto microphone = engine->openMicrophone(engine->microphones().front(), {.suppressEcho = false});
    if (scene != Scene::Voice)
        sender->attach(camera.get());
    if (!isScreen)
        sender->attach(microphone.get());
    sender->publish({});
    Timer pointer;
    if (isScreen)
        pointer = time.every(betweenPointers, [&] {
            const QPoint place = sharedscreen::pointer(time.now());
            sender->sendData(u"onMouseData"_s, {Record{{u"mouseX"_s, place.x()}, {u"mouseY"_s, place.y()}}});
        });
    time.advance(length);
    return recording;
}

} // namespace practice
