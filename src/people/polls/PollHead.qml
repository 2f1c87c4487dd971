import QtQuick
import Classroom.Polls
import Classroom.Skins

// The head of a poll's window.
Item {
    id: head

    property string title

    width: parent.width
    height: 60

    Row {
        anchors { fill: parent; leftMargin: Theme.gapLarge; rightMargin: Theme.gapLarge }
        spacing: 12

        Icon {
            name: PollEmbedIcons.mc_poll
            color: Theme.accent
            anchors.verticalCenter: parent.verticalCenter
        }
        PlainText {
            text: head.title
            font: Theme.title
            anchors.verticalCenter: parent.verticalCenter
        }
    }
}
