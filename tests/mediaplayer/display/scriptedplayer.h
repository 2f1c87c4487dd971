#pragma once

#include "media/engine.h"
#include "media/picture.h"

#include <QStringList>

// A player that a test plays by hand: it sees what is asked, lets the film go on, and reports.
class ScriptedPlayer final : public media::Player
{
public:
    explicit ScriptedPlayer(ScriptedPlayer*& self) : m_self(self) { self = this; }
    ~ScriptedPlayer() override
    {
        if (m_self == this)
            m_self = nullptr;
    }

    QStringList asked; // "play Talk", "seek 3000" …
    Time at{0};
    Time last{0};
    double volume = 1;
    Loaded file; // as far as it has come

    void describe(double seconds)
    {
        onData(QStringLiteral("onMetaData"), {Record{{QStringLiteral("duration"), seconds}}});
    }
    void start(double seconds) // the server sends a film of this length
    {
        onReport(media::Report::Started);
        describe(seconds);
        onReport(media::Report::Full);
    }

    void play(const QString& name, bool) override { asked.append(QStringLiteral("play ") + name); }
    void pause(bool paused) override { asked.append(paused ? "pause" : "resume"); }
    void seek(Time place) override { asked.append(QStringLiteral("seek %1").arg(place.count())); }
    void close() override {}
    void setBufferTime(Time) override {}
    void setVolume(double now) override { volume = now; }
    void receiveAudio(bool) override {}
    void receiveVideo(bool) override {}
    Time time() const override { return at; }
    Time bufferLength() const override { return {}; }
    Time lastPlace() const override { return last; }
    Loaded loaded() const override { return file; }
    Statistics statistics() const override { return {}; }
    media::Picture& picture() override { return m_picture; }

private:
    ScriptedPlayer*& m_self;
    media::Picture m_picture;
};

// Hands out scripted players.
class ScriptedEngine final : public media::Engine
{
public:
    ScriptedPlayer* playing = nullptr; // the last one; none once it is gone

    QList<QString> cameras() const override { return {}; }
    QList<QString> microphones() const override { return {}; }
    std::unique_ptr<media::Camera> openCamera(const QString&, const media::CameraMode&) override
    {
        return {};
    }
    std::unique_ptr<media::Microphone> openMicrophone(const QString&, const media::MicrophoneMode&) override
    {
        return {};
    }
    std::unique_ptr<media::Sender> sender(std::unique_ptr<rtmp::Stream>) override { return {}; }
    std::unique_ptr<media::Player> player(std::unique_ptr<rtmp::Stream>,
                                          std::shared_ptr<media::LivePace>) override
    {
        return std::make_unique<ScriptedPlayer>(playing);
    }
    std::unique_ptr<media::Player> filePlayer() override { return std::make_unique<ScriptedPlayer>(playing); }
};
