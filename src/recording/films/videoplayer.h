#pragma once

#include "media/engine.h"
#include "media/picture.h"
#include "recording/playback/playback.h"

#include <QObject>
#include <QPointF>
#include <QtQml/qqmlregistration.h>

namespace recording {

// Keeps one film at the place where the class saw it. While it has to wait for data it holds the recording's
// clock, and what can't be had lets it go on.
class VideoPlayer final : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a film brings it")
    Q_PROPERTY(media::Picture* picture READ picture CONSTANT)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(bool hasFailed READ hasFailed NOTIFY changed)
    Q_PROPERTY(bool lacksRoom READ lacksRoom NOTIFY changed) // for the rest of it, which is over now
    Q_PROPERTY(bool hasPointer READ hasPointer NOTIFY pointerMoved)
    Q_PROPERTY(QPointF pointer READ pointer NOTIFY pointerMoved) // in the pixels of the picture
public:
    VideoPlayer(const Playback& playback, const QString& address);

    void follow(Time place, bool isPlaying); // the film should be there now, and run or not
    void playAlone(bool isPlaying);          // or stand, wherever it is
    void setMuted(bool muted) { m_player->setVolume(muted ? 0 : 1); }

    media::Picture* picture() const { return &m_player->picture(); }
    bool isLoading() const { return bool(m_wait); }
    bool hasFailed() const { return m_hasFailed; }
    bool hasEnded() const { return m_hasEnded; }
    bool lacksRoom() const { return m_isCut && (m_hasEnded || m_hasFailed); }
    bool hasPointer() const { return m_hasPointer; }
    QPointF pointer() const { return m_pointer; }

signals:
    void changed();
    void ended(); // it has been played to its end
    void pointerMoved();

private:
    void doubtLength();
    void setPaused(bool isPaused);
    void hear(media::Report report);
    void take(const QString& handler, const ValueList& arguments);
    void seek(Time place);
    void ask();
    void wait();
    void goOn();
    void end();
    void look();
    void stopWaiting();
    void fail();

    Scheduler& m_scheduler;
    ReadinessGate& m_gate;
    std::unique_ptr<media::Player> m_player;
    ReadinessGate::Hold m_wait;
    Timer m_watch;                  // over a wait
    qint64 m_loaded = 0;            // bytes, when it last looked
    Scheduler::Duration m_since{0}; // no more has come
    Time m_wanted{0};
    Time m_asked{0};        // of the player
    int m_awaitedSeeks = 0; // until they are answered, it reports of the place before
    Time m_next{0};         // what it has there: nothing was recorded before
    Time m_duration{0};
    bool m_isReady = false; // there has been something to see or hear
    bool m_isPaused = false;
    bool m_isBeyond = false; // what was asked for last lies behind what has come
    bool m_hasAllCome = false;
    bool m_isCut = false; // the disk was full
    bool m_hasEnded = false;
    bool m_hasFailed = false;
    bool m_hasPointer = false;
    QPointF m_pointer;
};

} // namespace recording
