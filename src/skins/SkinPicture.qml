import QtQuick
import Classroom.Skins

// What a skin shows in the state of its control.
Item {
    id: picture

    required property var look
    property int size: Theme.iconSize

    implicitWidth: size
    implicitHeight: size
    opacity: look.opacity

    Picture {
        anchors.fill: parent
        name: picture.look.pictures[0] ?? ""
    }
    Picture {
        anchors.fill: parent
        name: picture.look.pictures[1] ?? ""
    }
    Loader {
        anchors.centerIn: parent
        active: picture.look.busy
        sourceComponent: Spinner { size: picture.size + 4 }
    }
}
