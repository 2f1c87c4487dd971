#include "mediaplayer/window/mediafso.h"

#include "tests/support/printing.h"

#include <gmock/gmock.h>

using namespace mediaplayer;
using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

const QString list = u"rec_MediaList"_s;

struct Room
{
    // What somebody wrote, the server kept, and nobody was told of.
    void keep(const MediaEntry& entry) { objects.set(list, {{u"ml_%1"_s.arg(++kept), entry.text(), false}}); }
    ManualScheduler time;
    rtmp::MemoryObjects objects{time};
    int kept = 0;
};

// One client's list, and what it is told.
struct Client final : MediaListHost
{
    Client(Room& where, int id) : room(where), user(id)
    {
        fso.on<MediaRefreshed>(life, [this](const MediaRefreshed& event) {
            found = event;
            ++refreshed;
        });
        fso.on<ValueUpdated>(life, [this](const ValueUpdated& event) {
            const MediaInfo& info = event.change.info;
            heard.append(event.change.changeIn + u' ' +
                         (event.change.changeIn == "action"_L1 ? info.action : info.medAct));
        });
    }
    Scheduler& scheduler() const override { return room.time; }
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override
    {
        return isOnline ? room.objects.open(name) : nullptr;
    }
    int userId() const override { return user; }
    double classTime() const override { return double(room.time.now().count()) - 10'000; }
    bool hasHappened(double moment) const override { return moment <= classTime() + 60'000; }
    bool hasOtherPresenter() const override { return true; }

    void enter()
    {
        fso.createFso();
        room.time.settle();
    }
    void add(const QString& url)
    {
        fso.objMediaInfo()->url = url;
        act(u"add"_s);
    }
    void act(const QString& action)
    {
        fso.objMediaInfo()->action = action;
        fso.updateFso(u"action"_s);
    }
    void press(const QString& button)
    {
        fso.objMediaInfo()->medAct = button;
        fso.updateFso(u"medAct"_s);
    }
    QStringList films() const
    {
        QStringList urls;
        for (const MediaEntry& entry : found.films)
            urls.append(entry.info.url);
        return urls;
    }

    Room& room;
    const int user;
    bool isOnline = true;
    MediaFso fso{*this};
    MediaRefreshed found;
    int refreshed = 0;
    QStringList heard;
    Lifetime life;
};

class MediaFsoTest : public testing::Test
{
protected:
    Room room;
    Client ann{room, 1}, ben{room, 2}, late{room, 3};
};

} // namespace

TEST(MediaEntryTest, isKeptInAFixedForm)
{
    MediaEntry entry{.uId = 7, .changeIn = u"seek"_s, .writeTime = -1500.4};
    entry.info = {.url = u"rtmp://host/cfx/st/mp4:a.mp4"_s,
                  .type = u"wp"_s,
                  .action = u"launch"_s,
                  .medAct = u"play"_s,
                  .seek = 12,
                  .time = 100000,
                  .progress = 12,
                  .label = u"x²"_s,
                  .subType = u"mp4"_s};
    EXPECT_EQ(entry.text(),
              u"²7²mp²rtmp://host/cfx/st/mp4:a.mp4²rtmp://host/cfx/st/mp4:a.mp4²wp²launch²none²²²"
              "play²12²20²N²100000²12²x2²0²mp4²seek²-1500²"_s);
    const MediaEntry read = MediaEntry::read(entry.text());
    EXPECT_EQ(read.text(), entry.text());
    EXPECT_EQ(read.info.label, u"x2"_s);
    EXPECT_EQ(MediaEntry::read(u"²7²mp²a²a"_s).info.url, u"a"_s); // of an older client
}

TEST(MediaEntryTest, isReadWithMarksInItsTexts)
{
    const QString address = u"rtmp://host/cfx/st/mp4:Parabola x².mp4"_s;
    const QString text = u"²7²mp²%1²%1²wp²launch²none²0²0²play²3²um²N²4²5²%2²60²mp4²medAct²9²"_s;
    for (const QString& url : {u"plain"_s, address}) {
        for (const QString& label : {u"Parabola"_s, u"Parabola x²"_s, u"x² + y² = 1"_s}) {
            const MediaEntry read = MediaEntry::read(text.arg(url, label));
            EXPECT_EQ(read.info.url, url);
            EXPECT_EQ(read.info.label, label);
            EXPECT_EQ(read.info.medAct, "play");
            EXPECT_EQ(read.info.duration, 60);
            EXPECT_EQ(read.changeIn, "medAct");
            EXPECT_EQ(read.writeTime, 9);
            EXPECT_EQ(MediaEntry::read(read.text()).info.url, url) << "nobody finds it under another one";
        }
    }
}

// Both are written in one go. An older server tells them in one event.
TEST_F(MediaFsoTest, everyChangeReachesTheOthersInItsOrder)
{
    ann.enter();
    ben.enter();
    ann.add(u"film"_s);
    ann.act(u"launch"_s);
    room.time.settle();
    EXPECT_THAT(ben.heard, ElementsAre(u"action add"_s, u"action launch"_s));
    EXPECT_THAT(ann.heard, IsEmpty());

    MediaEntry pause{.uId = 9, .info = {.medAct = u"pause"_s}, .changeIn = u"medAct"_s, .writeTime = 5000};
    MediaEntry play{.uId = 9, .info = {.medAct = u"play"_s}, .changeIn = u"medAct"_s, .writeTime = 4000};
    ben.heard.clear();
    room.objects.set(
        list, {{u"cv"_s, u"film"_s}, {u"ml_a"_s, pause.text()}, {u"ml_b"_s, play.text()}, {u"ml_c"_s, 5}});
    EXPECT_THAT(ben.heard, ElementsAre(u"medAct play"_s, u"medAct pause"_s));
}

TEST_F(MediaFsoTest, writesNoMoreThanTwentyTimesInASecond)
{
    ann.enter();
    ben.enter();
    for (int i = 0; i < 50; ++i)
        ann.press(i % 2 ? u"play"_s : u"pause"_s);
    for (const int heard : {20, 40, 50}) {
        room.time.settle();
        EXPECT_EQ(ben.heard.size(), heard);
        room.time.advance(1s);
    }
}

TEST_F(MediaFsoTest, whoComesLaterFindsTheFilmThatIsOn)
{
    ann.enter();
    ben.enter();
    late.enter();
    EXPECT_EQ(late.refreshed, 0); // nothing has been played
    ann.add(u"first"_s);
    ann.act(u"launch"_s);
    room.time.advance(5s);
    ben.add(u"second"_s);
    ben.act(u"launch"_s);
    room.time.advance(1s);
    ann.fso.objMediaInfo()->url = u"first"_s;
    ann.press(u"pause"_s); // an entry of its own for the first film, newer than all of the second
    room.time.advance(1s);
    late.enter();
    EXPECT_EQ(late.refreshed, 1);
    EXPECT_THAT(late.films(), UnorderedElementsAre(u"first"_s, u"second"_s));
    ASSERT_TRUE(late.found.latest);
    EXPECT_EQ(late.found.latest->info.url, u"second"_s);
}

// The film is named 200 ms after it was started.
TEST_F(MediaFsoTest, aFilmIsFoundWhoseStarterLostTheConnectionAtOnce)
{
    ann.enter();
    ann.add(u"first"_s);
    ann.act(u"launch"_s);
    room.time.advance(5s);
    ann.add(u"second"_s);
    ann.act(u"launch"_s);
    room.time.advance(100ms);
    ann.fso.disconnectFso();
    room.time.advance(1s);
    EXPECT_EQ(room.objects.value(list, u"cv"_s).toText(), u"first"_s);
    late.enter();
    ASSERT_TRUE(late.found.latest);
    EXPECT_EQ(late.found.latest->info.url, u"second"_s);
}

TEST_F(MediaFsoTest, anEntryFromTheFutureDecidesNothing)
{
    ann.enter();
    ann.add(u"film"_s);
    ann.act(u"launch"_s);
    room.keep({.uId = 9, .info = {.del = u"CL"_s}, .changeIn = u"del"_s, .writeTime = 1e300});
    room.time.advance(1s);
    late.enter();
    EXPECT_THAT(late.films(), ElementsAre(u"film"_s));
    ASSERT_TRUE(late.found.latest);
}

TEST_F(MediaFsoTest, filmsThatWereTakenOffTheListStayAway)
{
    const auto entry = [](const char* url, const char* del, double time) {
        return MediaEntry{.uId = 9,
                          .info = {.url = QString::fromLatin1(url), .del = QString::fromLatin1(del)},
                          .writeTime = time};
    };
    const struct
    {
        const char* why;
        std::vector<MediaEntry> entries;
        QStringList films;
    } rows[] = {
        {"deleted", {entry("a", "N", 5000), entry("a", "Y", 7000), entry("b", "N", 1)}, {u"b"_s}},
        {"added again", {entry("a", "N", 9000), entry("a", "Y", 7000)}, {u"a"_s}},
        {"cleared before the class began",
         {entry("a", "N", -250), entry("b", "N", -150), entry("", "CL", -200)},
         {u"b"_s}},
        {"written by a broken clock", {entry("a", "N", NAN), entry("a", "N", 5)}, {u"a"_s}},
        {"all cleared", {entry("a", "N", 10), entry("", "CL", 10)}, {}},
    };
    for (const auto& row : rows) {
        Room other;
        for (const MediaEntry& each : row.entries)
            other.keep(each);
        Client client(other, 1);
        client.enter();
        EXPECT_EQ(client.films(), row.films) << row.why;
        EXPECT_EQ(client.refreshed, row.films.isEmpty() ? 0 : 1) << row.why;
    }
}

// The class sees "pause" last, so Ann must not stay at "play".
TEST_F(MediaFsoTest, ownChangesCountAgainWhenOthersCameFirst)
{
    ann.enter();
    ben.enter();
    ann.add(u"film"_s);
    ann.act(u"launch"_s);
    room.time.advance(1s);
    ben.fso.objMediaInfo()->url = u"film"_s;
    ben.heard.clear();
    ben.press(u"play"_s);
    ann.press(u"pause"_s);
    room.time.settle();
    EXPECT_THAT(ann.heard, ElementsAre(u"medAct play"_s, u"medAct pause"_s));
    EXPECT_EQ(ben.heard.back(), u"medAct pause"_s);
    late.enter(); // and goes by the time of the entries
    ASSERT_TRUE(late.found.latest);
    EXPECT_FALSE(late.found.latest->info.isPlaying());
}

TEST_F(MediaFsoTest, nothingIsWrittenWithoutAConnection)
{
    ann.isOnline = false;
    ann.enter();
    EXPECT_FALSE(ann.fso.objMediaInfo());
    ann.fso.updateFso(u"action"_s);
    ann.isOnline = true;
    ann.enter();
    ann.add(u"film"_s);
    EXPECT_FALSE(ann.fso.isMPrunning());
    ann.act(u"launch"_s);
    EXPECT_TRUE(ann.fso.isMPrunning());
    ann.fso.disconnectFso();
    room.time.advance(1s);
    EXPECT_FALSE(ann.fso.isMPrunning());
    EXPECT_TRUE(room.objects.value(list, u"cv"_s).isUndefined());
}
