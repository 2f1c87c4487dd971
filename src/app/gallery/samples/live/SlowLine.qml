import QtQuick
import Classroom.Live
import Classroom.Samples

VideoWindow {
    SampleVideos { id: logic }
    window: logic.window
    Component.onCompleted: { logic.add("Ben Miller"); logic.maximize("Ben Miller"); logic.warn() }
}
