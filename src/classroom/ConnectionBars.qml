import QtQuick
import Classroom.Skins

// Zero to four bars, as on a telephone.
Row {
    id: bars

    property int count: 4

    height: 20
    spacing: 2

    Repeater {
        model: 4

        Rectangle {
            required property int index
            anchors.bottom: parent.bottom
            width: 4
            height: 5 + index * 5
            radius: 1
            color: index >= bars.count ? Theme.stageLine : bars.count > 2 ? "#2ECD05" : bars.count > 1 ? "#F2C100" : "#FF5A5A"
        }
    }
}
