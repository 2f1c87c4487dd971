#include "media/engine.h"
#include "media/standins.h"
#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/displaycomp.h"
#include "net/homenetwork.h"
#include "practice/machine/practiceplatform.h"
#include "practice/server/films.h"
#include "shell/texts.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace mediaplayer;

namespace {

// The player before the films of the practice classroom, which tell the time.
class FilmsTest : public testing::Test
{
protected:
    FilmsTest()
    {
        fake.hardware.onHeard = [this](const media::Block& block) {
            loudest = std::max(loudest, media::loudness({&block[0].left, 2 * block.size()}));
        };
    }
    void open(const char* title)
    {
        for (const auto& file : practice::Films::files()) {
            if (file.title == QLatin1String(title))
                comp.playMedia(StreamingAddresses(fake.settings).of(file.path), u"wp"_s, file.title,
                               file.type);
        }
    }
    double placeSeen()
    {
        const auto* const picture = comp.screen()->picture();
        return picture ? media::StandIns::readTime(picture->image()).value_or(-1000) / 1000. : -1;
    }

    PracticePlatform fake;
    CommonEventDispatcher reports;
    DisplayComp comp{{fake.platform, Texts::bundle(), reports}};
    double loudest = 0;
};

} // namespace

TEST_F(FilmsTest, aPausedFilmShowsItsPlaceAndIsNotHeard)
{
    comp.isPlaying = false;
    comp.seekValue = 31;
    open("Tides");
    fake.time.advance(5s);
    EXPECT_NEAR(placeSeen(), 31, 0.1);
    EXPECT_EQ(loudest, 0);
    EXPECT_FALSE(comp.screen()->isBusy());
    comp.seekPlayer(12);
    fake.time.advance(300ms);
    EXPECT_NEAR(placeSeen(), 12, 0.1);
    comp.startPlayer();
    fake.time.advance(3s);
    EXPECT_NEAR(placeSeen(), 15, 0.3);
    EXPECT_GT(loudest, 10);
    comp.seekPlayer(90);
    fake.time.advance(3s);
    EXPECT_TRUE(comp.controls()->isPaused()) << "there is no such place: it has come to its end";
    EXPECT_NEAR(placeSeen(), 0, 0.1);
}

TEST_F(FilmsTest, saysWhyAFilmCannotBeSeenAndPlaysTheNextOne)
{
    const struct
    {
        const char *film, *text;
    } rows[] = {{"Out of order: missing", "mediaNotFound"},
                {"Out of order: damaged", "mediaBroken"},
                {"Out of order: breaks off", "mediaLost"}};
    for (const auto& row : rows) {
        open(row.film);
        fake.time.advance(15s);
        EXPECT_EQ(comp.screen()->error(), Texts::bundle().text(QLatin1String(row.text)));
        EXPECT_FALSE(comp.screen()->isBusy());
    }
    open("Tides");
    fake.time.advance(2s);
    EXPECT_EQ(comp.screen()->error(), QString());
    EXPECT_NEAR(placeSeen(), 2, 0.3);
}

TEST_F(FilmsTest, looksForNoFilmInTheUsersOwnNetwork)
{
    {
        const HomeNetwork home({}, [](const QString&, QObject*, const HomeNetwork::Found& found) {
            found({QHostAddress(u"192.168.1.1"_s)});
        });
        open("Tides");
        fake.time.advance(2s);
        EXPECT_EQ(comp.screen()->error(), Texts::bundle().text(u"mediaUnreachable"_s));
        EXPECT_EQ(placeSeen(), -1);
    }
    comp.startPlayer();
    fake.time.advance(2s);
    EXPECT_GT(placeSeen(), 0);
}
