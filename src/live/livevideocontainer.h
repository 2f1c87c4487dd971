#pragma once

#include "classroom/windows.h"
#include "live/receivedstreams.h"
#include "live/receivingstatistics.h"
#include "live/sharedview.h"
#include "live/videoroster.h"

class OwnDevices;
class SControlsLayer;
namespace session {
struct ListUpdateControlAudioVideo;
}

// The video window: everybody of this user's group is heard, and one of them is seen large. It hears from the
// control layer who sends what.
class LiveVideoContainer final : public QObject, public IVideo
{
    Q_OBJECT
public:
    LiveVideoContainer(const WindowContext& context, media::Engine& engine,
                       std::shared_ptr<OwnDevices> devices);

    QUrl view() const override;
    QObject* object() override { return &m_roster; }
    void createFSO() override;
    void connectionLost() override;
    void disconnectFso() override;
    int numAllVideos() const override { return m_roster.numAllVideos(); }
    int stripHeight() const override { return m_roster.strip.hasChoice() ? 40 : 0; }
    void setSixteenNine(bool wide) override { m_roster.setSixteenNine(wide); }

    VideoRoster& roster() { return m_roster; }

private:
    void hearOthers();
    void hearOwn();
    void hearFrame();

    void receiveVideo(const Record& entry);
    void receiveAudio(const Record& entry);
    void judge(VideoReceivingContainer& holder);
    void setPaused(VideoReceivingContainer& holder, bool paused);
    void addStopped(const Record& user, const QString& stream = {});
    void showStopped(VideoReceivingContainer& holder) const;
    void videoPausedOrResumed(const session::ListUpdateControlAudioVideo& change);
    void showIdleUsers();
    void presenterDenied(const Record& presenter);
    void removeUser(const QString& userId);
    void createMaximizedViewNew(const QString& userId);
    void dropWhoLeft();
    void followOwnRight(); // it may have changed while the connection was lost
    void allStreamsReceived();

    bool ownVideoRuns() const;
    void ownStatusChanged();
    void checkMyOwnVideo();
    void ownVideoTaken();

    SessionServices m_services;
    ControlsLayer& m_controls;
    SControlsLayer& m_streaming;
    LiteWindowBox& m_frame;
    std::shared_ptr<OwnDevices> m_devices;
    VideoRoster m_roster;
    ReceivedStreams m_streams;
    ReceivingStatistics m_statistics;
    SharedView m_view;
    int m_receiveEvents = 0;         // since all streams were there
    std::vector<Record> m_idleUsers; // without a tile; the streams come first
    bool m_hadAllStreams = false;
    std::unique_ptr<rtmp::SharedObject> m_viewRecords; // "rec_receivingFSO"
    std::unique_ptr<rtmp::SharedObject> m_sizeRecords; // "videoSizeFSO"
};
