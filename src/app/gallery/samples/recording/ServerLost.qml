import QtQuick
import Classroom.Recording.Voices
import Classroom.Samples

Item {
    SampleSpeakers { id: past }
    RecNotificator {
        anchors.fill: parent
        manager: past.notice
    }
    Component.onCompleted: {
        past.play(["petra"]);
        past.loseConnection(5);
    }
}
