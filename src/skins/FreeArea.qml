import QtQuick
import QtQuick.Window

// The part of its parent that the soft keyboard leaves free. Systems that shrink the window instead report no
// keyboard over it.
Item {
    readonly property real dots: Qt.platform.os === "android" ? Screen.devicePixelRatio : 1 // told there in dots of the screen
    readonly property real covered: Qt.inputMethod.visible ? Qt.inputMethod.keyboardRectangle.height / dots : 0

    anchors { fill: parent; bottomMargin: Math.min(covered, parent.height / 2) }
}
