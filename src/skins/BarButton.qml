import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// One of the buttons of a bar, which share their borders. The first and the last one are round at their ends.
T.AbstractButton {
    id: control

    property bool isFirst: false
    property bool isLast: false
    readonly property string skin: isFirst ? "FirstBtnBarSkin" : isLast ? "LastBtnSkin" : "MiddleBtnBarSkin"
    readonly property int skinState: SkinTable.stateOf(enabled, down, checked)
    property color ink: down ? Theme.ink : checked ? Theme.accentPressed : Theme.inkSoft

    implicitWidth: Math.max(120, row.implicitWidth + 40)
    implicitHeight: Theme.touch
    font: Theme.label
    opacity: SkinTable.look(skin, skinState).opacity
    focusPolicy: Qt.StrongFocus

    contentItem: Item {
        Row {
            id: row
            anchors.centerIn: parent
            spacing: Theme.gapSmall

            Icon {
                name: control.icon.name
                visible: name !== ""
                color: control.ink
                anchors.verticalCenter: parent.verticalCenter
            }
            PlainText {
                Accessible.ignored: true
                text: control.text
                font: control.font
                color: control.ink
                anchors.verticalCenter: parent.verticalCenter
            }
        }
    }
    background: Item {
        LayeredFace {
            anchors { fill: parent; margins: -1 }
            skin: control.skin
            skinState: control.skinState
            chromeColor: Theme.faceChrome
            cornerRadius: Theme.radius
            mirrored: Theme.rightToLeft
        }
        FocusRing {
            control: control
            gap: 0
        }
    }
}
