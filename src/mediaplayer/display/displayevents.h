#pragma once

// What a player of films and sounds tells the window around it. Listeners read the player's fields.
namespace mediaplayer::events {

struct Seek // by the user, as are all but the next two
{
    static constexpr auto name = "seek";
};
struct ProgUpdate // of a presenter's player, as are the next two
{
    static constexpr auto name = "progUpdate";
};
struct VidEnd
{
    static constexpr auto name = "vidEnd";
};
struct VolUpdate
{
    static constexpr auto name = "volUpdate";
};
struct MediaActionChange // play or pause
{
    static constexpr auto name = "mediaActionChange";
};
struct FileAdded // to the playlist; PlayStart follows
{
    static constexpr auto name = "fileAdded";
};
struct PlayStart // of a file from the library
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
};

} // namespace mediaplayer::events
