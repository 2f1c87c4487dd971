import QtQuick
import QtQuick.Templates as T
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
        radius: Theme.radius
        color: "#E7E9EE"
        border.width: 1
        border.color: "#C3C5CB"

        Column {
            anchors.centerIn: parent
            width: parent.width - 100
            spacing: 20

            Row {
                width: parent.width
                spacing: 15

                Picture {
                    id: sign
                    width: 56
                    height: 56
                    anchors.verticalCenter: parent.verticalCenter
                    name: view.strip.icon
                }
                // Both texts may come with the class, as long as its presenter likes.
                Flickable {
                    width: parent.width - sign.width - parent.spacing
                    height: Math.min(words.height, sheet.height - 2 * Theme.gapLarge - 20 - tryButton.height)
                    contentWidth: width
                    contentHeight: words.height
                    clip: true
                    boundsBehavior: Flickable.StopAtBounds
                    anchors.verticalCenter: parent.verticalCenter
                    T.ScrollBar.vertical: ScrollMark {}

                    Column {
                        id: words
                        anchors { left: parent.left; right: parent.right; rightMargin: Theme.gap }
                        spacing: 10

                        PlainText {
                            width: parent.width
                            text: view.strip.text
                            font: Theme.title
                            wrapMode: Text.Wrap
                        }
                        PlainText {
                            width: parent.width
                            text: view.strip.description
                            color: Theme.inkSoft
                            wrapMode: Text.Wrap
                        }
                    }
                }
            }
            PrimaryButton {
                id: tryButton
                text: Texts.tryLabel
                enabled: view.strip.tryEnabled
                anchors.horizontalCenter: parent.horizontalCenter
                onClicked: view.strip.tryPressed()
            }
        }
    }
}
