#pragma once

#include "rtmp/stream.h"

#include <QImage>

// Ten seconds that ffmpeg packs, 15 pictures a second. Each picture carries its number, each second a note of
// its own as media::StandIns has them.
std::vector<rtmp::MediaMessage> record(const QString& codecs, const QString& format = QStringLiteral("flv"));
QByteArray recordFile(const QString& codecs, const QString& format);
int numberOf(const QImage& picture);
