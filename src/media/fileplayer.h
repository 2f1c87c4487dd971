#pragma once

#include "base/worker.h"
#include "media/filmreader.h"
#include "media/streamplayer.h"
#include "net/http.h"

namespace media {

// Plays a file of a web server while it is being loaded.
class FilePlayer final : public PlayoutPlayer
{
public:
    // `folder` is for what has come.
    FilePlayer(Scheduler& scheduler, Mixer& mixer, HttpClient& http, const QString& folder)
        : PlayoutPlayer(mixer), m_scheduler(scheduler), m_http(http), m_folder(folder)
    {}

    void play(const QString& address, bool live) override;
    void pause(bool paused) override;
    void seek(Time place) override;
    void close() override;
    void receiveAudio(bool on) override;
    void receiveVideo(bool on) override;
    Statistics statistics() const override;
    Time lastPlace() const override { return m_lastPlace; }
    Loaded loaded() const override;

private:
    struct Film;

    void prepare() override;
    void readOn();
    void take(const rtmp::MediaMessage& message);
    void work(std::function<void(Film&)> work, Worker::Task then);
    void begin(Time place);
    void refuse(Time lastPlace);
    void load();
    void keep(const QByteArray& part);
    void finished(const HttpReply& reply);

    Scheduler& m_scheduler;
    HttpClient& m_http;
    const QString m_folder;
    QUrl m_address;
    std::unique_ptr<FilmFile> m_file;
    std::shared_ptr<Film> m_film;     // for the worker alone
    std::unique_ptr<Worker> m_worker; // of this film: what it hasn't done goes with it
    FilmReader::Part m_part;          // was read and isn't taken yet
    bool m_isReading = false;
    bool m_isRead = false; // to its end
    bool m_wantsAudio = true, m_wantsVideo = true;
    Time m_lastPlace{0};
    Statistics m_statistics;
    HttpCall m_loading;
    Timer m_again;
};

} // namespace media
