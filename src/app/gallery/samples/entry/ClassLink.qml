import QtQuick
import Classroom.Entry
import Classroom.Samples
import Classroom.Shell

ClassLinkView {
    component: QtObject {
        signal focusWanted
        property bool ready: true
        property bool nameStep: false
        property string link: "https://classes.example/algebra-7"
        property string userName: ""
        property bool busy: false
        property SampleStrip strip: SampleStrip {
            Component.onCompleted: top(Texts.DVInvalidClsLnk, true, 230, "btnErrorIcon")
        }
    }
}
