import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// Something is under way.
T.BusyIndicator {
    id: control

    property int size: 32
    property color color: Theme.accent

    implicitWidth: size
    implicitHeight: size

    contentItem: Item {
        id: wheel
        visible: control.running

        Repeater {
            model: 8
            Rectangle {
                required property int index
                readonly property real angle: index * Math.PI / 4
                // An odd size would come out square.
                width: 2 * Math.round(wheel.width / 11)
                height: width
                radius: width / 2
                color: control.color
                opacity: 0.15 + 0.85 * index / 7
                x: wheel.width / 2 * (1 + 0.8 * Math.sin(angle)) - width / 2
                y: wheel.height / 2 * (1 - 0.8 * Math.cos(angle)) - height / 2
            }
        }
        RotationAnimation on rotation {
            from: 0
            to: 360
            duration: 1000
            loops: Animation.Infinite
            running: control.running && control.visible && Theme.animated
        }
    }
}
