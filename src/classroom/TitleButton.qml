import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A small picture to press in the title bar of a window. Its touch area reaches beyond the bar's own height.
T.AbstractButton {
    id: control

    property string picture
    property color ink: Theme.inkSoft

    implicitWidth: implicitHeight
    implicitHeight: 21
    opacity: enabled ? 1 : 0.5
    focusPolicy: Qt.TabFocus
    Accessible.name: text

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
