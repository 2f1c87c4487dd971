import QtQuick
import Classroom.Skins

// Skins below each other, their states side by side.
Column {
    id: sheet

    property var skins: []
    property bool onStage: false

    component Words: PlainText {
        width: 96
        font: Theme.small
        color: sheet.onStage ? Theme.inkOnStage : Theme.ink
    }

    Row {
        Item { width: 210; height: 1 }
        Repeater {
            model: ["up", "over", "down", "disabled", "selected", "over", "down", "disabled"]
            Words { text: modelData; horizontalAlignment: Text.AlignHCenter }
        }
    }
    Repeater {
        model: sheet.skins

        Row {
            id: row
            required property string modelData

            Words {
                width: 210
                anchors.verticalCenter: parent.verticalCenter
                text: row.modelData
            }
            Repeater {
                model: 8
                Loader {
                    required property int index
                    readonly property string skin: row.modelData
                    readonly property var look: SkinTable.look(skin, index)
                    width: 96
                    height: 48
                    sourceComponent: look.pictures.length > 0 ? picture : face
                }
            }
        }
    }

    Component {
        id: picture
        IconButton {
            skin: parent.skin
            look: parent.look
            onStage: sheet.onStage
        }
    }
    Component {
        id: face
        Item {
            LayeredFace {
                anchors { fill: parent; margins: 2 }
                skin: parent.parent.skin
                skinState: parent.parent.index
                opacity: parent.parent.look.opacity
                cornerRadius: Theme.radius
                mirrored: Theme.rightToLeft
            }
            Rectangle { // the colour of the pen
                anchors.centerIn: parent
                visible: parent.parent.skin === "ColorPeletteSkin"
                width: 26
                height: 26
                radius: 13
                color: Theme.danger
                opacity: parent.parent.look.opacity
            }
            Spinner {
                anchors.centerIn: parent
                visible: parent.parent.look.busy
                size: 24
            }
        }
    }
}
