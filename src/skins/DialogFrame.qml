import QtQuick
import QtQuick.Layouts
import Classroom.Skins

// A box in the middle of its parent that takes all input while it is shown. Its children stand under the
// title, `actions` in a row at the end.
Scrim {
    id: dialog

    property string title
    property int boxWidth: 420
    property string closeText: "Close"
    property bool closable: false // a cross, and a press beside the box, ask to close
    default property alias content: body.data
    property alias actions: buttons.data
    signal closeRequested

    z: 100
    onPressedBeside: if (closable) closeRequested()
    Keys.onEscapePressed: if (closable) closeRequested()

    FreeArea { id: free }
    MouseArea { anchors.fill: box } // a press on the box is no press beside it

    Card {
        id: box
        anchors.centerIn: free
        raised: true
        width: Math.min(dialog.boxWidth, dialog.width - 2 * Theme.gap)
        height: Math.min(implicitHeight, free.height - 2 * Theme.gap)

        contentItem: ColumnLayout {
            spacing: Theme.gap

            RowLayout {
                visible: dialog.title !== "" || dialog.closable
                PlainText {
                    text: dialog.title
                    font: Theme.title
                    wrapMode: Text.Wrap
                    Layout.fillWidth: true
                }
                IconButton {
                    visible: dialog.closable
                    skin: "CancelButtonSkin"
                    text: dialog.closeText
                    Layout.margins: -12
                    onClicked: dialog.closeRequested()
                }
            }
            ColumnLayout {
                id: body
                spacing: Theme.gap
            }
            RowLayout {
                id: buttons
                visible: children.length > 0
                spacing: 12
                Layout.alignment: Qt.AlignRight
                Layout.topMargin: Theme.gapSmall
            }
        }
    }
}
