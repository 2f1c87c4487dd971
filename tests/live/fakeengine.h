/*
 * Stands in for the media engine, so that tests can run cameras, microphones and streams without
 * hardware. Cameras, microphones, senders and players enter themselves in the engine's public
 * lists when built and leave them when destroyed, which lets a test find them and see what is
 * still open. A test calls become() to change a device's state and send() to push one message per
 * attached device. Streams are real rtmp::Stream objects, so what a sender sends can reach a
 * player through the connection under test. The engine must outlive all it hands out, as their
 * destructors use its lists.
 */
#pragma once

#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "rtmp/stream.h"

#include <QColor>

// Devices and streams without a codec. A camera's picture is one colour, which travels as it is; a voice is a
// byte.
class FakeEngine final : public media::Engine
{
public:
    // Has a picture from the start, whatever its state. It is listed as running for as long as it
    // is open, even if permission is not yet given; state() tells the difference.
    struct Camera final : media::Camera
    {
        Camera(FakeEngine& engine, QString name, const media::CameraMode& mode)
            : engine(engine), device(std::move(name)), used(mode)
        {
            QImage image(16, 9, QImage::Format_RGB32);
            image.fill(Qt::green);
            own.show(image);
            engine.runningCameras.push_back(this);
        }
        ~Camera() override { std::erase(engine.runningCameras, this); }
        QString name() const override { return device; }
        void setMode(const media::CameraMode& mode) override { used = mode; }
        media::CameraMode mode() const override { return used; }
        // The rate follows the state, so a camera that is waiting or refused reports 0.
        double currentFramesPerSecond() const override { return now == media::DeviceState::Running ? 15 : 0; }
        media::Picture& picture() override { return own; }
        media::DeviceState state() const override { return now; }
        // Lets a test play a change from outside, such as a permission given late. The state is
        // set before the callback, so a listener that asks state() gets the new value.
        void become(media::DeviceState state)
        {
            now = state;
            onState(state);
        }
        FakeEngine& engine;
        QString device;
        media::CameraMode used;
        media::Picture own;
        // Taken from the engine once, when the device opens. The reference above has to be
        // declared earlier, because members are initialized in the order of their declaration.
        media::DeviceState now = engine.permission;
    };
    // Works like the camera, but its activity level is a constant 50 in any state.
    struct Microphone final : media::Microphone
    {
        Microphone(FakeEngine& engine, QString name, const media::MicrophoneMode& mode)
            : engine(engine), device(std::move(name)), used(mode)
        {
            engine.runningMicrophones.push_back(this);
        }
        ~Microphone() override { std::erase(engine.runningMicrophones, this); }
        QString name() const override { return device; }
        void setMode(const media::MicrophoneMode& mode) override { used = mode; }
        media::MicrophoneMode mode() const override { return used; }
        double activityLevel() const override { return 50; }
        media::DeviceState state() const override { return now; }
        void become(media::DeviceState state)
        {
            now = state;
            onState(state);
        }
        FakeEngine& engine;
        QString device;
        media::MicrophoneMode used;
        media::DeviceState now = engine.permission;
    };
    struct Sender final : media::Sender
    {
        Sender(FakeEngine& engine, std::unique_ptr<rtmp::Stream> stream)
            : engine(engine), stream(std::move(stream))
        {
            // The this-> is needed: the plain name means the parameter, which has already been
            // moved from. The callback hands on just the code of a status.
            this->stream->onStatus = [this](const Record& status) { onStatus(status.text(u"code")); };
            engine.senders.push_back(this);
        }
        ~Sender() override { std::erase(engine.senders, this); }
        void attach(media::Camera* used) override { camera = used; }
        void attach(media::Microphone* used) override { microphone = used; }
        // The name is kept so that a test can tell the senders apart.
        void publish(const QString& as) override
        {
            name = as;
            stream->publish(as, rtmp::Stream::Publish::Record);
        }
        Statistics statistics() const override { return counted; }
        // Nothing is sent by itself; a test calls this for each round of messages. With no device
        // attached it sends nothing.
        void send()
        {
            // The letter g is no hex digit, so the escape ends before it and the payload has two
            // bytes. A letter from a to f in its place would become part of the escape. The same
            // goes for the v below.
            if (camera)
                stream->send({rtmp::MediaMessage::Video, 0, "\x12g"});
            if (microphone)
                stream->send({rtmp::MediaMessage::Audio, 0, "\xb2v"});
        }
        FakeEngine& engine;
        std::unique_ptr<rtmp::Stream> stream;
        QString name;
        // Not owned, and null while nothing is attached; the devices belong to whoever opened
        // them.
        media::Camera* camera = nullptr;
        media::Microphone* microphone = nullptr;
        Statistics counted;
    };
    struct Player final : media::Player
    {
        Player(FakeEngine& engine, std::unique_ptr<rtmp::Stream> stream)
            : engine(engine), stream(std::move(stream))
        {
            this->stream->onMedia = [this](const rtmp::MediaView& message) { take(message); };
            // Of all status codes just the end of publishing is passed on, and onReport is checked
            // first because it may not be set.
            this->stream->onStatus = [this](const Record& status) {
                if (status.text(u"code") == u"NetStream.Play.UnpublishNotify" && onReport)
                    onReport(media::Report::Unpublished);
            };
            engine.players.push_back(this);
        }
        ~Player() override { std::erase(engine.players, this); }
        // Counts one per message whatever its size, so the numbers tell how many came and not how
        // much. The content is not read: a video message of any kind shows the green picture,
        // which is enough to see that something arrived.
        void take(const rtmp::MediaView& message)
        {
            if (message.kind == rtmp::MediaMessage::Audio)
                ++counted.audioBytes;
            if (message.kind != rtmp::MediaMessage::Video)
                return;
            ++counted.videoBytes;
            QImage image(16, 9, QImage::Format_RGB32);
            image.fill(Qt::green);
            shown.show(image);
        }
        void play(const QString& as, bool) override
        {
            name = as;
            stream->play(as, -1);
        }
        // Pausing, seeking, buffer time and volume have no effect here, and the times below stay
        // at their default value.
        void pause(bool) override {}
        void seek(Time) override {}
        void close() override { stream->close(); }
        void setBufferTime(Time) override {}
        void setVolume(double) override {}
        void receiveAudio(bool on) override { stream->receiveAudio(on); }
        // The wish is noted for the tests and also passed to the stream.
        void receiveVideo(bool on) override
        {
            wantsVideo = on;
            stream->receiveVideo(on);
        }
        Time time() const override { return {}; }
        Time bufferLength() const override { return {}; }
        Statistics statistics() const override { return counted; }
        media::Picture& picture() override { return shown; }
        FakeEngine& engine;
        std::unique_ptr<rtmp::Stream> stream;
        QString name;
        bool wantsVideo = true;
        Statistics counted;
        media::Picture shown;
    };

    QList<QString> cameras() const override { return cameraNames; }
    QList<QString> microphones() const override { return microphoneNames; }
    // Any name is accepted, also one that cameras() does not list. The caller owns the device, and
    // the engine keeps a plain pointer to it.
    std::unique_ptr<media::Camera> openCamera(const QString& name, const media::CameraMode& mode) override
    {
        return std::make_unique<Camera>(*this, name, mode);
    }
    std::unique_ptr<media::Microphone> openMicrophone(const QString& name,
                                                      const media::MicrophoneMode& mode) override
    {
        return std::make_unique<Microphone>(*this, name, mode);
    }
    std::unique_ptr<media::Sender> sender(std::unique_ptr<rtmp::Stream> stream) override
    {
        return std::make_unique<Sender>(*this, std::move(stream));
    }
    // The pace is ignored, as pictures are shown the moment they arrive.
    std::unique_ptr<media::Player> player(std::unique_ptr<rtmp::Stream> stream,
                                          std::shared_ptr<media::LivePace>) override
    {
        return std::make_unique<Player>(*this, std::move(stream));
    }
    // Playing files is not covered: callers get null.
    std::unique_ptr<media::Player> filePlayer() override { return nullptr; }

    QStringList cameraNames{media::StandIns::cameraName}, microphoneNames{media::StandIns::voiceName};
    void hasRealDevices()
    {
        cameraNames = {QStringLiteral("Front")};
        microphoneNames = {QStringLiteral("Built in")};
    }
    media::DeviceState permission = media::DeviceState::Running; // of devices that open from now on
    // Plain pointers in the order of creation, owned elsewhere. They stay valid because each
    // object removes itself in its destructor.
    std::vector<Camera*> runningCameras;
    std::vector<Microphone*> runningMicrophones;
    std::vector<Sender*> senders;
    std::vector<Player*> players;
};
