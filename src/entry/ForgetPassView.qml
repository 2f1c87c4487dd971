import QtQuick
import QtQuick.Layouts
import Classroom.Shell
import Classroom.Skins

EntryScreen {
    id: screen

    title: Texts.DVForgotPwd + Texts.questionMark
    hint: Texts.forgotPasswordHint
    canGoBack: true
    onBack: component.back()

    Connections {
        target: screen.component
        function onFocusWanted() { field.forceActiveFocus(); }
    }
    Component.onCompleted: field.forceActiveFocus()

    TextEntry {
        id: field
        label: Texts.emailLabel
        text: screen.component.email
        enterKey: Qt.EnterKeySend
        inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
        Layout.fillWidth: true
        onEdited: screen.component.email = text
        onAccepted: screen.component.submit()
    }
    PrimaryButton {
        text: Texts.sendLabel
        busy: screen.component.busy
        Layout.fillWidth: true
        onClicked: screen.component.submit()
    }
}
