#include "media/streamsender.h"

#include "media/payload.h"
#include "rtmp/media.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace media {

namespace {

constexpr double unsteadiness = 100; // ms by which pieces of a voice may come early or late
constexpr double piece = 20;

// Others are told of a stream once it has begun. So long it takes until they look, on lines of each kind.
constexpr auto nearLine = 400ms, farLine = 900ms;

} // namespace

StreamSender::StreamSender(Scheduler& scheduler, std::unique_ptr<rtmp::Stream> stream)
    : m_scheduler(scheduler), m_stream(std::move(stream))
{
    m_stream->onStatus = [this](const Record& status) {
        const QString code = status.text(u"code");
        // A server that records need not say first that the stream is published.
        const bool isTaken = code == "NetStream.Publish.Start"_L1 || code == "NetStream.Record.Start"_L1;
        if (isTaken && !std::exchange(m_isPublished, true))
            begin();
        if (const auto report = onStatus)
            report(code);
    };
}

void StreamSender::begin()
{
    m_pictures.restart();
    m_nearViewers = m_scheduler.after(nearLine, [this] { showToNewcomers(); });
    m_farViewers = m_scheduler.after(farLine, [this] { showToNewcomers(); });
}

// They see nothing before a key frame. The last one will do while it is still on its way: on a narrow line
// another would take the place of many pictures.
void StreamSender::showToNewcomers()
{
    if (m_stream->statistics().waitingBytes <= m_sinceKey)
        m_pictures.restart();
}

void StreamSender::attach(Camera* camera)
{
    if (!camera) {
        m_cameraLife.reset();
        return;
    }
    auto& local = static_cast<LocalCamera&>(*camera); // there are no others
    m_pictures.restart();
    local.on<PictureTaken>(m_cameraLife.emplace(),
                           [this, &local](const PictureTaken& taken) { send(taken.picture, local.mode()); });
}

void StreamSender::attach(Microphone* microphone)
{
    if (!microphone) {
        m_microphoneLife.reset();
        return;
    }
    auto& local = static_cast<LocalMicrophone&>(*microphone);
    local.on<VoiceTaken>(m_microphoneLife.emplace(), [this, &local](const VoiceTaken& taken) {
        send(taken.piece, local.mode().encodeQuality);
    });
}

void StreamSender::publish(const QString& name)
{
    m_isPublished = false;
    m_begin = m_scheduler.now();
    m_voiceTime = 0;
    m_stream->publish(name, rtmp::Stream::Publish::Record);
}

void StreamSender::sendData(const QString& handler, const ValueList& arguments)
{
    if (m_isPublished)
        m_stream->send({rtmp::MediaMessage::Data, quint32(now()), rtmp::writeData({handler, arguments})});
}

Sender::Statistics StreamSender::statistics() const
{
    const auto sent = m_stream->statistics();
    return {sent.audioBytes, sent.videoBytes, m_sent, m_dropped, sent.waitingBytes};
}

void StreamSender::send(const Frame& picture, const CameraMode& mode)
{
    if (!m_isPublished)
        return;
    const bool isNetworkFull = m_line.isFull(m_scheduler.now(), qint64(m_stream->statistics().waitingBytes));
    const QByteArray payload = isNetworkFull ? QByteArray() : m_pictures.pack(picture, mode);
    if (isNetworkFull)
        m_pictures.dropped();
    if (payload.isEmpty()) {
        m_dropped += isNetworkFull; // what is left out to keep a low bandwidth says nothing of the line
        return;
    }
    ++m_sent;
    m_sinceKey = VideoPayload::read(payload)->isKey ? 0 : m_sinceKey + quint64(payload.size());
    m_stream->send({rtmp::MediaMessage::Video, quint32(now()), payload});
}

void StreamSender::send(const VoicePiece& piece, int quality)
{
    if (!m_isPublished)
        return;
    const QByteArray payload = m_voice.pack(piece, quality);
    m_sinceKey += quint64(payload.size());
    m_stream->send({rtmp::MediaMessage::Audio, voiceTime(), payload});
}

// Devices give several pieces at once, and their clock isn't ours.
quint32 StreamSender::voiceTime()
{
    const double begin = std::max(now() - piece, 0.), late = begin - m_voiceTime;
    m_voiceTime = std::abs(late) > unsteadiness ? begin : m_voiceTime + late / 50;
    return quint32(std::exchange(m_voiceTime, m_voiceTime + piece));
}

} // namespace media
