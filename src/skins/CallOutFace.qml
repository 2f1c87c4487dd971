import QtQuick
import QtQuick.Window
import Classroom.Skins

// The box of a call-out with the arrow to what opened it.
Item {
    id: face

    property string skin: "callOutTabStyle"
    property int edge: Qt.TopEdge // the side with the arrow
    property real tip: 0.5        // its place along that side, from 0 to 1
    property color borderColor: look.shadow ? "transparent" : Theme.lineStrong
    property real borderThickness: look.shadow ? 0 : 1

    readonly property var look: SkinTable.callOut(skin, 160 * Screen.devicePixelRatio)
    readonly property bool upright: edge === Qt.TopEdge || edge === Qt.BottomEdge

    Shadow { visible: face.look.shadow }
    Rectangle {
        anchors.fill: parent
        radius: Theme.radius
        color: Theme.surface
        border { width: face.borderThickness; color: face.borderColor }
    }
    CallOutArrow { // its foot covers the border of the box
        readonly property real along: 24 + face.tip * ((face.upright ? parent.width : parent.height) - 48)
        readonly property real away: face.look.arrowHeight
        readonly property real foot: face.borderThickness
        width: face.upright ? face.look.arrowWidth : away + foot
        height: face.upright ? away + foot : face.look.arrowWidth
        x: face.upright ? along - width / 2 : face.edge === Qt.LeftEdge ? -away : parent.width - foot
        y: !face.upright ? along - height / 2 : face.edge === Qt.TopEdge ? -away : parent.height - foot
        pointsTo: face.edge
        color: Theme.surface
        arrowBorderColor: face.borderColor
        arrowBorderThickness: face.borderThickness > 0 ? face.borderThickness + 2 : 0
    }
}
