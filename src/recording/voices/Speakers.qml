import QtQuick
import Classroom.Recording.Voices
import Classroom.Shell
import Classroom.Skins

// Who is on in a past class. A tap makes somebody large, with the others beside him.
Rectangle {
    id: view

    required property RecAVContainer container

    color: Theme.stageDeep
    onWidthChanged: container.userResizeContainer(width, height)
    onHeightChanged: container.userResizeContainer(width, height)

    Repeater {
        model: view.container.cameras

        SpeakerTile {
            required property StreamTile modelData
            tile: modelData
            onClicked: view.container.clickOperation(modelData.name)
        }
    }
    Column { // of these there is nothing else to see
        anchors.centerIn: parent
        width: parent.width - 2 * Theme.gap
        spacing: Theme.gapSmall
        visible: view.container.cameras.length === 0 && view.container.voices.length > 0

        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "mic"
            size: 40
            color: Theme.inkOnStageSoft
        }
        PlainText {
            width: parent.width
            text: view.container.voices.filter(name => name !== "").join(", ")
            font: Theme.label
            color: Theme.inkOnStage
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
            maximumLineCount: 3
            elide: Text.ElideRight
        }
    }
    IconButton {
        anchors { top: parent.top; left: parent.left; margins: Theme.gapSmall }
        LayoutMirroring.enabled: false // the others stand at the right in every language
        text: Texts.restore
        icon.name: "fullscreen_exit"
        onStage: true
        visible: view.container.isMaxState

        Rectangle { // the picture beneath may be bright
            z: -1
            anchors.fill: parent
            radius: width / 2
            color: Theme.veil
        }
        onClicked: view.container.createRestoredView()
    }
}
