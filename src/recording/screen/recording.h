#pragma once

#include "recording/screen/logo.h"
#include "recording/screen/parts.h"
#include "recording/screen/recordingclock.h"
#include "recording/screen/recordingloader.h"
#include "recording/screen/tabname.h"
#include "recording/screen/trackplayer.h"

#include <QtQml/qqmlregistration.h>

namespace recording {

// Plays a past class from its first moment to its last. Its control bar binds to it.
class Recording : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the screen of a past class makes it")
    Q_PROPERTY(State state READ state NOTIFY changed)
    Q_PROPERTY(bool usable READ isUsable NOTIFY changed)
    Q_PROPERTY(bool playing READ isPlaying NOTIFY changed)     // as far as the user is concerned
    Q_PROPERTY(bool busy READ isBusy NOTIFY changed)           // something has to arrive first
    Q_PROPERTY(bool seeking MEMBER m_isSeeking NOTIFY changed) // until it plays at the new place
    Q_PROPERTY(bool muted READ isMuted NOTIFY changed)
    Q_PROPERTY(bool hasVideo READ hasVideo NOTIFY loaded)
    Q_PROPERTY(recording::Logo* logo READ logo CONSTANT)
    Q_PROPERTY(QVariantMap parts READ parts NOTIFY loaded)
    Q_PROPERTY(QString tabName READ tabName NOTIFY timeChanged)
    Q_PROPERTY(double currentTime READ currentTime NOTIFY timeChanged) // ms
    Q_PROPERTY(double recordingDuration READ recordingDuration NOTIFY loaded)
    Q_PROPERTY(QString strWatch READ strWatch NOTIFY timeChanged)
public:
    enum State { Loading, Failed, Ready, Over };
    Q_ENUM(State)

    Recording(Platform& platform, PartsMaker makeParts, QObject* parent = nullptr);
    ~Recording() override;

    void LoadResourses(const QString& location, const QString& id);
    void closeRecording(); // nothing plays or loads any more
    EventTarget& loader() { return m_loader; }

    Q_INVOKABLE void playPauseClickHandler();
    Q_INVOKABLE void btnReplay_clickHandler();
    Q_INVOKABLE void btnMuteUnmute_clickHandler();
    Q_INVOKABLE void thumbPressHandler();
    Q_INVOKABLE void thumbReleaseHandler(double time); // where the thumb was let go
    Q_INVOKABLE void changeSliderValueHandler(double time);
    Q_INVOKABLE static QString getTimeString(double seconds);

    State state() const { return m_state; }
    bool isUsable() const; // the control bar
    bool isPlaying() const { return m_gate.isWanted(); }
    bool isBusy() const;
    bool isMuted() const { return m_isMuted; }
    bool hasVideo() const { return m_playback.session.kind == Session::Video; }
    const QVariantMap& parts() const { return m_parts.views; }
    Logo* logo() { return &m_logo; }
    QString tabName() const { return m_tabName.describe(); }
    double currentTime() const { return double(m_clock.time().count()); }
    double recordingDuration() const { return double(m_playback.session.length.count()); }
    QString strWatch() const;
    QString describe() const; // what all tracks tell

signals:
    void changed();
    void loaded();
    void timeChanged();             // often enough to follow with the eye
    void told(const QString& text); // something that the user should know, but that stops nothing

private:
    void begin();
    void fail();
    void goTo(Time time);
    void jump(Time time, bool plays = true);
    void followGate();
    void runningTimerMaster();
    void skipGap();
    void end();
    void setMuted(bool muted);

    Platform& m_platform;
    const std::unique_ptr<Worker> m_worker;
    ReadinessGate m_gate;
    Playback m_playback;
    RecordingLoader m_loader{m_playback};
    const PartsMaker m_makeParts;
    Parts m_parts;
    TrackPlayer m_tracks{m_playback.session};
    TabName m_tabName{m_playback};
    Logo m_logo{m_platform, *m_worker};
    RecordingClock m_clock;

    State m_state = Loading;
    bool m_isSeeking = false;
    bool m_isMuted = false;
    Time m_toldTime{-1s}; // to those who watch
    double m_timeAtPress = 0;
    ReadinessGate::Hold m_thumb, m_over;
    Timer m_jump;
    Timer m_ticks;
    Lifetime m_life;
};

} // namespace recording
