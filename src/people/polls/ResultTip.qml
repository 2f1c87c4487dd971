import QtQuick
import Classroom.Skins

// A few words over a chart.
Rectangle {
    property string text

    z: 10
    implicitWidth: words.implicitWidth
    implicitHeight: words.height
    radius: Theme.radiusSmall
    color: "#F2E6E6E6"
    border.width: 1
    border.color: "#C1C1C1"

    PlainText {
        id: words
        width: parent.width
        text: parent.text
        font: Theme.small
        wrapMode: Text.Wrap
        padding: 10
        horizontalAlignment: Text.AlignHCenter
    }
}
