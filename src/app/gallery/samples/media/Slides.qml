import QtQuick
import Classroom.MediaDisplay
import Classroom.Skins

// Halfway into view from above and from below.
Rectangle {
    color: Theme.window

    component Panel: Rectangle {
        id: panel
        default property alias content: inside.data
        width: 300
        height: 200
        clip: true
        border.color: Theme.line

        Rectangle {
            id: inside
            width: parent.width
            height: parent.height
            color: Theme.accentSoft
            PlainText { anchors.centerIn: parent; text: "What slides" }
        }
    }
    Row {
        anchors.centerIn: parent
        spacing: Theme.gapLarge

        Panel { id: left }
        Panel { id: right }
    }
    MoveDownClass { id: down; panel: left }
    MoveUpClass { id: up; panel: right }
    Component.onCompleted: {
        left.children[0].y = (down.from + down.to) / 2;
        right.children[0].y = (up.from + up.to) / 2;
    }
}
