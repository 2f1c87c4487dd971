#include "displaybench.h"

namespace {

class MediaLibraryTest : public DisplayBench
{
protected:
    MediaLibraryTest()
    {
        comp.setOrgBucketUrl(u"rtmp://school.test/cfx/st/"_s);
        comp.setLibListDataProviders(
            {u"MP4"_s, u"mp3"_s}, {{u"mp4"_s,
                                    {{u"Talk"_s, u"http://os.files.test/a/Talk.MP4"_s, u"MP4"_s},
                                     {u"Trip"_s, u"http://os.files.test/a/Trip.mp4"_s, u"mp4"_s}}},
                                   {u"mp3"_s, {{u"Tune"_s, u"http://os.files.test/Tune.mp3"_s, u"mp3"_s}}}});
    }
    QStringList playlist() const
    {
        QStringList labels;
        for (const PlaylistEntry& entry : comp.playListCollection())
            labels.append(entry.label);
        return labels;
    }
};

} // namespace

TEST_F(MediaLibraryTest, offersOneKindOfFileAtATime)
{
    ListComponent& library = *comp.library();
    EXPECT_THAT(library.files(), ElementsAre(u"Talk"_s, u"Trip"_s));
    EXPECT_EQ(library.fileIcon(), u"video"_s);
    library.chooseType(u"mp3"_s);
    EXPECT_THAT(library.files(), ElementsAre(u"Tune"_s));
    EXPECT_EQ(library.fileIcon(), u"audio"_s);
    library.chooseType(u"wav"_s);
    EXPECT_THAT(library.files(), IsEmpty());
    library.chooseFile(0);
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(MediaLibraryTest, playsWhatIsChosenFromItsBeginning)
{
    const QString talk = u"rtmp://school.test/cfx/st/mp4:Talk.mp4"_s,
                  trip = u"rtmp://school.test/cfx/st/mp4:Trip.mp4"_s;
    comp.openLibrary();
    comp.library()->chooseFile(0);
    EXPECT_FALSE(comp.isLibraryOpen());
    connection().accept();
    fake.time.settle();
    film().start(60);
    playTo(7);
    comp.pausePlayer();
    heard.clear();
    comp.library()->chooseFile(1);
    comp.library()->chooseFile(0);
    EXPECT_THAT(heard, ElementsAre(u"fileAdded Trip"_s, u"playStart "_s + trip, u"playStart "_s + talk));
    connection().accept();
    fake.time.settle();
    EXPECT_THAT(film().asked, ElementsAre(u"play Talk.mp4"_s)) << "and isn't paused any more";
    EXPECT_THAT(playlist(), ElementsAre(u"Talk"_s, u"Trip"_s));
}

TEST_F(MediaLibraryTest, keepsThePlaylistOfTheClass)
{
    comp.populatePlayListAfterRefresh({{u"b"_s, u"Second"_s, 0, u"wp"_s, u"mp4"_s, 20},
                                       {u"a"_s, u"First"_s, 0, u"wp"_s, u"mp4"_s, 10},
                                       {u"b"_s, u"Again"_s, 0, u"wp"_s, u"mp4"_s, 30}});
    comp.sessionTime = 100;
    comp.addFilesToAttendee(u"c"_s, u"wp"_s, {}, u"mp3"_s);
    EXPECT_THAT(playlist(), ElementsAre(u"First"_s, u"Second"_s, u"c"_s));
    comp.deleteInAttendeePlayList(u"b"_s);
    comp.deleteInAttendeePlayList(u"x"_s);
    EXPECT_THAT(playlist(), ElementsAre(u"First"_s, u"c"_s));
    comp.clearAttendeePlaylist();
    EXPECT_THAT(playlist(), IsEmpty());
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(MediaLibraryTest, clearsThePlaylistOnlyAfterAYes)
{
    comp.library()->chooseFile(0);
    comp.showAlert(u"All of them?"_s, true);
    comp.onAlertClose(false);
    EXPECT_EQ(comp.question(), QString());
    EXPECT_THAT(playlist(), ElementsAre(u"Talk"_s));
    comp.showAlert(u"All of them?"_s, true);
    comp.onAlertClose(true);
    EXPECT_THAT(playlist(), IsEmpty());
    EXPECT_FALSE(comp.hasFilm());
}

TEST_F(MediaLibraryTest, givesNobodyControlsWhoMayNotWrite)
{
    comp.setHasWritingControl(false);
    openAndStart();
    comp.openLibrary();
    comp.library()->close();
    EXPECT_FALSE(comp.controls()->isEnabled());
    comp.setHasWritingControl(true);
    EXPECT_TRUE(comp.controls()->isEnabled());
}

TEST_F(MediaLibraryTest, pausesBeforeTheWindowCloses)
{
    openAndStart();
    comp.done();
    EXPECT_THAT(heard, ElementsAre(u"closePlayer paused"_s));
}

TEST_F(MediaLibraryTest, hidesItsBarsOnlyFromAFilm)
{
    MediaScreen& screen = *comp.screen();
    openAndStart();
    screen.toggleBars();
    EXPECT_FALSE(screen.showsTopBar() || screen.showsBottomBar());
    screen.toggleBars();
    EXPECT_TRUE(screen.showsTopBar() && screen.showsBottomBar());
    connection().drop();
    screen.toggleBars();
    EXPECT_TRUE(screen.showsTopBar()) << "the way out";
    EXPECT_FALSE(screen.showsBottomBar());
}
