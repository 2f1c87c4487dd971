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
        anchors { left: parent.left; leftMargin: Theme.gapLarge; verticalCenter: parent.verticalCenter }
    }
}
