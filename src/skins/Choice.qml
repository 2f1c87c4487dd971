import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// One of several answers: the others of the same parent let go when it is taken.
T.RadioButton {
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
        radius: 12
        color: !control.enabled ? Theme.surfaceSunken : control.down ? Theme.accentSoft : Theme.surface
        border.width: 2
        border.color: !control.enabled ? Theme.line : control.checked ? Theme.accent : Theme.lineStrong

        Rectangle {
            anchors.centerIn: parent
            width: 12
            height: 12
            radius: 6
            visible: control.checked
            color: control.enabled ? Theme.accent : Theme.inkFaint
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
