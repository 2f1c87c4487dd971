import QtQuick
import QtQuick.Window
import Classroom.Live
import Classroom.Session
import Classroom.Shell
import Classroom.Skins

// One large video; below it the names of all others to choose from, in a corner oneself.
Rectangle {
    id: view

    required property VideoRoster window
    readonly property VideoReceivingContainer big: window.big
    readonly property bool hasStrip: window.strip.hasChoice && !window.isMaximized

    color: Theme.stageDeep

    Item {
        id: area
        width: parent.width
        height: parent.height - (view.hasStrip ? strip.height : 0)
        onWidthChanged: view.window.inset.resize(width, height)
        onHeightChanged: view.window.inset.resize(width, height)

        VideoHolder {
            id: picture
            readonly property size fitted: view.window.fitted(area.width, area.height)
            anchors.centerIn: parent
            width: fitted.width
            height: fitted.height
            holder: view.big
            isLarge: view.window.isMaximized
            covered: view.window.isInsetShown && !view.window.inset.isFolded && view.window.inset.corner.startsWith("bottom") ? 44 : 0
        }
        NameTag {
            readonly property bool isBesideInset: view.window.isInsetShown && !view.window.inset.isFolded
            anchors { left: picture.left; bottom: picture.bottom }
            LayoutMirroring.enabled: false // nor does one's own picture change its corner
            anchors.leftMargin: 6 + (isBesideInset && view.window.inset.corner === "bottomLeft" ? view.window.inset.rectangle.width : 0)
            maximumWidth: picture.width - 12 - (view.window.isInsetShown ? view.window.inset.rectangle.width : 0)
            holder: view.big
            onClicked: view.window.playPause()
        }
        OwnPicture {
            anchors.fill: parent
            visible: view.window.isInsetShown
            inset: view.window.inset
            picture: view.window.own.picture
        }
    }

    NameStrip {
        id: strip
        anchors.bottom: parent.bottom
        width: parent.width
        height: 40
        visible: view.hasStrip
        strip: view.window.strip
    }

    CPUserInfoAlrt {
        parent: view.Window.contentItem // the whole class waits for it
        shown: view.window.isAlertShown
        onOkPressed: view.window.closeCPUsrInfoAlrt()
    }
}
