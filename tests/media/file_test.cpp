#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "recordings.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/printing.h"
#include "tests/support/slowweb.h"

#include <gmock/gmock.h>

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
