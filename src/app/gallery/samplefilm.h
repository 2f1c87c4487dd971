#pragma once

#include "device/filestores.h"
#include "device/localdevice.h"
#include "device/localsystem.h"
#include "device/settings.h"
#include "media/engine.h"
#include "media/standins.h"
#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/displaycomp.h"
#include "practice/server/practiceroom.h"

#include <QTemporaryDir>

// The player of films and sounds on the practice classroom's library, at any moment of a film.
class SampleFilm : public QObject
{
    Q_OBJECT
    Q_PROPERTY(mediaplayer::DisplayComp* player READ player CONSTANT)
public:
    SampleFilm();

    Q_INVOKABLE void be(const QString& type, bool mayWrite); // "p" is a presenter
    Q_INVOKABLE void play(int file, int second);             // of the library
    Q_INVOKABLE void pause() { m_player.pausePlayer(); }
    Q_INVOKABLE void connect(); // to a server that takes its time
    Q_INVOKABLE void fillLibrary();

private:
    mediaplayer::DisplayComp* player() { return &m_player; }

    QTemporaryDir m_folder;
    ManualScheduler m_time;
    practice::PracticeRoom m_room{m_time};
    Settings m_settings;
    FileStores m_stores{m_folder.path(), QByteArray(32, 0)};
    LocalDevice m_device{m_time, m_settings};
    LocalSystem m_system{m_folder.path()};
    media::StandIns m_hardware{m_time};
    std::unique_ptr<media::Engine> m_engine = media::makeEngine(m_time, m_room.http(), m_hardware);
    Platform m_platform{m_time,
                        m_room.http(),
                        m_stores,
                        m_device,
                        m_system,
                        m_settings,
                        [this] { return rtmp::makeConnection(m_time, m_room.connector()); },
                        *m_engine};
    mediaplayer::CommonEventDispatcher m_reports;
    mediaplayer::DisplayComp m_player;
};
