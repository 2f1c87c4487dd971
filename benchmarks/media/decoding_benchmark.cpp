// Six people of 640 x 480 with their voices, in our player and in ffmpeg: how much processor time each takes,
// and how late a tick of the event loop comes beside them.

#include "media/engine.h"
#include "media/filmreader.h"
#include "media/picture.h"
#include "media/standins.h"
#include "net/networkhttpclient.h"

#include <QFile>
#include <QGuiApplication>
#include <QProcess>
#include <QTemporaryDir>
#include <cstdio>
#include <ctime>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {

constexpr int people = 6;
constexpr int seconds = 10;
constexpr int rounds = 3;

// Of the calling thread alone; what other threads do is not in it.
double threadTime()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// The event loop's scheduler on a machine that has nothing else to do: time passes while the thread works,
// and leaps over its rests.
class WorkingTime final : public Scheduler
{
public:
    ~WorkingTime() override { forgetAll(); }
    void run(Duration length)
    {
        for (const Duration end = now() + length; now() < end;) {
            // Leaps to the next task if there is time left: at 12.4 ms with a task due at 20 it
            // adds 7.6. If the task is late already, nothing is added and the delay stays visible.
            m_rested += std::max(0., double(nextDue().count()) - exactly());
            // The limit is read once, so time that passes during these tasks does not move it.
            for (const Duration until = now(); runNext(until);) {
            }
        }
    }
    double exactly() const { return m_rested + worked() * 1000; } // ms
    double worked() const { return threadTime() - m_begin; }      // s
    // Sums of fractions may end just below a whole number. Without the small addition, 19.9999999
    // would be cut to 19 and a task due at 20 would not run yet.
    Duration now() const override { return Duration(qint64(exactly() + 1e-6)); }
    QDateTime wallClock() const override { return QDateTime::currentDateTimeUtc(); }

private:
    // No timer of the system is needed, because run asks for the next task itself.
    void rearm() override {}
    const double m_begin = threadTime();
    double m_rested = 0;
};

// Hands its messages on at their time.
class ReadyStream final : public rtmp::Stream
{
public:
    ReadyStream(Scheduler& scheduler, const std::vector<rtmp::MediaMessage>& messages)
        : m_scheduler(scheduler), m_messages(messages)
    {}
    void play(const QString&, double) override
    {
        // A message timed at 66 ms goes out with the tick at 70. They must be in the order of
        // their times, as a later one holds up all behind it.
        m_tick = m_scheduler.every(10ms, [this, begin = m_scheduler.now()] {
            while (m_next < m_messages.size() &&
                   std::chrono::milliseconds(m_messages[m_next].timestamp) <= m_scheduler.now() - begin)
                onMedia(m_messages[m_next++]);
        });
    }
    void publish(const QString&, Publish) override {}
    void send(const rtmp::MediaMessage&) override {}
    void sendData(const QString&, const ValueList&) override {}
    void pause(bool) override {}
    void seek(quint32) override {}
    void setBufferLength(quint32) override {}
    void receiveAudio(bool) override {}
    void receiveVideo(bool) override {}
    void close() override {}
    Statistics statistics() const override { return {}; }

private:
    Scheduler& m_scheduler;
    // Only a reference, shared by all six players: the list must outlive the streams.
    const std::vector<rtmp::MediaMessage>& m_messages;
    size_t m_next = 0;
    Timer m_tick;
};

double timeOfPrograms()
{
    rusage usage{};
    // Counts children that have ended and been waited for. run does that, so the difference around
    // it is the cost of one ffmpeg.
    getrusage(RUSAGE_CHILDREN, &usage);
    const auto sum = [](timeval a, timeval b) {
        return double(a.tv_sec + b.tv_sec) + double(a.tv_usec + b.tv_usec) * 1e-6;
    };
    return sum(usage.ru_utime, usage.ru_stime);
}

void run(const QStringList& arguments)
{
    QProcess::execute(u"ffmpeg"_s, QStringList{u"-v"_s, u"error"_s} + arguments);
}

struct Cost
{
    double all = 0;
    double latestTick = 0; // ms
};

Cost playAll(const std::vector<rtmp::MediaMessage>& messages)
{
    // Declared first and so destroyed last, since everything below keeps to this clock.
    WorkingTime time;
    NetworkHttpClient web(time);
    media::StandIns hardware(time);
    const auto engine = media::makeEngine(time, web, hardware);
    std::vector<std::unique_ptr<media::Player>> players;
    for (int i = 0; i < people; ++i) {
        // Each player gets its own stream over the same messages and plays only the first ten
        // seconds of them.
        players.push_back(engine->player(std::make_unique<ReadyStream>(time, messages)));
        players.back()->play({}, true);
    }
    time.run(1s); // entering a class is another matter
    Cost cost;
    Timer timer;
    const std::function<void()> tick = [&] {
        // The lateness is measured against the whole millisecond for which the tick was set: set
        // at 50, it is due at 60, and at 63.5 it is 3.5 late. The next counts from then, so delays
        // do not add up.
        timer = time.after(10ms, [&, due = double(time.now().count()) + 10] {
            cost.latestTick = std::max(cost.latestTick, time.exactly() - due);
            tick();
        });
    };
    tick();
    time.run(std::chrono::seconds(seconds - 1));
    // Counted since the clock was made, so the first second is in it; only latestTick leaves that
    // out.
    cost.all = time.worked();
    for (const auto& player : players) {
        // The film has 15 pictures a second, so 150 in ten seconds, and fewer than 140 are
        // reported: a player that skips pictures would look cheaper than it is.
        if (player->statistics().shownPictures < quint64(seconds) * 14)
            std::printf("pictures are missing: only %llu\n", player->statistics().shownPictures);
    }
    return cost;
}

std::vector<rtmp::MediaMessage> read(const QString& path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return {};
    media::FilmFile film(QDir::tempPath());
    film.add(file.readAll());
    film.finish();
    const auto reader = media::FilmReader::make(film);
    std::vector<rtmp::MediaMessage> messages;
    // Ends with the first part that is not a Message, after taking the messages that came with it.
    for (media::FilmReader::Part part; part.result == media::FilmReader::Result::Message;) {
        part = reader->read();
        messages.insert(messages.end(), part.messages.begin(), part.messages.end());
    }
    return messages;
}

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication app(argc, argv);
    const QTemporaryDir folder;
    // In H.264 as much as a class lets anybody send.
    for (const QString& codecs : {u"-c:v flv -q:v 4 -c:a libspeex"_s,
                                  u"-c:v libx264 -bf 0 -b:v 816k -maxrate 816k -bufsize 816k -c:a aac"_s}) {
        const QString file = folder.filePath(u"person.flv"_s);
        // One file of 60 s stands for six people of 10 s. The path is added after the split, so
        // that a space in it does not break it in two. With -y the second codec overwrites the
        // first one's file.
        run(u"-y -f lavfi -i testsrc2=s=640x480:r=15:d=%1,noise=alls=6:allf=t -f lavfi -i sine=r=16000:d=%1 -g 48 %2"_s
                .arg(people * seconds) // ffmpeg takes all at once, so that its start counts only once
                .arg(codecs)
                .split(u' ')
            << file);
        const auto messages = read(file);
        // In turns, and the least disturbed round of each counts.
        double ffmpeg = 1e9;
        // So high that the first round replaces it.
        Cost ours{1e9, 1e9};
        for (int round = 0; round < rounds; ++round) {
            const double before = timeOfPrograms();
            // Decodes the file in one thread and throws the result away.
            run({u"-threads"_s, u"1"_s, u"-i"_s, file, u"-f"_s, u"null"_s, u"-"_s});
            ffmpeg = std::min(ffmpeg, timeOfPrograms() - before);
            const Cost cost = playAll(messages);
            // Each minimum is taken by itself, so the two may come from different rounds.
            ours = {std::min(ours.all, cost.all), std::min(ours.latestTick, cost.latestTick)};
        }
        // A ratio below 1 means that our player took less processor time than ffmpeg.
        std::printf("%d people for %d s, %s: %.2f s of processor time, ffmpeg %.2f s, ratio %.2f; "
                    "latest tick %.1f ms\n",
                    people, seconds, qPrintable(codecs), ours.all, ffmpeg, ours.all / ffmpeg,
                    ours.latestTick);
    }
}
