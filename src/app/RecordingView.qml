import QtQuick
import QtQuick.Layouts
import Classroom.Skins

// Recordings are listed, but this client doesn't play them yet.
Rectangle {
    id: screen

    required property var component

    color: Theme.window

    Card {
        anchors.centerIn: parent
        width: Math.min(420, parent.width - 2 * Theme.gap)

        contentItem: ColumnLayout {
            spacing: Theme.gap

            PlainText {
                text: qsTr("Recordings can't be played here yet")
                font: Theme.title
                wrapMode: Text.Wrap
                Layout.fillWidth: true
            }
            PlainText {
                text: qsTr("Please open the recording in your browser.")
                color: Theme.inkSoft
                wrapMode: Text.Wrap
                Layout.fillWidth: true
            }
            PrimaryButton {
                text: qsTr("Back")
                Layout.alignment: Qt.AlignRight
                onClicked: screen.component.leaveRecording()
            }
        }
    }
}
