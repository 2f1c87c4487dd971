import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// How far something has come.
T.ProgressBar {
    id: control

    implicitWidth: 200
    implicitHeight: 6

    background: Rectangle {
        radius: 3
        color: Theme.line
    }
    contentItem: Item {
        Rectangle {
            width: control.visualPosition * parent.width
            height: parent.height
            x: control.mirrored ? parent.width - width : 0
            radius: 3
            color: Theme.accent
        }
    }
}
