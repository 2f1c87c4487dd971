import QtQuick
import Classroom.Skins

// A small picture to press in the title bar of a window. Fingers need more room than the bar has: touches count
// a little above and below it too.
IconButton {
    id: control

    property real barHeight: 40

    implicitHeight: barHeight - 2
    focusPolicy: Qt.TabFocus
    containmentMask: QtObject {
        function contains(point: point): bool {
            const beyond = Math.max(0, Theme.touch - control.height)
            return point.x >= 0 && point.x < control.width && point.y >= -beyond && point.y < control.height + beyond
        }
    }
}
