import QtQuick
import QtQuick.Layouts
import Classroom.Shell
import Classroom.Skins

EntryScreen {
    id: screen

    title: Texts.DVForgotPwd + "?"
    hint: qsTr("Tell us your email address, and we will send your password there.")
    canGoBack: true
    onBack: component.back()

    Connections {
        target: screen.component
        function onFocusWanted() { field.forceActiveFocus(); }
    }
    Component.onCompleted: field.forceActiveFocus()

    TextEntry {
        id: field
        label: qsTr("Email Address")
        text: screen.component.email
        inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
        Layout.fillWidth: true
        onEdited: screen.component.email = text
        onAccepted: screen.component.submit()
    }
    PrimaryButton {
        text: qsTr("Send")
        busy: screen.component.busy
        Layout.fillWidth: true
        onClicked: screen.component.submit()
    }
}
