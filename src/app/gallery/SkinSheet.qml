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
        leftPadding: 210
        Repeater {
            model: ["up", "over", "down", "disabled", "selected", "over", "down", "disabled"]
            Words { text: modelData }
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
                IconButton {
                    required property int index
                    width: 96
                    skin: row.modelData
                    look: SkinTable.look(skin, index)
                    onStage: sheet.onStage
                }
            }
        }
    }
}
