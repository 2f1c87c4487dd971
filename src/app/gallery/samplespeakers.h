#pragma once

#include "practice/machine/practiceplatform.h"
#include "recording/share/sharedscreen.h"
#include "recording/voices/flvcontroller.h"

// People who were on in a class, as a past class of the practice classroom shows them.
class SampleSpeakers : public QObject
{
    Q_OBJECT
    Q_PROPERTY(recording::RecAVContainer* container READ container NOTIFY played)
    Q_PROPERTY(recording::SharedScreen* share READ share CONSTANT)
    Q_PROPERTY(NotificatorManager* notice READ notice CONSTANT)
public:
    SampleSpeakers();
    // Whoever has "_a_" in his stream's name is only heard.
    Q_INVOKABLE void play(const QStringList& streams, const QString& sharedScreen = {});
    Q_INVOKABLE void loseConnection(int seconds);

signals:
    void played();

private:
    recording::RecAVContainer* container() { return m_voices ? m_voices->container() : nullptr; }
    recording::SharedScreen* share() { return &m_share; }
    NotificatorManager* notice() { return &m_connections.notice(); }

    PracticePlatform m_outside;
    std::unique_ptr<Worker> m_worker;
    recording::ReadinessGate m_gate;
    recording::Playback m_playback;
    recording::Connections m_connections{m_playback};
    std::unique_ptr<recording::FlvController> m_voices;
    recording::SharedScreen m_share{m_playback, m_connections};
};
