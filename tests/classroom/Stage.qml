import QtQuick
import Classroom.LiveClass
import Classroom.Notices

// The live class under the messages of the program.
Item {
    id: stage

    required property VirtualClassView played
    required property IpadAlert alert
    required property NotificatorManager notices

    LiveClassScreen {
        anchors.fill: parent
        component: stage.played
    }
    Notificator { manager: stage.notices }
    AlertView { alert: stage.alert }
}
