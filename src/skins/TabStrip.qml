import QtQuick
import Classroom.Skins

// A bar of buttons, one of which is on: `tabs` are their titles. The strip asks with `picked`; the owner sets
// `currentIndex`.
Row {
    id: strip

    property var tabs: []
    property int currentIndex: 0
    signal picked(int index)

    spacing: -1

    Repeater {
        model: strip.tabs

        BarButton {
            required property int index
            required property string modelData

            text: modelData
            isFirst: index === 0
            isLast: index === strip.tabs.length - 1
            checked: index === strip.currentIndex
            onClicked: strip.picked(index)
        }
    }
}
