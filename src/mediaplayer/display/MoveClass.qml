import QtQuick

// Slides what is in a panel into view or out of it, inside the panel's own bounds. The panel clips, and has one
// child.
NumberAnimation {
    required property Item panel
    required property int beginning // side that it comes from: 1 below, -1 above
    property bool showTarget: true

    target: panel.children[0]
    property: "y"
    from: showTarget ? beginning * panel.height : 0
    to: showTarget ? 0 : -beginning * panel.height
}
