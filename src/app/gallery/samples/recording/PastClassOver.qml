import QtQuick
import Classroom.Recording
import Classroom.Samples
import Classroom.Skins

// It is over.
Rectangle {
    color: Theme.stage

    SampleRecording { id: past }
    RecordingPlayer {
        anchors.fill: parent
        recording: past.recording
    }
    Component.onCompleted: {
        past.load();
        past.jump(259);
        past.wait(10000);
    }
}
