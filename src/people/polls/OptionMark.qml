import QtQuick
import Classroom.Polls
import Classroom.Skins

// The number of an option on its colour, the same wherever the option shows.
Rectangle {
    property int number
    property int size: 28

    implicitWidth: size
    implicitHeight: size
    radius: size / 2
    color: PollColours.of(number)

    PlainText {
        Accessible.ignored: true
        anchors.centerIn: parent
        text: parent.number
        font { family: Theme.family; pixelSize: parent.size * 0.54; weight: Font.Bold }
        color: Theme.ink
    }
}
