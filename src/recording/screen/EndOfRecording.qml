import QtQuick
import Classroom.Shell
import Classroom.Skins

// Lies over the class once it is over; from here one only begins anew.
Rectangle {
    id: cover

    property bool shown: false
    signal again

    color: Theme.scrim
    visible: opacity > 0
    opacity: shown ? 1 : 0
    Behavior on opacity { NumberAnimation { duration: Theme.calm } }

    MouseArea {
        anchors.fill: parent
        onWheel: wheel => wheel.accepted = true
    }
    IconButton {
        id: button
        anchors.centerIn: parent
        size: 112
        text: Texts.recAgain
        skin: "ReplayButtonSkin"
        enabled: cover.shown
        onClicked: cover.again()

        contentItem: Item {
            SkinPicture {
                anchors.centerIn: parent
                size: 56
                look: button.look
            }
        }
        background: Rectangle {
            radius: width / 2
            color: button.down ? Theme.stageLine : Theme.stageRaised
            border { width: 2; color: Theme.inkOnStage }
        }
    }
}
