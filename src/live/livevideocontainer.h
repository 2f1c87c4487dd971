#pragma once

#include "classroom/windows.h"
#include "live/owninset.h"
#include "live/receivedstreams.h"
#include "live/receivingstatistics.h"
#include "live/sharedview.h"
#include "live/videoroster.h"

class OwnDevices;
class SControlsLayer;

// The video window: everybody of this user's group is heard, and one of them is seen large. It hears from the
// control layer who sends what.
class LiveVideoContainer final : public QObject, public IVideo
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes it")
    Q_PROPERTY(VideoReceivingContainer* big READ big NOTIFY changed)
    Q_PROPERTY(RndHList* strip READ strip CONSTANT)
    Q_PROPERTY(OwnInset* inset READ inset CONSTANT)
    Q_PROPERTY(media::Picture* ownPicture READ ownPicture NOTIFY changed)
    Q_PROPERTY(bool isInsetShown READ isInsetShown NOTIFY changed)
    Q_PROPERTY(bool isMaximized READ isMaximized NOTIFY changed)
    Q_PROPERTY(bool isAlertShown READ isAlertShown NOTIFY changed)
public:
    LiveVideoContainer(const WindowContext& context, media::Engine& engine,
                       std::shared_ptr<OwnDevices> devices);

    QUrl view() const override;
    QObject* object() override { return this; }
    void createFSO() override;
    void disconnectFso() override;
    int numAllVideos() const override { return m_roster.numAllVideos(); }
    void setSixteenNine(bool wide) override;

    // How large a picture stands in an area, with the shape that the class has for its videos.
    Q_INVOKABLE QSizeF fitted(qreal width, qreal height) const;
    Q_INVOKABLE void playPause(VideoReceivingContainer* holder); // stops or starts receiving his video
    Q_INVOKABLE void closeCPUsrInfoAlrt(); // that a video has stopped because the line is slow

    VideoReceivingContainer* big() const { return &m_roster.stack.top(); }
    bool isMaximized() const { return m_roster.isMaximized(); }
    bool isInsetShown() const;
    bool isAlertShown() const { return m_isAlertShown; }
    const VideoRoster& roster() const { return m_roster; }
    const ReceivedStreams& streams() const { return m_streams; }

signals:
    void changed();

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
    void videoPausedOrResumed();
    void userAudioVideoStopped();
    void presenterDenied();
    void removeUser(const QString& userId);
    void dropWhoLeft();
    void allStreamsReceived();

    bool isOwnId(const Value& userId) const;
    bool ownVideoRuns() const;
    void ownStatusChanged();
    void checkMyOwnVideo();
    void ownVideoTaken();

    RndHList* strip() { return &m_roster.strip; }
    OwnInset* inset() { return &m_inset; }
    media::Picture* ownPicture() const;

    SessionServices m_services;
    ControlsLayer& m_controls;
    SControlsLayer& m_streaming;
    LiteWindowBox& m_frame;
    std::shared_ptr<OwnDevices> m_devices;
    VideoRoster m_roster;
    ReceivedStreams m_streams;
    ReceivingStatistics m_statistics;
    OwnInset m_inset;
    SharedView m_view;
    int m_receiveEvents = 0; // since all streams were there
    bool m_hearsIdleUsers = false;
    bool m_isSixteenNine = true;
    bool m_isAlertShown = false;
    std::unique_ptr<rtmp::SharedObject> m_viewRecords; // "rec_receivingFSO"
    std::unique_ptr<rtmp::SharedObject> m_sizeRecords; // "videoSizeFSO"
};
