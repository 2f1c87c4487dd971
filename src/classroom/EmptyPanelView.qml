import QtQuick
import Classroom.LiveClass
import Classroom.Skins

Item {
    id: view

    required property EmptyPanel window

    Column {
        anchors.centerIn: parent
        width: parent.width - 2 * Theme.gap
        spacing: Theme.gapSmall

        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: view.window.icon
            size: 40
            color: Theme.lineStrong
        }
        PlainText {
            width: parent.width
            text: view.window.text
            color: Theme.inkSoft
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
