import QtQuick
import Classroom.Skins
import Classroom.Shell

// Covers the whole program while a newer version is offered.
Scrim {
    id: view

    required property QtObject update // AppUpdate

    shown: update.open

    component Version: Row {
        property alias label: label.text
        property alias number: number.text
        width: parent.width
        spacing: Theme.gapSmall
        PlainText {
            id: label
            color: Theme.inkSoft
        }
        PlainText {
            id: number
            font.weight: Font.Bold
        }
    }

    Rectangle {
        id: box
        anchors.centerIn: parent
        width: 382
        height: 239
        radius: Theme.radiusLarge
        color: Theme.surface

        Shadow {}
        Column {
            anchors { fill: parent; margins: Theme.gapLarge }
            spacing: 10

            PlainText {
                width: parent.width
                text: Texts.updateTitle
                font: Theme.title
            }
            Version {
                label: Texts.currentVersionLabel
                number: view.update.currentVer
            }
            Version {
                label: Texts.offeredVersionLabel
                number: view.update.updateVer
            }
            PlainText {
                width: parent.width
                text: view.update.mandatory ? Texts.txtMustInstall : Texts.txtRecomend
                wrapMode: Text.Wrap
            }
        }
        Row {
            anchors { right: parent.right; bottom: parent.bottom; margins: Theme.gapLarge }
            spacing: 12
            layoutDirection: Qt.RightToLeft // the main one stands at the end

            PrimaryButton {
                width: 90
                horizontalPadding: 8
                text: Texts.btnInstallNow
                focus: true
                onClicked: view.update.install()
            }
            SecondaryButton {
                width: 90
                horizontalPadding: 8
                visible: !view.update.mandatory
                text: Texts.btnCancel
                onClicked: view.update.cancel()
            }
        }
    }
}
