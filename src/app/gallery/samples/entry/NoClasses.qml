import QtQuick
import Classroom.Shell

Classes {
    Component.onCompleted: {
        component.listShown = false;
        component.tabs = [Texts.DVLiveAndUPCmngCls + " (0)", Texts.DVPastCls];
        component.strip.heading(Texts.classMsg2, 0, 0);
    }
}
