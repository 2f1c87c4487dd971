#pragma once

#include "frame/litewindowbox.h"
#include "session/services.h"

class ClassroomConnections;
class ControlsLayer;
class SControlsLayer;

// How good the connection is: bars in the tool column and a small window with the figures. Holding the hidden
// trigger opens the diagnostics.
class ConnectionQuality : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the live class makes it")
    Q_PROPERTY(int bars READ bars NOTIFY changed)
    Q_PROPERTY(QString upload MEMBER m_upload NOTIFY changed)
    Q_PROPERTY(QString download MEMBER m_download NOTIFY changed)
    Q_PROPERTY(QString latency MEMBER m_latency NOTIFY changed)
    Q_PROPERTY(int grade MEMBER m_grade NOTIFY changed) // of the latency: 0 good, 1 fair, 2 poor
    Q_PROPERTY(LiteWindowBox* window READ window CONSTANT)
public:
    ConnectionQuality(const SessionServices& services, ControlsLayer& controls, SControlsLayer& streaming,
                      const ClassroomConnections& connections);

    Q_INVOKABLE void tapIcon();
    Q_INVOKABLE void pressTracer();
    Q_INVOKABLE void releaseTracer() { m_hold.cancel(); }
    void update() { emit changed(); } // the latency is known, or the connection has come or gone
    Q_INVOKABLE void closePanel() { m_window.hideWindowBox(); }
    void placePanel(const QSizeF& classroom);

    int bars() const;
    LiteWindowBox* window() { return &m_window; }

signals:
    void changed();

private:
    void fillSelfUserInfo();
    void showLatency(double ms);

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    SControlsLayer& m_streaming;
    const ClassroomConnections& m_connections;
    LiteWindowBox m_window;
    QString m_upload, m_download, m_latency;
    int m_grade = 0;
    Timer m_hold;
};
