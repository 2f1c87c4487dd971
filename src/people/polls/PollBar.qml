import QtQuick
import Classroom.Skins

// The buttons at the foot of a poll's window.
Item {
    default property alias buttons: row.data

    width: parent.width
    height: 76
    anchors.bottom: parent.bottom

    Rectangle {
        x: Theme.gapLarge
        width: parent.width - 2 * x
        height: 1
        color: Theme.line
    }
    Row {
        id: row
        spacing: 12
        layoutDirection: Qt.RightToLeft // the main one comes first, and stands at the end
        anchors { right: parent.right; rightMargin: Theme.gapLarge; verticalCenter: parent.verticalCenter }
    }
}
