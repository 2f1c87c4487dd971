#pragma once

#include "recording/voices/connections.h"
#include "recording/voices/maxviewcontainer.h"
#include "recording/voices/streamtile.h"

namespace recording {

// The cameras and microphones that are on now. It keeps them at the same moment of the recording, and holds
// the clock while one of them loads.
class RecAVContainer final : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording makes it")
    Q_PROPERTY(QList<QObject*> cameras READ cameras NOTIFY changed) // microphones alone show nothing
    Q_PROPERTY(QStringList voices READ voices NOTIFY changed)       // the names of those
    Q_PROPERTY(bool isMaxState READ isMaxState NOTIFY changed)
public:
    RecAVContainer(const Playback& playback, Connections& connections);

    // And no others. Whoever comes later only loads until then.
    void showVideos(const std::vector<const RecordedStream*>& streams, Time now);
    void follow(Time now);
    bool forgetWhoEnded(); // they are tried again; false when nobody had
    void RecAVContainerRemoveVideo(const QString& name);
    void RecAVContainerRemoveAllVideos();
    void muteUnmuteVideos(bool muted);

    std::optional<Time> timeValue() const; // of whoever is on longest; none while nobody plays
    QStringList names() const;             // in the order in which they began

    Q_INVOKABLE void userResizeContainer(qreal width, qreal height);
    // One of them is large, the others stand beside it. Whoever places the view gives it more room then.
    Q_INVOKABLE void clickOperation(const QString& name);
    Q_INVOKABLE void createRestoredView();
    bool isMaxState() const { return m_isMaxState; }

    QList<QObject*> cameras() const;
    QStringList voices() const;

signals:
    void changed();

private:
    bool isBuffering() const;
    bool isOn(const StreamTile& tile) const { return tile.stream.stTime <= m_now; }
    void add(const RecordedStream& stream);
    AudioVideoPlayer::Line line();
    void listen(StreamTile& tile);
    void starve(StreamTile& tile);
    void complete(const StreamTile& tile);
    void buffering();
    void lay();
    StreamTile* find(const QString& name) const;

    const Playback& m_playback;
    Connections& m_connections;
    std::vector<std::unique_ptr<StreamTile>> m_tiles;
    QSet<QString> m_ended; // before their time, or missing
    MaxViewContainer m_maxView;
    bool m_isMaxState = false;
    bool m_isMuted = false;
    QSizeF m_size{280, 170};
    Time m_now{0};
    ReadinessGate::Hold m_hold;
    Lifetime m_life;
};

} // namespace recording
