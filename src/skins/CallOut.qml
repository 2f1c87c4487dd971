import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A floating box whose tip points at what opened it. `edge` is the side with the tip, `tip` its place along
// that side from 0 to 1.
T.Pane {
    id: callOut

    property int edge: Qt.TopEdge
    property real tip: 0.5

    readonly property bool upright: edge === Qt.TopEdge || edge === Qt.BottomEdge

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: Theme.gap

    background: Item {
        Shadow {}
        Rectangle {
            width: 18
            height: 18
            rotation: 45
            color: Theme.surface
            readonly property real along: 24 + callOut.tip * ((callOut.upright ? parent.width : parent.height) - 48)
            x: callOut.upright ? along - 9 : callOut.edge === Qt.LeftEdge ? -7 : parent.width - 11
            y: !callOut.upright ? along - 9 : callOut.edge === Qt.TopEdge ? -7 : parent.height - 11
        }
        Rectangle {
            anchors.fill: parent
            radius: Theme.radius
            color: Theme.surface
        }
    }
}
