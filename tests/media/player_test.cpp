#include "base/eventloopscheduler.h"
#include "handstream.h"
#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "recordings.h"
#include "rtmp/media.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/printing.h"

#include <QCoreApplication>
#include <ctime>
#include <gmock/gmock.h>
#include <malloc.h>

using namespace Qt::StringLiterals;
using namespace media;
using testing::ElementsAre;

namespace {

const QString ordinary = u"-c:v flv -q:v 4 -c:a libspeex"_s;
const std::vector<rtmp::MediaMessage>& ordinaryRecording()
{
    static const auto messages = record(ordinary);
    return messages;
}

const char* nameOf(Report report)
{
    static const char* const names[] = {"started",     "not found", "full",      "flushed",      "empty",
                                        "paused",      "resumed",   "sought",    "no such time", "stopped",
                                        "unpublished", "failed",    "slow line", "no room",      "unseen"};
    return names[int(report)];
}

// A player, and a server that sends what it is told.
class PlayerTest : public testing::Test
{
protected:
    PlayerTest()
    {
        hardware.onHeard = [this](const Block& block) {
            for (const Sample& sample : block)
                heard.push_back(sample.left);
        };
        player->onReport = [this](Report report) {
            reports.append(u"%1 %2"_s.arg(QLatin1String(nameOf(report))).arg(time.now().count()));
        };
    }
    // Everything from one time stamp up to another, as a server does that fills a buffer.
    void deliver(const std::vector<rtmp::MediaMessage>& messages, quint32 from = 0, quint32 until = 1 << 30)
    {
        for (const auto& message : messages) {
            if (message.timestamp >= from && message.timestamp < until)
                stream->onMedia(message);
        }
    }
    std::optional<int> secondHeard() const
    {
        const size_t half = soundRate / 2;
        return heard.size() < half ? std::nullopt
                                   : StandIns::readSecond({&heard[heard.size() - half], half}, soundRate);
    }

    ManualScheduler time;
    StandIns hardware{time};
    FakeHttp http{time};
    std::unique_ptr<Engine> engine = makeEngine(time, http, hardware);
    HandStream* stream = nullptr;
    std::unique_ptr<Player> player = engine->player(std::make_unique<HandStream>(stream));
    std::vector<qint16> heard;
    QStringList reports;
};

} // namespace

TEST_F(PlayerTest, showsAndSoundsWhatEachCodecCarries)
{
    const QString rows[] = {ordinary,
                            u"-c:v libx264 -c:a aac"_s, // with pictures that are sent in another order
                            u"-c:v flashsv -c:a libmp3lame -ar 22050"_s,
                            u"-c:v flashsv2 -c:a nellymoser -ar 16000"_s,
                            u"-c:v flv -c:a adpcm_swf -ar 44100 -ac 2"_s};
    for (const QString& codecs : rows) {
        SCOPED_TRACE(codecs.toStdString());
        const auto messages = record(codecs);
        player->play(u"class"_s);
        stream->answer("NetStream.Play.Start");
        deliver(messages);
        const auto begin = time.now();
        for (const int second : {1, 4, 7}) {
            time.advance(begin + Scheduler::Duration(second * 1000 + 800) - time.now());
            EXPECT_EQ(secondHeard(), second);
            EXPECT_NEAR(numberOf(player->picture().image()), double(player->time().count()) / 1000 * 15, 2);
            EXPECT_NEAR(double(player->time().count()), second * 1000 + 800, 41);
        }
    }
}

TEST_F(PlayerTest, reportsTheMomentsThatKeepOthersInStep)
{
    const auto& messages = ordinaryRecording();
    player->setBufferTime(2s);
    player->play(u"class"_s);
    EXPECT_THAT(stream->asked, ElementsAre(u"buffer 2000"_s, u"play class 0"_s));
    stream->answer("NetStream.Play.Start");
    deliver(messages, 0, 1500);
    time.advance(1s);
    EXPECT_THAT(reports, ElementsAre(u"started 0"_s)) << "waits for the rest of the buffer";
    deliver(messages, 1500, 3000);
    time.advance(4s);
    EXPECT_THAT(reports, ElementsAre(u"started 0"_s, u"full 1020"_s, u"empty 3980"_s));
    EXPECT_NEAR(double(player->time().count()), 2980, 20) << "stands still without more";

    reports.clear();
    deliver(messages, 3000);
    stream->answer("NetStream.Play.Stop");
    time.advance(10s);
    EXPECT_THAT(reports, ElementsAre(u"stopped 5000"_s, u"full 5020"_s, u"flushed 5020"_s, u"empty 12040"_s));
    EXPECT_EQ(player->time().count() / 1000, 10) << "as long as the description says, not the last message";
}

TEST_F(PlayerTest, beginsAnewAfterPauseAndSeek)
{
    const auto& messages = ordinaryRecording();
    player->setBufferTime(1s);
    player->play(u"class"_s);
    stream->answer("NetStream.Play.Start");
    deliver(messages);
    time.advance(2s);
    player->pause(true);
    const auto place = player->time();
    reports.clear();
    time.advance(2s);
    EXPECT_EQ(player->time(), place);
    player->pause(false);
    deliver(messages); // as some servers do
    time.advance(40ms);
    EXPECT_THAT(reports, ElementsAre(u"full 4020"_s)) << "also when the buffer was full all the time";
    time.advance(1s);
    EXPECT_NEAR(numberOf(player->picture().image()), double(player->time().count()) / 1000 * 15, 1.5);

    player->seek(8s);
    deliver(messages, 3000, 4000); // was on its way
    stream->answer("NetStream.Seek.Notify");
    deliver(messages, 6400); // from the key frame before
    time.advance(20ms);
    EXPECT_NEAR(numberOf(player->picture().image()), 120, 1) << "without those on the way there";
    time.advance(800ms);
    EXPECT_EQ(secondHeard(), 8);
    EXPECT_NEAR(double(player->time().count()), 8800, 41);
}

// Some servers tell only once how long a film is and how it is packed, and a late guest jumps at once.
TEST_F(PlayerTest, keepsWhatCountsForTheWholeFilmWhenItJumps)
{
    const auto messages = record(u"-c:v libx264 -g 15 -c:a aac"_s);
    double length = 0;
    player->onData = [&](const QString&, const ValueList& told) {
        length = told.front().toRecord().number(u"duration");
    };
    for (const bool isAnswered : {false, true}) {
        heard.clear();
        length = 0;
        player->play(u"class"_s);
        stream->answer("NetStream.Play.Start");
        if (!isAnswered)
            player->seek(4s);
        deliver(messages, 0, 500);
        if (isAnswered)
            player->seek(4s);
        stream->answer("NetStream.Seek.Notify");
        deliver(messages, 4000);
        time.advance(2s);
        EXPECT_NEAR(numberOf(player->picture().image()), 90, 2) << isAnswered;
        EXPECT_EQ(secondHeard(), 5) << isAnswered;
        EXPECT_EQ(int(length), 10) << isAnswered;
    }
}

TEST_F(PlayerTest, showsTheBeginningAgainAfterAPause)
{
    auto messages = ordinaryRecording();
    const auto isPicture = [](const auto& message) { return message.kind == rtmp::MediaMessage::Video; };
    const quint32 first = std::ranges::find_if(messages, isPicture)->timestamp;
    for (auto& message : messages)
        message.timestamp -= std::min(first, message.timestamp);
    player->play(u"class"_s);
    stream->answer("NetStream.Play.Start");
    deliver(messages, 0, 3000);
    time.advance(2s);
    player->pause(true);
    player->pause(false);
    player->seek(1s);
    stream->answer("NetStream.Seek.Notify");
    deliver(messages, 0, 3000);
    time.advance(500ms);
    EXPECT_NEAR(numberOf(player->picture().image()), 22, 2);
}

TEST_F(PlayerTest, showsThePictureOfAPlaceWhilePaused)
{
    const auto& messages = ordinaryRecording();
    player->play(u"class"_s);
    player->pause(true);
    stream->answer("NetStream.Play.Start");
    deliver(messages, 0, 500);
    time.advance(100ms);
    EXPECT_EQ(numberOf(player->picture().image()), 0);
    player->seek(4s);
    stream->answer("NetStream.Seek.Notify");
    deliver(messages, 3200, 4100);
    time.advance(100ms);
    EXPECT_NEAR(numberOf(player->picture().image()), 60, 1);
    EXPECT_EQ(player->time(), 4s);
}

TEST_F(PlayerTest, tellsOfDataAtItsOwnTime)
{
    QStringList told;
    player->onData = [&](const QString& handler, const ValueList& arguments) {
        told.append(
            u"%1 %2 %3"_s.arg(handler, arguments.front().toRecord().text(u"mouseX")).arg(time.now().count()));
    };
    const auto data = [](quint32 stamp, const QString& handler, const Record& record) {
        rtmp::MediaMessage message{rtmp::MediaMessage::Data, stamp};
        message.payload = rtmp::writeData({handler, {record}});
        return message;
    };
    player->play(u"class"_s);
    stream->onMedia(data(0, u"onMetaData"_s, {{u"duration"_s, 1}}));
    stream->onMedia(data(300, u"onMouseData"_s, {{u"mouseX"_s, 5}}));
    stream->onMedia(data(600, u"onMouseData"_s, {{u"mouseX"_s, 7}}));
    time.advance(1s);
    EXPECT_THAT(told, ElementsAre(u"onMetaData  20"_s, u"onMouseData 5 300"_s, u"onMouseData 7 600"_s));
}

TEST_F(PlayerTest, saysThatItKnowsNoSuchPictures)
{
    auto messages = ordinaryRecording();
    for (auto& message : messages) {
        if (message.kind == rtmp::MediaMessage::Video)
            message.payload.fill('?');
    }
    player->play(u"class"_s);
    stream->answer("NetStream.Play.Start");
    deliver(messages, 0, 2000);
    time.advance(20ms);
    EXPECT_THAT(reports, testing::Contains(u"failed 20"_s));
}

// Of each picture the decoder has to keep sixteen others.
TEST_F(PlayerTest, saysThatPicturesAreTooLargeToBeSeen)
{
    const auto large = record(u"-c:v libx264 -preset ultrafast -refs 16 -t 4 -s 3840x2160 -c:a aac"_s);
    for (const bool isLive : {false, true}) {
        reports.clear();
        player->play(u"class"_s, isLive);
        stream->answer("NetStream.Play.Start");
        deliver(large);
        time.advance(2s);
        EXPECT_EQ(reports.filter(u"unseen"_s).size(), 1) << reports.join(u", "_s).toStdString();
        EXPECT_TRUE(player->picture().image().isNull());
    }
}

// Who shares one should disturb nobody's voice or hand.
TEST(LargeScreens, areSeenWhileTheEventLoopIsFree)
{
    const struct
    {
        const char* what;
        QString codecs;
        QSize size;
    } rows[] = {
        {"ordinary", u"-s 3840x2160 -c:v libx264 -preset ultrafast -tune zerolatency"_s, {3840, 2160}},
        {"wide", u"-s 3440x1440 -c:v flashsv"_s, {3440, 1440}},
        {"lossless", u"-s 1920x1080 -vf noise=alls=9 -c:v flashsv"_s, {1920, 1080}},
        {"the largest", u"-s 8192x4320 -c:v libx264 -preset ultrafast -tune zerolatency"_s, {8192, 4320}}};
    const auto threadTime = [] {
        timespec now{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
        return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        EventLoopScheduler time;
        StandIns hardware(time);
        ManualScheduler none;
        FakeHttp http(none);
        const auto engine = makeEngine(time, http, hardware);
        HandStream* stream = nullptr;
        const auto player = engine->player(std::make_unique<HandStream>(stream));
        player->play(u"screen"_s, true);
        const auto messages = record(row.codecs + u" -an -frames:v 3"_s);
        for (const auto& message : messages)
            stream->onMedia(message);
        double longest = 0;
        while (numberOf(player->picture().image()) != 2) {
            const double begin = threadTime();
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
            longest = std::max(longest, threadTime() - begin);
        }
        EXPECT_EQ(player->picture().size(), row.size);
        EXPECT_LT(longest, 0.1);
    }
}

// Somebody's voice carries what he likes.
TEST_F(PlayerTest, keepsLittleOfDataThatWaits)
{
    QByteArray list("\x02\0\1x\x0a\0\0\0\x63", 9); // to a handler "x": 99 values without any content …
    list.append(99, '\6');
    QByteArray references = list;
    for (int i = 0; i < 97; ++i)
        references.append("\7\0\0", 3); // … and the same again
    QByteArray plain("\x02\0\1x\x0a\0\0\xff\xff", 9);
    plain.append(0xffff, '\6');
    player->play(u"mallory"_s, true);
    stream->answer("NetStream.Play.Start");
    deliver(ordinaryRecording(), 0, 100);
    const size_t before = mallinfo2().uordblks;
    for (const QByteArray& payload : {references, plain}) {
        for (qsizetype sent = 0; sent < 3'000'000; sent += payload.size())
            stream->onMedia(rtmp::MediaMessage{rtmp::MediaMessage::Data, 1'000'000'000, payload});
    }
    EXPECT_LT(mallinfo2().uordblks, before + 4'000'000);
}

// One of them is large, and from then on a worker decodes them all.
TEST_F(PlayerTest, goesOnWithoutABreakBesideTheEventLoop)
{
    player->play(u"class"_s);
    stream->answer("NetStream.Play.Start");
    for (auto message : ordinaryRecording()) {
        const bool isKey = message.kind == rtmp::MediaMessage::Video && message.payload.startsWith('\x12');
        if (isKey && message.timestamp / 1000 == 3)
            message.payload.append(3 << 20, '\0');
        stream->onMedia(message);
    }
    for (int second = 1; second < 9; ++second) {
        time.advance(1s);
        EXPECT_NEAR(numberOf(player->picture().image()), second * 15, 2);
    }
    stream->answer("NetStream.Play.Stop");
    time.advance(2s);
    EXPECT_EQ(numberOf(player->picture().image()), 149) << "the last one";
    EXPECT_EQ(player->statistics().droppedPictures, 0U);
}

// Some describe every picture of a film there, and others send it again and again.
TEST_F(PlayerTest, readsOfALongDescriptionOnlyTheLength)
{
    QString told;
    player->onData = [&](const QString&, const ValueList& arguments) { told = arguments.front().describe(); };
    Record description{{u"duration"_s, 20}};
    for (int i = 0; i < 60'000; ++i)
        description.set(u"x%1"_s.arg(i), i);
    const QByteArray payload = rtmp::writeData({u"onMetaData"_s, {description}});
    player->play(u"mallory"_s, true);
    stream->answer("NetStream.Play.Start");
    const std::clock_t before = std::clock();
    for (int i = 0; i < 20; ++i)
        stream->onMedia({rtmp::MediaMessage::Data, 0, payload});
    time.advance(20ms);
    EXPECT_LT(double(std::clock() - before) / CLOCKS_PER_SEC, 0.1);
    EXPECT_EQ(told, u"{duration: 20}"_s);
}

// Whoever has the camera, or the server of a film, can send such.
TEST_F(PlayerTest, leavesOutAPictureOfCountlessPieces)
{
    const QByteArray setup =
        QByteArray::fromHex("17000000000142001efce000"); // a byte tells the size of a piece
    const std::pair<QByteArray, QByteArray> rows[] = {{{}, QByteArray::fromHex("00000165")},
                                                      {setup, QByteArray::fromHex("0165")}};
    for (const auto& [begin, piece] : rows) {
        player->play(u"class"_s);
        stream->answer("NetStream.Play.Start");
        if (!begin.isEmpty())
            stream->onMedia({rtmp::MediaMessage::Video, 0, begin});
        const QByteArray picture = QByteArray::fromHex("1701000000") + piece.repeated(500'000);
        for (quint32 stamp = 0; stamp < 1000; stamp += 200)
            stream->onMedia({rtmp::MediaMessage::Video, stamp, picture});
        const std::clock_t before = std::clock();
        time.advance(2s);
        EXPECT_LT(double(std::clock() - before) / CLOCKS_PER_SEC, 0.3) << piece.toHex().toStdString();
    }
}

// Callers drop a player as soon as they hear that it is of no use.
TEST_F(PlayerTest, mayGoInsideItsReports)
{
    const auto& messages = ordinaryRecording();
    for (const Report last : {Report::Started, Report::Full, Report::Flushed, Report::Empty}) {
        player = engine->player(std::make_unique<HandStream>(stream));
        player->onReport = [this, last](Report report) {
            if (report == last)
                player.reset();
        };
        player->play(u"class"_s);
        stream->answer("NetStream.Play.Start");
        if (player) {
            deliver(messages, 0, 2000);
            stream->answer("NetStream.Play.Stop");
            time.advance(5s);
        }
        EXPECT_FALSE(player) << nameOf(last);
    }
}
