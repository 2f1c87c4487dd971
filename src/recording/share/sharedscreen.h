#pragma once

#include "recording/playback/startsoftabs.h"
#include "recording/playback/track.h"
#include "recording/share/sharescene.h"
#include "recording/share/sharesource.h"
#include "recording/voices/audiovideoplayer.h"
#include "recording/voices/connections.h"

#include <QtQml/qqmlregistration.h>

namespace recording {

// The screen that somebody showed to the class. While it loads the clock is held; without its stream or its
// server the class goes on, and the user is told.
class SharedScreen final : public QObject, public Track
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording makes it")
    Q_PROPERTY(bool isShown READ isShown NOTIFY changed)
    Q_PROPERTY(media::Picture* picture READ picture NOTIFY changed)
    Q_PROPERTY(bool hasPointer READ hasPointer NOTIFY pointerMoved)
    Q_PROPERTY(QPoint pointer READ pointer NOTIFY pointerMoved) // in the picture's pixels
public:
    SharedScreen(const Playback& playback, Connections& connections);

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show(Time now) override;
    void beginAnew() override { m_loadsAgain |= m_isOver; }
    void end() override { removeSSObject(); }
    void close() override { removeSSObject(); }
    QString describe() const override;

    bool isShown() const { return m_player || m_hold; }
    media::Picture* picture() const { return m_player ? m_player->picture() : nullptr; }
    bool hasPointer() const { return m_pointer.has_value(); }
    QPoint pointer() const { return m_pointer.value_or(QPoint()); }

signals:
    void changed();
    void pointerMoved();

private:
    void createSSRecView();
    void play(std::unique_ptr<media::Player> player, const QString& name);
    void buffering();
    // `problem` is the name of a text for people; empty: it is over.
    void finish(const QString& problem = QStringLiteral("NetconnectionFailed"));
    void removeSSObject();

    const Playback& m_playback;
    Connections& m_connections;
    StartsOfTabs<ShareScene> m_starts;
    ShareScene m_wanted;                      // by the records
    std::optional<ShareScene::Share> m_shown; // or being opened
    bool m_isOver = false;                    // it has come to its end, or can't be played
    bool m_loadsAgain = false;                // with the next moment
    Time m_now{0};
    std::unique_ptr<AudioVideoPlayer> m_player;
    std::optional<QPoint> m_pointer;
    ReadinessGate::Hold m_hold;
    Timer m_patience;
    Lifetime m_life;
};

} // namespace recording
