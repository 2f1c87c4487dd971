import QtQuick
import Classroom.Skins
import Classroom.Shell
import Classroom.Notices

Item {
    id: view

    required property MsgStrip strip
    readonly property rect box: strip.box(Qt.size(width, height))

    Rectangle {
        id: sheet
        x: view.box.x
        y: view.box.y
        width: view.box.width
        height: view.box.height
        color: Theme.surface
        border.width: 1
        border.color: "#B4B7C0"

        Picture {
            anchors {
                left: parent.left
                leftMargin: 0.167 * parent.height
                verticalCenter: parent.verticalCenter
            }
            width: 32
            height: 32
            name: view.strip.icon
        }
        PlainText {
            anchors {
                left: parent.left
                right: parent.right
                bottom: divider.top
                leftMargin: 64
                rightMargin: 30
                bottomMargin: 12
            }
            text: view.strip.text
            font: Theme.heading
        }
        Rectangle {
            id: divider
            anchors { left: parent.left; right: parent.right; leftMargin: 64; rightMargin: 30 }
            y: parent.height / 2 - 6
            height: 1
            color: "#B4B7C0"
        }
        Row {
            anchors { left: parent.left; leftMargin: 64 }
            y: parent.height / 2
            height: Theme.touch
            spacing: 6

            PlainText {
                anchors.verticalCenter: parent.verticalCenter
                text: Texts.classMsg1
                color: Theme.inkSoft
            }
            QuietButton {
                text: Texts.refresh
                icon.name: "refresh"
                onClicked: view.strip.refreshPressed()
            }
        }
    }
}
