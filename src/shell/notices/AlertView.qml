import QtQuick
import Classroom.Skins
import Classroom.Notices

// Covers the whole program while an alert is open.
FocusScope {
    id: view

    required property IpadAlert alert

    anchors.fill: parent
    visible: alert.open
    focus: alert.open

    Rectangle {
        anchors.fill: parent
        color: Theme.scrim

        MouseArea {
            anchors.fill: parent
            hoverEnabled: true
            onPressed: view.alert.pressOutside()
            onWheel: wheel => wheel.accepted = true
        }
    }

    // Built anew for each alert, so that it is measured anew.
    Loader {
        anchors.centerIn: parent
        focus: true
        active: view.alert.open
        sourceComponent: AlertBox { alert: view.alert }
    }
}
