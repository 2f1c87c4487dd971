import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A white sheet that holds things that belong together. Raise it when it floats over others.
T.Pane {
    id: card

    property bool raised: false
    property int radius: Theme.radiusLarge

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: Theme.gapLarge

    background: Rectangle {
        radius: card.radius
        color: Theme.surface
        border.width: card.raised ? 0 : 1
        border.color: Theme.line

        Shadow { visible: card.raised }
    }
}
