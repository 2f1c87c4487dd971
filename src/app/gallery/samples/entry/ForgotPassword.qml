import QtQuick
import Classroom.Entry
import Classroom.Samples

ForgetPassView {
    component: QtObject {
        signal focusWanted
        property string email: "ana.lopes@school.example"
        property bool busy: true
        property SampleStrip strip: SampleStrip {}
    }
}
