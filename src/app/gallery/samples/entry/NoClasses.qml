import QtQuick
import Classroom.Shell

Classes {
    Component.onCompleted: {
        component.pages.listShown = false;
        component.pages.tabs = [Texts.DVLiveAndUPCmngCls + " (0)", Texts.DVPastCls];
        component.strip.heading(Texts.classMsg2, 0, 0);
    }
}
