#pragma once

#include <QSizeF>
#include <QString>
#include <functional>
#include <memory>

namespace mediaplayer {

// The player that the video service lets others put into their programs. Where a system has none, its videos
// can't be played. Nothing but onReady and onLoadFailed comes before onReady.
class EmbeddedPlayer
{
public:
    virtual ~EmbeddedPlayer() = default;

    virtual void loadVideoById(const QString& id, int startSecond) = 0; // and plays it
    virtual void playVideo() = 0;
    virtual void pauseVideo() = 0;
    virtual void stopVideo() = 0;
    virtual void seekTo(double second, bool allowSeekAhead) = 0;
    virtual void setVolume(int percent) = 0;
    virtual void mute() = 0;
    virtual void unMute() = 0;
    virtual bool isMuted() const = 0;
    virtual int getPlayerState() const = 0;
    virtual double getDuration() const = 0; // seconds
    virtual double getCurrentTime() const = 0;
    virtual double getVideoStartBytes() const = 0;
    virtual double getVideoBytesLoaded() const = 0;
    virtual double getVideoBytesTotal() const = 0;
    virtual void setSize(const QSizeF& size) = 0;
    virtual void destroy() = 0;

    std::function<void()> onReady;
    std::function<void()> onLoadFailed; // it can't be had
    std::function<void(int code)> onError;
    std::function<void(int state)> onStateChange;
    std::function<void()> onPressed;
};

// From the address where the service has it.
using EmbeddedPlayerMaker = std::function<std::unique_ptr<EmbeddedPlayer>(const QString& address)>;

} // namespace mediaplayer
