import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A row of tabs: `tabs` are their titles. The strip asks with `picked`; the owner sets `currentIndex`.
Row {
    id: strip

    property var tabs: []
    property int currentIndex: 0
    signal picked(int index)

    Repeater {
        model: strip.tabs

        T.AbstractButton {
            id: tab
            required property int index
            required property string modelData
            readonly property bool current: index === strip.currentIndex

            text: modelData
            implicitWidth: Math.max(88, title.implicitWidth + 40)
            implicitHeight: Theme.touch
            focusPolicy: Qt.StrongFocus
            onClicked: strip.picked(index)

            contentItem: PlainText {
                Accessible.ignored: true
                id: title
                text: tab.text
                font: Theme.label
                color: tab.current ? Theme.accent : Theme.inkSoft
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
            }
            background: Rectangle {
                color: tab.down ? Theme.accentSoft : "transparent"
                radius: Theme.radiusSmall

                Rectangle {
                    width: parent.width - 24
                    height: 3
                    radius: 1.5
                    anchors { bottom: parent.bottom; horizontalCenter: parent.horizontalCenter }
                    color: Theme.accent
                    visible: tab.current
                }
                FocusRing {
                    control: tab
                    gap: 0
                }
            }
        }
    }
}
