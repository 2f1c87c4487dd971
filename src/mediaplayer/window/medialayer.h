#pragma once

#include "base/onceaturn.h"
#include "classroom/windows.h"
#include "mediaplayer/window/filmreporter.h"
#include "mediaplayer/window/medialibrary.h"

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
    std::optional<double> openedAt() const override;
    QObject* object() override { return this; }

    void joined() override;
    void connectionLost() override;
    bool isOpen() const override { return m_opened != nullptr; }
    bool isMPrunning() const override { return m_list.isMPrunning(); }
    void showMediaPlayer() override;
    void addFileFromContentLibrary(const LibraryFile& file) override;

    Q_INVOKABLE void drag(qreal x, qreal y) { m_frame.drag({x, y}); } // the finger, in this window
    DisplayComp* player() const;                                      // none before the first film

signals:
    void playerChanged();

private:
    struct Opened // from the first film on; ends with the connection
    {
        explicit Opened(const SharedFilm::Uses& uses) : film(uses), reporter(film) {}
        SharedFilm film;
        FilmReporter reporter;
    };
    SharedFilm& open();
    void replace(std::unique_ptr<Opened> next);
    void followAll();
    void follow(const MediaEntry& change);
    void allowWriting();
    void loadLibrary();
    void hearLibrary(const std::optional<MediaList>& films);

    const std::unique_ptr<MediaHost> m_host;
    PlayerFrame m_frame;
    MediaFso m_list;
    MediaLibrary m_library;
    StreamingAddresses m_addresses;
    FilmPace::Delays m_delays; // of this machine and its line, also after a lost connection
    std::unique_ptr<Opened> m_opened;
    std::optional<double> m_openedAt;
    std::vector<MediaEntry> m_unfollowed; // changes by others
    OnceATurn m_follow;
    Timer m_firstFilm;
};

} // namespace mediaplayer
