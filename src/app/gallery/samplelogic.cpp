#include "app/gallery/samplelogic.h"

#include "app/gallery/samplefilm.h"
#include "app/gallery/samplelibrary.h"
#include "app/gallery/samplepastboard.h"
#include "app/gallery/samplepastclass.h"
#include "app/gallery/samplepeople.h"
#include "app/gallery/samplepoll.h"
#include "app/gallery/samplerecording.h"
#include "app/gallery/samplespeakers.h"
#include "app/gallery/samplevideos.h"
#include "app/gallery/samplewhiteboard.h"
#include "shell/texts.h"

#include <QGuiApplication>
#include <QScreen>
#include <QtQml>

SampleAlert::SampleAlert()
    : IpadAlert(stoppedTime, m_dispatcher, *this,
                [](const QString& key) { return Texts::bundle().text(key); })
{}

SampleStrip::SampleStrip()
    : MsgStrip(stoppedTime, qRound(160 * QGuiApplication::primaryScreen()->devicePixelRatio()))
{}

void registerSampleLogic()
{
    constexpr auto module = "Classroom.Samples";
    qmlRegisterType<SampleAlert>(module, 1, 0, "SampleAlert");
    qmlRegisterType<SampleStrip>(module, 1, 0, "SampleStrip");
    qmlRegisterType<SampleNotificator>(module, 1, 0, "SampleNotificator");
    qmlRegisterType<SampleAcceptor>(module, 1, 0, "SampleAcceptor");
    qmlRegisterType<SampleDebugger>(module, 1, 0, "SampleDebugger");
    qmlRegisterType<SamplePastBoard>(module, 1, 0, "SamplePastBoard");
    qmlRegisterType<SamplePoll>(module, 1, 0, "SamplePoll");
    qmlRegisterType<SampleVideos>(module, 1, 0, "SampleVideos");
    qmlRegisterType<SampleWhiteboard>(module, 1, 0, "SampleWhiteboard");
    qmlRegisterType<SampleProperties>(module, 1, 0, "SampleProperties");
    qmlRegisterType<SampleChat>(module, 1, 0, "SampleChat");
    qmlRegisterType<SampleAttendees>(module, 1, 0, "SampleAttendees");
    qmlRegisterType<SampleRecording>(module, 1, 0, "SampleRecording");
    qmlRegisterType<SamplePastClass>(module, 1, 0, "SamplePastClass");
    qmlRegisterType<SampleSpeakers>(module, 1, 0, "SampleSpeakers");
    qmlRegisterType<SampleFilm>(module, 1, 0, "SampleFilm");
    qmlRegisterType<SampleLibrary>(module, 1, 0, "SampleLibrary");
}
