import QtQuick
import Classroom.Skins

// What a skin shows in the state of its control.
Item {
    id: picture

    required property var look
    property int size: Theme.iconSize
    property color color: Theme.accent // of the wheel

    implicitWidth: size
    implicitHeight: size
    opacity: look.opacity

    Picture {
        anchors.fill: parent
        name: picture.look.pictures[0] ?? ""
        mirrored: picture.look.turns && Theme.rightToLeft
    }
    Picture {
        anchors.fill: parent
        name: picture.look.pictures[1] ?? ""
    }
    Loader {
        anchors.centerIn: parent
        active: picture.look.busy
        sourceComponent: Spinner {
            size: picture.size + 16 // around the picture
            color: picture.color
        }
    }
}
