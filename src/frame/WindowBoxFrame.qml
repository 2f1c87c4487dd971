import QtQuick
import Classroom.Frame
import Classroom.Skins

// A window of a past class. Children stand in its content.
WindowFrame {
    id: frame

    readonly property WindowBox windowBox: box as WindowBox
    default property alias inner: holder.data
    property alias bottomBar: bottom.data
    property string minimizeText: "Minimize"
    property string closeText: "Close"
    property string loadingText: "Loading"
    property string failedText: "This could not be loaded."
    property string tryAgainText: "Try again"
    property string popInText: "Dock"
    property string popOutText: "Undock"

    component WindowButton: TitleButton {
        ink: Qt.alpha(Theme.inkSoft, down ? 0.4 : 1) // a pressed one looks as if it were off
    }

    showsToggle: false // it stands among the other buttons
    onTitleClicked: windowBox.clickTitle()
    onTitleDoubleClicked: windowBox.doubleClickTitle()

    titleIcon: windowBox.iconClass !== "" || windowBox.iconSource !== "" ? icon : null
    Component {
        id: icon
        Item {
            implicitWidth: 15
            implicitHeight: 15

            Icon {
                size: 15
                name: frame.windowBox.iconClass
                color: Theme.inkSoft
            }
            Image {
                anchors.fill: parent
                source: frame.windowBox.iconSource
                fillMode: Image.PreserveAspectFit
                mipmap: true
            }
        }
    }

    topBar: Row {
        visible: !frame.windowBox.minimized

        WindowButton {
            barHeight: frame.box.topBarHeight
            visible: frame.windowBox.allowMinimize
            icon.name: "remove"
            text: frame.minimizeText
            onPressed: frame.windowBox.pressMinimize()
            onClicked: frame.windowBox.clickMinimize()
        }
        WindowButton {
            barHeight: frame.box.topBarHeight
            visible: frame.box.allowMaximize
            icon.name: frame.box.maximized ? "fullscreen_exit" : "fullscreen"
            text: frame.box.maximized ? frame.restoreText : frame.maximizeText
            onPressed: frame.windowBox.pressMaximize()
            onClicked: frame.windowBox.clickMaximize()
        }
        WindowButton {
            barHeight: frame.box.topBarHeight
            visible: frame.windowBox.allowPop
            icon.name: frame.windowBox.isPoppedIn ? "open_in_new" : "last_page"
            text: frame.windowBox.isPoppedIn ? frame.popOutText : frame.popInText
            onPressed: frame.windowBox.pressPop()
            onClicked: frame.windowBox.clickPop()
        }
        WindowButton {
            barHeight: frame.box.topBarHeight
            visible: frame.windowBox.allowCross
            icon.name: "close"
            text: frame.closeText
            onClicked: frame.windowBox.clickCross()
        }
    }

    content: [
        Rectangle { // above the bar of a minimized window it is its preview
            id: paper
            parent: frame
            readonly property bool isPreview: frame.windowBox.minimized
            readonly property real below: frame.windowBox.allowBottomBar ? frame.windowBox.bottomBarHeight : 1
            x: 1
            y: isPreview ? -height : frame.box.topBarHeight
            width: (isPreview ? frame.windowBox.minimum.width : frame.width) - 2
            height: Math.max(0, isPreview ? frame.windowBox.minimum.height : frame.height - frame.box.topBarHeight - below)
            visible: !isPreview || frame.windowBox.preview > 0
            opacity: isPreview ? frame.windowBox.preview : 1
            color: Theme.surface
            clip: true

            Item {
                id: holder
                anchors.fill: parent
            }
            WindowBoxLoaderPanel {
                loadingText: frame.loadingText
                failedText: frame.failedText
                tryAgainText: frame.tryAgainText
                anchors.centerIn: parent
                visible: frame.box.loaderVisible
                loader: frame.windowBox.loader
            }
            HoverHandler { id: overPreview }
        },
        Rectangle {
            id: bottom
            parent: frame
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: frame.windowBox.bottomBarHeight
            visible: frame.windowBox.allowBottomBar && !frame.windowBox.minimized
            color: Theme.stageRaised // as below every film
        },
        Rectangle { // the size that the window gets when the hand lets go
            parent: frame
            z: 4
            x: frame.windowBox.band.x
            y: frame.windowBox.band.y
            width: frame.windowBox.band.width
            height: frame.windowBox.band.height
            visible: width > 0
            color: "transparent"
            radius: frame.radius
            border { width: 2; color: Theme.accent }
        },
        Item {
            id: edges
            readonly property WindowBox windowBox: frame.windowBox
            parent: frame
            z: 3
            anchors.fill: parent
            visible: frame.windowBox.resizable

            WindowEdge {
                frame: edges
                windowBox: edges.windowBox
                edge: WindowBox.Left
                allowed: frame.windowBox.allowWidthResizer
                x: -18
                width: 24
                height: parent.height
                cursorName: "anchor3"
            }
            WindowEdge {
                frame: edges
                windowBox: edges.windowBox
                edge: WindowBox.Right
                allowed: frame.windowBox.allowWidthResizer
                x: parent.width - 6
                width: 24
                height: parent.height
                cursorName: "anchor3"
            }
            WindowEdge {
                frame: edges
                windowBox: edges.windowBox
                edge: WindowBox.Top
                allowed: frame.windowBox.allowHeightResizer
                y: -18
                width: parent.width
                height: 22
                cursorName: "anchor1"
            }
            WindowEdge {
                frame: edges
                windowBox: edges.windowBox
                edge: WindowBox.Bottom
                allowed: frame.windowBox.allowHeightResizer
                y: parent.height - 6
                width: parent.width
                height: 24
                cursorName: "anchor1"
            }
            WindowEdge {
                frame: edges
                windowBox: edges.windowBox
                edge: WindowBox.BottomRight
                allowed: frame.windowBox.allowWidthResizer && frame.windowBox.allowHeightResizer
                    && !frame.windowBox.isPoppedIn
                x: parent.width - 20
                y: parent.height - 20
                width: 44
                height: 44
                cursorName: "anchor0"
                Accessible.role: Accessible.Grip
                Accessible.name: frame.box.titleText

                Repeater { // two strokes across the corner
                    model: 2
                    Rectangle {
                        required property int index
                        x: 7 + 3 * index
                        y: 12 + index
                        width: 11 - 5 * index
                        height: 1.5
                        rotation: -45
                        color: Theme.lineStrong
                    }
                }
            }
        }
    ]
    readonly property bool hovered: overBar.hovered || overPreview.hovered
    onHoveredChanged: windowBox.hover(hovered)
    HoverHandler {
        id: overBar
        parent: frame
    }
}
