import QtQuick
import QtQuick.Templates as T
import QtQuick.Window
import Classroom.Skins

// A floating box with an arrow to what opened it. `edge` is the side with the arrow, `tip` its place along that
// side from 0 to 1.
T.Pane {
    id: callOut

    property string skin: "callOutTabStyle"
    property int edge: Qt.TopEdge
    property real tip: 0.5
    property color calloutBorderColor: look.shadow ? "transparent" : Theme.lineStrong
    property real calloutBorderThickness: look.shadow ? 0 : 1

    readonly property var look: SkinTable.callOut(skin, 160 * Screen.devicePixelRatio)
    readonly property bool upright: edge === Qt.TopEdge || edge === Qt.BottomEdge

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: look.frame

    background: Item {
        Shadow { visible: callOut.look.shadow }
        Rectangle {
            anchors.fill: parent
            radius: Theme.radius
            color: Theme.surface
            border { width: callOut.calloutBorderThickness; color: callOut.calloutBorderColor }
        }
        CallOutArrow { // its foot covers the border of the box
            readonly property real along: 24 + callOut.tip * ((callOut.upright ? parent.width : parent.height) - 48)
            readonly property real away: callOut.look.arrowHeight
            readonly property real foot: callOut.calloutBorderThickness
            width: callOut.upright ? callOut.look.arrowWidth : away + foot
            height: callOut.upright ? away + foot : callOut.look.arrowWidth
            x: callOut.upright ? along - width / 2 : callOut.edge === Qt.LeftEdge ? -away : parent.width - foot
            y: !callOut.upright ? along - height / 2 : callOut.edge === Qt.TopEdge ? -away : parent.height - foot
            pointsTo: callOut.edge
            color: Theme.surface
            arrowBorderColor: callOut.calloutBorderColor
            arrowBorderThickness: callOut.calloutBorderThickness > 0 ? callOut.calloutBorderThickness + 2 : 0
        }
    }
}
