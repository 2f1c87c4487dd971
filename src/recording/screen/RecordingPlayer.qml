import QtQuick
import Classroom.Notices
import Classroom.RecordedBoard
import Classroom.Recording
import Classroom.Recording.Chat
import Classroom.Recording.Films
import Classroom.Recording.Voices
import Classroom.Skins

// What was written at the left, who spoke and what was chatted at the right, the time below.
Item {
    id: player

    required property Recording recording
    readonly property var parts: recording.parts // by name, once they are loaded
    signal exitPressed

    component Film: Loader {
        property MoviePlayer part
        active: part !== null && part.isShown
        x: part ? part.box.x : 0
        y: part ? part.box.y : 0
        width: part ? part.box.width : 0
        height: part ? part.box.height : 0
        sourceComponent: Component { MovieView { player: part } }
    }

    Item {
        id: heading
        width: parent.width
        height: Theme.bar

        PlainText {
            anchors { fill: parent; leftMargin: Theme.gap; rightMargin: exit.width + Theme.gap }
            text: player.recording.tabName
            font: Theme.heading
            color: Theme.inkOnStage
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
        IconButton {
            id: exit
            anchors { right: parent.right; rightMargin: Theme.gapSmall; verticalCenter: parent.verticalCenter }
            text: qsTr("Leave")
            icon.name: "close"
            onStage: true
            onClicked: player.exitPressed()
        }
    }
    Item {
        id: stage
        anchors {
            top: heading.bottom
            bottom: bar.top
            left: parent.left
            right: panel.visible ? panel.left : parent.right
        }
        clip: true

        Loader {
            anchors.fill: parent
            active: player.parts.board !== undefined
            sourceComponent: RecordedBoardView { board: player.parts.board }
        }
        Film { part: player.parts.movie ?? null }
        Film { part: player.parts.liveVideo ?? null }
    }
    Item {
        id: panel
        anchors { top: heading.bottom; bottom: bar.top; right: parent.right }
        width: 280
        visible: chat.active || speakers.active

        Loader {
            id: speakers
            width: parent.width
            height: active ? 190 : 0
            active: player.recording.videoShown && player.recording.hasVideo && player.parts.voices !== undefined
            sourceComponent: Speakers { container: player.parts.voices.container }
        }
        Loader {
            id: chat
            anchors { top: speakers.bottom; bottom: parent.bottom; left: parent.left; right: parent.right }
            active: player.recording.chatShown && player.parts.chat !== undefined
            sourceComponent: Rectangle {
                color: Theme.surface

                ChatPane {
                    anchors { fill: parent; leftMargin: 1 }
                    chat: player.parts.chat
                }
                Rectangle {
                    width: 1
                    height: parent.height
                    color: Theme.line
                }
            }
        }
    }
    RecordingBar {
        id: bar
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        recording: player.recording
        enabled: player.recording.usable
    }

    Spinner {
        anchors.centerIn: stage
        size: 48
        running: player.recording.busy
        Accessible.name: qsTr("Loading")
    }
    IconButton {
        anchors.centerIn: stage
        size: 88
        text: qsTr("Play again")
        skin: "ReplayButtonSkin"
        visible: player.recording.state === Recording.Over
        onClicked: player.recording.btnReplay_clickHandler()
    }
    Loader {
        anchors { top: parent.top; horizontalCenter: parent.horizontalCenter }
        active: player.parts.connection !== undefined
        sourceComponent: Notificator { manager: player.parts.connection }
    }
}
