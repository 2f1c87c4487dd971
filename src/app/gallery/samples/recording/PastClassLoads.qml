import QtQuick
import Classroom.Recording
import Classroom.Samples
import Classroom.Skins

// Before anything of it is there.
Rectangle {
    color: Theme.stage

    SampleRecording { id: past }
    RecordingPlayer {
        anchors.fill: parent
        recording: past.recording
    }
}
