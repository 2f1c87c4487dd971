import QtQuick
import Classroom.Recording
import Classroom.Samples
import Classroom.Skins

// It has jumped, and those who speak are still on their way.
Rectangle {
    color: Theme.stage

    SampleRecording { id: past }
    RecordingPlayer {
        anchors.fill: parent
        recording: past.recording
    }
    Component.onCompleted: {
        past.load();
        past.jump(120);
    }
}
