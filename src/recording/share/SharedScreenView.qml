import QtQuick
import Classroom.Media as Media
import Classroom.Recording.Share
import Classroom.Shell
import Classroom.Skins

// Somebody's screen, over everything but the control bar.
Rectangle {
    id: view

    required property SharedScreen share

    color: Theme.stageDeep
    visible: share.isShown

    Media.PictureView {
        id: screen
        anchors { fill: parent; leftMargin: 15; rightMargin: 15 }
        picture: view.share.picture
        Accessible.role: Accessible.Graphic
        Accessible.name: Texts.screenWinTitle

        Rectangle { // the presenter's pointer
            readonly property rect seen: screen.contentRect
            readonly property real zoom: seen.width / Math.max(view.share.picture?.size.width ?? 1, 1)
            x: seen.x + view.share.pointer.x * zoom - 4
            y: seen.y + view.share.pointer.y * zoom - 4
            width: 8
            height: 8
            radius: 4
            color: "red"
            visible: view.share.hasPointer
        }
    }
}
