#pragma once

#include "entry/restrequest.h"
#include "recording/screen/recording.h"
#include "shell/notices/msgstrip.h"
#include "shell/notices/notificatormanager.h"

namespace recording {

// The screen of a past class: asks where the recording is stored, hands that to the player, and leads back to
// the class-link screen.
class RecordingView : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("opening a past class makes it")
    Q_PROPERTY(recording::Recording* recording READ recording NOTIFY changed) // none until its place is known
    Q_PROPERTY(MsgStrip* strip READ strip CONSTANT)
    Q_PROPERTY(bool busy READ isBusy NOTIFY changed)
    Q_PROPERTY(NotificatorManager* notice READ notice CONSTANT) // why it takes so long to open
public:
    static constexpr int locationTries = 6;
    static constexpr auto locationPause = 2s;
    static constexpr auto exitDelay = 8s;      // after a message that nothing can follow
    static constexpr auto longestSilence = 8s; // until people are told

    RecordingView(const EntryHost& host, const QString& id, PartsMaker makeParts, QObject* parent = nullptr);
    ~RecordingView() override;

    Q_INVOKABLE void exitPressed();
    Q_INVOKABLE bool backPressed(); // the system's back key; false where there is none

    Recording* recording() const { return m_recording.get(); }
    MsgStrip* strip() { return &m_strip; }
    NotificatorManager* notice() { return &m_notice; }
    bool isBusy() const { return m_location.active() || m_again.active(); }

signals:
    // Nothing plays any more: show the class-link screen and free this object when the running event has
    // returned.
    void left();
    void changed();

private:
    void getRecordingBucket();
    void hearLocation(const XmlNode& reply);
    void retry();
    void play(const QString& location);
    void giveUp(const char* message, Scheduler::Duration shownFor);
    void invoked();
    void leave();
    void listen(); // for a sign that the line is good
    void tellLost();
    void stopListening();

    const EntryHost& m_host;
    const QString m_id;
    PartsMaker m_makeParts;
    MsgStrip m_strip;
    NotificatorManager m_notice{[] {}};
    RestRequest m_location{m_host};
    std::unique_ptr<Recording> m_recording;
    int m_requests = 0;
    int m_invocations = 0;
    bool m_left = false;
    Timer m_again, m_exit, m_resume, m_silence;
    Lifetime m_life;
};

} // namespace recording
