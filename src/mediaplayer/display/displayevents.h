#pragma once

#include "mediaplayer/display/mediaplaylist.h"

// What a player of films and sounds tells the window around it.
namespace mediaplayer::events {

struct Seek // by the user, as are all but the next two
{
    static constexpr auto name = "seek";
    int second = 0;
};
struct ProgUpdate // of a presenter's player, as are the next two
{
    static constexpr auto name = "progUpdate";
    int second = 0, total = 0;
};
struct VidEnd
{
    static constexpr auto name = "vidEnd";
};
struct VolUpdate
{
    static constexpr auto name = "volUpdate";
    QString state; // "m" (muted) or "um"
};
struct MediaActionChange
{
    static constexpr auto name = "mediaActionChange";
    QString action; // "play" or "pause"
};
struct FileAdded // to the playlist; PlayStart follows
{
    static constexpr auto name = "fileAdded";
    PlaylistEntry film;
};
struct PlayStart // of a file from the library, which is the current one by now
{
    static constexpr auto name = "playStart";
};
struct ClosePlayer
{
    static constexpr auto name = "closePlayer";
};
struct MaxNrestoreEvt
{
    static constexpr auto name = "maxNrestoreEvt";
};
struct StartDragPlyr // the window moves with the finger until StopDragPlyr
{
    static constexpr auto name = "startDragPlyr";
};
struct StopDragPlyr
{
    static constexpr auto name = "stopDragPlyr";
};
struct ClearList
{
    static constexpr auto name = "clearList";
};
struct PlaylistItemDeleted
{
    static constexpr auto name = "playlistItemDeleted";
    PlaylistEntry film;
};

} // namespace mediaplayer::events
