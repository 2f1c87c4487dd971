import QtQuick
import QtQuick.Layouts
import Classroom.Skins
import Classroom.Shell
import Classroom.Notices

Item {
    id: view

    required property MsgStrip strip
    readonly property rect box: strip.box(Qt.size(width, height))

    Rectangle {
        x: view.box.x
        y: view.box.y
        width: view.box.width
        height: view.box.height
        radius: Theme.radius
        color: "#E7E9EE"
        border.width: 1
        border.color: "#C3C5CB"

        ColumnLayout {
            anchors.centerIn: parent
            width: parent.width - 100
            spacing: 20

            RowLayout {
                spacing: 15
                Layout.alignment: Qt.AlignHCenter

                Picture {
                    Layout.preferredWidth: 56
                    Layout.preferredHeight: 56
                    name: view.strip.icon
                }
                ColumnLayout {
                    spacing: 10
                    PlainText {
                        text: view.strip.text
                        font: Theme.title
                        wrapMode: Text.Wrap
                        Layout.fillWidth: true
                    }
                    PlainText {
                        text: view.strip.description
                        color: Theme.inkSoft
                        wrapMode: Text.Wrap
                        Layout.fillWidth: true
                    }
                }
            }
            PrimaryButton {
                text: Texts.tryLabel
                enabled: view.strip.tryEnabled
                Layout.alignment: Qt.AlignHCenter
                onClicked: view.strip.tryPressed()
            }
        }
    }
}
