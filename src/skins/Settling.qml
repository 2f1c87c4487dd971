import QtQuick
import Classroom.Skins

// Lies for a moment above what has just appeared: a finger that was on its way meant what was there before. A mouse
// is there already.
MouseArea {
    property bool appeared: false

    onAppearedChanged: if (appeared && Theme.animated) moment.restart()
    anchors.fill: parent
    z: 1000
    visible: moment.running && Taps.byFinger

    PauseAnimation {
        id: moment
        duration: 300
    }
}
