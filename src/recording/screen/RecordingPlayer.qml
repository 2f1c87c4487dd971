import QtQuick
import Classroom.Recording
import Classroom.Skins

// What was written at the left, who spoke and what was chatted at the right, the time below.
Item {
    id: player

    required property Recording recording
    signal exitPressed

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
    }
    Item {
        id: panel
        anchors { top: heading.bottom; bottom: bar.top; right: parent.right }
        width: 280
        visible: player.recording.chatShown || player.recording.videoShown && player.recording.hasVideo
    }
    RecordingBar {
        id: bar
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        recording: player.recording
        enabled: player.recording.state === Recording.Ready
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
}
