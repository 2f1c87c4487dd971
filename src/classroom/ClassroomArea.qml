import QtQuick
import QtQuick.Templates as T
import QtQuick.Window
import Classroom.Frame
import Classroom.LiveClass
import Classroom.Shell
import Classroom.Skins

// The windows of the class. Where they stand is said by the container.
Item {
    id: area

    required property VirtualClassContainer container
    required property ControlBar bar
    required property ConnectionQuality quality
    required property QtObject clock

    clip: true
    enabled: container.enabled

    function hasKeys() {
        let item = area.Window.activeFocusItem;
        while (item && item !== area)
            item = item.parent;
        return item === area;
    }
    Connections { // keys belong to the classroom again once the keyboard on the screen has gone; not those of a
        // pop-up above it
        target: Qt.inputMethod
        function onVisibleChanged() { if (!Qt.inputMethod.visible && area.hasKeys()) area.forceActiveFocus() }
    }

    FreeArea { id: free }
    Repeater {
        model: area.container.windows
        PanelFrame { // where somebody writes nothing is covered by that keyboard, but maybe its neighbours
            readonly property real lowest: area.height - free.covered
            readonly property bool gives: writes && box.rectangle.y + box.rectangle.height > lowest
            z: gives ? WindowLayout.AboveAll : box.order
            y: gives ? Math.max(0, Math.min(box.rectangle.y, lowest - 240)) : box.rectangle.y
            height: gives ? lowest - y : box.rectangle.height
        }
    }
    Item { // a presenter who comes early finds the class open, and nobody in it
        readonly property rect place: area.container.layout.waitingPlace
        visible: place.height > 0
        x: place.x
        y: place.y
        width: place.width
        height: place.height

        Column {
            anchors.centerIn: parent
            width: parent.width - 2 * Theme.gap
            spacing: Theme.gapSmall

            PlainText {
                width: parent.width
                text: Texts.DVParmaTitle
                font: Theme.label
                color: Theme.inkOnStage
                wrapMode: Text.Wrap
                horizontalAlignment: Text.AlignHCenter
            }
            PlainText {
                width: parent.width
                text: area.clock?.strSessionTime ?? ""
                font: Theme.heading
                color: Theme.inkOnStage
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    Rectangle { // one veil over all: windows that were made transparent would show what is below them
        z: WindowLayout.AboveAll + 1
        anchors.fill: parent
        visible: !area.enabled
        color: Theme.stage
        opacity: 0.4
    }
    HangingWindow {
        box: area.container.attendeeList
        onClosed: area.bar.closeAttListComp()

        contentItem: Item {
            PanelFrame {
                modelData: area.container.attendeeList
                x: 0
                y: 0
                room: area
                enabled: area.enabled
            }
        }
    }
    HangingWindow { // the figures of the connection
        box: area.quality.window
        onClosed: area.quality.closePanel()

        contentItem: Item {
            WindowFrame {
                box: area.quality.window
                x: 0
                y: 0
                room: area

                Loader { // figures that nobody sees would still have the screen painted with each report
                    anchors { fill: parent; margins: Theme.gap }
                    active: area.quality.window.shown
                    sourceComponent: SelfInfo { quality: area.quality }
                }
            }
        }
    }

    Item {
        id: tools

        readonly property LiteWindowBox board: area.container.wbContainer
        readonly property bool hidden: area.container.layout.autoHideToolbar
        property real slide: hidden ? -toolbar.width : 0

        visible: toolbar.status === Loader.Ready && toolbar.item.usable && area.container.layout.toolbarShown
        z: area.container.layout.toolbarOrder
        x: board.rectangle.x + slide
        y: board.rectangle.y + board.topBarHeight
        width: toolbar.width + arrow.width
        height: board.rectangle.height - board.topBarHeight
        Behavior on slide { NumberAnimation { duration: Theme.calm; easing.type: Easing.InOutCubic } }

        Loader {
            id: toolbar
            z: 1 // its palette opens over the arrow
            height: parent.height
            visible: tools.slide > -width // out of sight it takes no keys either
            Component.onCompleted: if (area.container.toolbarView.toString() !== "")
                setSource(area.container.toolbarView, {window: area.container.wbContainer.window})
        }
        T.AbstractButton {
            id: arrow
            x: toolbar.width - 12 // at the left of the board in every language
            y: (Math.min(toolbar.item?.implicitHeight ?? 0, parent.height) - height) / 2 // beside the tools
            width: Theme.touch // more than is seen of it
            height: 96
            text: tools.hidden ? Texts.toolbarShow : Texts.toolbarHide
            focusPolicy: Qt.TabFocus
            onClicked: area.container.layout.iconArrow_clickHandler()

            Rectangle {
                anchors.centerIn: parent
                width: 24
                height: 72
                radius: Theme.radiusSmall
                color: Theme.stageRaised

                Icon {
                    anchors.centerIn: parent
                    name: tools.hidden ? "chevron_right" : "chevron_left"
                    color: Theme.inkOnStage
                }
                FocusRing { control: arrow }
            }
        }
    }
}
