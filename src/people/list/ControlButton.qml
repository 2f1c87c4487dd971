import QtQuick
import Classroom.Shell
import Classroom.Skins

// A control of one person: gives it or takes it back, and shows how it stands.
IconButton {
    id: button

    required property string person
    required property var control

    readonly property var looks: ({
        WithVideo: {icon: "videocam", ink: Theme.inkOnAccent, paper: Theme.success, text: Texts.takeVideo},
        VideoStopd: {icon: "videocam_off", ink: Theme.warning, paper: Theme.warningSoft, text: Texts.takeVideo},
        NoVideoCtrl: {icon: "videocam", text: Texts.giveVideo},
        VideoNotInstalled: {icon: "videocam_off", text: Texts.noVideo},
        VideoDenyIcon: {icon: "videocam_off", ink: Theme.danger, paper: Theme.dangerSoft, text: Texts.noVideo},
        WithAudio: {icon: "mic", ink: Theme.inkOnAccent, paper: Theme.success, text: Texts.takeAudio},
        AudioStopd: {icon: "mic_off", ink: Theme.warning, paper: Theme.warningSoft, text: Texts.takeAudio},
        NoAudioCtrl: {icon: "mic", text: Texts.giveAudio},
        AudioNotInstalled: {icon: "mic_off", text: Texts.noAudio},
        AudioDenyIcon: {icon: "mic_off", ink: Theme.danger, paper: Theme.dangerSoft, text: Texts.noAudio},
        WithWritingCtrl: {icon: "edit", ink: Theme.inkOnAccent, paper: Theme.success, text: Texts.takeWriting},
        NoWritingCtrl: {icon: "edit", text: Texts.giveWriting},
        WritingCtrlBlocked: {icon: "edit", text: Texts.noWriting}
    })
    readonly property var look: looks[control.picture] ?? {}

    size: 44
    enabled: control.enabled
    text: (look.text ?? "") + " " + person

    contentItem: Item {
        Rectangle {
            anchors.centerIn: parent
            width: 36
            height: 36
            radius: 18
            visible: !button.control.busy
            opacity: button.isOff ? 0.4 : 1
            color: button.look.paper ?? "transparent"

            Icon {
                anchors.centerIn: parent
                name: button.look.icon ?? ""
                size: 20
                color: button.look.ink ?? Theme.inkSoft
            }
        }
        Spinner {
            anchors.centerIn: parent
            size: 24
            visible: button.control.busy
            running: visible
        }
    }
}
