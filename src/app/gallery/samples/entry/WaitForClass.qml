import QtQuick
import Classroom.Entry
import Classroom.Samples
import Classroom.Shell

ParmaMsgView {
    component: QtObject {
        property bool trying: true
        property string problem: ""
        property SampleStrip strip: SampleStrip {
            Component.onCompleted: information(Texts.DVParmaTitle, Texts.DVParmaMsg)
        }
    }
}
