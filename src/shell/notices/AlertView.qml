import QtQuick
import Classroom.Skins
import Classroom.Notices

// Covers the whole program while an alert is open.
Scrim {
    id: view

    required property IpadAlert alert

    shown: alert.open
    onPressedBeside: alert.pressOutside()
    Keys.onBackPressed: alert.pressOutside()
    Keys.onEscapePressed: alert.pressOutside()

    // Built anew for each alert, so that it is measured anew.
    Loader {
        anchors.centerIn: parent
        focus: true
        active: view.alert.open
        sourceComponent: AlertBox { alert: view.alert }
    }
}
