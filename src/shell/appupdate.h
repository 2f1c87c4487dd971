/*
 * Shows the offer to QML as read-only properties that share one signal, so a single emission
 * refreshes them all. C++ code opens the pop-up with offer() and closes it with close(), while QML
 * answers through install() and cancel().
 */
#pragma once

#include <QObject>
#include <qqmlregistration.h>

// The pop-up that offers a newer version. A mandatory one has no Cancel and stays.
class AppUpdate : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool open READ isOpen NOTIFY changed)
    Q_PROPERTY(bool mandatory READ isMandatory NOTIFY changed)
    Q_PROPERTY(QString currentVer READ currentVer NOTIFY changed)
    Q_PROPERTY(QString updateVer READ updateVer NOTIFY changed)
public:
    void offer(const QString& current, const QString& offered, bool mandatory);
    void close();

    bool isOpen() const { return m_open; }
    bool isMandatory() const { return m_mandatory; }
    const QString& currentVer() const { return m_current; }
    const QString& updateVer() const { return m_offered; }

    // Only passes the wish on and leaves m_open as it is.
    Q_INVOKABLE void install() { emit installApp(); }
    Q_INVOKABLE void cancel();

signals:
    void changed();
    void installApp();

private:
    bool m_open = false;
    bool m_mandatory = false;
    QString m_current;
    QString m_offered;
};
