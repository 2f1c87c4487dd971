import QtQuick
import Classroom.Skins

// A bar over the picture. The film shows through, and what is on the bar can be read all the same.
Item {
    id: bar

    property bool shown: true
    property bool atTop: false
    default property alias content: area.data

    height: 72
    visible: opacity > 0
    opacity: shown ? 1 : 0
    enabled: shown
    Behavior on opacity { NumberAnimation { duration: Theme.quick } }

    Rectangle {
        anchors.fill: parent
        rotation: bar.atTop ? 180 : 0
        gradient: Gradient {
            GradientStop { position: 0; color: "#00101626" }
            GradientStop { position: 0.4; color: "#C0101626" }
            GradientStop { position: 1; color: "#F0101626" }
        }
    }
    MouseArea { anchors.fill: parent } // a tap on the bar doesn't hide it
    Item {
        id: area
        x: Theme.gapSmall
        y: bar.atTop ? 0 : parent.height - height
        width: parent.width - 2 * Theme.gapSmall
        height: Theme.bar
    }
}
