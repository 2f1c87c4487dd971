import QtQuick
import Classroom.Entry
import Classroom.Samples
import Classroom.Shell

LoginView {
    component: QtObject {
        signal focusWanted(bool password)
        property string userName: "ana.lopes@school.example"
        property string password: "secret"
        property bool rememberMe: true
        property bool busy: false
        property SampleStrip strip: SampleStrip {
            Component.onCompleted: top(Texts.DVChkUsrPass, true, 410, "btnErrorIcon")
        }
    }
}
