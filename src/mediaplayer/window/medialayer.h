#pragma once

#include "classroom/windows.h"
#include "mediaplayer/window/filmreporter.h"
#include "mediaplayer/window/mediahost.h"
#include "mediaplayer/window/medialibrary.h"
#include "mediaplayer/window/playerframe.h"

namespace mediaplayer {

// The shared player as a window of the class. What its user does becomes an entry of the class's list; what
// others enter there is done here. Nothing that is done for others is ever entered again.
class MediaLayer final : public QObject, public IMedia
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes it")
    Q_PROPERTY(mediaplayer::DisplayComp* player READ player NOTIFY playerChanged)
public:
    MediaLayer(LiteWindowBox& frame, std::unique_ptr<MediaHost> host);
    ~MediaLayer() override;

    QUrl view() const override;
    QObject* object() override { return this; }

    void createFso() override;
    void disconnectFso() override;
    bool isOpen() const override { return m_player != nullptr; }
    bool isMPrunning() const override { return m_list.isMPrunning(); }
    void showMediaPlayer() override;
    void addFileFromContentLibrary(const LibraryFile& file) override;

    Q_INVOKABLE void drag(qreal x, qreal y) { m_frame.drag({x, y}); } // the finger, in this window
    DisplayComp* player() const { return m_player.get(); }            // none before the first film

signals:
    void playerChanged();

private:
    MediaInfo& film() { return *m_list.objMediaInfo; } // of the class; there is one while there is a player
    void setPlayer(std::unique_ptr<DisplayComp> player);
    void createPlayer();
    void loadLibrary();

    // Opening and closing, here only.
    void addComponents();
    void launchPlayerInPreviosState();
    void load();
    void show();
    void followSize();
    void closePlayer();

    // What the user does.
    void hearPlayer();
    bool mayTell() const;
    void closePressed();
    void toggleMaximized();
    void tellState(const QString& state);
    void writingControlChanged();

    // What others do.
    void follow(const MediaEntry& change);
    void followAction(const MediaInfo& info);
    void followStart(const MediaInfo& info);
    void followEnd(const MediaInfo& info);
    void followFilm(const MediaEntry& change);
    void followState();
    void followDeletion(const MediaInfo& info);

    const std::unique_ptr<MediaHost> m_host;
    PlayerFrame m_frame;
    MediaFso m_list;
    FilmPace m_pace{*m_host};
    MediaLibrary m_library;
    StreamingAddresses m_addresses;
    std::unique_ptr<DisplayComp> m_player; // from the first film on
    std::unique_ptr<FilmReporter> m_reporter;
    bool m_isClosed = false;
    Timer m_firstFilm;
};

} // namespace mediaplayer
