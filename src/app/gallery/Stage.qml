import QtQuick
import QtQuick.Window
import Classroom.Shell
import Classroom.Skins

// A tablet's screen with a sample on it. As in the program, the window itself has the writing direction: lists
// that hang open lie beside all else in it.
Window {
    property alias sample: loader.source

    color: Theme.window
    LayoutMirroring.enabled: Theme.rightToLeft
    LayoutMirroring.childrenInherit: true

    Binding {
        target: Theme
        property: "rightToLeft"
        value: Texts.direction === "rtl"
    }
    Loader {
        id: loader
        anchors.fill: parent
    }
}
