import QtQuick
import QtQuick.Templates as T
import Classroom.Display
import Classroom.RecordedBoard
import Classroom.Skins

// The whiteboard of a past class. It moves to where something happens; people can scroll it, too.
Item {
    id: view

    required property RecordedBoard board

    function tellView() { board.viewChanged(scroller.contentX, scroller.contentY, scroller.width, scroller.height) }

    Rectangle {
        anchors.fill: parent
        color: view.board.isOnStage ? "#000000" : view.board.hasPages ? "#FFFFFF" : Theme.surfaceSunken
    }
    Flickable {
        id: scroller
        anchors.fill: parent
        contentWidth: view.board.contentSize.width
        contentHeight: view.board.contentSize.height
        boundsBehavior: Flickable.StopAtBounds
        onContentXChanged: view.tellView()
        onContentYChanged: view.tellView()
        onWidthChanged: view.tellView()
        onHeightChanged: view.tellView()
        T.ScrollBar.vertical: ScrollMark {
            parent: view // over the canvas
            anchors { top: parent.top; right: parent.right; bottom: parent.bottom }
        }
        T.ScrollBar.horizontal: ScrollMark {
            parent: view
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        }
    }
    TreeItem {
        anchors.fill: parent
        tree: view.board.canvas
        contentX: scroller.contentX
        contentY: scroller.contentY
    }
    Loader {
        anchors { top: parent.top; topMargin: 2; right: parent.right; rightMargin: Theme.gapSmall }
        active: view.board.slideControls !== null
        sourceComponent: SlideControls { slides: view.board.slideControls }
    }
    HoverHandler { id: pointer }
    Rectangle { // where a link on a slide leads
        readonly property string link: view.board.slideControls?.linkTip ?? ""
        visible: link !== ""
        x: Math.max(0, Math.min(pointer.point.position.x, parent.width - width))
        y: Math.max(0, pointer.point.position.y - height - 6)
        width: Math.min(target.implicitWidth + 20, parent.width)
        height: target.implicitHeight + 12
        radius: Theme.radiusSmall
        color: Theme.stageRaised

        PlainText {
            id: target
            anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
            text: parent.link
            font: Theme.small
            color: Theme.inkOnStage
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
    }
    Rectangle { // what could not be had; the class goes on
        visible: view.board.problem !== ""
        anchors.centerIn: parent
        width: Math.min(700, parent.width - 2 * Theme.gap)
        height: words.implicitHeight + 2 * Theme.gap
        radius: Theme.radius
        color: "#626C87"
        border { width: 2; color: "#F5F5F5" }

        PlainText {
            id: words
            anchors { fill: parent; margins: Theme.gap }
            text: view.board.problem
            font: Theme.label
            color: Theme.inkOnStage
            wrapMode: Text.Wrap
        }
    }
    Connections {
        target: view.board
        function onScrolled() {
            const {x, y} = view.board.scrollPosition // both at once: the board hears of each change
            scroller.contentX = x
            scroller.contentY = y
        }
    }
}
