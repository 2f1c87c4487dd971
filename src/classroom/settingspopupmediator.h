#pragma once

#include "classroom/extensionlists.h"
#include "session/services.h"

#include <QObject>
#include <QVariant>
#include <QtQml/qqmlregistration.h>

class ControlsLayer;
class TimerContainer;

// The pop-up in which the presenter extends the class and chooses when to be asked again. SettingsPopUp.qml
// shows it.
class SettingsPopUpMediator : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the live class opens it")
    Q_PROPERTY(QString time READ time NOTIFY timeChanged)
    Q_PROPERTY(QStringList extensions READ extensions CONSTANT)
    Q_PROPERTY(QStringList alerts READ alerts NOTIFY changed)
    Q_PROPERTY(int extensionIndex MEMBER m_extendSessionIndex NOTIFY changed)
    Q_PROPERTY(int alertIndex MEMBER m_alertIndex NOTIFY changed)
    Q_PROPERTY(QString extensionLabel MEMBER m_extensionLabel NOTIFY changed)
    Q_PROPERTY(QString alertLabel MEMBER m_alertLabel NOTIFY changed)
    Q_PROPERTY(bool enabled MEMBER m_enabled NOTIFY changed)
public:
    SettingsPopUpMediator(const SessionServices& services, ControlsLayer& controls, TimerContainer& clock);

    Q_INVOKABLE void pickExtension(int index);
    Q_INVOKABLE void pickAlert(int index);
    Q_INVOKABLE void save();
    Q_INVOKABLE void cancel();
    void setEnabled(bool enabled); // off while the connection is lost: its lists close

signals:
    void timeChanged();
    void changed();
    void closed();

private:
    void offerAlerts(int minutesLeft);
    QString time() const;
    static QStringList labels(const std::vector<TimeEntry>& entries);
    QStringList extensions() const { return labels(m_extensions); }
    QStringList alerts() const { return labels(m_alerts); }

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    TimerContainer& m_clock;
    const int m_allowedMinutes;
    const std::vector<TimeEntry> m_extensions; // empty: none left
    std::vector<TimeEntry> m_alerts;           // empty: too late for one
    int m_extendSessionIndex = 0;
    int m_alertIndex = 0;
    int m_extendValue = 0; // seconds
    int m_alertValue = -1; // seconds before the end, -1: none
    bool m_alertChanged = false;
    bool m_lastCall = false; // opened with too little time left for an alert
    bool m_enabled = true;
    QString m_extensionLabel, m_alertLabel;
};
