#pragma once

#include "base/events.h"
#include "session/classtime.h"
#include "session/services.h"

#include <QObject>

class ControlsLayer;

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
    Q_PROPERTY(bool isvGrpSvisible READ isvGrpSvisible NOTIFY changed)
    Q_PROPERTY(bool ending READ ending NOTIFY changed)   // the last 20 seconds: red
    Q_PROPERTY(bool dimmed READ dimmed NOTIFY changed)   // the dark half of the blinking
    Q_PROPERTY(bool waiting READ waiting NOTIFY changed) // for the class to start
public:
    TimerContainer(const SessionServices& services, ControlsLayer& controls, QObject* parent = nullptr);

    void startTimeDisplay(double sessionTimeMs, double classSeconds); // negative: the time to the start
    void stopTimer();
    void changeAlertTime(int secondsBeforeEnd); // -1: no alert
    void extendSessionTime(int seconds);
    QString getTimeString();

    const QString& strSessionTime() const { return m_text; }
    const QString& strDays() const { return m_days; }
    const QString& strHours() const { return m_hours; }
    const QString& strMinutes() const { return m_minutes; }
    const QString& strSeconds() const { return m_seconds; }
    bool isvGrpSvisible() const { return m_showSeconds; }
    bool ending() const { return m_ending; }
    bool dimmed() const { return m_dimmed; }
    bool waiting() const { return !m_classIsOn; }

signals:
    void changed();

private:
    SessionServices m_services;
    ControlsLayer& m_controls;
    QString m_text, m_days = "00", m_hours = "00", m_minutes = "00", m_seconds = "00";
    bool m_showSeconds = false;
    bool m_ending = false;
    bool m_dimmed = false;
    bool m_classIsOn = false;
    Timer m_tick;
};
