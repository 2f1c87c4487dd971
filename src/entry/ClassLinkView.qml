import QtQuick
import QtQuick.Layouts
import Classroom.Shell
import Classroom.Skins

EntryScreen {
    id: screen

    readonly property bool nameStep: component.nameStep

    title: nameStep ? Texts.enterName : Texts.DVClsLnk
    hint: nameStep ? Texts.nameHint : Texts.linkHint
    canGoBack: nameStep
    canGoHome: !nameStep
    onBack: component.back()
    onHome: component.goHome()

    Connections {
        target: screen.component
        function onFocusWanted() { field.forceActiveFocus(); }
    }
    // After a class its link stands there still. The first tap takes all of it, so that the next link replaces it.
    Connections {
        id: oldLink
        target: field.field
        function onReleased() {
            Qt.callLater(field.selectAll); // the field itself places the cursor first
            oldLink.enabled = false;
        }
        function onTextEdited() { oldLink.enabled = false; }
    }

    TextEntry {
        id: field
        name: screen.title
        text: screen.nameStep ? screen.component.userName : screen.component.link
        placeholderText: screen.nameStep ? "" : "https://"
        enterKey: Qt.EnterKeyGo
        enabled: screen.component.ready && !screen.component.busy
        inputMethodHints: screen.nameStep ? Qt.ImhNone : Qt.ImhUrlCharactersOnly | Qt.ImhNoAutoUppercase
        Layout.fillWidth: true
        onEdited: {
            if (screen.nameStep)
                screen.component.userName = text;
            else
                screen.component.link = text;
        }
        onAccepted: screen.component.submit()
    }
    PrimaryButton {
        text: screen.nameStep ? Texts.Golabel : Texts.enterClass
        busy: screen.component.busy
        enabled: screen.component.ready && !busy
        Layout.fillWidth: true
        onClicked: screen.component.submit()
    }
}
