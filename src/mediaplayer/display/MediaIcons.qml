pragma Singleton
import QtQuick

// The pictures of the player, by their names in the icon font.
QtObject {
    readonly property string mcPlay: "play_arrow"
    readonly property string mcPause: "pause"
    readonly property string mcVolume: "volume_up"
    readonly property string mcVolumeMuted: "volume_off"
    readonly property string mcMediaLibrary: "video_library"
    readonly property string mcBigAudioIconMP: "music_note"
    readonly property string mcBigVideoIconMP: "movie"
    readonly property string mcBigFlvIconMP: "local_movies"
    readonly property string mcAudioFileIcon: "audiotrack"
}
