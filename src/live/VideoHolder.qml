import QtQuick
import Classroom.Live
import Classroom.Media as Media
import Classroom.Shell
import Classroom.Skins

// One user: his picture, or why there is none.
Item {
    id: view

    required property VideoReceivingContainer holder
    property bool isLarge: false
    property real covered: 0 // at the lower edge

    readonly property bool hasPicture: !holder.isStopped && !holder.isPaused && (holder.picture?.size.width ?? 0) > 0

    Media.PictureView {
        anchors.fill: parent
        visible: view.hasPicture
        picture: view.holder.picture
        mirrored: view.holder.isOwn // people know themselves from the mirror
    }

    Column {
        anchors { centerIn: parent; verticalCenterOffset: -view.covered / 2 }
        width: parent.width - 2 * Theme.gapSmall
        spacing: view.isLarge ? Theme.gap : Theme.gapSmall
        visible: !view.hasPicture

        Item {
            anchors.horizontalCenter: parent.horizontalCenter
            width: view.isLarge ? 120 : 44
            height: width

            Avatar {
                anchors.fill: parent
                visible: !stopped.visible
                name: view.holder.name
                size: parent.width
            }
            Icon {
                id: stopped
                visible: view.holder.isStopped
                name: view.holder.isNobody ? "person" : "videocam_off"
                size: parent.width
                color: Theme.inkOnStageSoft
            }
            Spinner { // the picture is on its way
                anchors { fill: parent; margins: -8 }
                color: Theme.inkOnStage
                visible: !view.holder.isStopped && !view.holder.isPaused
                running: visible
            }
        }
        PlainText {
            width: parent.width
            visible: text !== ""
            text: view.holder.isStopped ? view.holder.stoppedText : view.holder.isPaused ? Texts.videoPaused : ""
            font: view.isLarge ? Theme.title : Theme.small
            color: Theme.inkOnStage
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
            maximumLineCount: 2
            elide: Text.ElideRight
        }
    }
}
