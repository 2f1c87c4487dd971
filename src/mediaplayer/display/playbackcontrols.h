#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace mediaplayer {

// What the row of playback controls shows. Nothing here is the user's doing: what he does goes to the
// component, which sets the controls in turn.
class PlaybackControls : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a player has them")
    Q_PROPERTY(bool enabled MEMBER m_isEnabled NOTIFY changed)
    Q_PROPERTY(bool paused MEMBER m_isPaused NOTIFY changed)
    Q_PROPERTY(bool muted MEMBER m_isMuted NOTIFY changed)
    Q_PROPERTY(double volume MEMBER m_volume NOTIFY changed) // 0 to 10
    Q_PROPERTY(bool showsVolume MEMBER m_showsVolume NOTIFY changed)
    Q_PROPERTY(double place MEMBER m_place NOTIFY moved)              // % of the film
    Q_PROPERTY(double buffered MEMBER m_buffered NOTIFY moved)        // %
    Q_PROPERTY(QString currentTime MEMBER m_currentTime NOTIFY moved) // hh:mm:ss
    Q_PROPERTY(QString totalTime MEMBER m_totalTime NOTIFY moved)
public:
    bool isEnabled() const { return m_isEnabled; }
    bool isPaused() const { return m_isPaused; }
    bool isMuted() const { return m_isMuted; }
    bool showsVolume() const { return m_showsVolume; }
    double volume() const { return m_volume; }
    double place() const { return m_place; }
    double buffered() const { return m_buffered; }
    const QString& currentTime() const { return m_currentTime; }
    const QString& totalTime() const { return m_totalTime; }

    void setEnabled(bool enabled) { change(m_isEnabled, enabled); }
    void setPaused(bool paused) { change(m_isPaused, paused); }
    void setMuted(bool muted) { change(m_isMuted, muted); }
    void setShowsVolume(bool shown) { change(m_showsVolume, shown); }
    void setVolume(double volume);

    void setPlace(double seconds, double total); // nothing is known of a film without a length
    void setBuffered(double percent);
    void setCurrentTime(const QString& time);
    void setTotalTime(const QString& time);
    void reset();                         // no film
    Q_INVOKABLE void fillSliders() const; // as far as the film has come, and as loud as it is

    static QString timeText(double seconds);

signals:
    void changed();
    void moved();

private:
    template <class T>
    void change(T& value, T now)
    {
        if (std::exchange(value, now) != now)
            emit changed();
    }
    void move(double& value, double percent);

    bool m_isEnabled = false;
    bool m_isPaused = true;
    bool m_isMuted = false;
    bool m_showsVolume = true;
    double m_volume = 10;
    double m_place = 0;
    double m_buffered = 0;
    QString m_currentTime = timeText(0);
    QString m_totalTime = timeText(0);
};

} // namespace mediaplayer
