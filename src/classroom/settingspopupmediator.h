#pragma once

#include "classroom/extensionlists.h"
#include "session/services.h"

#include <QObject>
#include <QVariant>
#include <QtQml/qqmlregistration.h>

class ClassroomConnections;
class ControlsLayer;
class TimerContainer;

// The pop-up in which the presenter extends the class and chooses when to be asked again. It opens at his
// wish and by itself before the end. SettingsPopUp.qml shows it.
class SettingsPopUpMediator : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the live class makes it")
    Q_PROPERTY(bool open READ isOpen NOTIFY changed)
    Q_PROPERTY(bool enabled READ isEnabled NOTIFY changed) // not while the connection is lost
    Q_PROPERTY(QString time READ time NOTIFY timeChanged)
    Q_PROPERTY(QString end READ end NOTIFY timeChanged) // of the class
    Q_PROPERTY(QStringList extensions READ extensions NOTIFY changed)
    Q_PROPERTY(QStringList alerts READ alerts NOTIFY changed)
    Q_PROPERTY(int extensionIndex READ extensionIndex NOTIFY changed)
    Q_PROPERTY(int alertIndex READ alertIndex NOTIFY changed)
    Q_PROPERTY(QString extensionLabel READ extensionLabel NOTIFY changed)
    Q_PROPERTY(QString alertLabel READ alertLabel NOTIFY changed)
public:
    SettingsPopUpMediator(const SessionServices& services, ControlsLayer& controls, TimerContainer& clock,
                          ClassroomConnections& connections);

    bool open(); // false: this user can't extend the class, or not now
    bool isOpen() const { return m_isOpen; }
    Q_INVOKABLE void pickExtension(int index);
    Q_INVOKABLE void pickAlert(int index);
    Q_INVOKABLE void save();
    Q_INVOKABLE void cancel();

signals:
    void timeChanged();
    void changed();

private:
    // What the presenter has chosen since it opened, and what is left to choose.
    struct Choice
    {
        int allowedMinutes = 0;
        std::vector<TimeEntry> extensions; // empty: none left
        std::vector<TimeEntry> alerts;     // empty: too late for one
        int extensionIndex = 0;
        int alertIndex = 0;
        int alertValue = -1; // seconds before the end, -1: none
        bool alertChanged = false;
        bool lastCall = false; // opened with too little time left for an alert
        QString alertLabel;
    };
    TimeEntry extension() const; // the chosen one
    void offerAlerts(int minutesLeft);
    void close();
    bool isEnabled() const;
    QString time() const;
    QString end() const;
    static QStringList labels(const std::vector<TimeEntry>& entries);
    QStringList extensions() const { return labels(m_choice.extensions); }
    QStringList alerts() const { return labels(m_choice.alerts); }
    int extensionIndex() const { return m_choice.extensionIndex; }
    int alertIndex() const { return m_choice.alertIndex; }
    QString extensionLabel() const { return extension().label; }
    const QString& alertLabel() const { return m_choice.alertLabel; }

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    TimerContainer& m_clock;
    ClassroomConnections& m_connections;
    bool m_isOpen = false;
    Choice m_choice;
};
