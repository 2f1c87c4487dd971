import QtQuick
import QtQuick.Templates as T
import Classroom.Display
import Classroom.Documents
import Classroom.Shell
import Classroom.Skins
import Classroom.Slides
import Classroom.Whiteboard

// The board with its list of tabs. The hand tool leaves touches to the scroller behind the canvas.
Item {
    id: view

    required property WhiteboardWindow window
    readonly property WhiteBoardContainer board: window.board

    property bool isPlaced: false // while it is being made, the view lies at 0, 0, where the class may not be
    function tellView() {
        if (isPlaced)
            board.viewChanged(scroller.contentX, scroller.contentY, scroller.width, scroller.height)
    }
    function followBoard() {
        isPlaced = false
        scroller.interactive = false // a finger on it would take the view back
        scroller.contentX = board.scrollPosition.x
        scroller.contentY = board.scrollPosition.y
        scroller.interactive = true
        isPlaced = true
        tellView()
    }
    Component.onCompleted: followBoard()

    Rectangle {
        anchors.fill: parent
        color: Theme.surfaceSunken
    }

    Flickable {
        id: scroller
        anchors.fill: parent
        contentWidth: view.board.canvasSize.width
        contentHeight: view.board.canvasSize.height
        bottomMargin: free.covered
        boundsBehavior: Flickable.StopAtBounds
        onContentXChanged: view.tellView()
        onContentYChanged: view.tellView()
        onWidthChanged: view.tellView()
        onHeightChanged: view.tellView()
        onMovementStarted: view.board.touchBegan()
        onMovementEnded: view.isPlaced ? view.board.scrolledByHand() : view.board.scrollWasCutShort()
    }
    TreeItem {
        id: canvas
        anchors.fill: parent
        tree: view.board.canvas
        contentX: scroller.contentX
        contentY: scroller.contentY
        ignoresTaps: Hanging.hasClosed && view.window.tools.marksWithTaps
        visible: view.board.isCanvasShown
        Component.onCompleted: view.board.showPointersOn(canvas)
        onWritten: view.followCaret()
    }
    function followCaret() { // a text can be larger than what a small tablet shows of it
        const caret = Qt.inputMethod.cursorRectangle
        const at = view.mapFromItem(null, caret.x, caret.y)
        const bring = (position, place, shown, whole) =>
            Math.max(0, Math.min(position + place - shown * (place < 0 ? 0.25 : 0.75), whole - shown))
        if (at.x < 0 || at.x > width)
            scroller.contentX = bring(scroller.contentX, at.x, width, scroller.contentWidth)
        if (at.y < 0 || at.y + caret.height > height)
            scroller.contentY = bring(scroller.contentY, at.y, height, scroller.contentHeight)
    }

    FreeArea { // what is being written stays above the keyboard on the screen
        id: free

        function showCaret() {
            const caret = Qt.inputMethod.cursorRectangle
            const below = view.mapFromItem(null, 0, caret.y + caret.height + Theme.gap).y - height
            if (covered > 0 && canvas.activeFocus && below > 0)
                scroller.contentY += below
        }
        onHeightChanged: showCaret()

        Connections {
            target: Qt.inputMethod
            function onCursorRectangleChanged() { free.showCaret() }
        }
    }

    component BoardMark: Rectangle { // at rest, too: what lies beyond the edge of a small tablet would go unseen
        radius: 2
        color: Theme.lineStrong
        opacity: scroller.moving ? 0.7 : 0.4
        Behavior on opacity { NumberAnimation { duration: Theme.calm } }
    }
    BoardMark {
        anchors { right: parent.right; rightMargin: 3 }
        visible: scroller.visibleArea.heightRatio < 1
        width: 4
        y: scroller.visibleArea.yPosition * view.height
        height: scroller.visibleArea.heightRatio * view.height
    }
    BoardMark {
        anchors { bottom: parent.bottom; bottomMargin: 3 }
        visible: scroller.visibleArea.widthRatio < 1
        height: 4
        x: scroller.visibleArea.xPosition * view.width
        width: scroller.visibleArea.widthRatio * view.width
    }

    component Note: Rectangle {
        property alias text: words.text
        property string icon
        property color ink: Theme.ink

        visible: text !== ""
        width: row.width + 2 * Theme.gap
        height: row.height + 2 * Theme.gapSmall
        radius: Theme.radius
        anchors.horizontalCenter: parent.horizontalCenter

        Row {
            id: row
            anchors.centerIn: parent
            spacing: Theme.gapSmall
            Icon {
                name: icon
                color: ink
                visible: icon !== ""
            }
            PlainText {
                id: words
                width: Math.min(implicitWidth, view.width - 4 * Theme.touch) // the tools stand beside it
                height: Math.max(Theme.iconSize, implicitHeight)
                verticalAlignment: Text.AlignVCenter
                wrapMode: Text.Wrap
                font: Theme.label
                color: ink
            }
        }
    }
    Note {
        y: Theme.gap
        text: view.board.message
        icon: view.board.isError ? "error_outline" : "cloud_upload"
        ink: view.board.isError ? Theme.danger : Theme.success
        color: view.board.isError ? Theme.dangerSoft : Theme.successSoft
    }
    Note {
        anchors.verticalCenter: parent.verticalCenter
        text: view.board.isLoading ? Texts.wbLoading : ""
        color: Theme.surface
    }
    Spinner {
        anchors.centerIn: parent
        size: 44
        running: view.board.isContentLoading
        visible: running
    }
    Rectangle { // a slide or page that could not be had, and the way to try again
        visible: view.board.missing !== ""
        anchors.centerIn: parent
        width: Math.min(700, parent.width - 2 * Theme.touch)
        height: trouble.height + 2 * Theme.gap
        radius: Theme.radius
        color: "#626C87"
        border { width: 2; color: "#F5F5F5" }

        Grid {
            id: trouble
            readonly property real besideButton: width - again.width - Theme.gap
            anchors.centerIn: parent
            width: parent.width - 2 * Theme.gap
            columns: besideButton < 160 ? 1 : 2
            spacing: Theme.gap
            horizontalItemAlignment: Grid.AlignHCenter
            verticalItemAlignment: Grid.AlignVCenter

            PlainText {
                width: trouble.columns === 1 ? trouble.width : trouble.besideButton
                height: Math.max(again.height, implicitHeight)
                text: view.board.missing
                font: Theme.label
                color: Theme.inkOnStage
                wrapMode: Text.Wrap
                verticalAlignment: Text.AlignVCenter
            }
            PrimaryButton {
                id: again
                text: Texts.tryLabel
                skin: "BtnTryAgnSkin"
                onClicked: view.board.loadContentAgain()
            }
        }
    }
    PageBar {
        bar: view.board.pageBar
        texts: Texts
        visible: bar.shown && view.board.isCanvasShown
        room: view.width
        anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: 15 }
    }
    Loader {
        active: view.board.slides !== null
        anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: 15 }
        sourceComponent: SlideTabComp {
            player: view.board.slides
            texts: Texts
            visible: player.showSlideComp && view.window.tools.enabled
            room: view.height - 90
        }
    }
    Note {
        anchors { bottom: parent.bottom; bottomMargin: Theme.gap }
        text: view.window.wbCurrentUserAction
        ink: Theme.inkOnStage
        color: Theme.stageRaised
    }

    CallOutBox {
        id: callOut
        readonly property real tipX: visible ? view.mapFromItem(null, view.window.callOutX, 0).x : 0
        visible: view.window.isCallOutOpen
        x: Math.max(0, Math.min(tipX - width / 2, view.width - width))
        y: look.arrowHeight
        width: 240
        height: Math.min(implicitHeight, view.height - 2 * Theme.gap)
        edge: Qt.TopEdge
        tip: (tipX - x - 24) / (width - 48)
        onClosed: view.window.closeCallOut()

        contentItem: ListView {
            id: list
            implicitHeight: Math.min(contentHeight, 5 * Theme.touch)
            clip: true
            model: view.window.tabs
            currentIndex: -1 // for a current one there is always a row, also out of sight
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: ScrollMark {}
            onVisibleChanged: if (visible) positionViewAtIndex(view.window.selectedTab, ListView.Contain)
            delegate: ListRow {
                required property int index
                required property string label
                required property string contentType
                width: list.width
                implicitHeight: Theme.touch
                text: label
                icon.name: view.window.iconFor(contentType)
                highlighted: index === view.window.selectedTab
                divided: false
                onClicked: view.window.pickTab(index)
            }
        }
    }

    Connections {
        target: view.board
        function onScrolled() { view.followBoard() }
    }
    Connections {
        target: view.window
        function onFocusWanted() { canvas.forceActiveFocus() }
    }
}
