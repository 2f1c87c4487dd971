import QtQuick
import Classroom.Recording.Share
import Classroom.Samples

Item {
    SampleSpeakers { id: past }
    SharedScreenView {
        anchors { fill: parent; bottomMargin: 40 }
        share: past.share
    }
    Component.onCompleted: past.play(["petra"], "screen.flv")
}
