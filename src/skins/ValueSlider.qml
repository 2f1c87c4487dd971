import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// Answer `moved`: it comes from the user only.
T.Slider {
    id: control

    property bool onStage: false

    implicitWidth: horizontal ? 200 : Theme.touch
    implicitHeight: horizontal ? Theme.touch : 200
    padding: 4
    focusPolicy: Qt.StrongFocus

    background: Rectangle {
        x: control.horizontal ? control.leftPadding : (control.width - width) / 2
        y: control.horizontal ? (control.height - height) / 2 : control.topPadding
        width: control.horizontal ? control.availableWidth : 6
        height: control.horizontal ? 6 : control.availableHeight
        radius: 3
        color: control.onStage ? Theme.stageLine : Theme.line

        Rectangle {
            readonly property real share: control.visualPosition
            x: control.horizontal && control.mirrored ? share * parent.width : 0
            y: control.horizontal ? 0 : share * parent.height
            width: control.horizontal ? (control.mirrored ? 1 - share : share) * parent.width : 6
            height: control.horizontal ? 6 : (1 - share) * parent.height
            radius: 3
            color: !control.enabled ? Theme.inkFaint : control.onStage ? Theme.inkOnStage : Theme.accent
        }
    }

    handle: Rectangle {
        x: control.horizontal ? control.leftPadding + control.visualPosition * (control.availableWidth - width)
            : (control.width - width) / 2
        y: control.horizontal ? (control.height - height) / 2
            : control.topPadding + control.visualPosition * (control.availableHeight - height)
        width: 24
        height: 24
        radius: 12
        color: control.pressed ? Theme.accentSoft : Theme.surface
        border.width: 2
        border.color: !control.enabled ? Theme.inkFaint : Theme.accent

        FocusRing { control: control }
    }
}
