import QtQuick
import QtQuick.Layouts
import Classroom.Shell
import Classroom.Skins

EntryScreen {
    id: login

    title: Texts.DVSignIn
    canGoBack: true
    onBack: component.back()

    Connections {
        target: login.component
        function onFocusWanted(password: bool) { (password ? passwordField : userField).forceActiveFocus(); }
    }
    Component.onCompleted: (component.userName !== "" ? passwordField : userField).forceActiveFocus()

    TextEntry {
        id: userField
        label: Texts.userNameLabel
        text: login.component.userName
        maximumLength: 75
        inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
        enterKey: Qt.EnterKeyNext
        Layout.fillWidth: true
        onEdited: {
            // An address that was pasted often has a blank at its end.
            const name = text.replace(/\s/g, "");
            if (name !== text) {
                const at = field.cursorPosition - (text.length - name.length);
                field.clear();
                field.insert(0, name);
                field.cursorPosition = Math.max(0, at);
            }
            login.component.userName = name;
        }
        onAccepted: passwordField.forceActiveFocus()
    }
    TextEntry {
        id: passwordField
        label: Texts.passwordLabel
        secret: true
        revealText: Texts.showPassword
        text: login.component.password
        maximumLength: 15
        enterKey: Qt.EnterKeyGo
        inputMethodHints: Qt.ImhSensitiveData | Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
        Layout.fillWidth: true
        onEdited: login.component.password = text
        onAccepted: login.component.signIn()
    }
    RowLayout {
        Tick {
            text: Texts.rememberLabel
            checked: login.component.rememberMe
            onToggled: login.component.rememberMe = checked
        }
        Item { Layout.fillWidth: true }
        QuietButton {
            text: Texts.DVForgotPwd + Texts.questionMark
            enabled: !login.component.busy
            onClicked: login.component.forgotPassword()
        }
    }
    PrimaryButton {
        text: Texts.signInLabel
        busy: login.component.busy
        Layout.fillWidth: true
        onClicked: login.component.signIn()
    }
}
