#pragma once

#include "mediaplayer/display/filmplayer.h"
#include "mediaplayer/display/listcomponent.h"

namespace mediaplayer {

// A player in a window of its own: with the library and the playlist that its films come from, and with
// buttons for the window.
class DisplayComp final : public FilmPlayer
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a window has one")
    Q_PROPERTY(mediaplayer::ListComponent* library READ library CONSTANT)
    Q_PROPERTY(bool isLibraryOpen READ isLibraryOpen NOTIFY changed)
    Q_PROPERTY(QString question READ question NOTIFY changed)
    Q_PROPERTY(bool hasTwoAnswers READ hasTwoAnswers NOTIFY changed)
    Q_PROPERTY(bool hasWindowButtons READ hasWindowButtons WRITE setHasWindowButtons NOTIFY changed)
    Q_PROPERTY(bool cbMxMn READ cbMxMn WRITE setCbMxMn NOTIFY changed)
public:
    explicit DisplayComp(const Uses& uses);

    // The window.
    bool cbMxMn() const { return m_isMaximized; }
    void setCbMxMn(bool maximized);
    bool hasWindowButtons() const { return m_hasWindowButtons; }
    void setHasWindowButtons(bool has); // library, maximize, Done; a recording's window has its own
    Q_INVOKABLE void done();
    Q_INVOKABLE void toggleMaximized() { raise<events::MaxNrestoreEvt>(); }
    Q_INVOKABLE void startDrag() { raise<events::StartDragPlyr>(); }
    Q_INVOKABLE void stopDrag() { raise<events::StopDragPlyr>(); }

    // The library.
    void setOrgBucketUrl(const QString& base) { m_library.setOrgBucket(base); }
    void setTavloBucketUrl(const QString& base) { m_library.setTavloBucket(base); }
    // For who has them at hand. In a class they come from the service, by ListComponent::hear().
    void setLibListDataProviders(const QStringList& types, const MediaFiles& files);
    void addContentLibraryFile(const QString& name, const QString& path, const QString& type);
    ListComponent* library() { return &m_library; }
    bool isLibraryOpen() const { return m_isLibraryOpen; }
    Q_INVOKABLE void openLibrary() { setLibraryOpen(true); }

    // The playlist, as others change it.
    const MediaPlaylist& playListCollection() const { return m_playlist; }
    double sessionTime = 0; // ms, added to the time of each entry that is made here
    void addFilesToAttendee(const QString& link, const QString& kind, const QString& label,
                            const QString& subType);
    void populatePlayListAfterRefresh(const std::vector<PlaylistEntry>& entries);
    void deleteInAttendeePlayList(const QString& link);
    void clearAttendeePlaylist();

    // The user's own changes of it are asked about first. No button leads here yet.
    void showAlert(const QString& message, bool bothButtons = false); // a yes clears the playlist,
    QString delItemUrl;                                               // or takes this film off it
    Q_INVOKABLE void onAlertClose(bool commit);
    const QString& question() const { return m_question; } // empty: nothing is asked
    bool hasTwoAnswers() const { return m_hasTwoAnswers; }

private:
    void setLibraryOpen(bool open);
    bool addToPlaylist(const QString& link, const QString& kind, const QString& label,
                       const QString& subType); // false when it is there already
    void clearPlaylist();
    void deleteFilm(const QString& link);

    const Scheduler& m_scheduler;
    ListComponent m_library;
    MediaPlaylist m_playlist;
    bool m_isMaximized = false;
    bool m_hasWindowButtons = true;
    bool m_isLibraryOpen = false;
    QString m_question;
    bool m_hasTwoAnswers = false;
};

} // namespace mediaplayer
