import QtQuick
import Classroom.Shell
import Classroom.Skins

// The smallest tablet that the program is made for, with a sample on it.
Rectangle {
    property alias sample: loader.source

    width: 1024
    height: 768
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
