/*
 * Sends a video file through a running practice server with real programs and checks that every
 * player gets the same packets. Petra joins first, because the stream's name carries her ID and
 * the session code. Four players then wait for that name, ffmpeg and rtmpdump over rtmp and rtmpt,
 * before another ffmpeg publishes the file under it. Each player writes its own copy, and the
 * copies are compared with the original.
 */
#include "../../rtmp/otherprograms.h"

#include "net/networkhttpclient.h"
#include "practice/classmate/classmate.h"
#include "practice/program/sockets.h"
#include "rtmp/tcptransport.h"

#include <gtest/gtest.h>

using namespace practice;
using namespace Qt::StringLiterals;

TEST(PracticeSockets, passOnWhatFfmpegPublishesPacketByPacketOnEveryWay)
{
    EventLoopScheduler scheduler;
    PracticeRoom room(scheduler);
    Sockets sockets(scheduler, room);
    // Port 0 lets the system choose free ports, so the addresses can be built only after listening
    // has begun.
    ASSERT_TRUE(sockets.listen(0, 0)) << sockets.problem().toStdString();
    room.setAddresses({.web = u"http://127.0.0.1:%1"_s.arg(sockets.httpPort())});

    // Only somebody in the class who holds the control may publish, so ffmpeg does it as Petra.
    NetworkHttpClient http(scheduler);
    Classmate petra(scheduler, {http, rtmp::tcpConnector(scheduler), sockets.rtmpPort()});
    petra.join(room.presenterLink(), {});
    ASSERT_TRUE(waitFor([&] { return petra.isIn(); }));
    const QString session = room.lesson().plan().code;
    const QString name = u"p%1_%2_v_-1_0_S1"_s.arg(petra.id()).arg(session);
    const auto application = [&](const QString& protocol) {
        return u"%1://127.0.0.1:%2/SPool1/%3"_s.arg(protocol).arg(sockets.rtmpPort()).arg(session);
    };

    // The folder is declared before the programs that write into it, so it is removed only after
    // they are destroyed.
    const QTemporaryDir folder;
    const QString file = folder.filePath(u"class.flv"_s);
    makeFlv(file);
    const struct
    {
        QString program;
        QString protocol;
    } ways[] = {{u"ffmpeg"_s, u"rtmp"_s},
                {u"ffmpeg"_s, u"rtmpt"_s},
                {u"rtmpdump"_s, u"rtmp"_s},
                {u"rtmpdump"_s, u"rtmpt"_s}};
    // Each way has a file of its own, such as ffmpegrtmpt, so that players running at the same
    // time don't overwrite each other.
    const auto copy = [&](const auto& way) { return folder.filePath(way.program + way.protocol); };
    std::vector<std::unique_ptr<OtherProgram>> players;
    for (const auto& way : ways) {
        const QString address = application(way.protocol);
        // ffmpeg takes the stream's name as the end of the address, while rtmpdump wants address,
        // application and name apart.
        const QStringList arguments =
            way.program == "ffmpeg"_L1
                ? QStringList{u"-v"_s, u"error"_s, u"-i"_s,  address + u'/' + name, u"-c"_s, u"copy"_s,
                              u"-f"_s, u"flv"_s,   copy(way)}
                : QStringList{u"-q"_s, u"-v"_s, u"-r"_s, address,  u"-a"_s, "SPool1/"_L1 + session,
                              u"-y"_s, name,    u"-o"_s, copy(way)};
        players.push_back(std::make_unique<OtherProgram>(way.program, arguments));
    }
    // All players have to be there before publishing starts. One that came later would miss the
    // first packets and its copy would differ.
    ASSERT_TRUE(waitFor([&] { return room.classroom().streams().players(name) == players.size(); }));
    // The streams are copied, not encoded again, otherwise the packets couldn't be compared with
    // those of the file.
    OtherProgram publisher(u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-i"_s, file, u"-c"_s, u"copy"_s, u"-f"_s,
                                         u"flv"_s, application(u"rtmp"_s) + u'/' + name});
    // Nobody stops the players: they have to end by themselves after the publisher is done. Its
    // errors are shown if they don't.
    EXPECT_TRUE(waitFor([&] {
        return std::all_of(players.begin(), players.end(), [](auto& player) { return player->hasEnded(); });
    })) << publisher.errors().toStdString();
    const auto sorted = [](QStringList messages) { // on a slow machine voices pass pictures
        messages.sort();
        return messages;
    };
    const QStringList published = sorted(describe(readFlv(file)));
    for (const auto& way : ways)
        EXPECT_EQ(sorted(describe(readFlv(copy(way)))), published)
            << (way.program + way.protocol).toStdString();
}
