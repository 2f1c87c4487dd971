import QtQuick
import Classroom.Skins

// A small count or mark on a corner. Empty text hides it.
Rectangle {
    property string text

    visible: text !== ""
    implicitWidth: Math.max(height, words.implicitWidth + 10)
    implicitHeight: 18
    radius: height / 2
    color: Theme.danger

    PlainText {
        id: words
        anchors.centerIn: parent
        text: parent.text
        font.pixelSize: 11
        font.weight: Font.Medium
        color: Theme.inkOnAccent
    }
}
