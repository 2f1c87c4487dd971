import QtQuick

// The soft shadow of something that floats. Rings of little opacity: the software renderer knows no blur.
Item {
    id: shadow

    property real radius: 0
    property int depth: 12

    anchors.fill: parent

    Repeater {
        model: shadow.depth / 2

        Rectangle {
            required property int index
            readonly property int reach: (index + 1) * 2

            anchors.fill: parent
            anchors.margins: -reach
            anchors.topMargin: -reach + shadow.depth / 3
            anchors.bottomMargin: -reach - shadow.depth / 3
            radius: shadow.radius + reach
            color: "#101828"
            opacity: 0.022
        }
    }
}
