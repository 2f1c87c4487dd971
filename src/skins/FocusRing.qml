import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// Shows which control the keyboard works on.
Rectangle {
    required property T.Control control
    property int gap: 3

    anchors.fill: parent
    anchors.margins: -gap
    radius: (parent.radius ?? 0) + gap
    color: "transparent"
    border.width: 2
    border.color: Theme.accent
    visible: control.visualFocus
}
