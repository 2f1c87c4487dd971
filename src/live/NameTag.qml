import QtQuick
import QtQuick.Templates as T
import Classroom.Live
import Classroom.Shell
import Classroom.Skins

// Whose video it is, with a switch for those who don't want to see it.
Row {
    id: view

    required property VideoReceivingContainer holder
    required property real maximumWidth

    signal pausePressed()

    visible: !holder.isNobody
    height: 44
    leftPadding: pause.visible ? 0 : Theme.gapSmall

    T.Button {
        id: pause
        width: 44
        height: 44
        visible: !view.holder.isOwn
        enabled: !view.holder.isStopped
        text: view.holder.isPaused ? Texts.playVideoLabel : Texts.pauseVideoLabel
        onClicked: view.pausePressed()

        background: Item {
            Rectangle {
                anchors.centerIn: parent
                width: 28
                height: 28
                radius: 14
                color: pause.down ? Theme.stageLine : "#B3111827"
            }
        }
        contentItem: Item {
            Icon {
                anchors.centerIn: parent
                name: view.holder.isPaused ? "play_arrow" : "pause"
                size: 18
                color: Theme.inkOnStage
                opacity: pause.enabled ? 1 : 0.4
            }
        }
    }
    Rectangle {
        anchors.verticalCenter: parent.verticalCenter
        width: Math.min(name.implicitWidth + 16, view.maximumWidth - (pause.visible ? pause.width : view.leftPadding))
        height: 24
        radius: 12
        color: "#B3111827"

        PlainText {
            id: name
            anchors { fill: parent; leftMargin: 8; rightMargin: 8 }
            text: view.holder.name
            font: Theme.small
            color: Theme.inkOnStage
            verticalAlignment: Text.AlignVCenter
        }
    }
}
