import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// One file of the library as a tile. Only one that is ready, and not added yet, can be chosen.
T.AbstractButton {
    id: tile

    required property string label
    required property string type
    required property string state_
    required property string picture
    required property bool chosen
    required property bool added
    required property QtObject texts

    readonly property bool ready: state_ === "ready"
    readonly property color tint: !ready ? Theme.inkFaint
        : ({slideshow: "#C4541A", description: Theme.accent, table_chart: Theme.success, picture_as_pdf: Theme.danger,
            movie: "#7A3FB5", audiotrack: "#7A3FB5"})[picture] ?? "#17758B"

    enabled: ready && !added
    text: label
    focusPolicy: Qt.StrongFocus
    Accessible.name: label

    contentItem: Item {
        Column {
            anchors { fill: parent; margins: 10 }
            spacing: Theme.gapSmall

            Rectangle {
                width: parent.width
                height: 64
                radius: Theme.radiusSmall
                color: Qt.rgba(tile.tint.r, tile.tint.g, tile.tint.b, 0.1)

                Icon {
                    anchors.centerIn: parent
                    size: 36
                    name: tile.ready ? tile.picture : tile.state_ === "failed" ? "error_outline" : "hourglass_empty"
                    color: tile.state_ === "failed" ? Theme.danger : tile.tint
                }
                Rectangle {
                    visible: tile.added
                    anchors { right: parent.right; bottom: parent.bottom; margins: 6 }
                    width: 22
                    height: 22
                    radius: 11
                    color: Theme.success
                    Icon { anchors.centerIn: parent; name: "check"; size: 16; color: Theme.inkOnAccent }
                }
            }
            PlainText {
                width: parent.width
                height: 36
                text: tile.label
                font: Theme.small
                color: tile.enabled ? Theme.ink : Theme.inkSoft
                wrapMode: Text.Wrap
                maximumLineCount: 2
                elide: Text.ElideRight
                visible: tile.ready && !tile.added
            }
            PlainText {
                width: parent.width
                text: tile.label
                font: Theme.small
                color: Theme.inkSoft
                visible: !tile.ready || tile.added
            }
            PlainText {
                width: parent.width
                text: tile.added ? tile.texts.fileAdded : tile.state_ === "failed" ? tile.texts.fileFailed : tile.texts.fileProcessing
                font: Theme.small
                color: tile.added ? Theme.success : tile.state_ === "failed" ? Theme.danger : Theme.inkSoft
                visible: !tile.ready || tile.added
                anchors.topMargin: -4
            }
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: tile.chosen ? Theme.accentSoft : tile.down ? Theme.surfaceSunken : Theme.surface
        border { width: tile.chosen ? 2 : 1; color: tile.chosen ? Theme.accent : Theme.line }

        FocusRing { control: tile; gap: 0 }
    }
}
