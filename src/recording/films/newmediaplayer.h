#pragma once

#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/displaycomp.h"
#include "mediaplayer/display/streamingaddresses.h"
#include "recording/films/mediascene.h"
#include "recording/playback/playback.h"
#include "recording/playback/startsoftabs.h"
#include "recording/playback/track.h"

namespace recording {

// Shows what the class saw in its shared media player, in a player of the same kind that follows the records
// instead of a class.
class NewMediaPlayer final : public QObject, public Track
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording brings it")
    Q_PROPERTY(mediaplayer::DisplayComp* mediaComponent READ mediaComponent CONSTANT)
    Q_PROPERTY(bool isShown READ isShown NOTIFY changed)
    Q_PROPERTY(Window window READ window NOTIFY changed)
public:
    enum Window {
        Normal = MediaScene::Normal,
        Maximized = MediaScene::Maximized,
        Minimized = MediaScene::Minimized
    };
    Q_ENUM(Window)

    explicit NewMediaPlayer(const Playback& playback);

    void open(const Tab& tab) override { m_scene = m_starts.of(m_playback.session, tab.index); }
    void apply(const EventRecord& record) override;
    void show(Time now) override;
    void beginAnew() override;
    void end() override;
    void close() override { end(); }
    void setMuted(bool muted) override;
    QString describe() const override;

    mediaplayer::DisplayComp* mediaComponent() { return &m_player; }
    bool isShown() const { return m_scene.isShown; }
    Window window() const { return Window(m_scene.window); }

signals:
    void changed();

private:
    bool runs() const { return m_scene.isPlaying && m_playback.gate.runs(); }
    void load();
    bool isStream() const; // what is wanted; otherwise a file, of which a media server has the stream
    void findServers();
    void follow();
    void followMute();
    void keepInStep();
    double placeNow() const { return double(m_scene.placeAt(m_now).count()) / 1000; } // s

    const Playback& m_playback;
    StartsOfTabs<MediaScene> m_starts;
    MediaScene m_scene;
    Time m_now{0};
    mediaplayer::StreamingAddresses m_addresses;
    bool m_hasServers = false; // the service has been asked where its films are played from
    HttpCall m_call;
    mediaplayer::CommonEventDispatcher m_reports; // nobody else hears what this player does
    mediaplayer::DisplayComp m_player;

    QString m_address;         // of what the player has now
    bool m_isMoved = false;    // the class or this user has jumped
    bool m_isUsersOwn = false; // he plays, stops or moves the film; until the next record or jump
    bool m_wasWanted = false;  // that the class plays
    bool m_isSilent = false;
    bool m_isMuted = false; // by the user
    std::pair<bool, MediaScene::Window> m_shown{false, MediaScene::Normal};
    Scheduler::Duration m_corrected{0};
    Lifetime m_life;
};

} // namespace recording
