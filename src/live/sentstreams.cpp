#include "live/sentstreams.h"

#include "rtmp/connection.h"
#include "session/p2pconnection.h"
#include "shell/globalinfo.h"

void SentStreams::publish(const QString& name, media::Camera* camera, media::Microphone* microphone)
{
    rtmp::Connection* const connection = m_info.SFMSConnection;
    if (!connection || !connection->isConnected())
        return;
    m_name = name;
    m_stream = m_engine.sender(connection->stream());
    m_stream->onStatus = [this](const QString& code) { onStatus(code); };
    m_stream->attach(camera);
    m_stream->attach(microphone);
    m_stream->publish(name);
}

void SentStreams::publishToPeers(const QString& name, media::Microphone* microphone)
{
    P2PConnection* const group = m_info.P2PConnection;
    if (!isConnected(group))
        return;
    group->onClosed(m_life, [this] { m_peerStream.reset(); });
    m_peerStream = m_engine.sender(group->stream());
    m_peerStream->attach(microphone);
    m_peerStream->publish(name);
}

void SentStreams::close()
{
    m_stream.reset();
    m_peerStream.reset();
}

void SentStreams::attachCamera(media::Camera* camera)
{
    if (m_stream)
        m_stream->attach(camera);
}

void SentStreams::attachMicrophone(media::Microphone* microphone)
{
    for (auto* stream : {m_stream.get(), m_peerStream.get()}) {
        if (stream)
            stream->attach(microphone);
    }
}

std::optional<SentStreams::Current> SentStreams::current() const
{
    if (!m_stream)
        return std::nullopt;
    const media::Sender::Statistics now = m_stream->statistics();
    return Current{m_name,
                   {double(now.audioBytes), double(now.videoBytes), double(now.sentPictures),
                    double(now.droppedPictures)},
                   double(now.waitingBytes)};
}
