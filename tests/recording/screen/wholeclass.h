#pragma once

#include "display/painting.h"
#include "practice/machine/practiceplatform.h"
#include "recording/board/recordedboard.h"
#include "recording/films/movieplayer.h"
#include "recording/films/newmediaplayer.h"
#include "recording/screen/recording.h"
#include "recording/share/sharedscreen.h"

#include <QRegularExpression>
#include <gtest/gtest.h>
#include <random>

// A past class of the practice classroom, with everything that plays in it.
struct Tablet : PracticePlatform
{
    explicit Tablet(const practice::PastLesson& past = practice::pastlessons::triangles())
        : code(room.addPastClass(past).plan().code)
    {
        recording.loader().on<recording::OtherFileMissing>(life, [this] { hasFailed = true; });
        recording.loader().on<recording::MainFileMissing>(life, [this] { hasFailed = true; });
    }
    void open()
    {
        recording.LoadResourses(QStringLiteral("http://127.0.0.1/recordings/") + code, code);
        time.advance(1s);
    }
    // A moment stands still, with everything that belongs to it.
    void standAt(double moment)
    {
        recording.changeSliderValueHandler(moment);
        if (recording.isPlaying())
            recording.playPauseClickHandler();
        for (int i = 0; i < 100 && recording.isBusy(); ++i)
            time.advance(100ms);
        ASSERT_FALSE(recording.isBusy()) << moment;
        ASSERT_EQ(recording.currentTime(), moment);
    }

    std::string text() const { return recording.describe().toStdString(); }
    template <class T>
    T& part(const QString& name) const
    {
        return *qobject_cast<T*>(recording.parts()[name].template value<QObject*>());
    }
    // What plays beside the board, wherever it comes from, and whether it can really be seen.
    std::string scene()
    {
        time.advance(2s); // the media player holds nobody up while it loads
        static const QRegularExpression folder(QStringLiteral("media \\S*/(mp4:)?"));
        QString told = recording.describe().replace(folder, QStringLiteral("media "));
        const auto tell = [&](const char* name, bool isSeen) {
            told += QStringLiteral("\n%1 %2").arg(QLatin1String(name)).arg(isSeen);
        };
        using namespace recording;
        const auto* movie = part<MoviePlayer>(QStringLiteral("movie")).film();
        const auto* share = part<SharedScreen>(QStringLiteral("share")).picture();
        tell("film", movie && !movie->picture()->image().isNull());
        tell("shared screen", share && !share->image().isNull());
        tell("media", part<NewMediaPlayer>(QStringLiteral("mediaPlayer")).mediaComponent()->getTotalTime());
        return told.toStdString();
    }
    size_t picture() const
    {
        const auto* board = qobject_cast<recording::RecordedBoard*>(
            recording.parts()[QStringLiteral("board")].value<QObject*>());
        const QImage image = display::toImage(*board->canvas().root);
        return qHashBits(image.constBits(), size_t(image.sizeInBytes()));
    }

    QString code;
    bool hasFailed = false;
    recording::Recording recording{platform, recording::makeParts};
    Lifetime life;
};
