#include "recordings.h"

#include "tests/support/flv.h"

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
constexpr int fields = 16;
}

QByteArray recordFile(const QString& codecs, const QString& format)
{
    QString number = u"drawbox=0:0:320:20:black:fill"_s;
    for (int bit = 0; bit < fields; ++bit)
        number += u",drawbox=%1:0:20:20:white:fill:enable='mod(floor(n/%2),2)'"_s.arg(20 * bit).arg(1 << bit);
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"recording."_s + format);
    QStringList arguments{u"-v"_s, u"error"_s,
                          u"-f"_s, u"lavfi"_s,
                          u"-i"_s, u"testsrc2=s=320x240:r=15:d=10,"_s + number,
                          u"-f"_s, u"lavfi"_s,
                          u"-i"_s, u"aevalsrc='0.3*sin(2*PI*(200+40*floor(t))*t)':s=16000:d=10"_s,
                          u"-g"_s, u"48"_s};
    QProcess ffmpeg;
    ffmpeg.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    ffmpeg.start(u"ffmpeg"_s, arguments + codecs.split(u' ') + QStringList{path});
    EXPECT_TRUE(ffmpeg.waitForFinished(60'000) && ffmpeg.exitCode() == 0);
    QFile file(path);
    EXPECT_TRUE(file.open(QFile::ReadOnly));
    return file.readAll();
}

std::vector<rtmp::MediaMessage> record(const QString& codecs, const QString& format)
{
    return messagesOfFlv(recordFile(codecs, format));
}

int numberOf(const QImage& picture)
{
    int number = 0;
    for (int bit = 0; bit < fields && !picture.isNull(); ++bit)
        number |= (qGray(picture.pixel(picture.width() * (2 * bit + 1) / (2 * fields),
                                       picture.height() / 24)) > 127)
                  << bit;
    return number;
}
