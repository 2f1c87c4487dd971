import QtQuick
import QtQuick.Layouts
import Classroom.Shell
import Classroom.Skins

EntryScreen {
    id: home

    logo: true
    hint: Texts.aboutLine
    cardWidth: 400

    Connections {
        target: Qt.application
        function onStateChanged() {
            if (Qt.application.state === Qt.ApplicationActive)
                home.component.comeBack();
        }
    }

    SecondaryButton {
        text: Texts.socialAccountLabel
        icon.name: "group"
        busy: home.component.socialBusy
        Layout.fillWidth: true
        onClicked: home.component.signInSocially()
    }
    PrimaryButton {
        text: Texts.DVSignIn
        skin: "btnSignInStyle"
        Layout.fillWidth: true
        onClicked: home.component.signIn()
    }
    SecondaryButton {
        text: Texts.DVEnterClsLnk
        skin: "btnEnterClassStyle"
        Layout.fillWidth: true
        onClicked: home.component.enterLink()
    }
    Rectangle {
        color: Theme.line
        Layout.fillWidth: true
        Layout.preferredHeight: 1
        Layout.topMargin: Theme.gapSmall
    }
    RowLayout {
        spacing: Theme.gapSmall
        Layout.alignment: Qt.AlignHCenter

        Picture {
            name: "imgGuestLgn"
            Layout.preferredWidth: 28
            Layout.preferredHeight: 28
        }
        QuietButton {
            text: Texts.guestLabel
            skin: "viewGuestLgnBtn"
            onClicked: home.component.enterAsGuest()
        }
    }
}
