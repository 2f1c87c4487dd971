import QtQuick
import QtQuick.Templates as T
import Classroom.Skins
import Classroom.Slides

// Which slide is on, and the list to choose another one from.
Item {
    id: tab

    required property SlideLoadContainerMob player
    required property QtObject texts
    property real room: 400 // above the box, for the list

    width: 160
    height: 42

    Rectangle {
        anchors.fill: parent
        radius: 6
        border { width: 1; color: "#CFCFCF" }
        gradient: Gradient {
            GradientStop { position: 0; color: "#E6F0F0F0" }
            GradientStop { position: 1; color: "#DFDFDF" }
        }
    }
    Rectangle {
        x: 11
        y: 6
        width: 80
        height: 30
        radius: 6
        color: Theme.surface
        border { width: 1; color: "#CFCFCF" }

        PlainText {
            anchors.centerIn: parent
            text: tab.player.slideTabTextBox
            font: Theme.label
        }
    }
    MouseArea { // the number looks as if it could be changed, too
        anchors.fill: parent
        enabled: !tab.player.inUse
        onDoubleClicked: {} // is one tap here
        onClicked: tab.player.toggleList()
    }
    Rectangle { x: 98; y: 6; width: 1; height: 30; color: "#CFCFCF" }

    IconButton {
        id: toggle
        x: 100
        y: -3
        width: 60
        skin: "SlideListButtonSkin"
        text: tab.texts.slideListLabel
        enabled: !tab.player.inUse
        checked: tab.player.isCallOutOpen
        onClicked: tab.player.toggleList()
    }

    CallOutBox {
        visible: tab.player.isCallOutOpen
        onClosed: tab.player.closeList()
        width: 280
        height: Math.min(implicitHeight, tab.room)
        x: toggle.x + toggle.width / 2 - width / 2
        y: -height - 12
        edge: Qt.BottomEdge

        contentItem: ListView {
            id: list
            implicitHeight: Math.min(contentHeight, 6 * Theme.touch)
            clip: true
            model: tab.player.slides
            currentIndex: tab.player.selectedSlide
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: ScrollMark {}
            highlightMoveDuration: 0 // it is there at once
            onVisibleChanged: if (visible) positionViewAtIndex(currentIndex, ListView.Contain)
            delegate: ListRow {
                required property int index
                required property string modelData
                width: list.width
                implicitHeight: Theme.touch
                text: modelData
                font: Theme.label
                highlighted: ListView.isCurrentItem
                divided: false
                onClicked: tab.player.pickSlide(index)
            }
        }
    }
}
