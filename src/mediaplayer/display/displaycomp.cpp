/*
 * Joins a film player to a library and a playlist. A file chosen in the library goes on the
 * playlist, plays at once and is told to the window, while changes that the window passes in alter
 * the list without an event. Removal by the user runs through a question: showAlert() puts it,
 * onAlertClose() takes the answer, and delItemUrl decides between one film and the whole list.
 */
#include "mediaplayer/display/displaycomp.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

DisplayComp::DisplayComp(const Uses& uses)
    : FilmPlayer(uses), m_scheduler(uses.platform.scheduler), m_library(uses.platform.settings)
{
    m_library.on<AddPlayLibFile>(this, [this](const AddPlayLibFile& chosen) {
        addContentLibraryFile(chosen.file.fileName, chosen.file.path, chosen.file.type);
    });
    m_library.on<CloseMediaLib>(this, [this] { setLibraryOpen(false); });
}

// The window ------------------------------------------------------------------------------------------------

void DisplayComp::setCbMxMn(bool maximized)
{
    // std::exchange() stores the new value and gives back the old one, so setting the same value
    // again emits nothing.
    if (std::exchange(m_isMaximized, maximized) != maximized)
        emit changed();
}

void DisplayComp::setHasWindowButtons(bool has)
{
    if (std::exchange(m_hasWindowButtons, has) != has)
        emit changed();
}

void DisplayComp::done()
{
    pausePlayer();
    raise<events::ClosePlayer>();
}

// The library -----------------------------------------------------------------------------------------------

void DisplayComp::setLibListDataProviders(const QStringList& types, const MediaFiles& files)
{
    m_library.hear(MediaList{types, files});
}

void DisplayComp::setLibraryOpen(bool open)
{
    m_isLibraryOpen = open;
    emit changed();
}

void DisplayComp::addContentLibraryFile(const QString& name, const QString& path, const QString& type)
{
    // playMedia() reads both fields, so the file plays at once from its start, whatever an earlier
    // film left in them.
    isPlaying = true;
    seekValue = 0;
    // A film that is on the list already just plays again, without FileAdded. find() can't give
    // null here, as the link has just been added.
    if (addToPlaylist(path, u"wp"_s, name, type))
        raise(events::FileAdded{*m_playlist.find(path)});
    playMedia(path, u"wp"_s, name, type);
    raise<events::PlayStart>();
}

// The playlist ----------------------------------------------------------------------------------------------

bool DisplayComp::addToPlaylist(const QString& link, const QString& kind, const QString& label,
                                const QString& subType)
{
    // The playlist is sorted by this sum: a sessionTime of 60000 and a clock count of 1500 give
    // 61500.
    const double now = sessionTime + double(m_scheduler.now().count());
    return m_playlist.add({link, label.isEmpty() ? link : label, 0, kind, subType, now});
}

void DisplayComp::addFilesToAttendee(const QString& link, const QString& kind, const QString& label,
                                     const QString& subType)
{
    // While no film is open, a newly added one becomes the current one by its values alone;
    // nothing is loaded.
    if (addToPlaylist(link, kind, label, subType) && !hasFilm())
        setMediaValues(link, kind, label, subType);
}

void DisplayComp::populatePlayListAfterRefresh(const std::vector<PlaylistEntry>& entries)
{
    // Entries keep their own addTime, and add() skips links that are there already, so hearing the
    // same list twice doubles nothing.
    for (const PlaylistEntry& entry : entries)
        m_playlist.add(entry);
}

void DisplayComp::deleteInAttendeePlayList(const QString& link)
{
    if (m_playlist.remove(link) && m_playlist.isEmpty())
        screen()->setSound(false);
}

void DisplayComp::clearAttendeePlaylist()
{
    m_playlist.clear();
    screen()->setSound(false);
}

void DisplayComp::showAlert(const QString& message, bool bothButtons)
{
    m_question = message;
    m_hasTwoAnswers = bothButtons;
    emit changed();
}

void DisplayComp::onAlertClose(bool commit)
{
    m_question.clear();
    emit changed();
    // Taken out before the answer is looked at, so a no forgets the film too and can't leave it to
    // the next question.
    const QString link = std::exchange(delItemUrl, {});
    if (!commit)
        return;
    if (link.isEmpty())
        clearPlaylist();
    else
        deleteFilm(link);
}

void DisplayComp::clearPlaylist()
{
    clearAttendeePlaylist();
    closeMedia();
    // closeMedia() clears only the link; this empties the type and the labels as well.
    setMediaValues({}, {}, {}, {});
    raise<events::ClearList>();
}

// The one beside it takes its place, and waits at its start.
void DisplayComp::deleteFilm(const QString& link)
{
    const PlaylistEntry* const found = m_playlist.find(link);
    if (!found)
        return;
    // Both are copies made before the removal, after which found may point to another entry and
    // beside() no longer knows the link.
    const PlaylistEntry gone = *found;
    const std::optional<PlaylistEntry> next = m_playlist.beside(link);
    deleteInAttendeePlayList(link);
    // Deleting any other film leaves playback alone. Of A, B and C, C follows a deleted B, and B
    // follows a deleted C.
    if (link == currentUrl) {
        isPlaying = false;
        seekValue = 0;
        // Emptied first because loadYouTube() sets no values where the video can't be played, and
        // the deleted film would stay the current one.
        setMediaValues({}, {}, {}, {});
        if (!next)
            closeMedia();
        else if (next->playerType == "yt"_L1)
            loadYouTube(next->link, 0);
        else
            playMedia(next->link, next->playerType, next->label, next->subType);
    }
    raise(events::PlaylistItemDeleted{gone});
}

} // namespace mediaplayer
