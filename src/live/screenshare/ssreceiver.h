#pragma once

#include "live/screenshare/screensharefso.h"
#include "media/engine.h"
#include "media/picture.h"

#include <QtQml/qqmlregistration.h>

class ControlsLayer;

// Shows somebody's screen: plays its stream and follows his pointer. A screen that is larger than the window
// can be scrolled, and scrolls with the pointer; a sharp display shows more of it. Who scrolls himself is
// left where he is for a while, and then for as long as he sees the pointer.
class SSReceiver : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the screen share makes it")
    Q_PROPERTY(media::Picture* picture READ picture NOTIFY changed)
    Q_PROPERTY(QSizeF screen READ screen NOTIFY changed)
    Q_PROPERTY(bool isReceiving READ isReceiving NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)
    Q_PROPERTY(QString notice READ notice NOTIFY changed)
    Q_PROPERTY(bool hasPointer READ hasPointer NOTIFY changed)
    Q_PROPERTY(QPointF pointer READ pointer NOTIFY pointerMoved)
    Q_PROPERTY(QPointF scrolled READ scrolled NOTIFY pointerMoved)
public:
    struct Uses
    {
        SessionServices services;
        ControlsLayer& controls;
        media::Engine& engine;
    };
    explicit SSReceiver(const Uses& uses) : m_uses(uses) {}
    ~SSReceiver() override;

    void view(const ScreenShareFso::Info& share); // also instead of the one before
    void closeSharing();
    std::function<void()> onUnpublished; // its sharer has stopped sending
    std::function<void()> onPicture;     // each of them
    std::function<void()> onUnseen;      // this device can't show them
    // Where a share names no server that is known, it comes with the other streams.
    bool hasOwnServer(const ScreenShareFso::Info& share) const
    {
        return !ownServer(share.videoName).isEmpty();
    }

    // A display can have several pixels to one of the window.
    Q_INVOKABLE void resize(qreal width, qreal height, qreal pixelRatio = 1);
    Q_INVOKABLE void scrollByHand(qreal x, qreal y);

    media::Picture* picture() const { return m_player ? &m_player->picture() : nullptr; }
    QSizeF screen() const { return m_screen * scale(); } // of the sharer, as it lies in the window
    bool isReceiving() const { return m_player != nullptr; }
    bool isBusy() const { return m_isBusy; }
    const QString& notice() const { return m_notice; }
    bool hasPointer() const { return m_hasPointer; }
    QPointF pointer() const { return m_pointer - m_scrolled; } // in the window
    QPointF scrolled() const { return m_scrolled; }

signals:
    void changed();
    void pointerMoved();

private:
    QString ownServer(const QString& streamName) const;
    void connectToServer(const QString& address);
    void hearServer(const rtmp::Status& status);
    void play(rtmp::Connection& connection, const QString& streamName);
    void movePointer(const Record& place);
    double scale() const;
    void placePointer();
    void follow();
    bool isLeftAlone() const;
    void seen();

    Uses m_uses;
    std::unique_ptr<rtmp::Connection> m_server; // of its own, where shares have one
    QString m_name;                             // of the stream that is shown, once its connection is up
    std::unique_ptr<media::Player> m_player;
    QSizeF m_window, m_screen; // the sharer's in his pixels
    double m_pixelRatio = 1;
    QString m_notice;
    bool m_isBusy = false;
    bool m_hasPointer = false;
    QPointF m_received, m_pointer, m_scrolled;
    std::optional<Scheduler::Duration> m_scrolledByHand; // when, for as long as that counts
};

struct SsViewerInit // a share is being played
{
    static constexpr auto name = "ssViewerInit";
};
struct SharingStopped // nobody listens yet
{
    static constexpr auto name = "sharingStopped";
};
