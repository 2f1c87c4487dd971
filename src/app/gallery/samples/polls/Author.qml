import QtQuick
import Classroom.Polls
import Classroom.Samples
import Classroom.Skins

// Where a presenter writes polls.
Rectangle {
    id: sample

    property var prepare: poll => poll.author.newPoll(false)

    color: "#6A7180"
    Component.onCompleted: prepare(logic)

    SamplePoll { id: logic }
    Rectangle {
        anchors.centerIn: parent
        width: view.implicitWidth
        height: view.implicitHeight
        radius: Theme.radiusLarge

        Shadow {}
        PollAuthor {
            id: view
            anchors.fill: parent
            author: logic.author
        }
    }
}
