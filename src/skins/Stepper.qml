import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A number between two buttons. Answer `valueModified`: it comes from the user only.
T.SpinBox {
    id: control

    implicitWidth: 2 * Theme.touch + 48
    implicitHeight: Theme.touch
    leftPadding: Theme.touch
    rightPadding: Theme.touch
    font: Theme.body
    focusPolicy: Qt.StrongFocus

    component Sign: Rectangle {
        id: sign
        property string name
        required property bool pressed
        required property bool possible
        width: Theme.touch
        height: control.height
        radius: Theme.radius
        color: pressed ? Theme.accentSoft : "transparent"
        Icon {
            anchors.centerIn: parent
            name: sign.name
            color: sign.possible ? Theme.accent : Theme.inkFaint
        }
    }

    contentItem: PlainText {
        text: control.displayText
        font: control.font
        color: control.enabled ? Theme.ink : Theme.inkFaint
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
    down.indicator: Sign {
        x: control.mirrored ? control.width - width : 0
        name: "remove"
        pressed: control.down.pressed
        possible: control.enabled && control.value > control.from
    }
    up.indicator: Sign {
        x: control.mirrored ? 0 : control.width - width
        name: "add"
        pressed: control.up.pressed
        possible: control.enabled && control.value < control.to
    }
    background: Rectangle {
        radius: Theme.radius
        color: control.enabled ? Theme.surface : Theme.surfaceSunken
        border.width: 1
        border.color: control.enabled ? Theme.lineStrong : Theme.line

        FocusRing { control: control }
    }
}
