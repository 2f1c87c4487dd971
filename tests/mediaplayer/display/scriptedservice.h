#pragma once

#include "mediaplayer/display/embeddedplayer.h"

#include <QStringList>

// The video service's player as a test plays it.
class ScriptedService final : public mediaplayer::EmbeddedPlayer
{
public:
    explicit ScriptedService(ScriptedService*& self) : m_self(self) { self = this; }
    ~ScriptedService() override { m_self = nullptr; }

    QStringList asked; // "load id 30", "pause" …
    double duration = 300, at = 0;
    double loadedBytes = 0, totalBytes = 0;

    void be(int state)
    {
        m_state = state;
        onStateChange(state);
    }

    void loadVideoById(const QString& id, int second) override
    {
        asked.append(QStringLiteral("load %1 %2").arg(id).arg(second));
        at = second;
    }
    void playVideo() override { asked.append("play"); }
    void pauseVideo() override { asked.append("pause"); }
    void stopVideo() override { asked.append("stop"); }
    void seekTo(double second, bool) override { asked.append(QStringLiteral("seek %1").arg(second)); }
    void setVolume(int percent) override { asked.append(QStringLiteral("volume %1").arg(percent)); }
    void mute() override { m_isMuted = true; }
    void unMute() override { m_isMuted = false; }
    bool isMuted() const override { return m_isMuted; }
    int getPlayerState() const override { return m_state; }
    double getDuration() const override { return duration; }
    double getCurrentTime() const override { return at; }
    double getVideoStartBytes() const override { return 0; }
    double getVideoBytesLoaded() const override { return loadedBytes; }
    double getVideoBytesTotal() const override { return totalBytes; }
    void setSize(const QSizeF& size) override { asked.append(QStringLiteral("size %1").arg(size.width())); }
    void destroy() override { asked.append("destroy"); }

private:
    ScriptedService*& m_self;
    int m_state = -1;
    bool m_isMuted = false;
};
