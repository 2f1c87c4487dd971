#pragma once

#include "device/platform.h"
#include "mediaplayer/display/displayevents.h"
#include "mediaplayer/display/embeddedplayer.h"
#include "mediaplayer/display/listcomponent.h"
#include "mediaplayer/display/mediaplaylist.h"
#include "mediaplayer/display/mediascreen.h"
#include "mediaplayer/display/medium.h"
#include "mediaplayer/display/playbackcontrols.h"
#include "mediaplayer/display/volumecontrol.h"

namespace mediaplayer {

class CommonEventDispatcher;

// What its window reads during an event of the player.
struct EventFields
{
    QString urlStr;         // address of the film
    QString labelToDisplay; // its name
    QString loadPlayer;     // "wp": a file of the media server, "yt": a video of the video service
    QString fileSubType;    // "mp4", "mp3" …; "yt"
    QString mediaAction;    // "play" or "pause"
    QString volStatus;      // "m" or "um"
    int currentTime = 0;    // in whole seconds, as all times here
    int timeDuration = 0;
    int seekValue = 0; // also where the next file begins
};

// Plays one film or sound at a time, with its controls, playlist and library. It knows no class and no
// recording: its window tells it what others do, and hears from it what this user does (displayevents.h).
// Every operation may be called at any time, and none of those for the window raises an event.
class DisplayComp final : public QObject, public EventTarget, public EventFields
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a window has one")
    Q_PROPERTY(mediaplayer::MediaScreen* screen READ screen CONSTANT)
    Q_PROPERTY(mediaplayer::PlaybackControls* controls READ controls CONSTANT)
    Q_PROPERTY(mediaplayer::ListComponent* library READ library CONSTANT)
    Q_PROPERTY(bool isLibraryOpen READ isLibraryOpen NOTIFY changed)
    Q_PROPERTY(QString question READ question NOTIFY changed)
    Q_PROPERTY(bool hasTwoAnswers READ hasTwoAnswers NOTIFY changed)
    Q_PROPERTY(bool hasFilm READ hasFilm NOTIFY changed)
    Q_PROPERTY(bool mayWrite READ mayWrite NOTIFY changed)
    Q_PROPERTY(bool isPresenter READ isPresenter NOTIFY changed)
    Q_PROPERTY(bool hasWindowButtons READ hasWindowButtons WRITE setHasWindowButtons NOTIFY changed)
    Q_PROPERTY(bool cbMxMn READ cbMxMn WRITE setCbMxMn NOTIFY changed)
public:
    struct Uses
    {
        const Platform& platform;
        const Texts& texts;
        CommonEventDispatcher& reports;
        EmbeddedPlayerMaker videoService = {}; // none on this system
    };
    explicit DisplayComp(const Uses& uses);
    ~DisplayComp() override;

    // What is played, for the window that keeps a class or a recording in step.
    void playMedia(const QString& source, const QString& kind, const QString& label, const QString& subType);
    void loadYouTube(const QString& link, int from, bool afterRefresh = false, bool inPlayState = false,
                     int total = 0); // 0: the video itself tells
    void startPlayer();
    void pausePlayer();
    void seekPlayer(double second);
    void changeVolume(const QString& state) { m_volume.changeVolume(state); } // "m" or "um"
    void closeMedia();
    int getElapsedTime() const { return int(elapsed()); } // of a file, in whole seconds
    double elapsed() const;                               // the same, exactly
    int getTotalTime() const;                             // as far as it is known, 0 otherwise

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
    bool cbMxMn() const { return m_isMaximized; }
    void setCbMxMn(bool maximized);
    bool hasWindowButtons() const { return m_hasWindowButtons; }
    void setHasWindowButtons(bool has); // library, maximize, Done; a recording's window has its own

    // The library and the playlist.
    void setOrgBucketUrl(const QString& base) { m_library.setOrgBucket(base); }
    void setTavloBucketUrl(const QString& base) { m_library.setTavloBucket(base); }
    void setLibListDataProviders(const QStringList& types, const MediaFiles& files);
    void addContentLibraryFile(const QString& name, const QString& path, const QString& type);
    const MediaPlaylist& playListCollection() const { return m_playlist; }
    double sessionTime = 0; // ms, added to the time of each entry that is made here
    void addFilesToAttendee(const QString& link, const QString& kind, const QString& label,
                            const QString& subType);
    void populatePlayListAfterRefresh(const std::vector<PlaylistEntry>& entries);
    void deleteInAttendeePlayList(const QString& link);
    void clearAttendeePlaylist();
    void showAlert(const QString& message, bool bothButtons = false); // a yes clears the playlist,
    QString delItemUrl;                                               // or takes this film off it

    // The user's doing.
    Q_INVOKABLE void changePlayPause(bool paused);
    Q_INVOKABLE void pressSlider();
    Q_INVOKABLE void releaseSlider();
    Q_INVOKABLE void seekTo(double percent);
    Q_INVOKABLE QString timeAt(double percent) const; // for the finger on the slider
    Q_INVOKABLE void changeMute(bool muted);
    Q_INVOKABLE void updatePlayerVolume(double volume); // 0 to 10
    Q_INVOKABLE void tryAgain();
    Q_INVOKABLE void openLibrary();
    Q_INVOKABLE void done();
    Q_INVOKABLE void onAlertClose(bool commit);
    Q_INVOKABLE void toggleMaximized() { raise<events::MaxNrestoreEvt>(); }
    Q_INVOKABLE void startDrag() { raise<events::StartDragPlyr>(); }
    Q_INVOKABLE void stopDrag() { raise<events::StopDragPlyr>(); }

    MediaScreen* screen() { return &m_screen; }
    PlaybackControls* controls() { return &m_controls; }
    ListComponent* library() { return &m_library; }
    bool isLibraryOpen() const { return m_isLibraryOpen; }
    const QString& question() const { return m_question; } // empty: nothing is asked
    bool hasTwoAnswers() const { return m_hasTwoAnswers; }
    bool hasFilm() const { return m_medium != nullptr; }
    bool mayWrite() const { return m_mayWrite; }
    bool isPresenter() const { return m_userType == QLatin1String("p"); }

signals:
    void changed();

private:
    Stage stage();
    void hearReports();
    template <class Report, class Event>
    void passOn(bool fromPresenterOnly);
    void readReport();
    void reportMute();
    int secondAt(double percent) const;
    void closeMedium();
    void allowControls();
    bool addToPlaylist(const QString& link, const QString& kind, const QString& label,
                       const QString& subType); // false when it is there already
    void startFromLibrary(const QString& path, const QString& name, const QString& type);
    void clearPlaylist();
    void deleteFilm(const QString& link);
    void closeLibrary();

    const Uses m_uses;
    MediaScreen m_screen;
    PlaybackControls m_controls;
    ListComponent m_library;
    MediaPlaylist m_playlist;
    std::unique_ptr<Medium> m_medium;
    VolumeControl m_volume{m_controls, m_medium};

    QString m_osType, m_userType;
    bool m_mayWrite = false;
    bool m_isMaximized = false;
    bool m_hasWindowButtons = true;
    bool m_isLibraryOpen = false;
    QString m_question;
    bool m_hasTwoAnswers = false;
};

} // namespace mediaplayer
