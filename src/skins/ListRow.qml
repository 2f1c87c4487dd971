import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.Skins

// A row of a list: `leading` (an avatar, an icon), title and detail, then its children at the end (buttons,
// marks). `highlighted` is the chosen one.
T.ItemDelegate {
    id: row

    property string detail
    property Component leading
    property bool divided: true
    default property alias trailing: end.data

    implicitWidth: 320
    implicitHeight: detail !== "" ? 64 : 56
    leftPadding: Theme.gap
    rightPadding: Theme.gap
    font: Theme.body
    focusPolicy: Qt.StrongFocus

    contentItem: RowLayout {
        spacing: 12

        Loader {
            sourceComponent: row.leading
            visible: row.leading !== null
        }
        Icon {
            name: row.icon.name
            visible: name !== ""
            color: row.highlighted ? Theme.accent : Theme.inkSoft
        }
        ColumnLayout {
            spacing: 2
            ForeignText {
                Accessible.ignored: true
                words: row.text
                maximumLineCount: 1
                font: row.font
                color: !row.enabled ? Theme.inkFaint : row.highlighted ? Theme.accent : Theme.ink
                Layout.fillWidth: true
            }
            PlainText {
                text: row.detail
                visible: text !== ""
                font: Theme.small
                color: row.enabled ? Theme.inkSoft : Theme.inkFaint
                Layout.fillWidth: true
            }
        }
        RowLayout {
            id: end
            spacing: Theme.gapTiny
            visible: children.length > 0
        }
    }

    background: Item {
        Rectangle {
            anchors { fill: parent; margins: 4 }
            radius: Theme.radius
            color: row.highlighted ? Theme.accentSoft : row.down ? Theme.surfaceSunken : "transparent"

            FocusRing {
                control: row
                gap: 0
            }
        }
        Rectangle {
            visible: row.divided
            width: parent.width - 2 * Theme.gap
            x: Theme.gap
            height: 1
            anchors.bottom: parent.bottom
            color: Theme.line
        }
    }
}
