import QtQuick
import Classroom.Entry
import Classroom.Samples

ClassLinkView {
    component: QtObject {
        signal focusWanted
        property bool ready: true
        property bool nameStep: true
        property string link: ""
        property string userName: "Ana Lopes"
        property bool busy: true
        property SampleStrip strip: SampleStrip {}
    }
}
