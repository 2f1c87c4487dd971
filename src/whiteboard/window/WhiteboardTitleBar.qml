import QtQuick
import QtQuick.Layouts
import Classroom.Frame
import Classroom.Shell
import Classroom.Skins
import Classroom.Whiteboard

// The title bar of the whiteboard: its tab, the tabs, undo and redo.
RowLayout {
    id: bar

    required property WhiteboardWindow window
    readonly property WhiteboardTitle title: window.title
    readonly property color line: "#D4D4D4"

    spacing: 0

    // On a small upright tablet the bar has room for its buttons alone.
    readonly property bool isNarrow: width < 6 * Theme.touch + 46
    component SlimButton: TitleButton { implicitWidth: Math.min(Theme.touch, bar.width / 5) }
    component Separator: Rectangle {
        visible: !bar.isNarrow
        implicitWidth: 1
        implicitHeight: bar.height / 2
        color: bar.line
        Layout.margins: 4
    }

    Icon {
        visible: !bar.isNarrow
        name: bar.title.contentIcon
        size: 20
        color: Theme.inkSoft
        Layout.rightMargin: 8
    }
    PlainText {
        visible: !bar.isNarrow
        text: bar.title.titleText
        font { family: Theme.family; pixelSize: 15; weight: Font.Bold }
        color: Theme.inkSoft
        verticalAlignment: Text.AlignVCenter
        Layout.fillWidth: true
        Layout.preferredWidth: 250 // the buttons stay where they are from tab to tab
        Layout.maximumWidth: 250
    }
    SlimButton {
        icon.name: "cancel_presentation"
        text: Texts.tabDeleteLabel
        enabled: bar.title.HasWritingControl && bar.title.isDeleteEnabled
        onClicked: bar.title.clickDelete()
    }
    Separator {}
    SlimButton {
        icon.name: "add"
        text: Texts.tabAddLabel
        enabled: bar.title.HasWritingControl
        onClicked: bar.title.clickAdd()
    }
    SlimButton {
        id: tabList
        text: Texts.tabListLabel
        enabled: bar.title.isTabListEnabled
        onClicked: bar.title.clickTabList(mapToItem(null, width / 2, 0).x)

        contentItem: Item {
            opacity: tabList.isOff ? 0.4 : 1 // as the pictures beside it

            Rectangle {
                anchors.centerIn: parent
                width: Math.max(height, count.implicitWidth + 10)
                height: 22
                radius: 4
                color: bar.title.isTabButtonSelected ? Theme.accent : Theme.surface
                border { width: 2; color: bar.title.isTabButtonSelected ? Theme.accent : Theme.inkSoft }

                PlainText {
                    id: count
                    anchors.centerIn: parent
                    text: bar.title.txtTablistNum
                    font { family: Theme.family; pixelSize: 12; weight: Font.Bold }
                    color: bar.title.isTabButtonSelected ? Theme.inkOnAccent : Theme.inkSoft
                }
            }
        }
    }
    Item { Layout.fillWidth: true }
    SlimButton {
        icon.name: "undo"
        isStep: true
        text: Texts.undoLabel
        enabled: bar.title.isUndoButtonSelected
        onClicked: bar.title.clickUndo()
    }
    SlimButton {
        icon.name: "redo"
        isStep: true
        text: Texts.redoLabel
        enabled: bar.title.isRedoButtonSelected
        onClicked: bar.title.clickRedo()
    }
    Separator {}
}
