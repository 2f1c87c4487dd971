#pragma once

#include "base/events.h"
#include "live/ratemeter.h"
#include "media/engine.h"

class GlobalInfo;

// The streams in which this user's camera and voice leave: one to the streaming server, and one for the voice
// to the peer group, where the class has one. They end with their connections.
class SentStreams
{
public:
    SentStreams(GlobalInfo& info, media::Engine& engine) : m_info(info), m_engine(engine) {}

    void publish(const QString& name, media::Camera* camera, media::Microphone* microphone);
    void publishToPeers(const QString& name, media::Microphone* microphone);
    void close();
    bool isOpen() const { return m_stream != nullptr; }

    void attachCamera(media::Camera* camera); // none: the stream goes on without it
    void attachMicrophone(media::Microphone* microphone);

    struct Current
    {
        QString name;
        StreamCounters counters;
        double waitingBytes = 0; // that the line hasn't taken yet
    };
    std::optional<Current> current() const; // the one to the server

    std::function<void(const QString& code)> onStatus;

private:
    GlobalInfo& m_info;
    media::Engine& m_engine;
    QString m_name;
    std::unique_ptr<media::Sender> m_stream, m_peerStream;
    Lifetime m_life;
};
