#pragma once

#include "classroom/windows.h"
#include "live/othertiles.h"
#include "live/owntile.h"
#include "live/receivedstreams.h"
#include "live/receivingstatistics.h"
#include "live/sharedview.h"
#include "live/videoroster.h"

// The video window: everybody of this user's group is heard, and one of them is seen large.
class LiveVideoContainer final : public QObject, public IVideo
{
    Q_OBJECT
public:
    LiveVideoContainer(const WindowContext& context, media::Engine& engine,
                       std::shared_ptr<OwnDevices> devices);

    QUrl view() const override;
    std::optional<double> openedAt() const override;
    QObject* object() override { return &m_roster; }
    void classBegan() override;
    void connectionLost() override;
    void classLeft() override;
    int numAllVideos() const override { return m_roster.numAllVideos(); }
    int stripHeight() const override { return m_roster.strip.hasChoice() ? 40 : 0; }
    void setSixteenNine(bool wide) override { m_roster.setSixteenNine(wide); }

    VideoRoster& roster() { return m_roster; }

private:
    void hearFrame();
    void somebodyCame();
    void peopleChanged(const QModelIndex& first, const QModelIndex& last);
    void createMaximizedViewNew(const QString& userId);
    void tellSizes();

    SessionServices m_services;
    ControlsLayer& m_controls;
    LiteWindowBox& m_frame;
    VideoRoster m_roster;
    ReceivedStreams m_streams;
    ReceivingStatistics m_statistics;
    OwnTile m_own;
    OtherTiles m_others;
    SharedView m_view;
    struct Sizes // of one connection
    {
        std::unique_ptr<rtmp::SharedObject> shared; // "videoSizeFSO"
        QString newest;                             // slot that has changed, and not yet told
        OnceATurn tell;
    };
    std::optional<Sizes> m_sizes;
};
