import QtQuick
import QtQuick.Layouts
import Classroom.Shell
import Classroom.Skins

// Why a picture of somebody else has stopped.
DialogFrame {
    id: notice

    signal okPressed

    title: Texts.videoStoppedTitle
    boxWidth: 400

    PlainText {
        text: Texts.videoStopped
        wrapMode: Text.Wrap
        Layout.fillWidth: true
    }
    actions: PrimaryButton { text: Texts.okLabel; onClicked: notice.okPressed() }
}
