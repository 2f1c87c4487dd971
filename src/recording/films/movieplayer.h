#pragma once

#include "recording/films/moviescene.h"
#include "recording/films/videoplayer.h"
#include "recording/playback/fitting.h"
#include "recording/playback/startsoftabs.h"
#include "recording/playback/track.h"

#include <QRectF>

namespace recording {

// The films that lay over the board of a past class, one at a time, or its live video.
class MoviePlayer final : public QObject, public Track
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording brings it")
    Q_PROPERTY(bool isShown READ isShown NOTIFY changed)
    Q_PROPERTY(bool isForeign READ isForeign NOTIFY changed)
    Q_PROPERTY(QRectF box READ box NOTIFY changed)                 // in the pixels of the board
    Q_PROPERTY(QSizeF room READ room WRITE setRoom NOTIFY changed) // of which people see as much
    Q_PROPERTY(recording::VideoPlayer* film READ film NOTIFY changed)
    Q_PROPERTY(bool isPlaying READ isPlaying NOTIFY changed)
public:
    MoviePlayer(const Playback& playback, MovieScene::Kind kind);

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show(Time now) override;
    void beginAnew() override;
    void end() override;
    void close() override { end(); }
    void setMuted(bool muted) override;
    QString describe() const override;

    bool isShown() const { return m_isShown; }
    bool isForeign() const { return m_scene.isForeign; }
    QRectF box() const { return fitted(m_scene.box, m_room); }
    const QSizeF& room() const { return m_room; }
    void setRoom(const QSizeF& room);
    VideoPlayer* film() const { return m_film.get(); }

    // This user can stop the film, or play it in a class that stands still, until somebody in the class does
    // something with it, or all stop or go on together.
    bool isPlaying() const { return m_isPlayingAlone.value_or(classPlays()); }
    Q_INVOKABLE void mouseClickMoviePlayPauseButton();

signals:
    void changed();

private:
    bool classPlays() const { return m_scene.isPlaying && m_playback.gate.isWanted(); }
    void follow();
    void tell();

    const Playback& m_playback;
    StartsOfTabs<MovieScene> m_movieStarts;
    StartsOfTabs<LiveScene> m_liveStarts;
    MovieScene m_scene;
    Time m_now{0};
    std::unique_ptr<VideoPlayer> m_film;
    QString m_address; // of the film that is there
    QRectF m_box;      // as it was told last
    QSizeF m_room;
    std::optional<bool> m_isPlayingAlone; // otherwise with the class
    bool m_wasWanted = false;             // that the class plays
    bool m_isShown = false;
    bool m_wasPlaying = false; // when that was told last
    bool m_isMuted = false;
    Lifetime m_life;
};

} // namespace recording
