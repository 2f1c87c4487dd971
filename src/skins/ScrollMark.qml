import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// Shows where a long list stands: T.ScrollBar.vertical: ScrollMark {}
T.ScrollBar {
    id: control

    implicitWidth: 10
    implicitHeight: 10
    padding: 3
    minimumSize: 0.08
    visible: size < 1

    contentItem: Rectangle {
        implicitWidth: 4
        implicitHeight: 4
        radius: 2
        color: Theme.lineStrong
        opacity: control.active ? 1 : 0.5
    }
}
