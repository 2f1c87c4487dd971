import QtQuick
import Classroom.Polls
import Classroom.Samples
import Classroom.Skins

// The window of a poll as it stands over a class.
Rectangle {
    id: sample

    property var prepare: poll => {
        poll.ask("How many sides does a hexagon have?", ["Five", "Six", "Eight"]);
        poll.window.form.choose(2);
    }

    color: "#6A7180"
    Component.onCompleted: prepare(logic)

    SamplePoll { id: logic }
    Rectangle {
        anchors.centerIn: parent
        width: logic.size.width
        height: logic.size.height
        radius: Theme.radiusLarge

        Shadow {}
        PollView {
            anchors.fill: parent
            window: logic.window
        }
    }
}
