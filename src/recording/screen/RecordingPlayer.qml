import QtQuick
import QtQuick.Templates as T
import Classroom.Media as Media
import Classroom.RecordedBoard
import Classroom.Recording
import Classroom.Recording.Films
import Classroom.Recording.Share
import Classroom.Recording.Voices
import Classroom.Recording.Windows
import Classroom.Shell
import Classroom.Skins

// What was written at the left, who spoke and what was chatted at the right, the time below.
Item {
    id: player

    required property Recording recording
    readonly property var parts: recording.parts // by name, once they are loaded
    readonly property PlaybackWindows windows: parts.windows ?? null
    signal exitPressed

    component Film: Loader {
        property MoviePlayer part
        active: part !== null && part.isShown
        x: part ? part.box.x : 0
        y: part ? part.box.y : 0
        width: part ? part.box.width : 0
        height: part ? part.box.height : 0
        sourceComponent: Component { MovieView { player: part } }
        Binding {
            target: part
            property: "room"
            value: Qt.size(canvas.width, canvas.height)
            when: part !== null
        }
    }

    Item {
        id: heading
        width: parent.width
        height: Theme.bar

        T.AbstractButton {
            id: logo
            anchors { left: parent.left; leftMargin: Theme.gapSmall; verticalCenter: parent.verticalCenter }
            width: visible ? Theme.touch : 0
            height: Theme.touch
            visible: player.recording.logo.picture.size.width > 0
            text: Texts.recLogo
            onHoveredChanged: if (hovered) player.recording.logo.showLarge()
            onClicked: player.recording.logo.showLarge()

            Media.PictureView {
                anchors { fill: parent; margins: 4 }
                picture: player.recording.logo.picture
            }
        }
        PlainText {
            anchors { fill: parent; leftMargin: Theme.gap + logo.width; rightMargin: exit.width + Theme.gap }
            text: player.recording.tabName
            font: Theme.heading
            color: Theme.inkOnStage
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
        IconButton {
            id: exit
            anchors { right: parent.right; rightMargin: Theme.gapSmall; verticalCenter: parent.verticalCenter }
            text: Texts.DVExitClass
            skin: "viewSessnEndBtn"
            onStage: true
            onClicked: player.exitPressed()
        }
    }
    Item {
        id: stage
        anchors { top: heading.bottom; bottom: bar.top; left: parent.left; right: parent.right }
        clip: true
        onWidthChanged: tellRoom()
        onHeightChanged: tellRoom()

        function tellRoom() {
            if (player.windows)
                player.windows.room = Qt.size(width, height);
        }

        Item {
            id: canvas
            width: parent.width - (player.windows?.panelWidth ?? 0)
            height: parent.height
            clip: true

            Loader {
                anchors.fill: parent
                active: player.parts.board !== undefined
                sourceComponent: RecordedBoardView { board: player.parts.board }
            }
            Film { part: player.parts.liveVideo ?? null }
        }
        Loader {
            anchors.fill: parent
            active: player.windows !== null
            sourceComponent: PlayerWindows { parts: player.parts }
            onLoaded: stage.tellRoom()
        }
    }
    Loader { // a shared screen takes all the room
        anchors { top: heading.bottom; bottom: bar.top; left: parent.left; right: parent.right }
        active: player.parts.share !== undefined && player.parts.share.isShown
        sourceComponent: SharedScreenView { share: player.parts.share }
    }
    RecordingBar {
        id: bar
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        recording: player.recording
        windows: player.windows
    }

    Media.PictureView {
        anchors { top: heading.bottom; right: parent.right; margins: Theme.gapSmall }
        width: 100
        height: 100
        visible: player.recording.logo.isLarge
        picture: player.recording.logo.picture
    }
    EndOfRecording {
        id: cover
        anchors { top: heading.bottom; bottom: bar.top; left: parent.left; right: parent.right }
        shown: player.recording.state === Recording.Over
        onAgain: player.recording.btnReplay_clickHandler()
    }
    Rectangle { // seen on whatever lies beneath
        id: waiting
        anchors.centerIn: cover
        // The board stands at the left in every language, and an offset changes its side with the language.
        anchors.horizontalCenterOffset: covered ? 0 : (canvas.width - cover.width) / (Theme.rightToLeft ? -2 : 2)
        readonly property bool covered: player.parts.share?.isShown ?? false
        readonly property bool connecting: player.recording.state === Recording.Ready && !player.recording.usable
            && !(player.parts.connection?.shown ?? false) // which tells it itself
        readonly property bool busy: player.recording.busy || connecting
        width: 88
        height: 88
        radius: Theme.radiusLarge
        color: "#CC1B2336"
        visible: opacity > 0
        opacity: 0
        states: State {
            name: "seen"
            when: waiting.busy
            PropertyChanges { waiting.opacity: 1 }
        }
        transitions: [
            Transition {
                to: "seen"
                SequentialAnimation { // most of what loads later is there at once
                    PauseAnimation { duration: player.recording.state === Recording.Loading ? 0 : Theme.calm }
                    NumberAnimation { property: "opacity"; duration: Theme.quick }
                }
            },
            Transition {
                from: "seen"
                NumberAnimation { property: "opacity"; duration: Theme.quick }
            }
        ]

        Spinner {
            anchors.centerIn: parent
            size: 48
            color: Theme.inkOnStage
            running: parent.visible
            Accessible.name: Texts.recLoading
        }
    }
    Loader {
        anchors.fill: parent
        active: player.parts.connection !== undefined
        sourceComponent: RecNotificator { manager: player.parts.connection }
    }
}
