import QtQuick

// What the screens before a class do with the keys of an Android device.
FocusScope {
    id: screen

    required property var component // the mediator

    focus: true
    Keys.onBackPressed: event => {
        event.accepted = component.takesBackKey;
        if (event.accepted)
            component.pressBackKey();
    }
    Keys.onReleased: event => {
        if (event.key === Qt.Key_Back)
            event.accepted = component.takesBackKey;
    }

    // With the soft keyboard gone, the field it was for lets go, or it would come back by itself.
    Item { id: nowhere }
    Connections {
        target: Qt.inputMethod
        function onVisibleChanged() {
            if (screen.component.takesBackKey && !Qt.inputMethod.visible)
                nowhere.forceActiveFocus();
        }
    }
}
