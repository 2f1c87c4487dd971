import QtQuick
import Classroom.Notices
import Classroom.Shell
import Classroom.Skins

// Waits until a class of a permanent link begins.
FocusScope {
    id: screen

    required property var component

    focus: true
    Keys.onBackPressed: event => {
        event.accepted = component.takesBackKey;
        if (event.accepted)
            component.pressBackKey();
    }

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
        anchors.fill: parent
        strip: screen.component.strip
    }
    Row {
        spacing: Theme.gapSmall
        anchors { bottom: parent.bottom; bottomMargin: Theme.gapHuge; horizontalCenter: parent.horizontalCenter }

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
