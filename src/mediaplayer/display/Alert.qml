import QtQuick
import Classroom.Shell
import Classroom.Skins

// Asks, or only says something.
DialogFrame {
    id: alert

    property alias message: words.text
    property bool hasBothButtons: false
    signal closed(bool commit)

    boxWidth: 400

    PlainText {
        id: words
        wrapMode: Text.Wrap
    }
    actions: [
        SecondaryButton {
            face: "BttnIpadAlertSkin"
            text: alert.hasBothButtons ? Texts.noLabel : Texts.okLabel
            onClicked: alert.closed(false)
        },
        PrimaryButton {
            face: "BttnIpadAlertSkin"
            chrome: Theme.accentChrome
            visible: alert.hasBothButtons
            text: Texts.yesLabel
            onClicked: alert.closed(true)
        }
    ]
}
