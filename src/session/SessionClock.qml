import QtQuick
import Classroom.Skins

// The time of the class in the top bar. Its last seconds blink in red.
PlainText {
    property bool ending: false
    property bool dimmed: false

    font: Theme.heading
    color: ending ? "#FF0000" : "#FFFFFF"
    opacity: dimmed ? 0.1 : 1

    Behavior on opacity {
        NumberAnimation { duration: Theme.calm }
    }
}
