import QtQuick
import Classroom.Recording
import Classroom.Samples
import Classroom.Skins

// In the middle of a lesson.
Rectangle {
    color: Theme.stage

    SampleRecording { id: past }
    RecordingPlayer {
        anchors.fill: parent
        recording: past.recording
    }
    Component.onCompleted: {
        past.load();
        past.jump(60);
        past.wait(4000);
    }
}
