#pragma once

#include "base/events.h"
#include "session/services.h"

#include <QObject>

class ControlsLayer;
namespace session {
struct PeriodicTimerSync;
}

// The class clock of the live-class screen. It counts down to the start and then up, starts and ends the
// class on this client, keeps all clients in step and offers the presenter more time before the end.
class TimerContainer : public QObject, public EventTarget
{
    Q_OBJECT
    Q_PROPERTY(QString strSessionTime READ strSessionTime NOTIFY changed)
    Q_PROPERTY(QString strDays READ strDays NOTIFY changed)
    Q_PROPERTY(QString strHours READ strHours NOTIFY changed)
    Q_PROPERTY(QString strMinutes READ strMinutes NOTIFY changed)
    Q_PROPERTY(QString strSeconds READ strSeconds NOTIFY changed)
    Q_PROPERTY(bool isvGrpSvisible READ isvGrpSvisible NOTIFY changed) // days left: no seconds
    Q_PROPERTY(bool waiting READ waiting NOTIFY changed)               // for the class to start
    Q_PROPERTY(bool ending READ ending NOTIFY changed)                 // the last 20 seconds, in red
    Q_PROPERTY(bool dimmed READ dimmed NOTIFY changed)                 // the dark half of the blinking
public:
    TimerContainer(const SessionServices& services, ControlsLayer& controls, QObject* parent = nullptr);

    void startTimeDisplay(double sessionTimeMs, double classSeconds); // negative: the time to the start
    void stopTimer() { m_tick.cancel(); }
    void connectionLost(); // nobody tells it of more time: only the next start says what holds
    void changeAlertTime(int secondsBeforeEnd); // -1: no alert
    void extendSessionTime(int seconds);
    QString getTimeString();
    QDateTime end() const; // of the class that is on, in UTC

    const QString& strSessionTime() const { return m_text; }
    const QString& strDays() const { return m_days; }
    const QString& strHours() const { return m_hours; }
    const QString& strMinutes() const { return m_minutes; }
    const QString& strSeconds() const { return m_seconds; }
    bool isvGrpSvisible() const { return m_showSeconds; }
    bool waiting() const { return !m_classIsOn; }
    bool ending() const { return m_ending; }
    bool dimmed() const { return m_dimmed; }

signals:
    void changed();

private:
    void tick();
    qint64 clocksApart() const; // ms, the wall clock and the time of this program
    void countSecond();
    void blink();
    void offerMoreTime();
    void beginClass();
    void endClass();
    void setElapsed(qint64 seconds);
    void runForward();
    void setSinceStart(double milliseconds);
    void resynchronise(const session::PeriodicTimerSync& time);
    void synchroniseOthers();
    void show();

    bool isPresenter() const;
    bool neverEnds() const; // a class behind a permanent link has no end to warn of
    qint64 remaining() const { return std::abs(m_target - m_elapsed); }
    qint64 shown() const { return m_classIsOn ? m_elapsed : remaining(); }

    SessionServices m_services;
    ControlsLayer& m_controls;

    bool m_isLost = false;
    bool m_classIsOn = false;
    qint64 m_classSeconds = 0;
    qint64 m_target = 0;  // the class's start while it waits, then its end
    qint64 m_elapsed = 0; // seconds
    qint64 m_counted = 0; // the same at the last counted second, whatever the server said since
    qint64 m_alertAt = 0; // 0: never
    int m_alertOffset = 300;
    int m_sinceSync = 0;
    qint64 m_lastSecond = -1; // of the wall clock
    qint64 m_clocksApart = 0;

    QString m_text, m_days, m_hours, m_minutes, m_seconds;
    bool m_showSeconds = false;
    bool m_ending = false;
    bool m_dimmed = false;
    std::optional<std::tuple<QString, QString, QString, QString, QString, bool, bool, bool>> m_told;
    Timer m_tick;
};
