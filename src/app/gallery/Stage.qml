import QtQuick
import Classroom.Shell
import Classroom.Skins

// A tablet's screen with a sample on it.
Rectangle {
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
