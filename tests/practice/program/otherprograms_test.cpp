#include "../../rtmp/otherprograms.h"

#include "net/networkhttpclient.h"
#include "practice/classmate/classmate.h"
#include "practice/program/sockets.h"
#include "rtmp/tcptransport.h"

#include <gtest/gtest.h>

using namespace practice;
using namespace Qt::StringLiterals;

TEST(PracticeSockets, passOnWhatFfmpegPublishesPacketByPacket)
{
    EventLoopScheduler scheduler;
    PracticeRoom room(scheduler);
    Sockets sockets(scheduler, room);
    ASSERT_TRUE(sockets.listen(0, 0)) << sockets.problem().toStdString();
    room.setAddresses({.web = u"http://127.0.0.1:%1"_s.arg(sockets.httpPort())});

    // Only somebody in the class who holds the control may publish, so ffmpeg does it as Petra.
    NetworkHttpClient http(scheduler);
    Classmate petra(scheduler, {http, rtmp::tcpConnector(), sockets.rtmpPort()});
    petra.join(room.presenterLink(), {});
    ASSERT_TRUE(waitFor([&] { return petra.isIn(); }));
    const QString session = room.lesson().plan().code;
    const QString application = u"rtmp://127.0.0.1:%1/SPool1/%2"_s.arg(sockets.rtmpPort()).arg(session);
    const QString name = u"p%1_%2_v_-1_0_S1"_s.arg(petra.id()).arg(session);

    const QTemporaryDir folder;
    const QString file = folder.filePath(u"class.flv"_s), first = folder.filePath(u"first.flv"_s),
                  second = folder.filePath(u"second.flv"_s);
    makeFlv(file);
    OtherProgram ffmpeg(u"ffmpeg"_s,
                        {u"-v"_s, u"error"_s, u"-i"_s, application + u'/' + name, u"-c"_s, u"copy"_s, first});
    OtherProgram rtmpdump(u"rtmpdump"_s, {u"-q"_s, u"-v"_s, u"-r"_s, application, u"-a"_s,
                                          "SPool1/"_L1 + session, u"-y"_s, name, u"-o"_s, second});
    ASSERT_TRUE(waitFor([&] { return room.classroom().streams().players(name) == 2; }));
    OtherProgram publisher(u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-i"_s, file, u"-c"_s, u"copy"_s, u"-f"_s,
                                         u"flv"_s, application + u'/' + name});
    EXPECT_TRUE(waitFor([&] { return ffmpeg.hasEnded() && rtmpdump.hasEnded(); }))
        << publisher.errors().toStdString();
    const QStringList published = describe(readFlv(file));
    EXPECT_EQ(describe(readFlv(first)), published);
    EXPECT_EQ(describe(readFlv(second)), published);
}
