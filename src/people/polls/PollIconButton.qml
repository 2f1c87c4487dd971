import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A picture with its label: another picture while it is chosen.
T.AbstractButton {
    id: control

    property string objClassUp
    property string objClassDown: objClassUp // also while chosen
    readonly property bool isLit: down || checked

    implicitWidth: Math.max(Theme.touch, row.implicitWidth + 28)
    implicitHeight: Theme.touch
    font: Theme.label
    focusPolicy: Qt.StrongFocus
    opacity: enabled ? 1 : 0.5

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: Theme.gapSmall

            Icon {
                name: control.isLit ? control.objClassDown : control.objClassUp
                color: control.isLit ? Theme.accent : Theme.inkSoft
                anchors.verticalCenter: parent.verticalCenter
            }
            PlainText {
                Accessible.ignored: true
                text: control.text
                font: control.font
                color: control.isLit ? Theme.accent : Theme.inkSoft
                anchors.verticalCenter: parent.verticalCenter
            }
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: control.checked ? Theme.surface : "transparent"
        border.width: control.checked ? 1 : 0
        border.color: Theme.line

        FocusRing {
            control: control
            gap: 0
        }
    }
}
