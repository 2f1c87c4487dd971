import QtQuick
import Classroom.Media as Media
import Classroom.Recording.Chat
import Classroom.Recording.Films
import Classroom.Recording.Voices
import Classroom.Recording.Windows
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
            text: checked ? qsTr("Pause film") : qsTr("Play film")
            skin: "ytPlayBtn"
            onStage: true
            checked: movie.player.isPlaying
            onClicked: movie.player.mouseClickMoviePlayPauseButton()
        }
    }
    PlaybackWindow {
        id: media
        readonly property var screen: all.parts.mediaPlayer.mediaComponent.screen
        box: all.windows.mediaPlayer
        Rectangle {
            anchors.fill: parent
            color: "black"

            Media.PictureView {
                anchors.fill: parent
                picture: media.screen.picture
                Accessible.role: Accessible.Graphic
                Accessible.name: media.screen.title
            }
            Icon {
                anchors.centerIn: parent
                name: "music_note"
                size: 96
                color: Theme.inkOnStageSoft
                visible: media.screen.isSound && media.screen.error === ""
            }
            PlainText {
                anchors.centerIn: parent
                width: parent.width - 2 * Theme.gap
                text: media.screen.error
                color: Theme.inkOnStage
                wrapMode: Text.Wrap
                horizontalAlignment: Text.AlignHCenter
            }
            Spinner {
                anchors.centerIn: parent
                size: 48
                visible: media.screen.isBusy
                running: visible
            }
        }
    }
}
