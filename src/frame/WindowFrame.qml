import QtQuick
import QtQuick.Layouts
import Classroom.Frame
import Classroom.Skins

// A window: title bar, content, outline. Children stand in the content, `topBar` in the title bar before its own
// button. `titleBar` takes the place of the title.
Item {
    id: frame

    required property LiteWindowBox box
    default property alias content: area.data
    property alias topBar: extra.data
    property alias titleBar: whole.sourceComponent
    property alias titleIcon: mark.sourceComponent
    property bool showsToggle: box.allowMaximize
    property Item room: parent // in whose measures the box stands
    signal titleClicked
    signal titleDoubleClicked
    property string maximizeText: "Maximize"
    property string restoreText: "Restore"
    property int radius: 2
    property color borderColor: box.topBarHeight > 0 ? "#D4D4D4" : Theme.stageLine // without a title it is dark itself

    x: box.rectangle.x
    y: box.rectangle.y
    z: box.order
    width: box.rectangle.width
    height: box.rectangle.height
    opacity: box.opacity
    visible: box.shown
    enabled: box.shown // nobody writes in a field that he doesn't see

    Shadow { visible: frame.box.allowShadow }

    Rectangle { // above the content, since its buttons take touches a little below it
        id: bar
        z: 1
        visible: frame.box.topBarHeight > 0
        width: parent.width
        height: frame.box.topBarHeight
        radius: frame.radius
        color: "#E8E9EE"

        Rectangle { // only a bar that stands alone is round below
            visible: frame.height > frame.box.topBarHeight
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: frame.radius
            color: parent.color
        }
        Rectangle {
            width: parent.width
            height: 1
            anchors.bottom: parent.bottom
            color: frame.borderColor
        }

        MouseArea {
            anchors.fill: parent
            preventStealing: true
            onPressed: mouse => { const at = mapToItem(frame.room, mouse.x, mouse.y); frame.box.pressTitle(at.x, at.y) }
            onPositionChanged: mouse => { const at = mapToItem(frame.room, mouse.x, mouse.y); frame.box.dragTitle(at.x, at.y) }
            onReleased: frame.box.releaseTitle()
            onClicked: frame.titleClicked()
            onDoubleClicked: frame.titleDoubleClicked()
            onCanceled: frame.box.releaseTitle()
        }

        RowLayout {
            anchors { fill: parent; leftMargin: 10; rightMargin: 2 }
            spacing: 0

            Loader {
                id: mark
                visible: status === Loader.Ready
                Layout.rightMargin: Theme.gapTiny
            }
            PlainText {
                id: title
                visible: whole.status !== Loader.Ready
                text: frame.box.titleText
                font { family: Theme.family; pixelSize: Math.min(15, frame.box.topBarHeight - 4); weight: Font.Bold }
                color: Theme.inkSoft
                verticalAlignment: Text.AlignVCenter
                Layout.fillWidth: true

                HoverHandler { id: pointer }
            }
            Loader {
                id: whole
                visible: status === Loader.Ready
                Layout.fillWidth: true
                Layout.fillHeight: true
            }
            RowLayout {
                id: extra
                spacing: 0
            }
            TitleButton {
                visible: frame.showsToggle
                barHeight: frame.box.topBarHeight
                icon.name: frame.box.maximized ? "fullscreen_exit" : "fullscreen"
                text: frame.box.maximized ? frame.restoreText : frame.maximizeText
                onPressed: frame.box.pressToggle()
                onClicked: frame.box.clickToggle()
            }
        }
    }

    Rectangle {
        id: area
        anchors { fill: parent; topMargin: frame.box.topBarHeight }
        radius: frame.box.topBarHeight > 0 ? 0 : frame.radius
        color: Theme.surface
        clip: true
    }
    Spinner {
        anchors.centerIn: area
        size: 40
        visible: frame.box.loaderVisible
        running: visible
    }

    Rectangle { // over everything, so that no content hides the edge
        z: 2
        anchors.fill: parent
        radius: frame.radius
        color: "transparent"
        border { width: 1; color: frame.borderColor }
    }

    Rectangle { // a title that was cut short, in full
        visible: pointer.hovered && title.width < 90 && title.truncated
        z: 3
        x: 8
        y: frame.box.topBarHeight + 4
        width: full.implicitWidth + 16
        height: full.implicitHeight + 8
        radius: Theme.radiusSmall
        color: Theme.stage

        PlainText {
            id: full
            anchors.centerIn: parent
            text: frame.box.titleText
            font: Theme.small
            color: Theme.inkOnStage
        }
    }
}
