import QtQuick
import QtQuick.Window
import Classroom.Skins

// The part of its parent that the soft keyboard leaves free. Systems that shrink the window instead report no
// keyboard over it.
Item {
    readonly property real dots: Qt.platform.os === "android" ? Screen.devicePixelRatio : 1 // told there in dots of the screen
    property real covered: 0

    Binding on covered { // a press outside the field takes the keyboard away: nothing moves until the finger has gone
        when: !Taps.isDown
        value: Qt.inputMethod.visible ? Qt.inputMethod.keyboardRectangle.height / dots : 0
        restoreMode: Binding.RestoreNone
    }

    anchors { fill: parent; bottomMargin: Math.min(covered, parent.height / 2) }
}
