import QtQuick
import Classroom.Media as Media
import Classroom.Recording.Share
import Classroom.Skins

// Somebody's screen, over everything but the control bar.
Rectangle {
    id: view

    required property SharedScreen share

    color: "black"
    visible: share.isShown

    Media.PictureView {
        id: screen
        anchors { fill: parent; leftMargin: 15; rightMargin: 15 }
        picture: view.share.picture
        Accessible.role: Accessible.Graphic
        Accessible.name: qsTr("Shared screen")

        Rectangle { // the presenter's pointer
            readonly property real scale_: screen.contentRect.width / Math.max(view.share.picture?.size.width ?? 1, 1)
            x: screen.contentRect.x + view.share.pointer.x * scale_ - 4
            y: screen.contentRect.y + view.share.pointer.y * scale_ - 4
            width: 8
            height: 8
            radius: 4
            color: "red"
            visible: view.share.hasPointer
        }
    }
    Spinner {
        anchors.centerIn: parent
        size: 60
        color: Theme.inkOnStage
        visible: view.share.isBusy
        running: visible
    }
}
