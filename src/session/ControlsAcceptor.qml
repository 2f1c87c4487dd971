import QtQuick
import QtQuick.Layouts
import Classroom.Session
import Classroom.Shell
import Classroom.Skins

// The presenter asks for this user's camera or microphone.
DialogFrame {
    id: popUp

    required property AttendeeControlAcceptor acceptor
    property int question // stays while the pop-up fades

    shown: acceptor !== null && acceptor.state !== AttendeeControlAcceptor.Closed
    onShownChanged: if (shown) question = acceptor.state
    title: question === AttendeeControlAcceptor.HasAudio ? Texts.AVvidControls
        : question === AttendeeControlAcceptor.HasGotAudio ? Texts.AVaudControls : Texts.AVControls
    boxWidth: 434

    PlainText {
        text: popUp.question === AttendeeControlAcceptor.HasAudio ? Texts.askForCamera
            : popUp.question === AttendeeControlAcceptor.HasGotAudio ? Texts.askForMicrophone : Texts.askForBoth
        wrapMode: Text.Wrap
        Layout.fillWidth: true
    }
    actions: [
        QuietButton { text: Texts.denyLabel; onClicked: popUp.acceptor.attendeeDenyControls() },
        SecondaryButton {
            text: Texts.microphoneOnlyLabel
            visible: popUp.question === AttendeeControlAcceptor.HasNoControl
            onClicked: popUp.acceptor.acceptAudioOnly()
        },
        PrimaryButton { text: Texts.allowLabel; onClicked: popUp.acceptor.accept() }
    ]
}
