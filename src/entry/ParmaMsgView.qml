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
            skin: "BackButtonSkin"
            ink: Theme.inkOnStage
            pressedPaper: Theme.stageLine
            enabled: !screen.component.trying
            anchors { left: parent.left; leftMargin: Theme.gapSmall; verticalCenter: parent.verticalCenter }
            onClicked: screen.component.back()
        }
    }
    InformationBox {
        anchors.fill: parent
        visible: strip.form === MsgStrip.Information
        strip: screen.component.strip
        busy: screen.component.trying
        problem: screen.component.problem
    }
}
