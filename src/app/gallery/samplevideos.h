#pragma once

#include "device/settings.h"
#include "live/videoroster.h"
#include "shell/globalinfo.h"

// A class in which people are seen, without a class.
class SampleVideos : public QObject
{
    Q_OBJECT
    Q_PROPERTY(VideoRoster* window READ window CONSTANT)
public:
    SampleVideos();
    Q_INVOKABLE void sendOwn();
    Q_INVOKABLE void add(const QString& name, bool hasPicture = true);
    Q_INVOKABLE void stop(const QString& name);
    Q_INVOKABLE void pause(const QString& name);
    Q_INVOKABLE void maximize(const QString& name);
    Q_INVOKABLE void warn() { m_roster.setAlertShown(true); } // of a slow line

private:
    VideoRoster* window() { return &m_roster; }

    Settings m_settings;
    GlobalInfo m_info;
    VideoRoster m_roster;
    media::Picture m_own;
};
