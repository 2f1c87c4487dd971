#include "media/fileplayer.h"

namespace media {

namespace {

constexpr qint64 largestFile = 256 << 20; // it is kept in memory
constexpr auto longestLoading = 30min;
constexpr qint64 ahead = 3000; // ms that are taken apart before they are played

} // namespace

void FilePlayer::play(const QString& address, bool)
{
    m_bytes.clear();
    m_total = 0;
    m_isComplete = m_isRead = false;
    m_reader.reset();
    m_statistics = {};
    m_playout.begin(Playout::Kind::Recorded);
    m_loading = m_http.send({.url = QUrl(address),
                             .timeout = longestLoading,
                             .sizeLimit = largestFile,
                             .onPart =
                                 [this](const QByteArray& part, qint64 total) {
                                     m_total = total;
                                     if (total <= largestFile)
                                         m_bytes.reserve(total);
                                     m_bytes += part;
                                 }},
                            [this](const HttpReply& reply) { finished(reply); });
    run();
}

void FilePlayer::finished(const HttpReply& reply)
{
    if (!reply.ok()) {
        fail(reply.status == 404 || reply.status == 410 ? Report::NotFound : Report::Failed);
        return;
    }
    m_bytes += reply.body;
    m_isComplete = true;
}

void FilePlayer::fail(Report told)
{
    m_isRead = true;
    rest();
    report(told);
}

void FilePlayer::prepare()
{
    if (!m_reader) {
        m_reader = FilmReader::make(m_bytes);
        if (!m_reader && m_isComplete && !std::exchange(m_isRead, true))
            m_playout.tell(Report::Failed);
    }
    while (m_reader && !m_isRead && m_playout.bufferLength() < m_playout.bufferTime() + ahead) {
        rtmp::MediaMessage message;
        switch (m_reader->next(m_bytes, m_isComplete, message)) {
        case FilmReader::Result::Message:
            take(message);
            break;
        case FilmReader::Result::NotYet:
            return;
        case FilmReader::Result::End:
            m_isRead = true;
            m_playout.finish();
            break;
        case FilmReader::Result::Broken:
            m_isRead = true;
            m_playout.tell(Report::Failed);
        }
    }
}

void FilePlayer::take(const rtmp::MediaMessage& message)
{
    const auto size = quint64(message.payload.size());
    if (m_statistics.audioBytes + m_statistics.videoBytes + m_statistics.dataBytes == 0)
        m_playout.tell(Report::Started);
    const bool isAudio = message.kind == rtmp::MediaMessage::Audio;
    const bool isVideo = message.kind == rtmp::MediaMessage::Video;
    (isAudio ? m_statistics.audioBytes : isVideo ? m_statistics.videoBytes : m_statistics.dataBytes) += size;
    if ((!isAudio || m_wantsAudio) && (!isVideo || m_wantsVideo))
        m_playout.add(message);
}

void FilePlayer::pause(bool paused)
{
    m_playout.pause(paused);
    m_playout.tell(paused ? Report::Paused : Report::Resumed);
}

void FilePlayer::seek(Time place)
{
    place = std::max(place, Time(0));
    const bool isInside = m_playout.duration() == 0 || place.count() <= m_playout.duration();
    if (!m_reader || !isInside || !m_reader->seek(m_bytes, m_isComplete, place.count())) {
        m_lastPlace = Time(isInside ? m_playout.time() + m_playout.bufferLength() : m_playout.duration());
        m_playout.tell(Report::InvalidTime);
        return;
    }
    m_isRead = false;
    m_playout.seek(place.count());
    m_playout.tell(Report::Sought);
}

void FilePlayer::close()
{
    rest();
    m_loading.cancel();
    m_reader.reset();
    m_bytes.clear();
}

void FilePlayer::receiveAudio(bool on)
{
    m_wantsAudio = on;
    if (!on)
        m_playout.dropSound();
}

void FilePlayer::receiveVideo(bool on)
{
    m_wantsVideo = on;
    if (!on)
        m_playout.dropPictures();
}

Player::Statistics FilePlayer::statistics() const
{
    Statistics now = m_statistics;
    now.shownPictures = m_playout.shownPictures();
    now.droppedPictures = m_playout.droppedPictures();
    now.activity = m_playout.activity();
    return now;
}

} // namespace media
