import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// Switches something on and off at once.
T.Switch {
    id: control

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(Theme.touch, implicitContentHeight)
    font: Theme.body
    spacing: 12
    focusPolicy: Qt.StrongFocus

    indicator: Rectangle {
        width: 48
        height: 28
        x: control.mirrored ? control.width - width - control.rightPadding : control.leftPadding
        y: (control.height - height) / 2
        radius: height / 2
        color: !control.enabled ? Theme.line : control.checked ? Theme.accent : Theme.lineStrong
        Behavior on color { ColorAnimation { duration: Theme.quick } }

        Rectangle {
            width: 22
            height: 22
            radius: 11
            x: 3 + control.visualPosition * (parent.width - width - 6)
            y: 3
            color: control.down ? Theme.accentSoft : Theme.surface
            Behavior on x { NumberAnimation { duration: Theme.quick } }
        }
        FocusRing { control: control }
    }

    contentItem: PlainText {
        Accessible.ignored: true
        leftPadding: control.mirrored ? 0 : control.indicator.width + control.spacing
        rightPadding: control.mirrored ? control.indicator.width + control.spacing : 0
        text: control.text
        font: control.font
        color: control.enabled ? Theme.ink : Theme.inkFaint
        wrapMode: Text.Wrap
        verticalAlignment: Text.AlignVCenter
    }
}
