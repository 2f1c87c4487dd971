import QtQuick
import Classroom.Shell

Classes {
    Component.onCompleted: {
        component.popUp.link = "https://classes.example/algebra-7";
        component.popUp.error = Texts.DVInvalidClsLnk;
        component.popUp.open = true;
    }
}
