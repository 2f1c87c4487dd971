#include "media/fileplayer.h"

#include "base/schedulerworker.h"

namespace media {

namespace {

constexpr qint64 largestFile = qint64(8) << 30;
constexpr auto untilNextTry = 2s; // after the connection was lost
constexpr qint64 ahead = 3000;    // ms that are taken apart before they are played
constexpr int mostAtOnce = 1000;  // messages, whatever time they claim to be of

} // namespace

struct FilePlayer::Film
{
    std::unique_ptr<FilmReader> reader;

    void look(const LoadedFilm& film)
    {
        if (reader)
            reader->look(film);
        else
            reader = FilmReader::make(film);
    }
};

void FilePlayer::play(const QString& address, bool)
{
    m_again.cancel();
    m_film = std::make_shared<Film>();
    m_worker = workerFor(m_scheduler);
    m_part = {};
    m_isReading = false;
    m_file = std::make_unique<FilmFile>(m_folder);
    m_address = QUrl(address);
    m_isRead = false;
    m_statistics = {};
    m_playout.begin(Playout::Kind::Recorded);
    load();
    run();
}

void FilePlayer::load()
{
    const qint64 from = m_file->size();
    m_loading = m_http.send({.url = m_address,
                             .from = from,
                             .sizeLimit = largestFile,
                             .onPart =
                                 [this, from, left = from](const QByteArray& part, qint64 total) mutable {
                                     if (from == 0)
                                         m_file->expect(total);
                                     else if (total != m_file->total())
                                         left = 0;
                                     const qint64 known = std::min<qint64>(left, part.size());
                                     left -= known; // some servers begin anew
                                     keep(part.sliced(known));
                                 }},
                            [this](const HttpReply& reply) { finished(reply); });
}

void FilePlayer::keep(const QByteArray& part)
{
    if (!m_file->add(part)) { // what is there plays on
        m_loading.cancel();
        m_file->finish();
        m_playout.tell(Report::NoRoom);
    }
    work([](Film&) {}, [] {}); // looks at it now, so that a jump needn't look at all of it
}

// Beside the event loop, with the film as far as it has come.
void FilePlayer::work(std::function<void(Film&)> work, Worker::Task then)
{
    m_worker->run(
        [film = m_film, loaded = LoadedFilm(*m_file), work = std::move(work)] {
            film->look(loaded);
            work(*film);
        },
        std::move(then));
}

void FilePlayer::finished(const HttpReply& reply)
{
    const bool isLost = reply.outcome == HttpReply::NoAnswer || reply.outcome == HttpReply::TimedOut;
    if (isLost && m_file->size() > 0 && m_file->size() < m_file->total()) {
        m_again = m_scheduler.after(untilNextTry, [this] { load(); });
        return;
    }
    if (!reply.ok() && m_file->size() == 0) {
        m_isRead = true;
        rest();
        report(reply.status == 404 || reply.status == 410 ? Report::NotFound : Report::Failed);
        return;
    }
    if (!reply.body.isEmpty())
        keep(reply.body);
    m_file->finish();
}

void FilePlayer::prepare()
{
    using Result = FilmReader::Result;
    for (int count = 0; m_file && !m_isRead && count < mostAtOnce && !m_playout.isTooFull() &&
                        m_playout.bufferLength() < m_playout.bufferTime() + ahead;
         ++count) {
        if (!m_part.messages.empty()) {
            take(m_part.messages.front());
            m_part.messages.pop_front();
            continue;
        }
        const Result result = std::exchange(m_part.result, Result::Message);
        if (result == Result::Message)
            readOn();
        m_isRead = result == Result::End || result == Result::Broken;
        if (result == Result::End)
            m_playout.finish();
        else if (result == Result::Broken)
            m_playout.tell(Report::Failed);
        return;
    }
}

void FilePlayer::readOn()
{
    if (std::exchange(m_isReading, true))
        return;
    const auto part = std::make_shared<FilmReader::Part>();
    part->result = FilmReader::Result::NotYet;
    work(
        [part](Film& film) {
            if (film.reader)
                *part = film.reader->read();
        },
        [this, part] {
            m_isReading = false;
            m_part = std::move(*part);
            prepare();
        });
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
    if (!m_file) {
        refuse(Time(m_playout.duration()));
        return;
    }
    struct Answer
    {
        bool isThere = false, isBehindEnd = false;
        Time end{0};
    };
    const auto answer = std::make_shared<Answer>();
    work(
        [=, told = m_playout.duration()](Film& film) {
            // Some files tell that they are shorter than they are.
            answer->end = Time(std::max(told, film.reader ? film.reader->reached() : 0));
            answer->isBehindEnd = told > 0 && place > answer->end;
            answer->isThere = !answer->isBehindEnd && film.reader && film.reader->seek(place.count());
        },
        [=, this] {
            if (answer->isThere)
                begin(place);
            else
                refuse(answer->isBehindEnd ? answer->end : Time(m_playout.time() + m_playout.bufferLength()));
        });
}

void FilePlayer::begin(Time place)
{
    m_part = {};
    m_isRead = false;
    m_playout.seek(place.count());
    m_playout.tell(Report::Sought);
    prepare();
}

void FilePlayer::refuse(Time lastPlace)
{
    m_lastPlace = lastPlace;
    m_playout.tell(Report::InvalidTime);
}

void FilePlayer::close()
{
    rest();
    m_loading.cancel();
    m_again.cancel();
    m_worker.reset();
    m_film.reset();
    m_part = {};
    m_file.reset();
}

Player::Loaded FilePlayer::loaded() const
{
    return m_file ? Loaded{m_file->size(), m_file->total()} : Loaded();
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
