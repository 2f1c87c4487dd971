import QtQuick
import QtQuick.Templates as T
import Classroom.Live
import Classroom.Shell
import Classroom.Skins

// Whose video it is. A press stops receiving it, and another one shows it again.
T.Button {
    id: tag

    required property VideoReceivingContainer holder
    required property real maximumWidth
    readonly property bool canPause: !holder.isOwn

    visible: !holder.isNobody && !holder.isStopped // then the name stands in the middle
    enabled: canPause
    width: Math.max(44, Math.min(implicitContentWidth + 10, maximumWidth))
    height: 44
    text: !canPause ? holder.name : holder.isPaused ? Texts.playVideoLabel : Texts.pauseVideoLabel
    Accessible.ignored: !canPause // the name below says all

    contentItem: Row {
        leftPadding: Theme.rightToLeft ? 0 : 10
        rightPadding: 10 - leftPadding
        spacing: 4

        Icon {
            id: picture
            visible: tag.canPause
            anchors.verticalCenter: parent.verticalCenter
            name: tag.holder.isPaused ? "play_arrow" : "pause"
            size: 18
            color: Theme.inkOnStage
        }
        PlainText {
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(implicitWidth, tag.maximumWidth - 20 - (picture.visible ? 22 : 0))
            text: tag.holder.name
            font: Theme.small
            color: Theme.inkOnStage
        }
    }
    background: Item {
        Rectangle {
            anchors { fill: parent; topMargin: 9; bottomMargin: 9 }
            radius: height / 2
            color: tag.down ? Theme.stageLine : Theme.veil
        }
    }
}
