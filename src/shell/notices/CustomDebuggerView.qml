import QtQuick
import Classroom.Skins
import Classroom.Shell
import Classroom.Notices

// Dragged by its background; a drag on the text scrolls it.
Rectangle {
    id: panel

    required property CustomDebugger tracer

    x: 50
    width: 600
    height: 450
    visible: tracer.shown
    color: "#E1EBF5"
    border.width: 1
    border.color: Theme.line

    MouseArea {
        anchors.fill: parent
        drag.target: panel
    }
    Flickable {
        id: scroller
        anchors { fill: parent; margins: Theme.gap; bottomMargin: 64 }
        contentWidth: width
        contentHeight: lines.height
        clip: true

        PlainText {
            id: lines
            width: parent.width
            text: panel.visible ? panel.tracer.text : ""
            font: Theme.small
            wrapMode: Text.Wrap
        }
    }
    PlainText {
        anchors { left: parent.left; right: buttons.left; leftMargin: Theme.gap; verticalCenter: buttons.verticalCenter }
        text: panel.tracer.p2pText
        font: Theme.small
        color: Theme.inkSoft
    }
    Row {
        id: buttons
        anchors { right: parent.right; bottom: parent.bottom; margins: Theme.gapSmall }
        spacing: Theme.gapSmall

        QuietButton {
            text: Texts.clearLabel
            focusPolicy: Qt.TabFocus
            onClicked: panel.tracer.clearDebuggerText()
        }
        PrimaryButton {
            text: Texts.okLabel
            focusPolicy: Qt.TabFocus
            onClicked: panel.tracer.setShown(false)
        }
    }
}
