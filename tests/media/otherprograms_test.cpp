// What we send and play is understood by programs that aren't ours, over real sockets.

#include "../rtmp/otherprograms.h"

#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "net/networkhttpclient.h"
#include "recordings.h"
#include "rtmp/connection.h"
#include "rtmp/tcptransport.h"
#include "tests/support/printing.h"

#include <gmock/gmock.h>

using namespace media;
using namespace Qt::StringLiterals;

namespace {

class MediaAndOtherPrograms : public testing::Test
{
protected:
    MediaAndOtherPrograms()
    {
        connection->connect(nginx.address(u"live"_s), {});
        EXPECT_TRUE(waitFor([this] { return connection->isConnected(); }));
        hardware.onHeard = [this](const Block& block) {
            for (const Sample& sample : block)
                heard.push_back(sample.left);
        };
    }
    // The pictures of a file by their time stamps, as ffmpeg sees them.
    std::map<int, QImage> pictures(const QString& file) const
    {
        const QTemporaryDir unpacked;
        const OtherProgram ffmpeg(u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-i"_s, file, u"-vsync"_s, u"0"_s,
                                                u"-enc_time_base"_s, u"1/1000"_s, u"-frame_pts"_s, u"1"_s,
                                                unpacked.filePath(u"%d.png"_s)});
        EXPECT_TRUE(waitFor([&] { return ffmpeg.hasEnded(); }));
        std::map<int, QImage> result;
        for (const QFileInfo& picture : QDir(unpacked.path()).entryInfoList(QDir::Files))
            result[picture.baseName().toInt()] = QImage(picture.filePath());
        return result;
    }
    std::vector<qint16> samples(const QString& file) const
    {
        const QString raw = file + u".s16"_s;
        const OtherProgram ffmpeg(u"ffmpeg"_s,
                                  {u"-v"_s, u"error"_s, u"-y"_s, u"-i"_s, file, u"-vn"_s, u"-ar"_s,
                                   u"16000"_s, u"-ac"_s, u"1"_s, u"-f"_s, u"s16le"_s, raw});
        EXPECT_TRUE(waitFor([&] { return ffmpeg.hasEnded(); }));
        QFile in(raw);
        EXPECT_TRUE(in.open(QFile::ReadOnly));
        const QByteArray bytes = in.readAll();
        std::vector<qint16> result(size_t(bytes.size()) / 2);
        std::memcpy(result.data(), bytes.data(), 2 * result.size());
        return result;
    }

    QTemporaryDir folder;
    Nginx nginx{folder};
    EventLoopScheduler scheduler;
    NetworkHttpClient http{scheduler};
    StandIns hardware{scheduler};
    std::unique_ptr<Engine> engine = makeEngine(scheduler, http, hardware);
    std::unique_ptr<rtmp::Connection> connection =
        rtmp::makeConnection(scheduler, rtmp::tcpConnector(scheduler));
    std::vector<qint16> heard;
};

} // namespace

TEST_F(MediaAndOtherPrograms, understandWhatWeSend)
{
    const auto camera = engine->openCamera(engine->cameras().front(), {{320, 240}});
    const auto microphone = engine->openMicrophone(engine->microphones().front(), {});
    const auto sender = engine->sender(connection->stream());
    QString status;
    sender->onStatus = [&](const QString& code) { status = code; };
    sender->attach(camera.get());
    sender->attach(microphone.get());
    sender->publish(u"ann"_s);
    ASSERT_TRUE(waitFor([&] { return status == u"NetStream.Publish.Start"_s; }));

    const QString address = nginx.address(u"live"_s) + u"/ann"_s;
    const QString copies[] = {folder.filePath(u"ffmpeg.flv"_s), folder.filePath(u"rtmpdump.flv"_s)};
    auto rtmpdump = std::make_optional<OtherProgram>(
        u"rtmpdump"_s, QStringList{u"-q"_s, u"-v"_s, u"-r"_s, address, u"-o"_s, copies[1]});
    const OtherProgram ffmpeg(
        u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-i"_s, address, u"-t"_s, u"6"_s, u"-c"_s, u"copy"_s, copies[0]});
    ASSERT_TRUE(waitFor([&] { return ffmpeg.hasEnded(); }, 40s)); // a picture begins with the next key frame
    rtmpdump.reset();
    for (const QString& copy : copies) {
        const auto seen = pictures(copy);
        ASSERT_GE(seen.size(), 15U) << copy.toStdString();
        const auto& [begin, first] = *seen.begin();
        const auto& [end, last] = *seen.rbegin();
        const auto shownFirst = StandIns::readTime(first), shownLast = StandIns::readTime(last);
        ASSERT_TRUE(shownFirst && shownLast) << copy.toStdString();
        // A busy machine takes and stamps single pictures late; a clock that runs wrong is off by more in six seconds.
        EXPECT_NEAR(*shownLast - *shownFirst, end - begin, 500) << copy.toStdString();
        EXPECT_GT(loudness(samples(copy)), 10) << copy.toStdString();
    }
}

TEST_F(MediaAndOtherPrograms, areUnderstoodByUs)
{
    for (const QString& codecs : {u"-c:v flv -c:a libspeex"_s, u"-c:v libx264 -c:a aac"_s}) {
        const QString file = folder.filePath(u"class.flv"_s);
        QFile out(file);
        ASSERT_TRUE(out.open(QFile::WriteOnly));
        out.write(recordFile(codecs, u"flv"_s));
        out.close();
        const auto player = engine->player(connection->stream());
        player->play(u"ben"_s, true);
        const OtherProgram ffmpeg(u"ffmpeg"_s,
                                  {u"-v"_s, u"error"_s, u"-re"_s, u"-i"_s, file, u"-c"_s, u"copy"_s, u"-f"_s,
                                   u"flv"_s, nginx.address(u"live"_s) + u"/ben"_s});
        // The note of a second, and a picture of the same second.
        EXPECT_TRUE(waitFor([&] {
            constexpr size_t half = soundRate / 2;
            const auto second = heard.size() < half
                                    ? std::nullopt
                                    : StandIns::readSecond({&heard[heard.size() - half], half}, soundRate);
            const int number = numberOf(player->picture().image());
            return second && *second >= 2 && number / 15 == *second;
        })) << codecs.toStdString();
    }
}
