#pragma once

#include "classroom/controlbar.h"

// What this user hears while the class runs: that the presenter blocks him, and that his camera had to go
// down to a very low bit rate.
class InClassNotices : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the live class makes it")
    Q_PROPERTY(PublisherAlert publisherAlert READ publisherAlert NOTIFY changed)
public:
    enum PublisherAlert { Closed, Neutral, DegradeDueToRec, DegradeDueToPub };
    Q_ENUM(PublisherAlert)

    InClassNotices(const SessionServices& services, ControlsLayer& controls, VirtualClassContainer& container,
                   ControlBar& bar);

    void setClassroomShown() { m_classroomShown = true; }
    Q_INVOKABLE void stopVideo();
    Q_INVOKABLE void closeCPAlrt();

signals:
    void changed();

private:
    void blockedByPresenterHandler();
    void unBlockedByPresenterHandler();
    void showMessage();
    PublisherAlert publisherAlert() const { return m_alert; }

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    VirtualClassContainer& m_container;
    ControlBar& m_bar;
    PublisherAlert m_alert = Closed;
    bool m_classroomShown = false;
};
