#pragma once

#include "base/events.h"
#include "device/platform.h"
#include "mediaplayer/display/displayevents.h"
#include "mediaplayer/display/embeddedplayer.h"
#include "mediaplayer/display/mediascreen.h"
#include "mediaplayer/display/medium.h"
#include "mediaplayer/display/playbackcontrols.h"
#include "mediaplayer/display/volumecontrol.h"

namespace mediaplayer {

// Plays one film or sound at a time, with its controls. It knows no class and no recording: its window tells
// it what others do, and hears from it what this user does (displayevents.h). Every operation may be called
// at any time, and none of those for the window raises an event.
class FilmPlayer : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(mediaplayer::MediaScreen* screen READ screen CONSTANT)
    Q_PROPERTY(mediaplayer::PlaybackControls* controls READ controls CONSTANT)
    Q_PROPERTY(bool hasFilm READ hasFilm NOTIFY changed)
    Q_PROPERTY(bool mayWrite READ mayWrite NOTIFY changed)
    Q_PROPERTY(bool isPresenter READ isPresenter NOTIFY changed)
public:
    struct Uses
    {
        const Platform& platform;
        const Texts& texts;
        CommonEventDispatcher& reports;
        EmbeddedPlayerMaker videoService = {}; // none on this system
    };
    explicit FilmPlayer(const Uses& uses);
    ~FilmPlayer() override;

    // For the window that keeps a class or a recording in step.
    void playMedia(const QString& source, const QString& kind, const QString& label, const QString& subType);
    void loadYouTube(const QString& link, int from, bool afterRefresh = false, bool inPlayState = false,
                     int total = 0); // 0: the video itself tells
    void startPlayer();
    void pausePlayer();
    void seekPlayer(double second);
    bool shift(double seconds) { return m_medium && m_medium->shift(seconds); }
    bool isComing(double second) const { return !m_medium || m_medium->isComing(second); }
    void changeVolume(const QString& state) { m_volume.changeVolume(state); } // "m" or "um"
    void closeMedia();
    int getElapsedTime() const { return int(elapsed()); }                // of a file, in whole seconds
    double elapsed() const;                                              // the same, exactly
    int getTotalTime() const;                                            // as far as it is known, 0 otherwise
    bool isWaiting() const { return m_medium && m_medium->isWaiting(); } // for the film, to play on

    int seekValue = 0;     // second at which the next file begins
    bool isPlaying = true; // false: the next file shows its first picture and waits
    QString currentUrl, currentLabel, currentType, currentSubType;
    void setMediaValues(const QString& link, const QString& kind, const QString& label,
                        const QString& subType);

    // Who uses it, and how.
    void setOSType(const QString& name) { m_osType = name; }
    void setUserType(const QString& type); // "p" is a presenter: his progress, volume and ends are heard
    void setHasWritingControl(bool may);
    void setShowVolSlider(bool shown) { m_controls.setShowsVolume(shown); }
    PlaybackControls& controlsHGp() { return m_controls; } // the window may enable them by itself

    // The user's doing.
    Q_INVOKABLE void changePlayPause(bool paused);
    Q_INVOKABLE void pressSlider();
    Q_INVOKABLE void releaseSlider();
    Q_INVOKABLE void seekTo(double percent);
    Q_INVOKABLE QString timeAt(double percent) const; // for the finger on the slider
    Q_INVOKABLE void changeMute(bool muted);
    Q_INVOKABLE void updatePlayerVolume(double volume); // 0 to 10
    Q_INVOKABLE void tryAgain();

    MediaScreen* screen() { return &m_screen; }
    PlaybackControls* controls() { return &m_controls; }
    bool hasFilm() const { return m_medium != nullptr; }
    bool mayWrite() const { return m_mayWrite; }
    bool isPresenter() const { return m_userType == QLatin1String("p"); }

signals:
    void changed();

private:
    Stage stage();
    void hearReports();
    void reportMute();
    int secondAt(double percent) const;
    void closeMedium();
    void allowControls();

    const Uses m_uses;
    MediaScreen m_screen;
    PlaybackControls m_controls;
    std::unique_ptr<Medium> m_medium;
    VolumeControl m_volume{m_controls, m_medium};
    QString m_osType, m_userType;
    bool m_mayWrite = false;
};

} // namespace mediaplayer
