import QtQuick
import Classroom.LiveClass
import Classroom.Notices

// The live class under the messages of the program.
Item {
    id: stage

    required property VirtualClassView played // none once it was left
    required property IpadAlert alert
    required property NotificatorManager notices

    Loader {
        anchors.fill: parent
        active: stage.played !== null
        sourceComponent: LiveClassScreen { component: stage.played }
    }
    Notificator { manager: stage.notices }
    AlertView { alert: stage.alert }
}
