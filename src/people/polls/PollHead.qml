import QtQuick
import Classroom.Polls
import Classroom.Skins

// The head of a poll's window.
Item {
    id: head

    property string title

    width: parent.width
    height: 60
    clip: true

    Rectangle {
        width: parent.width
        height: parent.height + radius // only the upper corners are round
        radius: Theme.radiusLarge
        gradient: Gradient {
            GradientStop { position: 0; color: "#3D73E6" }
            GradientStop { position: 1; color: Theme.accent }
        }
    }
    Row {
        anchors { fill: parent; leftMargin: Theme.gapLarge; rightMargin: Theme.gapLarge }
        spacing: 12

        Icon {
            name: PollEmbedIcons.mc_poll
            color: Theme.inkOnAccent
            anchors.verticalCenter: parent.verticalCenter
        }
        PlainText {
            text: head.title
            font: Theme.heading
            color: Theme.inkOnAccent
            anchors.verticalCenter: parent.verticalCenter
        }
    }
}
