import QtQuick
import Classroom.Notices
import Classroom.Shell
import Classroom.Skins

// Waits until a class of a permanent link begins.
PreClassScreen {
    id: screen

    Rectangle {
        anchors.fill: parent
        color: Theme.window
    }
    Rectangle {
        width: parent.width
        height: Theme.bar
        color: Theme.stage

        QuietButton {
            text: Texts.backLabel
            icon.name: Theme.backIcon
            ink: Theme.inkOnStage
            fillPressed: Theme.stageLine
            enabled: !screen.component.trying
            anchors { left: parent.left; leftMargin: Theme.gapSmall; verticalCenter: parent.verticalCenter }
            onClicked: screen.component.back()
        }
    }
    MsgStripView {
        id: message
        anchors.fill: parent
        strip: screen.component.strip
    }
    Row {
        readonly property rect box: message.strip.form === MsgStrip.None
            ? Qt.rect(0, 0, 0, 0) : message.strip.box(Qt.size(message.width, message.height))
        spacing: Theme.gapSmall
        y: box.y + box.height + Theme.gapLarge
        anchors.horizontalCenter: parent.horizontalCenter

        Spinner {
            size: 20
            running: screen.component.trying
            visible: running
        }
        PlainText {
            text: screen.component.trying ? Texts.lookingForClass : screen.component.problem
            color: screen.component.trying ? Theme.inkSoft : Theme.danger
        }
    }
}
