#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "mediaplayer/display/embeddedplayer.h"
#include "net/http.h"

class Settings;

namespace mediaplayer {

// Videos of the video service: finds the video that a link means, watches how it plays and says what is
// wrong.
class YTPlayer final : public EventTarget
{
public:
    struct Uses
    {
        Scheduler& scheduler;
        HttpClient& http;
        const Settings& settings;
        EmbeddedPlayerMaker make;
    };
    explicit YTPlayer(const Uses& uses) : m_uses(uses) {}

    void init(); // YtPlayerReady follows; until then nothing else has an effect
    void loadNewVideo(const QString& link, int startSecond = 0);
    void playVideo();
    void pauseVideo();
    void stopVideo();
    void seekVideo(double second, bool allowSeekAhead = true); // not beyond the end
    void updateVolume(int percent);
    void mute();
    void unMute(); // as loud as before
    void changePlayerSize(const QSizeF& size = {480, 385});
    void clearVideo();

    QString idOf(const QString& link) const; // which may be a bare one; it may be wrong

    // What the listeners of its events read.
    double getVidDuration = 0; // seconds
    double getCurrentTime = 0;
    double getVideoFileStartBytes = 0, getVideoFileBytesLoaded = 0, getVideoFileTotalBytes = 0;
    QString getYTState; // "0" ended, "1" playing, "2" paused; another text lets a state be told again
    QString getErrCode, strErrMsg;

private:
    bool isReady() const { return m_player && m_isReady; }
    void hearState();
    void watch();
    void hearError(int code);
    void askWhy();
    void readReason(const QByteArray& reply);
    void fail(const QString& code);

    const Uses m_uses;
    std::unique_ptr<EmbeddedPlayer> m_player;
    bool m_isReady = false;
    bool m_isNewCall = false; // loaded, or ended, and not played since
    int m_volume = 100;
    QString m_videoId;
    Timer m_progress;
    HttpCall m_question;
};

struct YtPlayerReady
{
    static constexpr auto name = "ytPlayerReady";
};
struct YtPlayerClick
{
    static constexpr auto name = "ytPlayerClick";
};
struct YtPlayerError
{
    static constexpr auto name = "ytPlayerError";
};
struct YtPlayerProgress // while a video is on
{
    static constexpr auto name = "ytPlayerProgress";
};
struct YtPlayerStateChange
{
    static constexpr auto name = "ytPlayerStateChange";
};

} // namespace mediaplayer
