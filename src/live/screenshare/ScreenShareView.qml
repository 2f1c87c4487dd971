import QtQuick
import QtQuick.Templates as T
import QtQuick.Window
import Classroom.Media as Media
import Classroom.ScreenShare
import Classroom.Shell
import Classroom.Skins

// Waits for somebody's screen, then shows it with his pointer.
Rectangle {
    id: view

    required property ScreenShareWindow window
    readonly property SSReceiver receiver: window.receiver

    readonly property bool isOnStage: receiver.isReceiving && !window.isUnsupported
    readonly property bool hasScreen: isOnStage && receiver.notice === ""
    readonly property var room: [width, height, Screen.devicePixelRatio]

    color: isOnStage ? Theme.stage : Theme.surface
    onRoomChanged: receiver.resize(...room)

    Row { // before the first picture, and where there will be none
        anchors.centerIn: parent
        spacing: Theme.gap
        visible: !view.hasScreen

        Spinner {
            anchors.verticalCenter: parent.verticalCenter
            visible: !view.window.isUnsupported && view.receiver.notice === ""
            running: visible
        }
        PlainText {
            width: Math.min(implicitWidth, view.width - 96)
            anchors.verticalCenter: parent.verticalCenter
            text: view.window.isUnsupported ? Texts.DVScrnUnsupport : view.receiver.notice !== "" ? view.receiver.notice : Texts.waitingForScreen
            wrapMode: Text.Wrap
            color: view.isOnStage ? Theme.inkOnStage : Theme.ink
        }
    }

    Flickable {
        id: scroller

        function tellHand() {
            view.receiver.scrollByHand(contentX, contentY)
        }

        anchors.fill: parent
        visible: view.hasScreen
        contentWidth: Math.max(width, view.receiver.screen.width)
        contentHeight: Math.max(height, view.receiver.screen.height)
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        // The pointer moves it as well, and so does a window that changes its size.
        readonly property bool isInHand: moving || down.pressed || across.pressed
        onIsInHandChanged: tellHand()
        onContentXChanged: if (isInHand) tellHand()
        onContentYChanged: if (isInHand) tellHand()
        T.ScrollBar.vertical: ScrollMark { id: down }
        T.ScrollBar.horizontal: ScrollMark { id: across }

        Media.PictureView {
            x: (scroller.contentWidth - width) / 2
            y: (scroller.contentHeight - height) / 2
            width: view.receiver.screen.width
            height: view.receiver.screen.height
            picture: view.receiver.picture
        }
        Picture {
            readonly property point place: Qt.point(view.receiver.pointer.x + view.receiver.scrolled.x, view.receiver.pointer.y + view.receiver.scrolled.y)
            name: "screenArrowIcon"
            x: place.x
            y: place.y
            width: 15
            height: 20
            visible: view.receiver.hasPointer && !view.receiver.isBusy
        }
    }
    Spinner {
        anchors.centerIn: parent
        size: 60
        color: Theme.inkOnStage
        visible: scroller.visible && view.receiver.isBusy
        running: visible
    }

    Connections {
        target: view.receiver
        function onPointerMoved() {
            const {x, y} = view.receiver.scrolled
            if (x === scroller.contentX && y === scroller.contentY)
                return // a finger may be moving it
            scroller.contentX = x
            scroller.contentY = y
        }
    }
}
