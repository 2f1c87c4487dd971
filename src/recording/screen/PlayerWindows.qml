import QtQuick
import Classroom.MediaDisplay
import Classroom.Recording.Chat
import Classroom.Recording.Films
import Classroom.Recording.Voices
import Classroom.Recording.Windows
import Classroom.Shell
import Classroom.Skins

// What stands in the windows of a past class.
Item {
    id: all

    required property var parts
    readonly property PlaybackWindows windows: parts.windows

    PlaybackWindow {
        box: all.windows.video
        Loader {
            anchors.fill: parent
            active: all.parts.voices !== undefined
            sourceComponent: Speakers { container: all.parts.voices.container }
        }
    }
    PlaybackWindow {
        box: all.windows.chat
        ChatPane {
            anchors.fill: parent
            chat: all.parts.chat
            opacity: all.windows.chat.resizing ? 0 : 1 // its lines would break anew with every frame
            visible: opacity > 0
            Behavior on opacity { NumberAnimation { duration: Theme.calm } }
        }
    }
    PlaybackWindow {
        id: movie
        readonly property MoviePlayer player: all.parts.movie
        box: all.windows.movie
        Loader {
            anchors.fill: parent
            active: movie.player.isShown
            sourceComponent: MovieView { player: movie.player }
        }
        bottomBar: IconButton {
            x: 5
            anchors.verticalCenter: parent.verticalCenter
            size: 44
            text: checked ? Texts.mediaPause : Texts.mediaPlay
            skin: "ytPlayBtn"
            onStage: true
            checked: movie.player.isPlaying
            onClicked: movie.player.mouseClickMoviePlayPauseButton()
        }
    }
    PlaybackWindow {
        box: all.windows.mediaPlayer
        DisplayView {
            anchors.fill: parent
            player: all.parts.mediaPlayer.mediaComponent
        }
    }
}
