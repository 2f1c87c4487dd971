import QtQuick
import QtQuick.Layouts
import Classroom.LiveClass
import Classroom.Shell
import Classroom.Skins

// A window of the class: title bar, content, outline. Children stand in the content, `topBar` at the end of the
// title bar before its own buttons.
Item {
    id: frame

    required property LiteWindowBox box
    default property alias content: area.data
    property alias topBar: extra.data
    property color topBarColor: "#E8E9EE"
    property color borderColor: "#D4D4D4"
    property color titleColor: Theme.inkSoft

    readonly property real buttonSize: box.topBarHeight - 2

    x: box.rectangle.x
    y: box.rectangle.y
    z: box.order
    width: box.rectangle.width
    height: box.rectangle.height
    opacity: box.opacity
    visible: box.shown

    Shadow { visible: frame.box.allowShadow }

    Rectangle {
        id: bar
        width: parent.width
        height: frame.box.topBarHeight
        radius: 2
        color: frame.topBarColor

        Rectangle {
            width: parent.width
            height: 1
            anchors.bottom: parent.bottom
            color: frame.borderColor
        }

        MouseArea {
            anchors.fill: parent
            preventStealing: true
            onPressed: mouse => { const at = mapToItem(frame.parent, mouse.x, mouse.y); frame.box.pressTitle(at.x, at.y) }
            onPositionChanged: mouse => { const at = mapToItem(frame.parent, mouse.x, mouse.y); frame.box.dragTitle(at.x, at.y) }
            onReleased: frame.box.releaseTitle()
            onCanceled: frame.box.releaseTitle()
        }

        RowLayout {
            anchors { fill: parent; leftMargin: 10; rightMargin: 4 }
            spacing: 2

            Icon {
                visible: frame.box.tabListVisible
                name: frame.box.contentIcon
                size: Math.min(20, frame.buttonSize)
                color: frame.titleColor
                Layout.rightMargin: 6
            }
            PlainText {
                id: title
                text: frame.box.titleText
                font { family: Theme.family; pixelSize: Math.min(15, frame.buttonSize - 2); weight: Font.Bold }
                color: frame.titleColor
                verticalAlignment: Text.AlignVCenter
                Layout.fillWidth: true
                Layout.preferredWidth: frame.box.tabListVisible ? 250 : -1 // the buttons stay where they are from tab to tab
                Layout.maximumWidth: frame.box.tabListVisible ? 250 : Number.POSITIVE_INFINITY

                HoverHandler { id: pointer }
            }

            RowLayout { // the tabs of a whiteboard
                visible: frame.box.tabListVisible
                spacing: 2

                TitleButton {
                    picture: "delete"
                    text: Texts.tabDeleteLabel
                    enabled: frame.box.HasWritingControl && frame.box.isDeleteEnabled
                    implicitHeight: frame.buttonSize
                    onClicked: frame.box.clickDelete()
                }
                Rectangle {
                    implicitWidth: 1
                    implicitHeight: frame.buttonSize / 2
                    color: frame.borderColor
                }
                TitleButton {
                    picture: "add"
                    text: Texts.tabAddLabel
                    enabled: frame.box.HasWritingControl
                    implicitHeight: frame.buttonSize
                    onClicked: frame.box.clickAdd()
                }
                TitleButton {
                    id: tabs
                    text: Texts.tabListLabel
                    enabled: frame.box.isTabListEnabled
                    implicitWidth: implicitHeight + 10
                    implicitHeight: frame.buttonSize
                    Layout.leftMargin: 15
                    onClicked: frame.box.clickTabList(mapToItem(frame, width / 2, 0).x)

                    contentItem: Item {
                        Rectangle {
                            anchors.centerIn: parent
                            width: Math.max(height, count.implicitWidth + 10)
                            height: Math.min(22, frame.buttonSize)
                            radius: 4
                            color: frame.box.isTabButtonSelected ? Theme.accent : Theme.surface
                            border { width: 2; color: frame.box.isTabButtonSelected ? Theme.accent : Theme.inkSoft }

                            PlainText {
                                id: count
                                anchors.centerIn: parent
                                text: frame.box.txtTablistNum
                                font { family: Theme.family; pixelSize: 12; weight: Font.Bold }
                                color: frame.box.isTabButtonSelected ? Theme.inkOnAccent : Theme.inkSoft
                            }
                        }
                    }
                }
            }
            Item { Layout.fillWidth: frame.box.tabListVisible }

            RowLayout {
                id: extra
                spacing: 2
            }
            TitleButton {
                visible: frame.box.undoRedoVisible
                picture: "undo"
                text: Texts.undoLabel
                enabled: frame.box.isUndoButtonSelected
                implicitHeight: frame.buttonSize
                onClicked: frame.box.clickUndo()
            }
            TitleButton {
                visible: frame.box.undoRedoVisible
                picture: "redo"
                text: Texts.redoLabel
                enabled: frame.box.isRedoButtonSelected
                implicitHeight: frame.buttonSize
                onClicked: frame.box.clickRedo()
            }
            Rectangle {
                visible: frame.box.tabListVisible
                implicitWidth: 1
                implicitHeight: frame.buttonSize / 2
                color: frame.borderColor
                Layout.margins: 4
            }
            TitleButton {
                visible: frame.box.allowMaximize
                picture: frame.box.maximized ? "fullscreen_exit" : "fullscreen"
                text: frame.box.maximized ? Texts.restore : Texts.maximize
                implicitHeight: frame.buttonSize
                onPressed: frame.box.pressToggle()
                onClicked: frame.box.clickToggle()
            }
        }
    }

    Rectangle {
        id: area
        anchors { fill: parent; topMargin: frame.box.topBarHeight }
        color: Theme.surface
        clip: true
    }
    Spinner {
        anchors.centerIn: area
        size: 40
        visible: frame.box.loaderVisible
        running: visible
    }
    Rectangle { // over everything, so that no content hides the edge
        anchors.fill: parent
        radius: 2
        color: "transparent"
        border { width: 1; color: frame.borderColor }
    }

    Rectangle { // a title that was cut short, in full
        visible: pointer.hovered && title.width < 90 && title.truncated
        x: 8
        y: frame.box.topBarHeight + 4
        z: 1
        width: whole.implicitWidth + 16
        height: whole.implicitHeight + 8
        radius: Theme.radiusSmall
        color: Theme.stage

        PlainText {
            id: whole
            anchors.centerIn: parent
            text: frame.box.titleText
            font: Theme.small
            color: Theme.inkOnStage
        }
    }
}
