import QtQuick
import Classroom.Notices
import Classroom.Shell
import Classroom.Skins

// The notice of a lost connection. Until it is back there is nothing to do in a recording but to leave it.
Item {
    id: view

    required property NotificatorManager manager

    MouseArea {
        anchors { fill: parent; topMargin: Theme.bar }
        visible: view.manager.shown
        hoverEnabled: true

        Rectangle {
            anchors.fill: parent
            color: Theme.stage
            opacity: 0.5
        }
    }
    Notificator {
        manager: view.manager
        tryLabel: Texts.retryLabel // its message names the button
    }
}
