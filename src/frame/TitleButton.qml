import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A small picture to press in the title bar of a window. Fingers need more room than the bar has: touches count
// a little above and below it too.
T.AbstractButton {
    id: control

    property string picture
    property color ink: Theme.inkSoft
    property real barHeight: 40

    implicitWidth: Theme.touch
    implicitHeight: barHeight - 2
    opacity: enabled ? 1 : 0.5
    focusPolicy: Qt.TabFocus
    Accessible.name: text
    containmentMask: QtObject {
        function contains(point: point): bool {
            const beyond = Math.max(0, Theme.touch - control.height)
            return point.x >= 0 && point.x < control.width && point.y >= -beyond && point.y < control.height + beyond
        }
    }

    contentItem: Icon {
        name: control.picture
        size: Math.min(control.height - 2, 24)
        color: control.ink
        width: control.availableWidth
        height: control.availableHeight
    }
    background: Rectangle {
        radius: Theme.radiusSmall
        color: control.down ? Theme.line : "transparent"

        FocusRing {
            control: control
            gap: -1
        }
    }
}
