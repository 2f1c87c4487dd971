import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A check box.
T.CheckBox {
    id: control

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Math.max(Theme.touch, implicitContentHeight)
    font: Theme.body
    spacing: 12
    focusPolicy: Qt.StrongFocus

    indicator: Rectangle {
        width: 24
        height: 24
        x: control.mirrored ? control.width - width - control.rightPadding : control.leftPadding
        y: (control.height - height) / 2
        radius: Theme.radiusSmall
        color: !control.enabled ? Theme.surfaceSunken
            : control.checked ? (control.down ? Theme.accentPressed : Theme.accent)
            : control.down ? Theme.accentSoft : Theme.surface
        border.width: control.checked ? 0 : 2
        border.color: control.enabled ? Theme.lineStrong : Theme.line

        Icon {
            anchors.centerIn: parent
            name: "check"
            size: 20
            visible: control.checked
            color: control.enabled ? Theme.inkOnAccent : Theme.inkFaint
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
