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
        visible: home.component.offersSocial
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
        spacing: 0
        Layout.alignment: Qt.AlignHCenter

        Picture {
            name: "imgGuestLgn"
            Layout.preferredWidth: 32
            Layout.preferredHeight: 32
        }
        QuietButton {
            text: Texts.guestLabel
            skin: "viewGuestLgnBtn"
            pictureLast: true // one stands before it already
            onClicked: home.component.enterAsGuest()
        }
    }
}
