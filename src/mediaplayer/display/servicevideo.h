#pragma once

#include "mediaplayer/display/medium.h"
#include "mediaplayer/display/ytplayer.h"

#include <QMetaObject>

namespace mediaplayer {

// A video of the video service. Its player can be given another one at any time.
class ServiceVideo final : public Medium
{
public:
    ServiceVideo(const Stage& stage, const YTPlayer::Uses& uses);
    ~ServiceVideo() override;

    struct Start
    {
        int second = 0;
        bool isPlaying = false;
        int total = 0; // seconds; 0: the video itself tells
    };
    void load(const QString& link, const Start& start);

    void play() override { m_player.playVideo(); }
    void pause() override { m_player.pauseVideo(); }
    void seek(double second) override { m_player.seekVideo(second); }
    void setMuted(bool muted) override;
    void setVolume(double volume) override { m_player.updateVolume(int(volume * 10)); }
    void setFollowed(bool followed) override { m_isFollowed = followed; }
    bool seekByUser(int second) override;
    void tryAgain() override { load(m_name.link, m_start); }
    int total() const override { return m_total; }

private:
    void start();
    void follow();
    void hearState();
    void end();

    YTPlayer m_player;
    Start m_start;
    int m_total = 0;
    bool m_isReady = false;
    bool m_isFollowed = true;
    Timer m_mute;
    QMetaObject::Connection m_area;
    Lifetime m_life;
};

} // namespace mediaplayer
