import QtQuick
import QtQuick.Templates as T
import Classroom.Shell
import Classroom.Skins
import Classroom.Whiteboard

// The tools beside the board, with the colour and the width of the pen below them.
Item {
    id: bar

    required property WhiteboardWindow window
    readonly property ToolContainer tools: window.tools
    readonly property bool usable: tools.enabled // who may not draw needs no tools

    // The bar stands at the left of the board in every language, and opens towards it.
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    implicitWidth: Theme.touch + 2 * Theme.gapTiny
    implicitHeight: column.height + 2 * Theme.gapSmall

    Rectangle { // as long as its tools, whatever room there is
        width: bar.width
        height: bar.implicitHeight
        radius: Theme.radius
        color: Theme.stage

        MouseArea { anchors.fill: parent } // what is between the tools is not the board
    }

    component ToolButton: IconButton {
        required property string tool
        onStage: true
        checked: bar.tools.tool === tool
        onClicked: bar.window.pickTool(tool, text)
    }

    Column {
        id: column
        anchors { horizontalCenter: parent.horizontalCenter; top: parent.top; topMargin: Theme.gapSmall }
        spacing: Theme.gapTiny

        ToolButton { tool: "select"; skin: "WBSelectComponentSkin"; text: Texts.toolSelect }
        ToolButton { tool: "pointer"; skin: "WBPointerSkin"; text: Texts.toolPointer }
        ToolButton { tool: "freehand"; skin: "WBFreehandSkin"; text: Texts.toolPen }
        ToolButton { tool: "del"; skin: "WBDelSelectedComponentSkin"; text: Texts.toolDelete }
        ToolButton { tool: "handstop"; skin: "WBHandStopSkin"; text: Texts.toolHand }

        Rectangle {
            width: Theme.touch
            height: 1
            color: Theme.stageLine
        }

        IconButton {
            id: colour
            onStage: true
            text: Texts.toolColour
            enabled: bar.tools.isPen
            skin: "ColorPeletteSkin"
            opacity: look.opacity
            onClicked: bar.tools.openPalette()

            Rectangle {
                anchors.centerIn: parent
                width: 26
                height: 26
                radius: 13
                color: bar.tools.color
                border { width: 2; color: Theme.inkOnStage }
            }
        }

        Item { // slide a finger up and down on it
            id: width_
            width: Theme.touch
            height: Theme.touch
            opacity: bar.tools.isPen ? 1 : 0.5

            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 32
                height: 32
                radius: 16
                color: Theme.surface

                Rectangle {
                    anchors.centerIn: parent
                    width: bar.tools.tipSize
                    height: width
                    radius: width / 2
                    color: bar.tools.color
                }
            }
            PlainText {
                anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom }
                text: bar.tools.lineSize
                font { family: Theme.family; pixelSize: 12; weight: Font.Medium }
                color: Theme.inkOnStageSoft
            }
            MouseArea {
                anchors.fill: parent
                enabled: bar.tools.isPen
                preventStealing: true
                Accessible.name: Texts.toolWidth
                Accessible.role: Accessible.Slider
                onPressed: mouse => bar.tools.pressWidth(mouse.y)
                onPositionChanged: mouse => bar.tools.dragWidth(mouse.y)
                onReleased: bar.tools.releaseWidth()
                onCanceled: bar.tools.releaseWidth()
            }
        }
    }

    CallOutBox {
        visible: bar.tools.paletteOpen
        onClosed: bar.tools.closePopUps()
        x: bar.width + 12
        y: column.y + colour.y + colour.height / 2 - height / 2
        edge: Qt.LeftEdge
        skin: "ColorPalleteStyle"

        contentItem: Grid {
            columns: 3
            spacing: Theme.gapTiny

            Repeater {
                model: bar.tools.palette
                T.AbstractButton {
                    id: swatch
                    required property int index
                    required property color modelData
                    width: Theme.touch
                    height: Theme.touch
                    text: Texts.penColours.split(",")[index]
                    onClicked: bar.tools.pickColor(index)

                    Rectangle {
                        anchors.centerIn: parent
                        width: 34
                        height: 34
                        radius: 17
                        color: swatch.modelData
                        border { width: 1; color: Theme.line }
                    }
                    Rectangle {
                        anchors.centerIn: parent
                        width: 44
                        height: 44
                        radius: 22
                        color: "transparent"
                        border { width: 2; color: Theme.accent }
                        visible: Qt.colorEqual(swatch.modelData, bar.tools.color)
                    }
                }
            }
        }
    }

    CallOutBox { // the width: a marker on its way from thin to thick
        parent: width_
        closePolicy: T.Popup.CloseOnPressOutsideParent // there the finger slides
        visible: bar.tools.widthShown
        onClosed: bar.tools.closePopUps()
        x: width_.width + (bar.width - width_.width) / 2 + 12
        y: (parent.height - height) / 2
        edge: Qt.LeftEdge
        skin: "ColorPalleteStyle"
        padding: Theme.gapSmall

        contentItem: T.Slider {
            id: slider
            implicitWidth: 84
            implicitHeight: 216
            orientation: Qt.Vertical
            from: bar.tools.thinnest
            to: bar.tools.thickest
            stepSize: 1
            snapMode: T.Slider.SnapAlways
            value: bar.tools.lineSize
            Accessible.name: Texts.toolWidth
            onMoved: bar.tools.setWidth(value)

            background: Item {
                Repeater { // the track, as thick as the line there
                    model: 15
                    Rectangle {
                        required property int index
                        readonly property real part: index / 14
                        x: 24 - width / 2
                        y: 18 + part * (slider.height - 36) - height / 2
                        width: 14 - 11 * part
                        height: (slider.height - 36) / 14 + 1
                        color: Theme.line
                    }
                }
            }
            handle: Rectangle {
                x: 24 - width / 2
                y: slider.visualPosition * (slider.height - height)
                width: 36
                height: 36
                radius: 18
                color: Theme.surface
                border { width: 2; color: slider.pressed || slider.visualFocus ? Theme.accentPressed : Theme.accent }

                Rectangle {
                    anchors.centerIn: parent
                    width: bar.tools.lineSize
                    height: width
                    radius: width / 2
                    color: bar.tools.color
                }
                PlainText {
                    anchors { left: parent.right; leftMargin: Theme.gapSmall; verticalCenter: parent.verticalCenter }
                    text: bar.tools.lineSize
                    font: Theme.heading
                }
            }
        }
    }
}
