import QtQuick
import Classroom.Skins

// A call-out that hangs open until the user is done with it.
HangingBox {
    property alias skin: face.skin
    property alias edge: face.edge
    property alias tip: face.tip
    readonly property var look: face.look

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: look.frame

    background: CallOutFace { id: face }
}
