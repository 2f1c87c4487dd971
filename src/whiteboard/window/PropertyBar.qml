import QtQuick
import Classroom.Shell
import Classroom.Skins
import Classroom.Whiteboard

// Colours and line width of the selected shape, and the style of its text. What a shape doesn't have takes no room.
Rectangle {
    id: bar

    required property PropertyContainer properties

    width: row.width + 2 * Theme.gapTiny
    height: Theme.touch + 2 * Theme.gapTiny
    radius: Theme.radius
    color: Theme.surface

    Shadow { z: -1 }

    component ColourBox: IconButton {
        id: box
        required property color colour
        signal picked(point corner)

        onClicked: picked(mapToItem(null, width, height))

        Rectangle {
            anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: 5 }
            width: 24
            height: 8
            radius: 2
            visible: box.enabled
            color: box.colour
            border { width: 1; color: Qt.rgba(0, 0, 0, 0.3) }
        }
    }
    component ShiftButton: IconButton {
        id: shift
        required property real raise

        PlainText {
            anchors.centerIn: parent
            text: "x"
            font: Theme.heading
            color: shift.checked ? shift.inkLit : shift.ink
            Accessible.ignored: true

            PlainText {
                anchors { left: parent.right; baseline: parent.baseline; baselineOffset: shift.raise }
                LayoutMirroring.enabled: false // formulas run from left to right in every language
                text: "2"
                font: Theme.small
                color: parent.color
                Accessible.ignored: true
            }
        }
    }

    Row {
        id: row
        anchors.centerIn: parent
        spacing: 2

        ColourBox {
            visible: bar.properties.ShowFillColor
            enabled: bar.properties.EnableFillColor
            icon.name: "format_color_fill"
            text: Texts.fillcolor
            colour: bar.properties.fillColor
            onPicked: corner => bar.properties.tapFillColor(corner)
        }
        ColourBox {
            visible: bar.properties.ShowLineColor
            enabled: bar.properties.EnableLineColor
            icon.name: "edit"
            text: Texts.linecolor
            colour: bar.properties.lineColor
            onPicked: corner => bar.properties.tapLineColor(corner)
        }
        Stepper {
            visible: bar.properties.ShowLineSize
            enabled: bar.properties.EnableLineSize
            from: bar.properties.Minimum
            to: bar.properties.Maximum
            value: bar.properties.LineSize
            Accessible.name: Texts.PropLineSize
            onValueModified: bar.properties.changeLineSize(value)
        }
        Row {
            visible: bar.properties.ShowTextStyle
            spacing: 2

            IconButton {
                icon.name: "format_bold"
                text: Texts.PropBoldUnbold
                checked: bar.properties.IsBold
                onClicked: bar.properties.tapBold()
            }
            IconButton {
                icon.name: "format_italic"
                text: Texts.PropItalics
                checked: bar.properties.IsItalic
                onClicked: bar.properties.tapItalic()
            }
            IconButton {
                icon.name: "format_underlined"
                text: Texts.PropUnderline
                checked: bar.properties.IsUnderLine
                onClicked: bar.properties.tapUnderLine()
            }
            ShiftButton {
                raise: -8
                text: Texts.PropSuperScript
                checked: bar.properties.BaseLineShift === 2
                onClicked: bar.properties.tapSuperScript()
            }
            ShiftButton {
                raise: 4
                text: Texts.PropSubScript
                checked: bar.properties.BaseLineShift === 0
                onClicked: bar.properties.tapSubScript()
            }
            IconButton {
                icon.name: "border_color"
                text: Texts.PropTextHl
                checked: bar.properties.IsHighlighted
                onClicked: bar.properties.tapHighlight()
            }
        }
    }
}
