import QtQuick
import QtQuick.Layouts
import Classroom.Skins
import Classroom.Notices
import Classroom.Shell

// The box of an alert: as wide as its message wants within limits, with the margins of every dialog.
Card {
    id: box

    required property IpadAlert alert
    readonly property bool twoMessages: alert.secondMessage !== ""

    width: Math.max(320, Math.max(alert.boxSize(message.implicitWidth, 0).width, buttons.implicitWidth) + 2 * padding)
    raised: true
    focus: true
    Accessible.role: Accessible.AlertMessage
    Accessible.name: alert.message

    contentItem: ColumnLayout {
        spacing: Theme.gap

        PlainText {
            id: message
            text: box.alert.message
            font: box.twoMessages ? Theme.heading : Theme.body
            wrapMode: Text.Wrap
            Layout.fillWidth: true
        }
        PlainText {
            visible: box.twoMessages
            text: box.alert.secondMessage
            color: Theme.inkSoft
            wrapMode: Text.Wrap
            Layout.fillWidth: true
        }
        RowLayout {
            id: buttons
            spacing: 12
            Layout.alignment: Qt.AlignRight
            Layout.topMargin: Theme.gapSmall

            QuietButton {
                visible: box.alert.closesOutside
                text: Texts.cancelLabel
                onClicked: box.alert.pressOutside()
            }
            SecondaryButton {
                visible: text !== ""
                face: "BttnIpadAlertSkin"
                ink: box.alert.closesOutside ? Theme.danger : Theme.accent
                text: box.alert.secondLabel
                enabled: box.alert.secondEnabled
                onClicked: box.alert.pressSecond()
            }
            PrimaryButton {
                face: "BttnIpadAlertSkin"
                chrome: Theme.accentChrome
                text: box.alert.firstLabel
                focus: true
                onClicked: box.alert.pressFirst()
            }
        }
    }
    MouseArea { // a press on the box is no press beside it
        parent: box
        z: -1
        anchors.fill: parent
    }
}
