#pragma once

#include "display/painting.h"
#include "recording/board/recordedboard.h"
#include "recording/screen/recording.h"
#include "tests/support/practiceplatform.h"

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
