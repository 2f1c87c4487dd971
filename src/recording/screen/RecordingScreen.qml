import QtQuick
import Classroom.Notices
import Classroom.Recording
import Classroom.Recording.Voices
import Classroom.Shell
import Classroom.Skins

Rectangle {
    id: screen

    required property RecordingView component

    color: Theme.stage
    focus: true
    Keys.onBackPressed: event => event.accepted = component.backPressed()

    Loader {
        anchors.fill: parent
        active: screen.component.recording !== null
        sourceComponent: RecordingPlayer {
            recording: screen.component.recording
            onExitPressed: screen.component.exitPressed()
        }
    }
    Loader { // while nobody has said yet where the recording lies
        anchors.fill: parent
        active: screen.component.recording === null
        sourceComponent: Item {
            Spinner {
                anchors.centerIn: parent
                size: 48
                color: Theme.inkOnStage
                running: screen.component.busy
                Accessible.name: Texts.recLoading
            }
            IconButton {
                anchors { top: parent.top; right: parent.right; topMargin: Theme.gapTiny; rightMargin: Theme.gapSmall }
                text: Texts.DVExitClass
                skin: "viewSessnEndBtn"
                onStage: true
                onClicked: screen.component.exitPressed()
            }
        }
    }
    RecNotificator {
        anchors.fill: parent
        manager: screen.component.notice
    }
    MsgStripView {
        anchors.fill: parent
        strip: screen.component.strip
    }
}
