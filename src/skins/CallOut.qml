import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A floating box with an arrow to what opened it. `edge` is the side with the arrow, `tip` its place along that
// side from 0 to 1.
T.Pane {
    property alias skin: face.skin
    property alias edge: face.edge
    property alias tip: face.tip
    property alias calloutBorderColor: face.borderColor
    property alias calloutBorderThickness: face.borderThickness
    readonly property var look: face.look

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: look.frame

    background: CallOutFace { id: face }
}
