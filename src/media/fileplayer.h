#pragma once

#include "media/filmreader.h"
#include "media/streamplayer.h"
#include "net/http.h"

namespace media {

// Plays a file of a web server while it is being loaded.
class FilePlayer final : public PlayoutPlayer
{
public:
    FilePlayer(Mixer& mixer, HttpClient& http) : PlayoutPlayer(mixer), m_http(http) {}

    void play(const QString& address, bool live) override;
    void pause(bool paused) override;
    void seek(Time place) override;
    void close() override;
    void receiveAudio(bool on) override;
    void receiveVideo(bool on) override;
    Statistics statistics() const override;
    Time lastPlace() const override { return m_lastPlace; }
    Loaded loaded() const override { return {m_bytes.size(), std::max<qint64>(m_total, m_bytes.size())}; }

private:
    void prepare() override;
    void take(const rtmp::MediaMessage& message);
    void finished(const HttpReply& reply);
    void fail(Report report);

    HttpClient& m_http;
    QByteArray m_bytes;
    qint64 m_total = 0;
    bool m_isComplete = false;
    bool m_isRead = false; // to its end
    std::unique_ptr<FilmReader> m_reader;
    bool m_wantsAudio = true, m_wantsVideo = true;
    Time m_lastPlace{0};
    Statistics m_statistics;
    HttpCall m_loading;
};

} // namespace media
