#include "base/eventloopscheduler.h"
#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "recordings.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/printing.h"
#include "tests/support/slowweb.h"

#include <QCoreApplication>
#include <csignal>
#include <ctime>
#include <gmock/gmock.h>
#include <malloc.h>
#include <sys/resource.h>

using namespace Qt::StringLiterals;
using namespace media;
using testing::ElementsAre;

namespace {

class FileTest : public testing::Test
{
protected:
    FileTest()
    {
        player->onReport = [this](Report report) { reports.push_back(report); };
        player->setBufferTime(500ms);
    }
    double secondSeen() const { return numberOf(player->picture().image()) / 15.; }

    ManualScheduler time;
    StandIns hardware{time};
    SlowWeb web{time};
    std::unique_ptr<Engine> engine = makeEngine(time, web, hardware);
    std::unique_ptr<Player> player = engine->filePlayer();
    std::vector<Report> reports;
};

double processorTime() // of this thread, in seconds
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

} // namespace

TEST_F(FileTest, playsWhileItLoadsAndSeeksInWhatIsThere)
{
    const struct
    {
        QString codecs, format;
        bool isAtOnce; // or only when all has come
    } rows[] = {{u"-c:v flv -q:v 4 -c:a libmp3lame -ar 22050"_s, u"flv"_s, true},
                {u"-c:v libx264 -c:a aac -movflags +faststart"_s, u"mp4"_s, true},
                {u"-c:v libx264 -c:a aac"_s, u"mp4"_s, false}};
    for (const auto& row : rows) {
        SCOPED_TRACE((row.codecs + row.format).toStdString());
        web.file = recordFile(row.codecs, row.format);
        web.perSecond = web.file.size() / 5; // twice as fast as it is played
        reports.clear();
        player->picture().clear();
        player->play(u"https://films.test/one"_s);
        time.advance(3s);
        EXPECT_EQ(secondSeen() > 1, row.isAtOnce);
        EXPECT_NEAR(double(player->loaded().bytes) / double(player->loaded().total), 0.6, 0.05);
        player->seek(9s);
        time.advance(200ms);
        EXPECT_EQ(reports.back(), Report::InvalidTime) << "not loaded yet";
        time.advance(3s);
        player->seek(8s);
        time.advance(1s);
        EXPECT_NEAR(secondSeen(), 9, 0.25);
        EXPECT_NEAR(double(player->time().count()), 9000, 60);
        time.advance(3s);
        EXPECT_THAT(reports, testing::Contains(Report::Started).Times(1));
        EXPECT_EQ(reports.back(), Report::Empty);
        EXPECT_NEAR(double(player->time().count()), 10'000, 200);
    }
}

TEST_F(FileTest, jumpsToAPlaceAsSoonAsItHasCome)
{
    const std::pair<QString, QString> rows[] = {{u"-c:v libx264 -c:a aac"_s, u"flv"_s},
                                                {u"-c:v libx264 -c:a aac -movflags +faststart"_s, u"mp4"_s}};
    for (const auto& [codecs, format] : rows) {
        SCOPED_TRACE(format.toStdString());
        web.file = recordFile(codecs, format);
        web.perSecond = web.file.size() / 100;
        player->play(u"https://films.test/one"_s);
        player->pause(true);
        time.advance(85s);
        reports.clear();
        player->seek(7s);
        time.advance(100ms);
        EXPECT_THAT(reports, ElementsAre(Report::Sought, Report::Full));
        EXPECT_NEAR(secondSeen(), 7, 0.2);
        player->seek(9s);
        time.advance(100ms);
        EXPECT_EQ(reports.back(), Report::InvalidTime);
    }
}

TEST_F(FileTest, goesOnLoadingAfterALostConnection)
{
    web.file = recordFile(u"-c:v flv -q:v 4 -c:a libmp3lame -ar 22050"_s, u"flv"_s);
    web.perSecond = web.file.size() / 5;
    web.breaksAt = web.file.size() / 2;
    player->play(u"https://films.test/one"_s);
    time.advance(9s);
    EXPECT_NEAR(secondSeen(), 8.6, 0.2);
    EXPECT_EQ(player->loaded().bytes, web.file.size());
}

TEST_F(FileTest, keepsAFilmOnTheDisk)
{
    web.file = recordFile(u"-c:v flv -q:v 4 -c:a libmp3lame -ar 22050"_s, u"flv"_s);
    const QByteArray filling("\x12\x80\0\0\0\x27\x10\0\0\0\0", 11); // of 8 MB, after all else
    for (int i = 0; i < 6; ++i)
        web.file += filling + QByteArray((8 << 20) + 4, '\0');
    web.perSecond = 20 << 20;
    const auto used = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const size_t before = used();
    player->play(u"https://films.test/one"_s);
    time.advance(5s);
    EXPECT_EQ(player->loaded().bytes, web.file.size());
    EXPECT_LT(used(), before + (16 << 20));
}

TEST_F(FileTest, playsWhatIsThereWhenTheDiskIsFull)
{
    web.file = recordFile(u"-c:v flv -q:v 4 -c:a libmp3lame -ar 22050"_s, u"flv"_s);
    web.perSecond = web.file.size();
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit half{rlim_t(web.file.size() / 2), before.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &half);
    player->play(u"https://films.test/one"_s);
    time.advance(10s);
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_THAT(reports,
                ElementsAre(Report::Started, Report::Full, Report::NoRoom, Report::Flushed, Report::Empty));
    EXPECT_NEAR(secondSeen(), 5, 0.5);
}

// Whoever took part in a class can have left such a film in it.
TEST_F(FileTest, takesLittleTimeAndMemoryForAFilmThatIsOne)
{
    QByteArray index = recordFile(u"-c:v libx264 -an -movflags +faststart"_s, u"mp4"_s);
    const QByteArray many("\x05\0\0\0", 4); // samples …
    const auto size = index.indexOf("stsz"), chunks = index.indexOf("stsc");
    index.replace(size + 8, 8, QByteArray("\0\0\0\1", 4) + many); // … of a byte …
    index.replace(chunks + 16, 4, many);                          // … in one piece
    const auto mostMemory = [] {
        rusage used;
        getrusage(RUSAGE_SELF, &used);
        return used.ru_maxrss; // in kB
    };
    const std::pair<QByteArray, double> films[] = {
        {recordFile(u"-vf scale=8192:4320 -frames:v 4 -threads 1 -c:v libx264 -preset ultrafast -an"_s,
                    u"mp4"_s),
         4},
        {index, 0.4}};
    const auto before = mostMemory();
    for (const auto& [film, longest] : films) {
        web.file = film;
        const std::clock_t begin = std::clock();
        player->play(u"https://films.test/one"_s);
        time.advance(2s);
        EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, longest) << film.size();
    }
    EXPECT_LT(mostMemory() - before, 200 << 10);
}

// A fragment says in a few bytes that it has any number of samples.
TEST(FilePlayer, leavesTheEventLoopFreeWhileItThinksAboutAFilm)
{
    EventLoopScheduler time;
    SlowWeb web(time);
    StandIns hardware(time);
    const auto engine = makeEngine(time, web, hardware);
    const auto player = engine->filePlayer();
    web.file = recordFile(u"-c:v libx264 -an -movflags empty_moov+frag_keyframe"_s, u"mp4"_s);
    const QByteArray many("\0\0\0\1\0\x0d\xbb\xa0", 8); // 900,000, all of one size
    const auto samples = web.file.indexOf("trun") + 4;
    ASSERT_GE(samples, 4);
    web.file.replace(samples, many.size(), many);

    bool hasBegun = false;
    player->onReport = [&](Report report) { hasBegun |= report == Report::Full || report == Report::Failed; };
    player->play(u"https://films.test/one"_s);
    double longest = 0;
    while (!hasBegun) {
        const double begin = processorTime();
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        longest = std::max(longest, processorTime() - begin);
    }
    EXPECT_LT(longest, 0.1);
}

TEST_F(FileTest, fillsALargeScreen)
{
    web.file = recordFile(u"-c:v libx264 -c:a aac -movflags +faststart"_s, u"mp4"_s);
    player->picture().want({3840, 2160});
    player->play(u"https://films.test/one"_s);
    time.advance(1s);
    EXPECT_EQ(player->picture().image().size(), QSize(3840, 2160));
}

TEST_F(FileTest, playsASound)
{
    web.file = recordFile(u"-vn -c:a libmp3lame"_s, u"mp3"_s);
    int loud = 0;
    hardware.onHeard = [&](const Block& block) { loud += loudness({&block[0].left, 2 * blockSize}) > 10; };
    player->play(u"https://films.test/bell.mp3"_s);
    time.advance(12s);
    EXPECT_NEAR(loud, 500, 10);
    EXPECT_EQ(reports.back(), Report::Empty);
}

TEST_F(FileTest, saysWhyThereIsNothingToPlay)
{
    web.file = "<html>no film</html>";
    player->play(u"https://films.test/page"_s);
    time.advance(1s);
    web.status = 404;
    player->play(u"https://films.test/nothing"_s);
    time.advance(1s);
    EXPECT_THAT(reports, ElementsAre(Report::Failed, Report::NotFound));
}
